// The forge is full: its next rank, offered wherever the hero stands.
#pragma once

#include "game/ui/BasePanel.h"

class Button;

class ForgeUpgradePanel : public PopUpPanel {
    COMPONENT(ForgeUpgradePanel, PopUpPanel)
public:
    void Init() override;
    Button* GetUpgradeButton() const;
    Ref<Button> ExitBtn;
};
