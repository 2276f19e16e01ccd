// A model as content/models has it: solids on nodes. content/FORMATS.md describes the text.
#pragma once

#include "engine/base/Maths.h"

#include <string>
#include <string_view>
#include <vector>

struct ModelNode {
    std::string name;
    int parent;                                          // -1 for the first one
    Vec3 place, rest;                                    // from the parent, and from the model's feet
};

// Where a colour comes from: "#3D84FF", or a name of the model, its grade ("g.a"), the land it stands in or the palette.
struct ModelColour { std::string name, value, where; };

struct Solid {
    enum class Shape { Box, Ball, Capsule, Cylinder, Cone, Lathe, Plate };
    Shape shape = Shape::Box;
    Vec3 size{1, 1, 1};
    Affine pose;                                         // from the model's feet
    int node = 0, colour = 0, foot = 0;                  // the colour at its top and at its foot
    float bevel = -1, edge = -1, taper = 1, gloss = 0, glow = 0;
    int sides = 0, smooth = 0, fromGrade = 0;
    bool isFlat = false, hasLine = true;
    std::vector<Vec2> outline;
};

struct ModelText {
    std::vector<ModelNode> nodes;
    std::vector<ModelColour> colours;
    std::vector<Solid> solids;
    float creases = 1;                                   // strength of the baked shade
    bool isInAir = false, castsShadow = true;

    static ModelText Parse(const std::string& text, const std::string& file);
};
