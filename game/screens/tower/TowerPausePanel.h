// Time stands still in the tower. To go on, or to leave; neither costs anything.
#pragma once

#include "game/ui/BasePanel.h"

class TowerBattleController;

class TowerPausePanel : public PopUpPanel {
    COMPONENT(TowerPausePanel, PopUpPanel)
public:
    void Bind(TowerBattleController& battle) { controller = battle; }
    void Init() override;
    void CloseBtnCB() override;                          // the battle goes on

private:
    void BackBtnCB();
    Ref<TowerBattleController> controller;
};
