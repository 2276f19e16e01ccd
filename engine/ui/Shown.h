// What screens and the canvases in the world hold at this moment, in the order in which it is drawn.
#pragma once

#include "engine/base/Maths.h"

#include <vector>

class Canvas;
class Node;

struct Shown {
    enum Layer { Ground, World, Screens, Effects };      // what lies on the ground, stands in the world, and is on screens

    Node* node;
    const Canvas* canvas;                                // the nearest
    float alpha;                                         // of all groups above
    bool takesTouches;
    Rect2 mask;                                          // pixels from the lower left
    Layer layer;
    int order;
    float nearness;                                      // in the world

    static constexpr Rect2 NoMask{-1e9f, -1e9f, 2e9f, 2e9f};
    static const std::vector<Shown>& Collect();          // valid until the next call; later ones lie in front
};
