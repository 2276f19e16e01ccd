/*
 * Writes numbers by working on their decimal digits as text. The float form of Written takes seven
 * digits and an exponent and hands them to the digit form, which rounds, pads and sets the point;
 * amounts, percentages and times are built on these two. Written rounds halves away from zero,
 * while NumRound sends them to the even neighbour, so the two can differ on the same value.
 */
#include "game/core/NumberTexts.h"

#include <array>
#include <charconv>
#include <climits>
#include <cmath>

namespace {
// Index 56 is "bz", the last name Unit can make: five short ones, then aa to az and ba to bz.
constexpr size_t LastUnit = 56;

std::string Unit(size_t index) {
    constexpr std::array<const char*, 5> first{"", "K", "m", "b", "t"};
    if (index < first.size()) return first[index];
    index -= first.size();
    // Index 5 gives "aa", 30 gives "az" and 31 gives "ba".
    return {index < 26 ? 'a' : 'b', char('a' + index % 26)};
}

// Adds one to the last of these digits.
void RoundUp(std::string& digits) {
    // A 9 turns to 0 and carries to the left: 199 becomes 200.
    for (size_t i = digits.size(); i-- > 0;) {
        if (digits[i]++ != '9') return;
        digits[i] = '0';
    }
    // Reached when every digit was a 9: 99 has become 00 and now reads 100.
    digits.insert(0, 1, '1');
}

// The value digits * 10^exponent, halves rounded away from zero, at least `whole` digits before the point and at most `places` behind it.
std::string Written(std::string digits, int exponent, int places, bool isNegative, size_t whole = 1) {
    // For 1.234567 with two places the digits are 1234567 and the exponent is -6, so 4 digits are
    // cut. The first of them is a 4, which leaves 123 with exponent -2: 1.23.
    const int cut = -exponent - places;                  // digits behind the last place shown
    if (cut > 0) {
        // Zeros in front make sure that a digit is left after the cut: 0.05 without places is
        // 5000000 with a cut of 8, gets two zeros and ends as 0.
        digits.insert(0, size_t(std::max(cut + 1 - int(digits.size()), 0)), '0');
        const bool isUp = digits[digits.size() - size_t(cut)] >= '5';
        digits.resize(digits.size() - size_t(cut));
        if (isUp) RoundUp(digits);
        exponent += cut;
    } else if (exponent > 0) {
        digits.append(size_t(exponent), '0');
        exponent = 0;
    }
    size_t behind = size_t(-std::min(exponent, 0));
    while (behind > 0 && digits.back() == '0') {
        digits.pop_back();
        behind--;
    }
    // Fills up the digits before the point: a time part of 5 with two whole digits reads 05.
    digits.insert(0, behind + whole > digits.size() ? behind + whole - digits.size() : 0, '0');
    while (digits.size() > behind + whole && digits[0] == '0') digits.erase(0, 1);
    if (behind > 0) digits.insert(digits.size() - behind, 1, '.');
    // A value rounded down to nothing loses its sign: -0.4 without places is "0", not "-0".
    return (isNegative && digits.find_first_not_of("0.") != std::string::npos ? "-" : "") + digits;
}

// A float speaks for 7 digits; what lies behind them is no part of the amount.
std::string Written(float value, int places, size_t whole = 1) {
    if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value < 0 ? "-∞" : "∞";
    char text[32];
    const std::to_chars_result end = std::to_chars(text, text + sizeof text, std::fabs(value), std::chars_format::scientific, 6);
    int exponent = 0;
    const char* const e = std::find(text, end.ptr, 'e');
    // from_chars accepts a minus but no plus, so the plus of "e+06" is stepped over.
    std::from_chars(e + 1 + (e[1] == '+'), end.ptr, exponent);
    // Dropping the point makes a whole number of seven digits, a million times too large; the 6
    // taken from the exponent makes up for it.
    return Written(std::string(1, text[0]) + std::string(text + 2, size_t(e - text) - 2), exponent - 6, places, value < 0, whole);
}

int Places(int decimals) { return std::clamp(decimals, 0, 2); }

struct Split { int days, hours, minutes; float seconds; };

// Counts are cut towards zero, so the parts of a negative time are negative too. The clamp keeps
// the conversion to int in range.
Split SplitTime(float s) {
    const auto whole = [&](float unit) {
        const int count = std::isfinite(s) ? int(std::clamp(s / unit, -2e9f, 2e9f)) : 0;
        s -= float(count) * unit;
        return count;
    };
    // Each call takes its share out of s, so the largest unit has to go first: 3725 gives 0 days,
    // 1 hour, 2 minutes and leaves 5 seconds.
    const int days = whole(86400), hours = whole(3600), minutes = whole(60);
    return {days, hours, minutes, s};
}

std::string Two(int number) { return Written(std::to_string(std::abs(number)), 0, 0, number < 0, 2); }

// Parts that are zero are left out: 3605 seconds read 01小时05秒.
std::string ChineseParts(const Split& t) {
    std::string text;
    if (t.days != 0) text += Two(t.days) + "天";
    if (t.hours != 0) text += Two(t.hours) + "小时";
    if (t.minutes != 0) text += Two(t.minutes) + "分";
    return text;
}
}

