// The floor has held out: what would help, and the way back to it.
#pragma once

#include "engine/object/Callback.h"
#include "game/ui/BasePanel.h"

class TowerFailPanel : public BasePanel {
    COMPONENT(TowerFailPanel, BasePanel)
public:
    void Bind(Callback<> onReturnToTower, Callback<> onReturnToMain);        // one of them is told, once
    void CloseBtnCB() override {}
};
