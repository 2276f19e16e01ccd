/*
 * Registers TelFactory with the engine as a component type.
 */
#include "game/world/TelFactory.h"

COMPONENT_TYPE(TelFactory)
