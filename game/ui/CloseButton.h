// The way out of a panel: cells/Close and cells/Back carry it. A tap calls CloseBtnCB of the panel it lies on.
#pragma once

#include "engine/object/Component.h"

class CloseButton : public Component {
    COMPONENT(CloseButton, Component)
public:
    void OnMade() override;

private:
    void Click();
};
