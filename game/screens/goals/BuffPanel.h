// The three blessings, as charms on a rod.
#pragma once

#include "game/ui/BasePanel.h"

class BuffPanel : public PopUpPanel {
    COMPONENT(BuffPanel, PopUpPanel)
public:
    void Init() override;
};
