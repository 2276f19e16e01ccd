#include "game/ui/CustomButton.h"
