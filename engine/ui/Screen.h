// From pixels to the places of nodes and back.
#pragma once

#include "engine/ui/Rect.h"

// Points are pixels from the lower left. What finds a place may fail: a canvas in the world can be seen from its edge.
namespace Screen {
constexpr Vec2 Reference{1080, 2340}, WideReference{2340, 1800};             // the units that any window has at least
bool IsWide();                                           // wider than high, as on a desktop: then a screen has its stage beside its sheet
float UnitScale();                                       // pixels a unit: the most that leaves room for those units, times the scale set
void SetUnitScale(float scale);
void FitRoots();                                         // gives the roots of the screens the size of the window

bool ToLocal(const Node& rect, Vec2 screenPoint, Vec2& local);
bool ToWorldOnRect(const Node& rect, Vec2 screenPoint, Vec3& world);
Vec2 FromWorld(const Node& rect);                        // where a node of a screen or of a world canvas stands
Vec2 FromWorld(const Node& rect, Vec3 point);            // a point of the space that this node lies in
bool Contains(const Node& rect, Vec2 screenPoint);
}
