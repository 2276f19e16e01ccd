// Things of one model that stand about: trees, rocks, a row of cliffs. Its node is named after the model.
//
//     village_tree | Scenery at=[(-9, -9.5, 20), (10, -14, 40)]
//     moor_edge | Scenery rows=[{from=(36, 31), to=(100, 31), turn=180}]
//     village_bamboo | Scenery groves=[{at=(-24, 6), radius=4, count=7}] apart=1.4
//
// What is as high as the hero stops him and fades while it hides him. What has a clip called Idle moves with it.
#pragma once

#include "engine/object/Node.h"

class RandomSource;

class Scenery : public Component {
    COMPONENT(Scenery, Component, model, at, rows, groves, apart, scale, vary, lift, solid, seed)
public:
    struct Row { Vec2 from, to; float step = 3.8f, turn = 0; };
    struct Grove { Vec2 at; float radius = 4; int count = 5; };              // keeps off paths and pools

    std::string model;                                   // empty: the node's name
    std::vector<Vec3> at;                                // x, z and degrees
    std::vector<Row> rows;
    std::vector<Grove> groves;
    float apart = 2;                                     // metres between those of a grove
    float scale = 1, vary = 0;                           // in size, and 30 times as much in degrees: 0.1 is 10 % and 3 degrees
    float lift = 0;                                      // metres; a bridge is sunk until one can walk over it level
    bool solid = true;
    int seed = 1;

    void OnCreate() override;

private:
    void Place(Vec2 place, float turn);
    void Plant(const Grove& grove, RandomSource& chance);
};
DESCRIBE(Scenery::Row, (), (from, to, step, turn))
DESCRIBE(Scenery::Grove, (), (at, radius, count))
