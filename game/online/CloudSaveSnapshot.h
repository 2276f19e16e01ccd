// The whole save as it goes to the cloud and comes back.
#pragma once

#include <string>

struct CloudSaveSnapshot {
    static constexpr int CurrentFormatVersion = 1;

    std::string Json;
    int GameTime = 0;                                    // seconds played
    int FormatVersion = CurrentFormatVersion;
};
