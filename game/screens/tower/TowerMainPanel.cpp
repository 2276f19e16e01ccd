/*
 * Shows a running battle and leads out of it. Bind must come first: it subscribes to the battle's
 * events, which then drive the labels, the bars and the pause panel. When the battle ends,
 * OnBattleEnded opens the win or fail panel or the error box, or leaves at once. Both ways out
 * meet in ReturnToMain, which closes the tower's panels and loads the main scene.
 */
#include "game/screens/tower/TowerMainPanel.h"

#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/loading/SceneControl.h"
#include "game/screens/tower/TowerEnterPanel.h"
#include "game/screens/tower/TowerFailPanel.h"
#include "game/screens/tower/TowerPausePanel.h"
#include "game/screens/tower/TowerWinPanel.h"
#include "game/tower/TowerBattleController.h"
#include "game/tower/TowerModel.h"
#include "game/ui/ImageNumList.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(TowerMainPanel)

void TowerMainPanel::Init() {
    BasePanel::Init();
    At<Button>("Root/Top/Pause").onClick.Add(::Bind<&TowerMainPanel::PauseBtnCB>(this));
    At<Button>("Root/Error/Body/Exit").onClick.Add(::Bind<&TowerMainPanel::BackToTower>(this));
}

void TowerMainPanel::Bind(TowerBattleController& battle) {
    controller = battle;
    battle.StateChanged.Add(::Bind<&TowerMainPanel::OnStateChanged>(this));
    battle.CountdownChanged.Add(::Bind<&TowerMainPanel::RefreshCountdown>(this));
    battle.ProgressChanged.Add(::Bind<&TowerMainPanel::OnProgressChanged>(this));
    battle.PlayerHealthChanged.Add(::Bind<&TowerMainPanel::OnHealthChanged>(this));
    battle.AutoAttackStateChanged.Add(::Bind<&TowerMainPanel::OnAutoAttackStateChanged>(this));
    battle.BattleEnded.Add(::Bind<&TowerMainPanel::OnBattleEnded>(this));
    // The clock is written without waiting for the first event; rounding up makes 59.2 seconds
    // show as 01:00.
    RefreshCountdown(int(std::ceil(battle.BattleTimeRemaining())));
    battleReturnPosition = DataContral::Tower().ActiveReturnPosition();      // the run may be over before he goes back
    At<ImageNumList>("Root/Top/LayerNum").SetNumber(DataContral::Tower().ActiveFloor());
}

void TowerMainPanel::PauseBtnCB() { if (controller) controller->PauseBattle(); }

// ---- the battle

void TowerMainPanel::RefreshCountdown(int seconds) {
    constexpr int soon = 5;
    Label& time = At<Label>("Root/Top/Time");
    time.SetText(fmt::format("{0:02}:{1:02}", seconds / 60, seconds % 60));
    if (seconds > soon) return;
    // A punch still running is finished first, so that the next one starts from the label's normal
    // size and not from a swollen one.
    Tweens::FinishAll(time.GetNode());
    Tweens::PunchScale(time.GetNode(), {0.3f, 0.3f, 0.3f}, 0.3f, 1, 1);
}

void TowerMainPanel::OnProgressChanged(const TowerBattleProgress& progress) {
    At<Image>("Root/Top/Progress").SetFillAmount(progress.Ratio());
}

void TowerMainPanel::OnHealthChanged(float current, float full) {
    // A full health of zero gives an empty bar instead of a division by zero.
    At<Image>("Root/Top/HP/HPProgress").SetFillAmount(full > 0 ? current / full : 0);
}

void TowerMainPanel::OnAutoAttackStateChanged(bool isOn) { GetNode().Get("Root/Middle/AutoAttack").SetActive(isOn); }

void TowerMainPanel::OnStateChanged(TowerBattleState state) {
    if (state == TowerBattleState::Paused) UIRoot::Add<TowerPausePanel>().Bind(*controller);
    if (state == TowerBattleState::Victory) GetNode().Get("Root").SetActive(false);          // nothing covers the last blow
}

// ---- its end

void TowerMainPanel::OnBattleEnded(const TowerBattleResult& result) {
    const Callback<> toTower = ::Bind<&TowerMainPanel::BackToTower>(this), toVillage = ::Bind<&TowerMainPanel::BackToVillage>(this);
    // Cases that return open a panel of their own or leave directly; the three errors fall out of
    // the switch to the error box. A preparation error keeps the text that the label already has.
    switch (result.Reason) {
    case TowerBattleEndReason::Victory: return UIRoot::Add<TowerWinPanel>().Bind(toTower);
    case TowerBattleEndReason::PlayerDeath:
    case TowerBattleEndReason::Timeout: return UIRoot::Add<TowerFailPanel>().Bind(toTower, toVillage);
    case TowerBattleEndReason::ManualExit: return BackToTower();
    case TowerBattleEndReason::SpawnError: At<Label>("Root/Error/Body/Info").SetText("妖物没能现身，这一战不算。\n爬塔券没有扣除。"); break;
    case TowerBattleEndReason::SettlementError: At<Label>("Root/Error/Body/Info").SetText("这一胜没能记下。\n爬塔券没有扣除。"); break;
    case TowerBattleEndReason::PreparationError: break;
    }
    UIRoot::Close<TowerPausePanel>();
    GetNode().Get("Root/Error").SetActive(true);
}

void TowerMainPanel::ReturnToMain(bool openTowerEnterPanel) {
    // Several buttons lead here; only the first call counts, so the scene is loaded once.
    if (std::exchange(isReturning, true)) return;
    UIRoot::Close<TowerPausePanel>();
    UIRoot::Close<TowerWinPanel>();
    UIRoot::Close<TowerFailPanel>();
    UIRoot::Close<TowerMainPanel>();
    // The lambda takes copies and not this, because the panel has been closed before the scene is
    // there.
    SceneControl::LoadScene(SceneType::MainScene, true, [openTowerEnterPanel, place = battleReturnPosition] {
        FreeControl::Inst()->Player->TeleportTo(place);
        if (openTowerEnterPanel) UIRoot::Add<TowerEnterPanel>();
    });
}
