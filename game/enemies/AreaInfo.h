// Saved: one area of the map.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct AreaInfo : BaseSaveInfo {
    std::map<int, float> SleepAIs;                       // spawn id -> seconds until its foe returns

    void InitDefault() { *this = {}; }
};
DESCRIBE(AreaInfo, (BaseSaveInfo), (SleepAIs))
