// Numbers that lie on the ground.
#pragma once

#include "engine/object/Component.h"

class WorldCanvas : public Component {
    COMPONENT(WorldCanvas, Component)
public:
    static inline Ref<WorldCanvas> Inst;
    void ShowTip(Vec3 pos, float lv);                    // nothing for 0

    void OnCreate() override;
};
