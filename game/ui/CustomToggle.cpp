/*
 * Reports its value and usability once at creation, then usability again on entering Normal or
 * Disabled.
 */
#include "game/ui/CustomToggle.h"

COMPONENT_TYPE(CustomToggle)

void CustomToggle::OnCreate() {
    onChange(IsOn());
    OnStateChange(State::Normal);
}

void CustomToggle::OnStateChange(State now) {
    if (now != State::Normal && now != State::Disabled) return;
    onInteractableOn(IsInteractable());
    onInteractableOff(!IsInteractable());
}
