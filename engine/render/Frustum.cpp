/*
 * Takes the six clip planes out of a projection matrix and tests boxes against them. A box is
 * dropped only when it lies wholly behind one plane, so some just outside a corner still pass.
 */
#include "engine/render/Frustum.h"

Frustum::Frustum(const Mat4& toClip) {
    for (int i = 0; i < 6; i++) {
        const int row = i / 2;
        const float sign = i % 2 ? -1.f : 1.f;
        // Clip space keeps x within -w to w, so plane 0 is w + x >= 0 and plane 1 is w - x >= 0.
        const auto part = [&](int column) { return toClip.m[column * 4 + 3] + sign * toClip.m[column * 4 + row]; };
        const Vec3 normal{part(0), part(1), part(2)};
        const float length = std::max(normal.Length(), 1e-9f);
        planes[i] = {normal / length, part(3) / length};
    }
}

bool Frustum::Touches(const Box3& box) const {
    const Vec3 middle = box.Middle(), half = box.Size() * 0.5f;
    for (const Plane& plane : planes) {
        const float reach = std::abs(plane.normal.x) * half.x + std::abs(plane.normal.y) * half.y + std::abs(plane.normal.z) * half.z;
        if (Dot(plane.normal, middle) + plane.distance < -reach) return false;
    }
    return true;
}
