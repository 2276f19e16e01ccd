/*
 * Supplies the component's type definition and nothing else.
 */
#include "game/world/ChildTriggerEvent.h"

COMPONENT_TYPE(ChildTriggerEvent)
