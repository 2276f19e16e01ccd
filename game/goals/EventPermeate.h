// Lies over everything and catches every touch, but lets one control below feel those that hit it.
#pragma once

#include "engine/ui/Touches.h"

class EventPermeate : public TouchListener {
    COMPONENT(EventPermeate, TouchListener)
public:
    Node* Target() const { return target.Get(); }
    void SetTarget(Node* value);                         // none: nothing below feels anything
    static bool CanInteract(const Node* control);        // it is there, and answers

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { Cancel(); }

private:
    void Press(const TouchEvent& event);
    void Follow(const TouchEvent& event);
    void Release(const TouchEvent& event);
    void Click(const TouchEvent& event);
    void Cancel();
    static bool CanPress(const Node* control, Vec2 point);

    Ref<Node> target, pressed, released;
    TouchEvent press;                                    // of the finger that holds `pressed`, or let go of `released`
};
