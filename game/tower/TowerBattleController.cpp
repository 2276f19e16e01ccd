/*
 * Runs one floor from the opening of the scene to its result. OnStart subscribes and prepares the
 * floor, OnFrame prewarms the foes and then moves the clock, and OnFrameEnd judges the outcome.
 * From OnStart on, an end goes through Finish, where the first reason wins and BattleEnded comes
 * last; a failure in OnCreate returns to the main scene instead. The time scale and the player's
 * pause sources are shared with other code, so each change here has its counterpart.
 */
#include "game/tower/TowerBattleController.h"

#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/resources/DataAsset.h"
#include "engine/time/Time.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/loading/EnemyTemplateCatalog.h"
#include "game/core/loading/SceneControl.h"
#include "game/screens/tower/TowerEnterPanel.h"
#include "game/screens/tower/TowerMainPanel.h"
#include "game/tower/TowerConfigValidator.h"
#include "game/tower/TowerModel.h"
#include "game/tower/TowerPlayer.h"
#include "game/tower/TowerSpawnController.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(TowerBattleController)

namespace {
// The last one falls slowly, and the camera comes near. Everything is as it was when this goes.
class VictoryHighlight {
public:
    // The members are initialized before this body runs, so timeScale holds the speed from before
    // the slowdown.
    VictoryHighlight() { DataContral::SetTime(SlowMotion); }
    ~VictoryHighlight() {
        if (camera) camera->fieldOfView = fieldOfView;
        if (Time::Scale() == SlowMotion) DataContral::SetTime(timeScale);    // unless somebody else has changed it
    }
    // True while it lasts; steps on real time.
    bool Step() const {
        constexpr double Length = 2, Transition = 0.3;
        constexpr float Near = 0.88f;
        // Real time, because on scaled time the two seconds would last ten times as long.
        const double t = Time::RealNow() - begun;
        const float share = Clamp01(float(std::min(t, Length - t) / Transition));
        // Eases in and out. At 0.15 s share is 0.5 and the view is 0.94 of its width; from 0.3 to
        // 1.7 s it is 0.88; at 2 s share is 0 and the full width is back.
        if (camera) camera->fieldOfView = fieldOfView * (1 + (3 - 2 * share) * share * share * (Near - 1));
        return t < Length;
    }

private:
    static constexpr float SlowMotion = 0.1f;
    const Ref<Camera> camera{Camera::Main()};
    const float fieldOfView = camera ? camera->fieldOfView : 0, timeScale = Time::Scale();
    const double begun = Time::RealNow();
};

TowerModel& Tower() { return DataContral::Tower(); }
}

// ---- life

void TowerBattleController::OnCreate() {
    SceneControl::CurrentScene = SceneType::TowerScene;
    try {
        AudioControl::ShowMusic("BGM_Tower");
        Render::SetArea("tower", 0);
        UIRoot::Add<TowerMainPanel>().Bind(*this);
    } catch (const std::exception& error) {
        // Makes OnStart return at once and keeps OnDestroy from clearing the run a second time.
        ending = true;
        Tower().ClearActiveRun();
        Log::Exception("TowerBattleController", error);
        SceneControl::LoadScene(SceneType::MainScene, true, [] { UIRoot::Add<TowerEnterPanel>(); });
    }
}

void TowerBattleController::OnStart() {
    if (ending) return;
    // Kept as a copy, because Finish may clear the run before the result is told.
    floor = Tower().ActiveFloor();
    try {
        PrepareAndStartBattle();
    } catch (const std::exception& error) {
        Log::Exception("TowerBattleController", error);
        Finish(TowerBattleEndReason::PreparationError, error.what());
    }
}

void TowerBattleController::OnDestroy() {
    // Covers a scene left in mid-battle. After a victory ending is set, so the run survives for
    // its reward.
    if (!ending) Tower().ClearActiveRun();
    if (Time::Scale() == 0) DataContral::SetTime(timeScaleBeforePause);
}

// ---- before the battle

