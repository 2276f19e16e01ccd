/*
 * Turns the target about the vertical axis by the sideways drag of one finger, which owns the
 * turning from its first drag until it lifts.
 */
#include "game/ui/UITouchRotate.h"

#include "engine/ui/Screen.h"

COMPONENT_TYPE(UITouchRotate)

static constexpr float RotationSensitivity = 0.35f;      // degrees a unit

void UITouchRotate::OnCreate() {
    TouchListener& touches = GetNode().GetOrAdd<TouchListener>();
    touches.onDrag.Add(Bind<&UITouchRotate::OnDrag>(this));
    touches.onUp.Add(Bind<&UITouchRotate::OnUp>(this));
}

void UITouchRotate::SetTarget(Node* rotateTarget) {
    target = rotateTarget;
    activePointerID = InvalidPointerID;
    if (target) target->SetLocalDegrees({0, 180, 0});
}

void UITouchRotate::OnDrag(const TouchEvent& touch) {
    if (!target) return;
    if (activePointerID == InvalidPointerID) activePointerID = touch.pointer;
    if (touch.pointer != activePointerID) return;
    // Divided by the unit scale, so 200 pixels at scale 2 are 100 units and turn it by -35
    // degrees.
    const float angle = touch.moved.x / Screen::UnitScale() * -RotationSensitivity;
    target->SetLocalRotation(Quat::FromDegrees({0, angle, 0}) * target->LocalRotation());
}
