/*
 * Registers the button type that answers to the press itself.
 */
#include "game/ui/CustomButton.h"

COMPONENT_TYPE(CustomButton)
