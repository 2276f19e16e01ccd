// Saved: what the auto-attack has given away.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct OtherInfo : BaseSaveInfo {
    float TentacleBuffTime = 0;
    bool HasClaimedFreeAutoAttack = false;

    void InitDefault() { *this = {}; }
};
DESCRIBE(OtherInfo, (BaseSaveInfo), (TentacleBuffTime, HasClaimedFreeAutoAttack))
