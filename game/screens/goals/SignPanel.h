// Three evenings at the lamp, with a gift for each. Taking today's is the way out.
#pragma once

#include "game/ui/BasePanel.h"

class SignPanel : public PopUpPanel {
    COMPONENT(SignPanel, PopUpPanel)
public:
    void Init() override;
    void Init(int day);                                  // from 1
    void Close() override;

private:
    void GetBtnCB();
    int Day = 1;                                         // 0: taken
};
