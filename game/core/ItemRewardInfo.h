// A reward as it is written in content.
#pragma once

#include "game/core/GameTypes.h"

struct ItemRewardInfo {
    BaseItemType ItemType = BaseItemType::Currency;
    int ItemID = 0;                                      // a CurrencyType, a character or a weapon
    int Amount = 0;
};
