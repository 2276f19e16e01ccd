// Saved: claimed levels of the battle pass.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct BattlePassInfo : BaseSaveInfo {
    std::vector<int> ClaimedNormalLevels, ClaimedAdvertisementLevels;

    void InitDefault() { *this = {}; }
};
DESCRIBE(BattlePassInfo, (BaseSaveInfo), (ClaimedNormalLevels, ClaimedAdvertisementLevels))
