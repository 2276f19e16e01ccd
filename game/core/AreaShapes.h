// Who stands inside a shape, and the geometry on the ground behind it.
#pragma once

#include "engine/physics/Physics.h"

namespace EngineExtension {
std::vector<Collider*> CollidersInSphere(Vec3 centre, float radius);
bool IsInRect(Vec3 point, Vec3 startPos, Vec3 endPos, float width);          // at any height
bool IsInFan(Vec3 point, Vec3 startPos, Vec3 endPos, float angle);           // the round edge is cut straight

bool IsINTriangle(Vec3 point, Vec3 a, Vec3 b, Vec3 c);                       // its edges belong to it
float TriangleArea(float v0x, float v0y, float v1x, float v1y, float v2x, float v2y);
bool IsInArea(Vec3 point, const std::vector<Vec3>& corners);
Vec3 GetVerticalPointOfLine(Vec3 point, Vec3 a, Vec3 b);                     // its foot on the line
Vec3 GetCenter(const std::vector<Vec3>& points);
Vec3 GetGroundPos(Vec3 point, int groundLayer);                              // onto the ground above or below it
void SetMinimumBoxSize(BoxCollider& box, bool includeInactive);              // around everything that is drawn there

// One entry for each collider: who has several is there several times.
template <class T, class Test>
std::vector<T*> ComponentsOf(const std::vector<Collider*>& colliders, Test isInside) {
    std::vector<T*> found;
    for (const Collider* const collider : colliders) {
        T* const each = collider->GetNode().Get<T>();
        if (each && isInside(each->GetNode().Position())) found.push_back(each);
    }
    return found;
}
template <class T> std::vector<T*> CheckInSphere(Vec3 startPos, float diameter) {
    return ComponentsOf<T>(CollidersInSphere(startPos, diameter / 2), [](Vec3) { return true; });
}
template <class T> std::vector<T*> CheckInRect(Vec3 startPos, Vec3 endPos, float width) {
    const float reach = std::sqrt(width * width / 4 + (endPos - startPos).LengthSquared());
    const auto isInside = [&](Vec3 point) { return IsInRect(point, startPos, endPos, width); };
    return ComponentsOf<T>(CollidersInSphere((startPos + endPos) / 2, reach), isInside);
}
template <class T> std::vector<T*> CheckInTriangle(Vec3 startPos, Vec3 endPos, float angle) {
    const auto isInside = [&](Vec3 point) { return IsInFan(point, startPos, endPos, angle); };
    return ComponentsOf<T>(CollidersInSphere(startPos, Distance(startPos, endPos)), isInside);
}
}
