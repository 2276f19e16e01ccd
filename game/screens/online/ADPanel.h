// Lies over the game while an advert is fetched and plays.
#pragma once

#include "game/ui/BasePanel.h"

class ADPanel : public BasePanel { COMPONENT(ADPanel, BasePanel) };
