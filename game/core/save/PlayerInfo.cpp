/*
 * Starts a player with one world, whose defaults need the tables loaded first.
 */
#include "game/core/save/PlayerInfo.h"

void PlayerInfo::InitDefault() {
    *this = {};
    CurrentWorldId = 1;
    WorldInfos.resize(1);
    WorldInfos.front().InitDefault();
    taskInfo.InitDefault();
    MusicScale = SFXScale = 1;
    HasVibrations = true;
}
