/*
 * Holds the COMPONENT_TYPE entry of ADPanel and no behaviour.
 */
#include "game/screens/ADPanel.h"

COMPONENT_TYPE(ADPanel)
