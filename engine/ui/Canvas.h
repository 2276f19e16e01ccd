// What orders, hides and lets through the things of a screen.
#pragma once

#include "engine/object/Node.h"
#include "engine/ui/Rect.h"

class Camera;

// Its node and what lies below is drawn as one piece, in the order of layer, order, tree. In the world, a canvas without a
// canvas above it stands where its node stands, one unit being 6 mm, below all screens.
class Canvas : public Component {
    COMPONENT(Canvas, Component, order, sortingLayer, takesTouches)
public:
    int order = 0;                                       // nested: above the canvas it lies in
    std::string sortingLayer;                            // empty, or "Effect" above everything else
    bool takesTouches = true;                            // for itself; nested canvases answer for themselves

    bool isScreen = false;                               // the root of the screens
    bool overridesSorting = false;                       // its order counts from 0, not from the canvas above
    Canvas& RootCanvas() const;
    static Canvas* Of(const Node& node);                 // the nearest at or above it
    int TotalOrder() const;
};

class CanvasGroup : public Component {
    COMPONENT(CanvasGroup, Component, alpha, interactable, blocksTouches)
public:
    float alpha = 1;                                     // multiplied down the tree
    bool interactable = true, blocksTouches = true;
};

// Cuts off what lies outside its node, to the eye and to touches.
class Mask : public Component { COMPONENT(Mask, Component) };

class Layout {
public:
    static void RebuildNow(Node& node);                  // this one and everything below it
    static void UpdateAll();                             // what has changed, as before each drawing
};

namespace Screen {
constexpr Vec2 Reference{1080, 2340};
float UnitScale();                                       // pixels a unit: min(width / 1080, height / 2340) x the scale set
void SetUnitScale(float scale);
// Each may fail. Screen points are pixels from the lower left.
bool ToLocal(const Node& rect, Vec2 screenPoint, Vec2& local);
bool ToWorldOnRect(const Node& rect, Vec2 screenPoint, Vec3& world);
Vec2 FromWorld(const Node& rect);                        // where a node of a screen or of a world canvas stands
bool Contains(const Node& rect, Vec2 screenPoint);
}

// Told each frame before drawing, also when nothing is drawn.
Listeners<>& CanvasesWillDraw();
