// How the game writes amounts, percentages and times, and how it rounds.
#pragma once

#include <cstdint>
#include <string>

namespace EngineExtension {
// "1.23K", "1.5m": short from 1000 on. Below that with up to `decimals` (0 to 2) places: 0 for amounts, 2 for attributes.
std::string ToNumString(float num, int decimals = 0);
std::string ToNumString(int value, int decimals = 0);
std::string ToNumString(int64_t value, int decimals = 0);                    // exact, and short below zero too
// Writes both texts in full when they are short and read alike: 1812 and 1816 for 1.81K.
void TellApart(std::string& nowText, float now, std::string& nextText, float next);
std::string ToPercentageString(float value, int decimals = 2);               // 0.5 -> "50%"

std::string ToTimeStr(float seconds, bool remainMS = false);                 // 01:05, 01:02:05, 01:01:01:01
std::string ToTimeStr(int seconds, bool remainMS = false);
std::string ToTimeStrChinese(float seconds);                                 // 01小时02分05秒
std::string ToTimeStrChinese(int seconds, bool showSec);

// Exact halves go to the even neighbour. Attributes are kept at 4 places.
float NumRound(float value, int places);
int NumRound(float value);
}
