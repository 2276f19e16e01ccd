// What the game keeps, where, and what it sends when. It comes with the game, for who has no page of a publisher to read.
#pragma once

#include "game/ui/BasePanel.h"

class PrivacyPagePanel : public PopUpPanel {
    COMPONENT(PrivacyPagePanel, PopUpPanel)
public:
    static void Open();                                  // the publisher's page in the browser, else this one
    void Init() override;
};
