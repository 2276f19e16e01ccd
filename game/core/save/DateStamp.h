// Moments as saves keep them: 100 nanoseconds since the year 1 in UTC, the top bit marking that they are shown in local time.
#pragma once

#include <cstdint>

namespace DateStamp {
constexpr int64_t PerSecond = 10'000'000;
constexpr int64_t SecondsTo1970 = 62'135'596'800;

constexpr int64_t FromUtc(int64_t secondsSince1970) {
    return int64_t(uint64_t((secondsSince1970 + SecondsTo1970) * PerSecond) | uint64_t(1) << 63);
}
constexpr int64_t ToUtc(int64_t stamp) { return (stamp & 0x3FFF'FFFF'FFFF'FFFF) / PerSecond - SecondsTo1970; }
}
