// How a movement is spread over its time. Plain functions: 0 to 1 in, 0 to 1 out (`Back` goes past both ends).
#pragma once

#include <vector>

enum class Ease { Default, Linear, InQuad, OutQuad, InOutQuad, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint,
                  InSine, OutSine, InOutSine, InBack, OutBack, InOutBack };

constexpr Ease DefaultEase = Ease::OutQuad;
constexpr float DefaultOvershoot = 1.70158f;

float Eased(Ease ease, float t, float overshoot = DefaultOvershoot);

// A curve through keys with tangents, cubic between them; before the first and after the last key it stays level.
struct CurveKey { float time = 0, value = 0, in = 0, out = 0; };

struct Curve {
    std::vector<CurveKey> keys;

    float At(float time) const;
    float Length() const { return keys.empty() ? 0 : keys.back().time; }
    // Smooth through the given points, as templates write them: [(0, 0), (0.3, 1)].
    static Curve Through(std::vector<CurveKey> points);
};

struct Value;
struct TemplateScope;
void ReadValue(const Value& value, Curve& out, TemplateScope& scope);
