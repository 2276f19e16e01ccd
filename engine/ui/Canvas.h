// What orders, hides and lets through the things of a screen.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"
#include "engine/ui/Rect.h"

enum class SortingLayer { Default, Effect };             // Effect: above everything else
DESCRIBE_ENUM(SortingLayer, Default, Effect)

// Its node and what lies below is drawn as one piece, in the order of layer, order, tree. In the world, a canvas without a
// canvas above it stands where its node stands, one unit being 6 mm, below all screens. Unless its node is turned it leans back
// towards the camera; with an order below 0 it lies on the ground.
class Canvas : public Component {
    COMPONENT(Canvas, Component, order, sortingLayer, takesTouches, isScreen, overridesSorting)
public:
    int order = 0;                                       // nested: above the canvas it lies in
    SortingLayer sortingLayer = SortingLayer::Default;
    bool takesTouches = true;                            // for itself; nested canvases answer for themselves

    bool isScreen = false;                               // the root of the screens
    bool overridesSorting = false;                       // its order counts from 0, not from the canvas above
    // A root for screens, as large as the window.
    static Node& MakeScreen(std::string_view name);
    Canvas& RootCanvas() const;
    static Canvas* Of(const Node& node);                 // the nearest at or above it
    static const std::vector<Canvas*>& All();            // that are running
    int TotalOrder() const;
    bool IsInWorld() const { return !RootCanvas().isScreen; }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
};

class CanvasGroup : public Component {
    COMPONENT(CanvasGroup, Component, alpha, interactable, blocksTouches)
public:
    float alpha = 1;                                     // multiplied down the tree
    bool interactable = true, blocksTouches = true;
    static void FollowChanges();                         // once a frame: tells the controls below that were switched on or off
    void OnEnable() override;
    void OnDisable() override;

private:
    bool wasInteractable = true;
};

// Cuts off what lies outside its node, to the eye and to touches.
class Mask : public Component { COMPONENT(Mask, Component) };

// Told each frame before drawing, also when nothing is drawn.
Listeners<>& CanvasesWillDraw();
