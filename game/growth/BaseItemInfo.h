// Saved: rank and level of an upgrade or follower.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct BaseItemInfo : BaseSaveInfo {
    int Rank = 0, Lv = 0;

    void InitDefault() { *this = {}; }
};
DESCRIBE(BaseItemInfo, (BaseSaveInfo), (Rank, Lv))
