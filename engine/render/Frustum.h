// The space that a projection shows.
#pragma once

#include "engine/base/Maths.h"

#include <array>

struct Frustum {
    struct Plane { Vec3 normal; float distance; };       // inside where the dot product is above -distance
    std::array<Plane, 6> planes;                         // left, right, bottom, top, near, far

    explicit Frustum(const Mat4& toClip);
    bool Touches(const Box3& box) const;
};
