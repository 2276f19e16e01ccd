// A toggle that also tells whether it can be used.
#pragma once

#include "engine/ui/Controls.h"

class CustomToggle : public Toggle {
    COMPONENT(CustomToggle, Toggle)
public:
    Listeners<bool> onInteractableOn{"CustomToggle"}, onInteractableOff{"CustomToggle"};     // the second hears the opposite
    void OnCreate() override;

private:
    void OnStateChange(State now) override;
};
