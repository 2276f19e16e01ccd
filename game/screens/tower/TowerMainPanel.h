// The HUD of a battle in the tower: the floor, the time, who is left. It shows how the battle ends, and leads back home.
#pragma once

#include "game/ui/BasePanel.h"

class TowerBattleController;
enum class TowerBattleState : int;
struct TowerBattleProgress;
struct TowerBattleResult;

class TowerMainPanel : public BasePanel {
    COMPONENT(TowerMainPanel, BasePanel)
public:
    void Bind(TowerBattleController& battle);
    // To where the run began; with the tower's entry, where what was won is paid. Once.
    void ReturnToMain(bool openTowerEnterPanel);

    void Init() override;
    void CloseBtnCB() override {}

private:
    void PauseBtnCB();
    void OnStateChanged(TowerBattleState state);
    void OnProgressChanged(const TowerBattleProgress& progress);
    void OnHealthChanged(float current, float full);
    void OnAutoAttackStateChanged(bool isOn);
    void OnBattleEnded(const TowerBattleResult& result);
    void RefreshCountdown(int seconds);
    void BackToTower() { ReturnToMain(true); }
    void BackToVillage() { ReturnToMain(false); }

    Ref<TowerBattleController> controller;
    Vec3 battleReturnPosition;
    bool isReturning = false;
};
