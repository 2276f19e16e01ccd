// One ticket for one advert, a few times a day.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/ui/BasePanel.h"

class TowerTicketBuyPanel : public PopUpPanel {
    COMPONENT(TowerTicketBuyPanel, PopUpPanel)
public:
    void Init() override;
    void OnFrame() override;

private:
    void ADBuyBtnCB();
    void OnCurrencyChange(const EvtArgs& args);
    void Refresh();
    int displayedRefreshSeconds = -1;
};
