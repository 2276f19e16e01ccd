/*
 * Registers the component; switching its node on or off is inline.
 */
#include "game/screens/hud/AutoAttackUI.h"

COMPONENT_TYPE(AutoAttackUI)
