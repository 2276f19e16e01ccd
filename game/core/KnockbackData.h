// How far and how high a hit throws its victim, in metres.
#pragma once

struct KnockbackData {
    float Distance = 0, Height = 0;

    constexpr KnockbackData() = default;
    constexpr KnockbackData(float distance, float height) : Distance(distance > 0 ? distance : 0), Height(height > 0 ? height : 0) {}
    constexpr bool IsActive() const { return Distance > 0 || Height > 0; }
    constexpr bool operator==(const KnockbackData&) const = default;
};
