/*
 * Finds the colliders near a place and decides by plain geometry whether a point lies in a
 * rectangle, fan, triangle or polygon. The sphere query is the wide catch, and the finer tests
 * then judge single points. A fan is made of two triangles, and a triangle is judged by comparing
 * areas. Triangles and polygons use x and z alone, so height plays no part there.
 */
#include "game/core/AreaShapes.h"

#include "engine/base/Geometry.h"
#include "engine/base/Log.h"
#include "engine/render/Particles.h"

std::vector<Collider*> EngineExtension::CollidersInSphere(Vec3 centre, float radius) {
    std::vector<Collider*> found(64);
    for (;;) {
        const size_t count = size_t(Physics::OverlapSphere(centre, radius, Physics::AllLayers, true, found));
        // A full buffer may have cut the result short, so only a count below its size is taken as
        // complete. Otherwise 64 places become 128 and the query runs again.
        if (count < found.size()) {
            found.resize(count);
            return found;
        }
        found.resize(found.size() * 2);
    }
}

bool EngineExtension::IsInRect(Vec3 point, Vec3 startPos, Vec3 endPos, float width) {
    const Quat frame = Quat::Look(endPos - startPos);
    const Vec3 away = point - startPos;
    const float ahead = Dot(away, frame * Vec3::Forward());
    return ahead >= 0 && ahead <= Distance(startPos, endPos) && std::fabs(Dot(away, frame * Vec3::Right())) <= width / 2;
}

bool EngineExtension::IsInFan(Vec3 point, Vec3 startPos, Vec3 endPos, float angle) {
    // For an angle of 90 the edges lie 45 degrees to either side of the middle line, which both
    // triangles share.
    const auto edge = [&](float degrees) { return startPos + Quat::AboutAxis(Vec3::Up(), degrees) * (endPos - startPos); };
    return IsINTriangle(point, edge(-angle / 2), endPos, startPos) || IsINTriangle(point, edge(angle / 2), endPos, startPos);
}

float EngineExtension::TriangleArea(float v0x, float v0y, float v1x, float v1y, float v2x, float v2y) {
    return std::fabs(v0x * v1y + v1x * v2y + v2x * v0y - v0y * v1x - v1y * v2x - v0x * v2y) / 2;
}

bool EngineExtension::IsINTriangle(Vec3 point, Vec3 a, Vec3 b, Vec3 c) {
    const auto area = [](Vec3 p, Vec3 q, Vec3 r) { return TriangleArea(p.x, p.z, q.x, q.z, r.x, r.z); };
    // A point inside splits the triangle into three parts whose areas add up to the whole; from
    // outside the sum is larger. The tolerance takes up rounding.
    return std::fabs(area(a, b, c) - (area(point, b, c) + area(a, point, c) + area(a, b, point))) <= 0.01f;
}

bool EngineExtension::IsInArea(Vec3 p, const std::vector<Vec3>& corners) {
    bool isInside = false;
    for (size_t i = 0; i < corners.size(); i++) {
        const Vec3 corner = corners[i], previous = corners[(i + corners.size() - 1) % corners.size()];
        // Each edge crossed on the way towards greater x flips the answer, and an odd number means
        // inside. The first test passes only if the two z differ, which also keeps the divisor
        // from being 0.
        if ((p.z < previous.z) != (p.z < corner.z) && p.x - corner.x < (p.z - corner.z) * (previous.x - corner.x) / (previous.z - corner.z))
            isInside = !isInside;
    }
    return isInside;
}

Vec3 EngineExtension::GetVerticalPointOfLine(Vec3 point, Vec3 a, Vec3 b) {
    const Vec3 along = (b - a).Flat();
    const float length = along.LengthSquared();
    // length is already squared, so no root is needed. From a = (0,0,0) to b = (4,0,0), the point
    // (1,0,3) gives 4 / 16 and a foot at x = 1. If a and b coincide on the ground, the foot is a.
    const Vec3 foot = a + along * (length > 0 ? Dot(point - a, along) / length : 0);
    return {foot.x, point.y, foot.z};
}

Vec3 EngineExtension::GetCenter(const std::vector<Vec3>& points) {
    Vec3 sum;
    for (const Vec3 point : points) sum += point;
    // The height is that of the first point, not a mean; an empty list makes at(0) throw.
    return {sum.x / float(points.size()), points.at(0).y, sum.z / float(points.size())};
}

Vec3 EngineExtension::GetGroundPos(Vec3 point, int groundLayer) {
    RayHit hit;
    // The ray starts 10000 above the point and reaches 10000 below it. Without a hit the point
    // comes back unchanged.
    const bool isThere = Physics::Raycast({point.x, point.y + 10000, point.z}, Vec3::Up() * -1, 20000, Layers::Bit(groundLayer), true, hit);
    return isThere ? Vec3{point.x, hit.point.y + 0.03f, point.z} : point;
}

void EngineExtension::SetMinimumBoxSize(BoxCollider& box, bool includeInactive) {
    const std::vector<Renderer*> shown = box.GetNode().GetAllInChildren<Renderer>(includeInactive);
    if (shown.empty()) return Log::Warning("No renderers found in children: " + box.GetNode().name);
    Box3 all = shown[0]->Bounds();
    for (const Renderer* const each : shown) if (!each->Type().Is(ParticleSystem::StaticType())) Grow(all, each->Bounds());
    box.SetCentre(box.GetNode().ToLocal(all.Middle()));
    box.SetSize(all.Size());
}
