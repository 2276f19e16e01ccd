// What is shown of an item or reward: what it is, and the amount as a text.
#pragma once

#include "game/core/GameTypes.h"

#include <string>

struct ItemDisplayInfo {
    BaseItemType ItemType = BaseItemType::Currency;
    int ItemID = 0;                                      // a CurrencyType, a character or a weapon
    std::string AmountText;
};
