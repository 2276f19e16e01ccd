/*
 * Registers the component that passes trigger contacts on to listeners.
 */
#include "game/world/village/ChildTriggerEvent.h"

COMPONENT_TYPE(ChildTriggerEvent)
