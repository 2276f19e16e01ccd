// Saved: the shop. Boxes of weapons and of characters share ids, so each kind has its own maps.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct ShopDayRewardSlotInfo : BaseSaveInfo {
    int DataID = 0;                                      // row of ShopDayRewardData
    int RewardID = 0;                                    // what was drawn for it
    bool IsSold = false;

    void InitDefault() { *this = {}; }
};
DESCRIBE(ShopDayRewardSlotInfo, (BaseSaveInfo), (DataID, RewardID, IsSold))

struct ShopInfo : BaseSaveInfo {
    std::map<int, int> WeaponBoxADUsedCounts, WeaponBoxPityCounts;
    std::map<int, std::string> WeaponBoxPitySignatures;  // the rule under which the draws were counted
    std::map<int, int> SkinBoxADUsedCounts, SkinBoxPityCounts;
    std::map<int, std::string> SkinBoxPitySignatures;
    int DayRewardRefreshADUsedCount = 0;
    std::vector<ShopDayRewardSlotInfo> DayRewardSlots;
    int FreeDiamondRewardIndex = 0;                      // next step of the ladder; 4 = all claimed

    void InitDefault() {
        *this = {};
        DayRewardSlots.resize(6);
    }
};
DESCRIBE(ShopInfo, (BaseSaveInfo), (WeaponBoxADUsedCounts, WeaponBoxPityCounts, WeaponBoxPitySignatures, SkinBoxADUsedCounts,
    SkinBoxPityCounts, SkinBoxPitySignatures, DayRewardRefreshADUsedCount, DayRewardSlots, FreeDiamondRewardIndex))
