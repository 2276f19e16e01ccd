// Shapes on the ground, and who stands in them. Heights don't count.
#pragma once

#include "engine/base/Describe.h"
#include "engine/base/Maths.h"

enum class AttackRangeShapeType : int { Point, Circle, Sector, Rectangle, Line };
DESCRIBE_ENUM(AttackRangeShapeType, Point, Circle, Sector, Rectangle, Line)

struct AttackRangeQuery {                                // metres and degrees; only its own shape's sizes are set
    AttackRangeShapeType ShapeType = AttackRangeShapeType::Point;
    Vec3 Origin, Forward;                                // a rectangle or line begins at the origin
    bool IncludeTargetRadius = false;                    // who touches it with his body is in it
    float Radius = 0, SectorRadius = 0, SectorAngle = 0, Width = 0, Length = 0, LineLength = 0, LineWidth = 0;
};

struct AttackRangeTarget {
    Vec3 Position;
    float Radius = 0;                                    // of its body
};

namespace AttackRangeUtility {
AttackRangeQuery Circle(Vec3 origin, float radius, bool includeTargetRadius);
AttackRangeQuery Sector(Vec3 origin, Vec3 forward, float radius, float angle, bool includeTargetRadius);
AttackRangeQuery Rectangle(Vec3 origin, Vec3 forward, float length, float width, bool includeTargetRadius);
AttackRangeQuery Line(Vec3 origin, Vec3 forward, float length, float width, bool includeTargetRadius);

bool Contains(const AttackRangeQuery& query, const AttackRangeTarget& target);
// The same for a place counted from the origin.
bool ContainsCircle(Vec3 offset, float rangeRadius, float targetRadius);
bool ContainsSector(Vec3 offset, Vec3 forward, float rangeRadius, float angle, float targetRadius);
bool ContainsForwardBox(Vec3 offset, Vec3 forward, float length, float width, float targetRadius);

Vec3 NormalizeForward(Vec3 forward);                     // level and one metre long; north without a direction
// x goes to the right of `forward`, y along it.
Vec3 ToWorldOffset(Vec2 offset, Vec3 forward);
}
