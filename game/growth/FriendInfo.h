// Saved: the followers and their seats.
#pragma once

#include "game/growth/BaseItemInfo.h"

struct FriendInfo : BaseSaveInfo {
    int GainTime = 0, SleepTime = 0;
    std::vector<int> CurrentFriendList;                  // the follower in each seat, -1 = none
    std::vector<BaseItemInfo> FriendItems;               // Rank = level, Lv = experience; matched to the followers by position
    int UnlockFightIndex = 0;                            // number of open seats

    void InitDefault();
};
DESCRIBE(FriendInfo, (BaseSaveInfo), (GainTime, SleepTime, CurrentFriendList, FriendItems, UnlockFightIndex))
