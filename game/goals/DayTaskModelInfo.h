// Saved: the daily tasks.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct DayTaskModelInfo : BaseSaveInfo {
    int ResetDate = 0;                                   // the day that the other fields belong to
    std::map<int, int> TaskProgress;
    std::vector<int> ClaimedTaskIds;
    int Points = 0;
    std::vector<int> ClaimedRewardIds;
    bool IsUnlocked = false;                             // for good

    void InitDefault() { *this = {}; }
};
DESCRIBE(DayTaskModelInfo, (BaseSaveInfo), (ResetDate, TaskProgress, ClaimedTaskIds, Points, ClaimedRewardIds, IsUnlocked))
