// Draws one piece of jade after the other onto the pile beside it, until that is full.
#pragma once

#include "game/world/village/BaseMachine.h"

class DiamondArea;
class ParameterAnimator;
class ParticleSystem;

class DiamondMachine : public BaseMachine {
    COMPONENT(DiamondMachine, BaseMachine, DiamondCube)
public:
    Ref<Node> DiamondCube;                               // the piece that is being made

    void Init() override;
    void SetWorkState(bool working);
    // Its clip tells through MachineAnimatorCB.
    void AnimatorFinish();                               // a piece is ready
    void AnimatorEnd();                                  // the next one begins

    void OnMade() override;

private:
    std::vector<ParameterAnimator*> Animators() const;   // that run
    void SetAnimatorSpeed(float speed);
    Ref<DiamondArea> diamondArea;
    std::vector<Ref<ParticleSystem>> WorkParticles;
    Ref<ParticleSystem> FinishEffect;
    bool IsWork = true;
};
