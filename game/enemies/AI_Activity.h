// A foe of an event: it roams all open lands, can be called away and back, and every hit costs it one hit point, however hard.
#pragma once

#include "game/enemies/AI.h"

class AI_Activity : public AI {
    COMPONENT(AI_Activity, AI)
public:
    float AdjustHP(float value) override { return AI::AdjustHP(value < 0 ? -1 : value); }
    void Hide() override;
    void Show() override;
    void InitMoveAreaMode() override;
};
