// A scroll burnt open into the way home: once for free, then for an advert; never beside the shrine.
#pragma once

#include "game/ui/BasePanel.h"

class BackHomePanel : public PopUpPanel {
    COMPONENT(BackHomePanel, PopUpPanel)
public:
    void Init() override;
    void OnFrame() override { if (!isOpened) RefreshUsage(); }

private:
    void RefreshUsage();
    void FreeBtnCB();
    void ADButtonBtnCB();
    void OnAnswer(bool isOpen);
    bool isOpened = false;                               // the way: it closes as it was tapped, without offering the next one
};
