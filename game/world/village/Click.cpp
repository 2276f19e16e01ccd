/*
 * Registers a component whose only data is its collision type.
 */
#include "game/world/village/Click.h"

COMPONENT_TYPE(Click)
