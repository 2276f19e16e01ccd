// Saved: the calendar of the game.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct GameInfo : BaseSaveInfo {
    int GameTime = 0;                                    // seconds played
    int64_t LastActiveTime = 0;                          // stamps of game/core/save/DateStamp.h, 0 = never
    int GameDays = 0;                                    // calendar days with a start of the game
    int64_t LastColdStartTime = 0;
    int SignDay = 0;                                     // -1 = never signed in
    int DayGameTime = 0;                                 // seconds played today
    std::string LastReadNoticeVersion;

    void InitDefault() {
        *this = {};
        SignDay = -1;
    }
};
DESCRIBE(GameInfo, (BaseSaveInfo), (GameTime, LastActiveTime, GameDays, LastColdStartTime, SignDay, DayGameTime, LastReadNoticeVersion))
