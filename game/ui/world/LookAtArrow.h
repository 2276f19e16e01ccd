// Turns on the ground towards a place and says how far it is. Near it the pointer is hidden.
#pragma once

#include "engine/object/Component.h"

#include <limits>

class Label;

class LookAtArrow : public Component {
    COMPONENT(LookAtArrow, Component, Target, HideDistance)
public:
    void Init();                                         // follows from here on
    void SetTarget(Node* target) { Target = target; }
    void StepBack(bool isBack);                          // pale and small: something else matters now
    // Two distances with the same key read the same.
    static int64_t GetDistanceDisplayKey(float distance);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnUpdate();
    Ref<Node> Target, pointer, ground, sign, signRoot;
    Ref<Label> distanceText;
    bool isSteppedBack = false;
    float HideDistance = 5;
    int64_t lastDistanceDisplayKey = std::numeric_limits<int64_t>::min();
};
