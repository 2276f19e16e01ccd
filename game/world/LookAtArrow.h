// Turns on the ground towards a place and says how far it is. Near it the pointer is hidden; in a fight the sign steps back.
#pragma once

#include "engine/object/Component.h"

#include <limits>

class CanvasGroup;
class Label;

class LookAtArrow : public Component {
    COMPONENT(LookAtArrow, Component, Target, HideDistance)
public:
    void Init();                                         // follows from here on
    void SetTarget(Node* target) { Target = target; }
    void StepBack(bool isBack);                          // small and pale, so that it hides nobody
    // Two distances with the same key read the same.
    static int64_t GetDistanceDisplayKey(float distance);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnUpdate();
    Ref<Node> Target, pointer;
    Ref<Label> distanceText;
    Ref<CanvasGroup> sign;
    bool isSteppedBack = false;
    float HideDistance = 5;
    int64_t lastDistanceDisplayKey = std::numeric_limits<int64_t>::min();
};
