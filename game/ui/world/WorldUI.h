// Grows and moves a sign with the player's evolution.
#pragma once

#include "engine/object/Component.h"

class WorldUI : public Component {
    COMPONENT(WorldUI, Component, IsChangePos, PosList, IsChangeScale, ScaleList)
public:
    void AdiustUI();

    void OnCreate() override;
    void OnEnable() override { AdiustUI(); }

private:
    void OnPlayerEvolution();

    bool IsChangePos = true, IsChangeScale = true;
    std::vector<Vec3> PosList;                           // by rank; the last holds for all beyond
    std::vector<float> ScaleList;
};
