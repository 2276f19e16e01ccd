/*
 * Remembers where its node has been as a row of ageing points, each with half the ribbon's width
 * as a vector, and gives the box around them.
 */
#include "engine/base/Geometry.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"

COMPONENT_TYPE(TrailRenderer)

void TrailRenderer::Clear() { points.clear(); }

void TrailRenderer::OnFrameEnd() {
    const float step = Time::Delta();
    for (Point& each : points) each.age += step;
    std::erase_if(points, [&](const Point& each) { return each.age >= seconds; });
    // Ageing comes first, so a trail that no longer emits still runs out.
    if (!isEmitting || step <= 0) return;
    const Affine& pose = GetNode().World();
    const Vec3 side = pose.y.Normalised() * (width / 2); // the ribbon stands along the node's up: the length of a blade
    constexpr float near = 0.02f;
    // The newest point moves along with the node until it is 0.02 from the one before, so slow
    // movement does not pile up points.
    if (points.size() > 1 && Distance(points[points.size() - 2].at, pose.at) < near) points.pop_back();
    points.push_back({pose.at, side, 0});
}

Box3 TrailRenderer::Bounds() const {
    Box3 box{GetNode().Position(), GetNode().Position()};
    for (const Point& each : points) Grow(box, each.at);
    return {box.low - Vec3::One() * width, box.high + Vec3::One() * width};
}
Box3 TrailRenderer::LocalBounds() const { return Placed(Bounds(), GetNode().World().Inverse()); }
