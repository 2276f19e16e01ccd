/*
 * Defines the component type; what a touch does is left to subclasses.
 */
#include "game/actors/PlayerInteractionOBJ.h"

COMPONENT_TYPE(PlayerInteractionOBJ)
