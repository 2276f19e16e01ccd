#include "game/screens/online/ADPanel.h"

COMPONENT_TYPE(ADPanel)
