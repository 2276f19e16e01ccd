// Where strength can be tried: a list of the places that are entered with a ticket.
#pragma once

#include "game/ui/BasePanel.h"

class DungeonModel;

class DungeonPanel : public PopUpPanel {
    COMPONENT(DungeonPanel, PopUpPanel)
public:
    void Init() override;
};

// One of them: how far the player has come, what it pays, and the way in.
class DungeonItem : public Component {
    COMPONENT(DungeonItem, Component)
public:
    void Init(DungeonModel* place);                      // none: hidden
    void OnMade() override;

private:
    void BtnCB();
    Ref<DungeonModel> model;
};
