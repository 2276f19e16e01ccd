// All clocks of the game. A test sets and moves them by hand.
#pragma once

#include <cstdint>
#include <string>

struct DateTime {
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    bool operator==(const DateTime&) const = default;
    auto operator<=>(const DateTime&) const = default;
};

namespace Time {
float Delta();                                           // game seconds of this frame: 0 while the scale is 0
float RealDelta();                                       // real seconds of this frame
double Now();                                            // game seconds since the start
double RealNow();                                        // real seconds since the start
float Scale();
void SetScale(float scale);
int Frame();                                             // number of this frame
int TargetFrameRate();                                   // 90 at first
void SetTargetFrameRate(int rate);

// The calendar.
int64_t UtcSeconds();                                    // since 1970
DateTime Local();
int64_t SecondsOf(const DateTime& date);                 // since 1970, taken as if in UTC

// Called by the frame with the real seconds that passed.
void Advance(float realSeconds);
// From now on the calendar stands at this moment and moves only with the frames. Offset: local minus UTC.
void SetCalendar(int64_t utcSeconds, int localOffsetSeconds = 0);
}
