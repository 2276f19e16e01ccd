/*
 * Builds range queries and tests whether a target stands in them. The builders raise negative
 * sizes to zero and level the direction. Contains then takes the target's flat offset from the
 * origin and hands it to the test for the query's shape. Those tests clamp the sizes and level the
 * direction again, so they also take raw values when called directly.
 */
#include "game/combat/AttackRangeUtility.h"

namespace {
// Compared with squared lengths, so a direction or offset of up to 0.001 counts as none.
constexpr float MinSqrMagnitude = 0.000001f;

AttackRangeQuery Shape(AttackRangeShapeType type, Vec3 origin, Vec3 forward, bool includeTargetRadius) {
    AttackRangeQuery query;
    query.ShapeType = type;
    query.Origin = origin;
    query.Forward = forward;
    query.IncludeTargetRadius = includeTargetRadius;
    return query;
}
}

Vec3 AttackRangeUtility::NormalizeForward(Vec3 forward) {
    const Vec3 flat = forward.Flat();
    // Without the fallback, a zero or vertical direction would be divided by a length of almost
    // zero.
    return flat.LengthSquared() <= MinSqrMagnitude ? Vec3::Forward() : flat / flat.Length();
}

Vec3 AttackRangeUtility::ToWorldOffset(Vec2 offset, Vec3 forward) {
    // With forward (0, 0, 1), right is (1, 0, 0), and the offset (2, 3) becomes (2, 0, 3).
    const Vec3 along = NormalizeForward(forward), right{along.z, 0, -along.x};
    return along * offset.y + right * offset.x;
}

AttackRangeQuery AttackRangeUtility::Circle(Vec3 origin, float radius, bool includeTargetRadius) {
    AttackRangeQuery query = Shape(AttackRangeShapeType::Circle, origin, {}, includeTargetRadius);
    query.Radius = std::max(0.f, radius);
    return query;
}

AttackRangeQuery AttackRangeUtility::Sector(Vec3 origin, Vec3 forward, float radius, float angle, bool includeTargetRadius) {
    AttackRangeQuery query = Shape(AttackRangeShapeType::Sector, origin, NormalizeForward(forward), includeTargetRadius);
    query.SectorRadius = std::max(0.f, radius);
    query.SectorAngle = std::clamp(angle, 0.f, 360.f);
    return query;
}

AttackRangeQuery AttackRangeUtility::Rectangle(Vec3 origin, Vec3 forward, float length, float width, bool includeTargetRadius) {
    AttackRangeQuery query = Shape(AttackRangeShapeType::Rectangle, origin, NormalizeForward(forward), includeTargetRadius);
    query.Length = std::max(0.f, length);
    query.Width = std::max(0.f, width);
    return query;
}

AttackRangeQuery AttackRangeUtility::Line(Vec3 origin, Vec3 forward, float length, float width, bool includeTargetRadius) {
    AttackRangeQuery query = Shape(AttackRangeShapeType::Line, origin, NormalizeForward(forward), includeTargetRadius);
    query.LineLength = std::max(0.f, length);
    query.LineWidth = std::max(0.f, width);
    return query;
}

bool AttackRangeUtility::Contains(const AttackRangeQuery& query, const AttackRangeTarget& target) {
    // A negative body radius counts as zero, so it can't shrink the shape.
    const float radius = query.IncludeTargetRadius ? std::max(0.f, target.Radius) : 0;
    const Vec3 offset = (target.Position - query.Origin).Flat();
    switch (query.ShapeType) {
    case AttackRangeShapeType::Point: return ContainsCircle(offset, 0, radius);
    case AttackRangeShapeType::Circle: return ContainsCircle(offset, query.Radius, radius);
    case AttackRangeShapeType::Sector: return ContainsSector(offset, query.Forward, query.SectorRadius, query.SectorAngle, radius);
    case AttackRangeShapeType::Rectangle: return ContainsForwardBox(offset, query.Forward, query.Length, query.Width, radius);
    case AttackRangeShapeType::Line: return ContainsForwardBox(offset, query.Forward, query.LineLength, query.LineWidth, radius);
    }
    return false;
}

bool AttackRangeUtility::ContainsCircle(Vec3 offset, float rangeRadius, float targetRadius) {
    return offset.Length() <= std::max(0.f, rangeRadius) + targetRadius;
}

bool AttackRangeUtility::ContainsSector(Vec3 offset, Vec3 forward, float rangeRadius, float angle, float targetRadius) {
    if (!ContainsCircle(offset, rangeRadius, targetRadius)) return false;
    // On the origin there is no direction to measure an angle from, so such a target is inside
    // even a sector of 0 degrees.
    if (angle >= 360 || offset.LengthSquared() <= MinSqrMagnitude) return true;
    // Half the angle lies on each side: a sector of 90 degrees holds what is up to 45 off. The
    // body radius lengthens the reach but doesn't widen the angle.
    return AngleBetween(NormalizeForward(forward), offset) <= std::clamp(angle, 0.f, 360.f) / 2;
}

bool AttackRangeUtility::ContainsForwardBox(Vec3 offset, Vec3 forward, float length, float width, float targetRadius) {
    const Vec3 along = NormalizeForward(forward);
    // aside is the distance from the middle line. With along (0, 0, 1), the offset (2, 0, 5) gives
    // ahead 5 and aside 2, which a box 6 long and 4 wide just holds.
    const float ahead = Dot(offset, along), aside = std::abs(offset.x * along.z - offset.z * along.x);
    return ahead >= -targetRadius && ahead <= std::max(0.f, length) + targetRadius && aside <= std::max(0.f, width) / 2 + targetRadius;
}
