/*
 * Holds only the component type line of AutoAttackUI.
 */
#include "game/ui/AutoAttackUI.h"

COMPONENT_TYPE(AutoAttackUI)
