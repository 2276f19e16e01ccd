/*
 * Draws flat combat shapes out of DebugDraw lines and circles. Shapes lie in the XZ plane at the
 * height of their centre, and sizes of zero or less draw nothing.
 */
#include "game/combat/CombatDebugDraw.h"

#include "engine/render/Render.h"

#include <utility>

constexpr int SectorSegments = 24;

Vec3 CombatDebugDraw::GetCirclePoint(Vec3 centre, float radius, float angle) {
    return centre + Vec3{std::cos(angle * DegreesToRadians), 0, std::sin(angle * DegreesToRadians)} * radius;
}

void CombatDebugDraw::DrawCircleXZ(Vec3 centre, float radius, Colour colour) {
    if (radius > 0) DebugDraw::Circle(centre, radius, colour);
}

void CombatDebugDraw::DrawSectorXZ(Vec3 centre, Vec3 forward, float radius, float angle, Colour colour) {
    if (radius <= 0 || angle <= 0) return;
    // A forward that is almost vertical has no usable flat direction, and normalising it would be
    // meaningless, so the world's forward stands in.
    const Vec3 ahead = forward.Flat().LengthSquared() > 1e-4f ? forward.Flat().Normalised() : Vec3::Forward();
    Vec3 last = centre;
    for (int i = 0; i <= SectorSegments; i++) {
        // The sector is centred on ahead: an angle of 90 runs from -45 to 45 in 24 steps of 3.75.
        // As last starts at the centre, the first line is the sector's edge.
        const Vec3 next = centre + Quat::AboutAxis(Vec3::Up(), angle * (float(i) / SectorSegments - 0.5f)) * ahead * radius;
        DebugDraw::Line(std::exchange(last, next), next, colour);
    }
    DebugDraw::Line(last, centre, colour);
}

void CombatDebugDraw::DrawPath(const std::vector<Vec3>& points, Colour colour) {
    for (size_t i = 1; i < points.size(); i++) {
        DebugDraw::Line(points[i - 1], points[i], colour);
        DebugDraw::Circle(points[i], 0.08f, colour);
    }
}

void CombatDebugDraw::DrawDirection(Vec3 centre, Vec3 forward, float length, Colour colour) {
    if (length > 0 && forward.Flat().LengthSquared() > 1e-4f)
        DebugDraw::Line(centre, centre + forward.Flat().Normalised() * length, colour);
}
