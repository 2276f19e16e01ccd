// Saved: the player's level.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct ExpItemInfo : BaseSaveInfo {
    int Rank = 0;                                        // from 0; the level shown is one more
    int64_t TotalExp = 0;                                // of the whole game

    void InitDefault() { *this = {}; }
};
DESCRIBE(ExpItemInfo, (BaseSaveInfo), (Rank, TotalExp))
