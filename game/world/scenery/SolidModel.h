// Makes what a renderer shows a thing to walk around: the hero and foes keep out of it, and it fades while it hides him.
//
//     Model | MeshRenderer model=treasure_house | SolidModel
//     Room | MeshRenderer model=village_room | SolidModel isRoom=true            each piece of furniture by itself
#pragma once

#include "engine/object/Component.h"

class SolidModel : public Component {
    COMPONENT(SolidModel, Component, solid, isRoom)
public:
    bool solid = true;                                   // false: one can walk through, and it only fades
    bool isRoom = false;

    // What is as high as the hero stops him, unless it isn't solid. What is higher fades.
    static void Surround(Node& node, const struct ModelData& model, bool isSolid);
    void OnCreate() override;
};