std::string EngineExtension::ToNumString(float num, int decimals) {
    // Written this way round, the test also catches NaN. Negative floats land here as well and
    // stay in full: -1500 is "-1500".
    if (!(num >= 1000)) return Written(num, Places(decimals));
    size_t unit = 0;
    // Infinity would stay infinite under division, so it skips the loop and gets no unit.
    for (; num >= 1000 && unit < LastUnit && std::isfinite(num); unit++) num /= 1000;
    return Written(num, 2) + Unit(unit);
}

std::string EngineExtension::ToNumString(int value, int decimals) { return ToNumString(float(value), decimals); }

std::string EngineExtension::ToNumString(int64_t value, int) {
    // Negating as unsigned also works for the smallest int64_t, whose positive value does not fit
    // the signed type.
    const std::string digits = std::to_string(value < 0 ? 0 - uint64_t(value) : uint64_t(value));
    // 1234567 has seven digits, so the unit is 2 and the point moves six places: "1.23m".
    const size_t unit = (digits.size() - 1) / 3;
    return Written(digits, -3 * int(unit), 2, value < 0) + Unit(unit);
}

void EngineExtension::TellApart(std::string& nowText, float now, std::string& nextText, float next) {
    if (nowText != nextText || now == next) return;
    // Where both round to the same whole number, places are needed to see a difference: 5.2 and
    // 5.4 keep theirs, 1812 and 1814 do without.
    const int places = NumRound(now) == NumRound(next) ? 2 : 0;
    nowText = Written(now, places);
    nextText = Written(next, places);
}

std::string EngineExtension::ToPercentageString(float value, int decimals) {
    return Written(value * 100, decimals < 0 ? 2 : decimals) + "%";
}

std::string EngineExtension::ToTimeStr(float seconds, bool remainMS) {
    const Split t = SplitTime(seconds);
    std::string rest = Written(t.seconds, 0, remainMS ? 4 : 2);
    if (remainMS) rest.insert(rest.size() - 2, 1, ':');
    // Hours appear at zero too once there are days: exactly one day reads 01:00:00:00.
    return (t.days > 0 ? Two(t.days) + ":" : "") + (t.days > 0 || t.hours > 0 ? Two(t.hours) + ":" : "") + Two(t.minutes) + ":" + rest;
}

std::string EngineExtension::ToTimeStr(int seconds, bool remainMS) { return ToTimeStr(float(seconds), remainMS); }

std::string EngineExtension::ToTimeStrChinese(float seconds) {
    const Split t = SplitTime(seconds);
    // Seconds are cut, not rounded, and are written even at zero.
    return ChineseParts(t) + Two(int(t.seconds)) + "秒";
}

// Without showSec, anything under a minute gives an empty text.
std::string EngineExtension::ToTimeStrChinese(int seconds, bool showSec) {
    const Split t{seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, 0};
    return ChineseParts(t) + (showSec ? Two(seconds % 60) + "秒" : "");
}

// At 4 places 1.23456 is scaled to 12345.6, rounded to 12346 and scaled back to 1.2346.
float EngineExtension::NumRound(float value, int places) {
    const float scaled = value * std::pow(10.f, float(places));
    return std::nearbyint(scaled) * std::pow(0.1f, float(places));
}

int EngineExtension::NumRound(float value) {
    if (std::isnan(value)) return 0;
    const float rounded = std::nearbyint(value);
    // As a float INT_MAX becomes 2147483648, one more than an int holds, hence the test with >=
    // before the cast. Values out of range stop at the limits.
    return rounded >= float(INT_MAX) ? INT_MAX : rounded <= float(INT_MIN) ? INT_MIN : int(rounded);
}
