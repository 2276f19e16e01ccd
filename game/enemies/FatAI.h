// A foe with an effect of its own: the child "Effect".
#pragma once

#include "game/enemies/AI.h"

class FatAI : public AI {
    COMPONENT(FatAI, AI)
public:
    Ref<Node> Effect;                                    // none when there is no such child
    void OnCreate() override;
};
