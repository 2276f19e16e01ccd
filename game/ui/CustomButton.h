// A button that answers when it is touched, not when it is let go.
#pragma once

#include "engine/ui/Controls.h"

class CustomButton : public Button {
    COMPONENT(CustomButton, Button)
    void Press(Vec2) override { onClick(); }
    void Click() override {}
};
