// Rest for ten minutes while the blades find their foes by themselves: once for free, then for an advert.
#pragma once

#include "game/ui/BasePanel.h"

class AutoAttackPanel : public PopUpPanel {
    COMPONENT(AutoAttackPanel, PopUpPanel)
public:
    void Init() override;

private:
    void RefreshAbilityState();
    void FreeBtnCB();
    void ADButtonBtnCB();
    void OnAdvert(bool hasBegun);
};
