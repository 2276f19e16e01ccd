// The ground of a piece of the map, painted in flat patches with paths and pools. Places are metres from its node: x and z.
//
//     Ground | GroundPaint area=plains from=(-34, -28) to=(34, 32) paths=[{width=1.5, points=[(0, -20), (2, -8), (0, 6)]}]
//         clearings=[(0, 18, 3)] ponds=[(-20, 4, 2.5)]
#pragma once

#include "engine/object/Node.h"

class GroundPaint : public Component {
    COMPONENT(GroundPaint, Component, area, from, to, paths, clearings, pools, ponds, grey)
public:
    struct Stroke { float width = 1.5f; std::vector<Vec2> points; };         // a curve along the points

    std::string area = "plains";                         // of content/areas.txt: the colours of ground and scenery
    Vec2 from{-24, -24}, to{24, 24};                     // its corners; neighbours that touch run into each other
    std::vector<Stroke> paths, pools;
    std::vector<Vec3> clearings, ponds;                  // round: x, z, radius
    float grey = 0;                                      // 1: a land without its flame, scenery included

    void Changed() { isPainted = false; }                // after its places were changed
    float PathDistance(Vec2 place) const;                // in the world; metres to the next path or pool, negative inside
    Rect2 Bounds() const;                                // in the world
    static GroundPaint* At(Vec3 point);                  // none outside
    static const std::vector<GroundPaint*>& All();

    void OnSettings() override { Changed(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class GroundPainter;
    friend class Scatter;
    bool isPainted = false;
    std::shared_ptr<struct PaintedGround> painted;       // on the graphics card
};
DESCRIBE(GroundPaint::Stroke, (), (width, points))

// Grass, flowers and pebbles, strewn over the ground below the same node and kept off its paths and pools and out of things.
class Scatter : public Component {
    COMPONENT(Scatter, Component, models, count, from, to, scale, clumps, margin, reach, seed)
public:
    std::vector<std::string> models{"village_tuft"};     // one of them each time
    int count = 100;
    Vec2 from, to;                                       // as of the ground, which is taken when both are the same
    Vec2 scale{0.8f, 1.2f};
    bool clumps = false;                                 // in patches
    float margin = 0.15f, reach = 1000;                  // nearest and farthest to a path
    int seed = 1;

    struct Thing { int model; Vec3 at; float yaw, size, light; };
    // In squares of `Square` metres, so that only those in view need to be looked at.
    struct Patch { Box3 bounds; std::vector<Thing> things; };
    static constexpr float Square = 4;
    const std::vector<Patch>& Patches();
    static const std::vector<Scatter*>& All();

    void OnSettings() override {
        isStrewn = false;
        shapes.clear();
    }
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class ModelPass;
    void Strew();
    bool isStrewn = false;
    std::vector<Patch> patches;
    std::vector<std::shared_ptr<class ModelShape>> shapes;                   // of the models, on the graphics card, once drawn
};
