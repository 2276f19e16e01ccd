// Saved: the tower.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct DungeonInfo : BaseSaveInfo {
    int FreeUseTime = 0, ADUseTime = 0;                  // uses today

    // Assigning a fresh value resets the inherited part too.
    void InitDefault() { *this = {}; }
};
DESCRIBE(DungeonInfo, (BaseSaveInfo), (FreeUseTime, ADUseTime))

struct TowerInfo : DungeonInfo {
    // Clearing floor 7 opens floor 8. TowerModel replaces a SelectedFloor of 0 when it is built.
    int HighestClearedFloor = 0, SelectedFloor = 0;      // 0 = none yet
    int TicketADUsedCount = 0, WinRewardADUsedCount = 0; // today
    // Multiples of ten, each added in the same save that pays its box.
    std::vector<int> RewardedBossFloors;
    std::vector<int> BattlePassClaimedNormalFloors, BattlePassClaimedAdvertisementFloors;

    void InitDefault() { *this = {}; }
};
DESCRIBE(TowerInfo, (DungeonInfo), (HighestClearedFloor, SelectedFloor, TicketADUsedCount, WinRewardADUsedCount, RewardedBossFloors,
    BattlePassClaimedNormalFloors, BattlePassClaimedAdvertisementFloors))
