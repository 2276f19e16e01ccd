/*
 * Starts with every seat empty and only the first open.
 */
#include "game/growth/FriendInfo.h"

#include "game/core/Const.h"

void FriendInfo::InitDefault() {
    *this = {};
    CurrentFriendList.assign(Const::AllFriendNum, -1);
    UnlockFightIndex = 1;
}
