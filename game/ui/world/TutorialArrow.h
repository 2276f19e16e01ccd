// Turns on the ground towards what the hero is to go to, and is hidden once he is near.
#pragma once

#include "engine/object/Component.h"

class TutorialArrow : public Component {
    COMPONENT(TutorialArrow, Component, Target, HideDistance)
public:
    void SetTarget(Node* target) { Target = target; }
    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<Node> Target, pointer;
    float HideDistance = 5;
};
