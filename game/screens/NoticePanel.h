// News of the game. Showing them marks them as read.
#pragma once

#include "game/ui/BasePanel.h"

class NoticePanel : public PopUpPanel {
    COMPONENT(NoticePanel, PopUpPanel)
public:
    void Show() override;                                // raises InvalidOperation when there are none
};