void TowerBattleController::PrepareAndStartBattle() {
    if (!Tower().HasActiveRun() || !player || !spawnController) throw InvalidOperation("封魔塔场景引用或本轮状态不完整。");
    // Listeners are added before Init and BeginFloor, so nothing raised during them is missed.
    player->HealthChanged.Add({this, [this](float hp, float full) { PlayerHealthChanged(hp, full); }});
    player->AutoAttackStateChanged.Add({this, [this](bool isOn) { AutoAttackStateChanged(isOn); }});
    player->Died.Add(Bind<&TowerBattleController::OnPlayerDied>(this));
    spawnController->EnemySpawned.Add(Bind<&TowerBattleController::PublishProgress>(this));
    spawnController->EnemyDied.Add(Bind<&TowerBattleController::PublishProgress>(this));
    spawnController->Failed.Add(Bind<&TowerBattleController::OnSpawnFailed>(this));
    player->Init();
    BeginFloor();
    // Set only after the floor is prepared, since OnFrame starts prewarming as soon as it sees
    // this.
    initialized = true;
    DataContral::SetTime(1);
}

void TowerBattleController::BeginFloor() {
    TowerRuntimeFloorConfig config;
    std::string error;
    const auto catalog = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath);
    // The spawner gets the config only if validation passed. Either step leaves its reason in
    // error, which OnStart turns into a PreparationError.
    if (!TowerConfigValidator::TryValidateStatic(floor, catalog.get(), config, error)
        || !spawnController->TryPrepare(config, player.Get(), error))
        throw InvalidOperation(error);
    PublishCountdown();
    PublishProgress();
    // Holds the player until StartFloorCombat lifts it, after the last step of prewarming.
    player->SetPauseSource(PlayerPauseSource::Presentation, true);
    SetState(TowerBattleState::Preparing);
}

void TowerBattleController::Prewarm() {
    bool isComplete = false;
    std::string error;
    // One step a frame, so the work is spread out while the state stays Preparing.
    if (!spawnController->TryPrewarmStep(isComplete, error)) {
        Log::Error(error);
        return Finish(TowerBattleEndReason::SpawnError, error);
    }
    if (isComplete) StartFloorCombat();
}

void TowerBattleController::StartFloorCombat() {
    player->SetPauseSource(PlayerPauseSource::Presentation, false);
    player->SetPauseSource(PlayerPauseSource::Tower, false);
    SetState(TowerBattleState::Running);
    PlayerHealthChanged(player->HP, player->FullHP());
}

// ---- the battle

void TowerBattleController::OnFrame() {
    if (!initialized || ending) return;
    // The state is read again below: when the last step completes, the battle begins in this same
    // frame, and when prewarming fails, the next line returns.
    if (state == TowerBattleState::Preparing) Prewarm();
    if (state != TowerBattleState::Running || player->IsDeath || Time::Delta() <= 0) return;
    // Stopping exactly at the limit makes the countdown end at 0 and lets OnFrameEnd recognize the
    // timeout.
    elapsedTime = std::min(elapsedTime + Time::Delta(), float(Const::TowerBattleDuration));
    PublishCountdown();
    if (elapsedTime < float(Const::TowerBattleDuration)) spawnController->Tick(elapsedTime);
}

// After everybody has moved. Who beats the last one as the time runs out was too late.
void TowerBattleController::OnFrameEnd() {
    if (state != TowerBattleState::Running || ending) return;
    // The order decides ties: a player who dies in the same frame as the last foe has lost, and
    // death also goes before the timeout.
    if (player->IsDeath) return Finish(TowerBattleEndReason::PlayerDeath);
    if (Time::Scale() <= 0) return;
    if (elapsedTime >= float(Const::TowerBattleDuration)) return Finish(TowerBattleEndReason::Timeout);
    // Nobody alive isn't enough, as more may still be due to rise.
    if (!spawnController->AllScheduledSpawned() || spawnController->AliveCount() > 0) return;
    // A victory counts only once it is recorded; otherwise the floor ends as an error and the run
    // is cleared.
    if (Tower().TryRecordActiveRunVictory()) Finish(TowerBattleEndReason::Victory);
    else Finish(TowerBattleEndReason::SettlementError, "爬塔胜利结算写入失败。");
}

