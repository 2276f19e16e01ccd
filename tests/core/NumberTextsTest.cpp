/*
 * Pins down the texts made of amounts, percentages and times, and the rounding of NumRound. The
 * two round a half differently: 2.5 is written as 3, while NumRound makes it 2.
 */
#include "game/core/NumberTexts.h"

#include <gtest/gtest.h>

using namespace EngineExtension;

TEST(NumberTexts, Amounts) {
    // The decimals count for amounts below 1000; with a unit there are up to two, so 1234 with 0
    // decimals is 1.23K. The unit is chosen before rounding, which is why 999999 reads 1000K and
    // not 1m.
    struct { float value; int decimals; const char* text; } const floats[]{
        {0, 0, "0"}, {999, 0, "999"}, {999.5f, 0, "1000"}, {0.5f, 0, "1"}, {2.5f, 0, "3"}, {0.4f, 0, "0"},
        {-0.4f, 0, "0"}, {-5000, 0, "-5000"},
        {1000, 0, "1K"}, {1234, 0, "1.23K"}, {1500000, 0, "1.5m"}, {999999, 0, "1000K"}, {2.5e9f, 0, "2.5b"}, {1e15f, 0, "1aa"},
        {5.678f, 2, "5.68"}, {5.5f, 2, "5.5"}, {5, 2, "5"}, {5.67f, 1, "5.7"},
        {0.005f, 2, "0.01"}, {1.005f, 2, "1.01"}, {0.05f, 2, "0.05"}};
    for (const auto& each : floats) EXPECT_EQ(ToNumString(each.value, each.decimals), each.text) << each.value;

    // INT64_MIN has no positive counterpart in 64 bits, so its sign can't simply be turned around.
    struct { int64_t value; const char* text; } const wholes[]{
        {0, "0"}, {-5000, "-5K"}, {-999, "-999"}, {1234567, "1.23m"}, {1005000, "1.01m"}, {1000, "1K"},
        {INT64_MAX, "9.22ab"}, {INT64_MIN, "-9.22ab"}};
    for (const auto& each : wholes) EXPECT_EQ(ToNumString(each.value), each.text);
    EXPECT_EQ(ToPercentageString(0.1234f, 2), "12.34%");
    EXPECT_EQ(ToPercentageString(0.1234f, 0), "12%");
    EXPECT_EQ(ToPercentageString(0.5f), "50%");
}

TEST(NumberTexts, TwoAmountsThatReadAlikeAreWrittenInFull) {
    const auto written = [](float now, float next) {
        std::string a = ToNumString(now), b = ToNumString(next);
        TellApart(a, now, b, next);
        return a + " " + b;
    };
    EXPECT_EQ(written(1812.3f, 1814.9f), "1812 1815");
    // Both would read 1812 as whole numbers, so decimals are added; the pair above needs none.
    EXPECT_EQ(written(1812.25f, 1812.4f), "1812.25 1812.4");
    EXPECT_EQ(written(1812, 1830), "1.81K 1.83K");
    EXPECT_EQ(written(1812, 1812), "1.81K 1.81K");
}

TEST(NumberTexts, Times) {
    // Fractions of a second are cut off. The words leave out units that are zero, except the
    // seconds.
    struct { float seconds; const char* clock; const char* words; } const times[]{
        {0, "00:00", "00秒"}, {59.4f, "00:59", "59秒"}, {65, "01:05", "01分05秒"}, {3605, "01:00:05", "01小时05秒"},
        {86400, "01:00:00:00", "01天00秒"}, {90061, "01:01:01:01", "01天01小时01分01秒"}};
    for (const auto& each : times) {
        EXPECT_EQ(ToTimeStr(each.seconds), each.clock);
        EXPECT_EQ(ToTimeStrChinese(each.seconds), each.words);
    }
    EXPECT_EQ(ToTimeStr(5, true), "00:00:05");
    EXPECT_EQ(ToTimeStrChinese(59, false), "");
}

TEST(NumberTexts, RoundingGoesToTheEvenNeighbour) {
    // 0.125 is exact in binary and thus a true half: 12.5 goes to 12.
    EXPECT_FLOAT_EQ(NumRound(0.125f, 2), 0.12f);
    EXPECT_FLOAT_EQ(NumRound(0.135f, 2), 0.14f);
    EXPECT_EQ(NumRound(2.5f), 2);
    EXPECT_EQ(NumRound(3.5f), 4);
    EXPECT_EQ(NumRound(-2.5f), -2);
    // Too large for an int, so the result stops at the limit.
    EXPECT_EQ(NumRound(1e20f), INT32_MAX);
}
