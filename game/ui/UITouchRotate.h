// A finger that drags across a preview turns what stands on the stage.
#pragma once

#include "engine/ui/Touches.h"

class UITouchRotate : public Component {
    COMPONENT(UITouchRotate, Component)
public:
    void SetTarget(Node* rotateTarget);                  // it faces the player again
    void OnCreate() override;
    void OnDisable() override { activePointerID = InvalidPointerID; }

private:
    static constexpr int InvalidPointerID = -2147483647 - 1;
    void OnDrag(const TouchEvent& touch);
    void OnUp(const TouchEvent& touch) { if (touch.pointer == activePointerID) activePointerID = InvalidPointerID; }

    Ref<Node> target;
    int activePointerID = InvalidPointerID;              // the finger that turns it; others don't
};