float TowerBattleController::BattleTimeRemaining() const { return std::max(float(Const::TowerBattleDuration) - elapsedTime, 0.f); }

void TowerBattleController::SetState(TowerBattleState value) {
    state = value;
    StateChanged(value);
}

void TowerBattleController::PublishCountdown() {
    // Rounded up, so 29.2 seconds left show as 30, and 0 appears only when the time is really
    // over.
    const int seconds = int(std::ceil(BattleTimeRemaining()));
    if (std::exchange(publishedRemainingSeconds, seconds) != seconds) CountdownChanged(seconds);
}

void TowerBattleController::PublishProgress() {
    const TowerSpawnController& foes = *spawnController;
    const int total = foes.TotalCount(), defeated = foes.DefeatedCount();
    // The remaining include those who haven't risen yet: of 10 with 4 defeated it is 6, even if
    // only 3 are alive.
    ProgressChanged({total, total - defeated, foes.SpawnedCount(), foes.AliveCount(), defeated});
}

// Only stops the player. The end itself is left to OnFrameEnd, which sees IsDeath.
void TowerBattleController::OnPlayerDied() { player->SetPauseSource(PlayerPauseSource::Tower, true); }

void TowerBattleController::PauseBattle() {
    if (state != TowerBattleState::Running || ending) return;
    // Must be read before the time is set to 0, or ResumeBattle would restore a standstill.
    timeScaleBeforePause = DataContral::TimeScale;
    player->SetPauseSource(PlayerPauseSource::Tower, true);
    DataContral::SetTime(0);
    SetState(TowerBattleState::Paused);
}

void TowerBattleController::ResumeBattle() {
    if (state != TowerBattleState::Paused || ending) return;
    DataContral::SetTime(timeScaleBeforePause);
    player->SetPauseSource(PlayerPauseSource::Tower, false);
    SetState(TowerBattleState::Running);
}

// ---- the end

void TowerBattleController::Finish(TowerBattleEndReason reason, const std::string& error) {
    // Later reasons are dropped, for instance an exit during the slow motion of a victory.
    if (std::exchange(ending, true)) return;
    if (player) player->SetPauseSource(PlayerPauseSource::Tower, true);
    const TowerBattleResult result{floor, reason, error};
    if (reason == TowerBattleEndReason::Victory) {       // the run goes on: its reward isn't chosen yet
        SetState(TowerBattleState::Victory);
        StartRoutine(ShowVictory(result));
        return;
    }
    if (spawnController) spawnController->Cleanup();
    Tower().ClearActiveRun();
    // An exit may come out of a pause, with the time still at 0.
    DataContral::SetTime(1);
    switch (reason) {
    case TowerBattleEndReason::PlayerDeath:
        SetState(TowerBattleState::Failure);
        StartRoutine(ShowDeath(result));
        return;
    case TowerBattleEndReason::Timeout: SetState(TowerBattleState::Failure); break;
    case TowerBattleEndReason::ManualExit: SetState(TowerBattleState::Exited); break;
    default: SetState(TowerBattleState::Error);
    }
    BattleEnded(result);
}

Routine TowerBattleController::ShowVictory(TowerBattleResult result) {
    {
        // The inner block ends the highlight first, so camera and speed are restored before the
        // foes are removed and the listeners hear of the victory.
        const VictoryHighlight highlight;
        while (highlight.Step()) co_await NextFrame();
    }
    spawnController->Cleanup();
    BattleEnded(result);
}

Routine TowerBattleController::ShowDeath(TowerBattleResult result) {
    co_await player->PlayFinalDeathAnimation();
    // Real seconds, so the wait doesn't depend on the time scale.
    co_await RealSeconds(1);
    BattleEnded(result);
}
