/*
 * Holds the clocks in variables of this file. Advance moves them by one frame, and the other
 * functions read them or set the scale, frame rate and calendar. The calendar follows the machine
 * until SetCalendar ties it to the real clock of the game.
 */
#include "engine/time/Time.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <optional>

namespace {
float delta = 0, realDelta = 0, scale = 1;
double now = 0, realNow = 0;
int frame = 0, frameRate = 90;
struct Calendar { int64_t start; double realStart; int offset; };
std::optional<Calendar> calendar;                        // none: the machine's
}

float Time::Delta() { return delta; }
float Time::RealDelta() { return realDelta; }
double Time::Now() { return now; }
double Time::RealNow() { return realNow; }
float Time::Scale() { return scale; }
// Negative scales become 0, so that game time doesn't run backwards.
void Time::SetScale(float value) { scale = std::max(value, 0.f); }
int Time::Frame() { return frame; }
int Time::TargetFrameRate() { return frameRate; }
void Time::SetTargetFrameRate(int rate) { frameRate = rate; }

void Time::Advance(float realSeconds) {
    frame++;
    realDelta = realSeconds;
    // The scale is applied here alone: a change shows from the next frame on.
    delta = realSeconds * scale;
    realNow += realDelta;
    now += delta;
}

int64_t Time::UtcSeconds() {
    // Summed frames can end just short of a whole second, and the cast cuts off: 59.9999999 still
    // counts as 60.
    if (calendar) return calendar->start + int64_t(realNow - calendar->realStart + 1e-6);
    return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void Time::SetCalendar(int64_t utcSeconds, int localOffsetSeconds) { calendar = {utcSeconds, realNow, localOffsetSeconds}; }

int64_t Time::SecondsOf(const DateTime& d) {
    std::tm t{};
    t.tm_year = d.year - 1900, t.tm_mon = d.month - 1, t.tm_mday = d.day, t.tm_hour = d.hour, t.tm_min = d.minute, t.tm_sec = d.second;
    return timegm(&t);
}

DateTime Time::Local() {
    const std::time_t seconds = UtcSeconds() + (calendar ? calendar->offset : 0);
    std::tm t{};
    // With a set calendar the offset is already in seconds, so no time zone may be added again.
    calendar ? gmtime_r(&seconds, &t) : localtime_r(&seconds, &t);
    return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec};
}
