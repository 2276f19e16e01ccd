/*
 * Registers the component type; the behaviour comes from its base.
 */
#include "game/world/village/TelFactory.h"

COMPONENT_TYPE(TelFactory)
