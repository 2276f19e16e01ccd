// Numbers as the log writes them.
#pragma once

#include <cstdio>
#include <string>

inline std::string SecondsText(double seconds, int places) {
    char text[48];
    std::snprintf(text, sizeof text, "%.*f秒", places, seconds);
    return text;
}
