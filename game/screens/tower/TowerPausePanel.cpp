/*
 * Resuming tells the battle first and then closes the panel; leaving only calls ExitBattle, and
 * TowerMainPanel::ReturnToMain closes the panel on the way home.
 */
#include "game/screens/tower/TowerPausePanel.h"

#include "engine/ui/Controls.h"
#include "game/tower/TowerBattleController.h"

COMPONENT_TYPE(TowerPausePanel)

void TowerPausePanel::Init() {
    PopUpPanel::Init();
    At<Button>("Root/Cancel").onClick.Add(::Bind<&TowerPausePanel::CloseBtnCB>(this));
    At<Button>("Root/Back").onClick.Add(::Bind<&TowerPausePanel::BackBtnCB>(this));
}

void TowerPausePanel::CloseBtnCB() {
    if (controller) controller->ResumeBattle();
    PopUpPanel::CloseBtnCB();
}

void TowerPausePanel::BackBtnCB() { if (controller) controller->ExitBattle(); }
