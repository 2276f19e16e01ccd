// Shapes of a fight, shown for a frame while developing.
#pragma once

#include "engine/base/Maths.h"

#include <vector>

namespace CombatDebugDraw {
Vec3 GetCirclePoint(Vec3 centre, float radius, float angle);                 // degrees from the east, against the clock
void DrawCircleXZ(Vec3 centre, float radius, Colour colour);
void DrawSectorXZ(Vec3 centre, Vec3 forward, float radius, float angle, Colour colour);
void DrawPath(const std::vector<Vec3>& points, Colour colour);
void DrawDirection(Vec3 centre, Vec3 forward, float length, Colour colour);
}
