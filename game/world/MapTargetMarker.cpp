/*
 * Has only the COMPONENT_TYPE line that belongs to the MapTargetMarker component.
 */
#include "game/world/MapTargetMarker.h"

COMPONENT_TYPE(MapTargetMarker)
