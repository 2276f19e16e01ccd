// The game's screens over a loaded save, touched by a finger. There is no world behind them.
#pragma once

#include "tests/core/CoreTest.h"
#include "tools/playtest/Playtest.h"

class ScreenTest : public CoreTest {
protected:
    ScreenTest();
    void Tap(const std::string& place) { player.Do("tap \"" + place + "\""); }           // fails where a finger would miss
    bool IsShown(const std::string& place) const { return player.Read({"shown", place}) == "yes"; }
    std::string Text(const std::string& place) const { return player.Read({"text", place}); }
    static bool IsLit(const std::string& button);        // and would answer
    void Wait(double seconds) { player.Pass(seconds); }
    void Restart();                                      // on the same save, without its screens
    void LoadIcons();

    Playtest player{{.calendar = Noon, .rate = 60}};
};
