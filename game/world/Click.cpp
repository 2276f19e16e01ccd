/*
 * Supplies the component's type definition and nothing else.
 */
#include "game/world/Click.h"

COMPONENT_TYPE(Click)
