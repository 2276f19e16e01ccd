// A model that grows in steps with how much there is of something.
#pragma once

#include "engine/object/Node.h"

class Renderer;

class AdjustModel : public Component {
    COMPONENT(AdjustModel, Component, NumList, ScaleList, PosList)
public:
    std::vector<int> NumList;                            // below the first number the first step holds, and so on
    std::vector<float> ScaleList;                        // one each
    std::vector<Vec3> PosList;                           // local

    void RefreshModel(int num);
    std::vector<Renderer*> GetAllRenderer() const;       // that show; those of its "Hats" aside
};
