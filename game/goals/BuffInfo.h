// Saved: the blessings.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct BuffItemInfo : BaseSaveInfo {
    int Level = 0;                                       // from 0
    // Uses since the last level; reaching OneLevelNum takes that many off and raises Level.
    int LevelProgress = 0;
    // Seconds left; the blessing is active while this is above 0.
    float RemainingTime = 0;

    void InitDefault() { *this = {}; }
};
DESCRIBE(BuffItemInfo, (BaseSaveInfo), (Level, LevelProgress, RemainingTime))

struct BuffInfo : BaseSaveInfo {
    std::vector<BuffItemInfo> Items;                     // matched to BuffData by position

    void InitDefault();
};
DESCRIBE(BuffInfo, (BaseSaveInfo), (Items))
