/*
 * Maps a share of time to a share of the way, and evaluates curves through keys. Eased picks the
 * formula: In holds the ways in, while Out and InOut derive others from them by mirroring and
 * halving. Curves come in through ReadValue, which keeps written tangents or lets Through compute
 * them, and At blends the two keys around a time. Through divides by the time between keys, so
 * neighbours must differ in time.
 */
#include "engine/time/Ease.h"

#include "engine/object/Value.h"

#include <cmath>
#include <numbers>

static float In(Ease ease, float t, float overshoot) {
    switch (ease) {
    case Ease::InQuad: return t * t;
    case Ease::InQuart: return t * t * t * t;
    case Ease::InQuint: return t * t * t * t * t;
    case Ease::InSine: return 1 - std::cos(t * std::numbers::pi_v<float> / 2);
    // Below zero until t = overshoot / (overshoot + 1): with 1.70158 that is about 0.63, and the
    // lowest point is about -0.1.
    case Ease::InBack: return t * t * ((overshoot + 1) * t - overshoot);
    default: return t;
    }
}

// The way out is the way in, turned around; both ways are one after the other, each at half size.
static float Out(Ease in, float t, float overshoot) { return 1 - In(in, 1 - t, overshoot); }
static float InOut(Ease in, float t, float overshoot) {
    return t < 0.5f ? In(in, 2 * t, overshoot) / 2 : 0.5f + Out(in, 2 * t - 1, overshoot) / 2;
}

float Eased(Ease ease, float t, float overshoot) {
    constexpr float bothWays = 1.525f;                   // keeps the overshoot of half a movement as visible as that of a whole one
    switch (ease) {
    case Ease::Default: return Eased(DefaultEase, t, overshoot);
    case Ease::OutQuad: return t * (2 - t);
    case Ease::InOutQuad: return InOut(Ease::InQuad, t, 0);
    case Ease::OutQuart: return Out(Ease::InQuart, t, 0);
    case Ease::InOutQuart: return InOut(Ease::InQuart, t, 0);
    case Ease::OutQuint: return Out(Ease::InQuint, t, 0);
    case Ease::InOutQuint: return InOut(Ease::InQuint, t, 0);
    case Ease::OutSine: return std::sin(t * std::numbers::pi_v<float> / 2);
    case Ease::InOutSine: return (1 - std::cos(t * std::numbers::pi_v<float>)) / 2;
    case Ease::OutBack: return Out(Ease::InBack, t, overshoot);
    case Ease::InOutBack: return InOut(Ease::InBack, t, overshoot * bothWays);
    default: return In(ease, t, overshoot);
    }
}

// ---------------------------------------------------------------------------------------------------- curves

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    // Negated so that a NaN time ends here too, with the first value.
    if (!(time > keys.front().time)) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    // At least two keys are left here, and the last one lies after time, so the search ends inside
    // the list.
    size_t next = 1;
    while (keys[next].time <= time) next++;
    const CurveKey &a = keys[next - 1], &b = keys[next];
    const float span = b.time - a.time, t = (time - a.time) / span, u = 1 - t;
    // Tangents are value per time, hence the factor span. From (0, 0) to (2, 1) with level
    // tangents, time 1 gives 0.5; with b.in = 1 it gives 0.25.
    return (1 + 2 * t) * u * u * a.value + t * u * u * span * a.out + t * t * (3 - 2 * t) * b.value - t * t * u * span * b.in;
}

// Level at peaks and at both ends, so that the curve never goes past the given values.
Curve Curve::Through(std::vector<CurveKey> points) {
    for (size_t i = 1; i + 1 < points.size(); i++) {
        const CurveKey &before = points[i - 1], &after = points[i + 1];
        CurveKey& key = points[i];
        const float rise = (key.value - before.value) / (key.time - before.time);
        const float fall = (after.value - key.value) / (after.time - key.time);
        const float least = std::min(std::abs(rise), std::abs(fall));
        // Slopes of opposite sign, or a level one, give tangent 0. Otherwise it is the mean slope,
        // but at most three times the flatter one, or the curve could overshoot: slopes 1 and 9
        // give 3, not 5.
        key.in = key.out = rise * fall > 0 ? std::copysign(std::min(std::abs(rise + fall) / 2, 3 * least), rise) : 0;
    }
    return {std::move(points)};
}

// [(time, value), ...] goes smoothly through the points; [(time, value, in, out), ...] gives the tangents too.
void ReadValue(const Value& value, Curve& out, TemplateScope&) {
    std::vector<CurveKey> keys;
    bool hasTangents = false;
    for (const Value& entry : value.Entries()) {
        const std::vector<Value> numbers = entry.Entries();
        if (numbers.size() != 2 && numbers.size() != 4) entry.Fail("a key is (time, value) or (time, value, in, out)");
        CurveKey& key = keys.emplace_back(CurveKey{float(numbers[0].Number()), float(numbers[1].Number())});
        if (keys.size() > 1 && key.time <= keys[keys.size() - 2].time) entry.Fail("the keys of a curve go forward in time");
        if (numbers.size() == 4) {
            key.in = float(numbers[2].Number());
            key.out = float(numbers[3].Number());
            hasTangents = true;
        }
    }
    // One entry of four numbers makes the whole list count as having tangents; pairs in it then
    // stay level at their keys.
    out = hasTangents ? Curve{std::move(keys)} : Curve::Through(std::move(keys));
}
