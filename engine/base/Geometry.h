// Boxes that grow, and smooth curves.
#pragma once

#include "engine/base/Maths.h"

#include <vector>

constexpr Box3 NoBox{{1e9f, 1e9f, 1e9f}, {-1e9f, -1e9f, -1e9f}};             // to begin with

constexpr void Grow(Box3& box, const Box3& around) {
    box.low = {std::min(box.low.x, around.low.x), std::min(box.low.y, around.low.y), std::min(box.low.z, around.low.z)};
    box.high = {std::max(box.high.x, around.high.x), std::max(box.high.y, around.high.y), std::max(box.high.z, around.high.z)};
}
constexpr void Grow(Box3& box, Vec3 around) { Grow(box, Box3{around, around}); }

// On its way from b to c; a lies before them, d after them.
constexpr Vec3 AlongCurve(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float t) {
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

// A line, or a closed outline, gets rounder each time.
inline std::vector<Vec2> CutCorners(std::vector<Vec2> line, int times, bool isClosed) {
    while (times-- > 0) {
        std::vector<Vec2> cut;
        if (!isClosed) cut.push_back(line.front());
        for (size_t i = 0; i + (isClosed ? 0 : 1) < line.size(); i++) {
            const Vec2 a = line[i], b = line[(i + 1) % line.size()];
            cut.push_back(Lerp(a, b, 0.25f));
            cut.push_back(Lerp(a, b, 0.75f));
        }
        if (!isClosed) cut.push_back(line.back());
        line = std::move(cut);
    }
    return line;
}
