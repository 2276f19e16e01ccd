// The triangles of a solid, and the distance to it.
#pragma once

#include "engine/render/ModelText.h"

struct Corner { Vec3 point, normal, hull; };             // hull: the normal smoothed over hard edges, for the outline

// Both in the model's space, from its feet. Three corners are a triangle; Cross(b - a, c - a) points outwards.
class SolidShape {
public:
    explicit SolidShape(const Solid& solid);
    std::vector<Corner> corners;
    float Distance(Vec3 point) const;                    // negative inside; near enough for soft shades
    const Box3& Bounds() const { return bounds; }

private:
    void Turn(std::vector<Vec2> profile, bool isClosed, int sides, float crease);
    void RoundBox(float bevel);
    void Plate(std::vector<Vec2> outline, float depth, float width);
    void Add(const Corner& a, const Corner& b, const Corner& c);
    void Add(const Corner& a, const Corner& b, const Corner& c, const Corner& d);

    Solid::Shape shape;
    Vec3 size;
    float bevel = 0;
    std::vector<Vec2> section;                           // of a plate its outline, of a turned body half of its cut
    Affine toLocal;
    Box3 bounds;
};
