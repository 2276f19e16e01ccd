// Finds the sizes and places that hang on others: of children in rows, columns and grids, of nodes as large as their content.
//
// It runs from above: a node that knows its size places everything under it. Only what is marked, or got another size, is visited.
#pragma once

#include "engine/ui/Rect.h"

class Slider;

class Layout {
public:
    static void RebuildNow(Node& node);                  // this one and everything below it; its children's scales count from now on
    static void UpdateAll();                             // what has changed, as before each drawing

private:
    static void Arrange(Node& node);
    static void ArrangeGroup(const Node& node, Vec2 room);
    static void FitToContent(Node& node);
    static void PlaceKnob(const Slider& slider);
    static void Put(Node& node, Vec2 position, Vec2 sizeDelta);
};
