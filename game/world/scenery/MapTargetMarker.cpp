/*
 * Registers the component type; the marker is plain data without behaviour.
 */
#include "game/world/scenery/MapTargetMarker.h"

COMPONENT_TYPE(MapTargetMarker)
