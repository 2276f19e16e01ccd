// Redeem codes and what they pay.
#pragma once

#include "game/core/GameTypes.h"
#include "game/core/ItemDisplayInfo.h"

#include <map>
#include <vector>

struct WeaponItemData;

struct RedeemCodeData {
    std::string code;                                    // upper case
    std::map<CurrencyType, int> Currencies;
    std::map<int, int> Cards;                            // character -> cards
    std::vector<const WeaponItemData*> Weapons;
    std::vector<ItemDisplayInfo> Displays;
};

struct RedeemCodeConfig {
    std::vector<RedeemCodeData> codes;
};
