// One floor of the tower: thirty seconds, in which everybody who rises must fall. Its scene begins with a run of the tower's model
// and is left by the screens, whatever the end.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

#include <string>

class TowerPlayer;
class TowerSpawnController;

// Preparing leads to Running, which alternates with Paused; the other four are ends. Death and
// timeout both become Failure, so only the result's reason tells them apart.
enum class TowerBattleState : int { Preparing, Running, Paused, Victory, Failure, Exited, Error };
enum class TowerBattleEndReason : int { Victory, PlayerDeath, ManualExit, PreparationError, SpawnError, SettlementError, Timeout };

struct TowerBattleResult {
    int Floor = 0;
    TowerBattleEndReason Reason = {};
    std::string ErrorMessage;                            // of the three errors
};

struct TowerBattleProgress {
    int Total = 0, Remaining = 0, Spawned = 0, Alive = 0, Defeated = 0;
    // Falls from 1 to 0: with 8 of 10 left it is 0.8. Without any foes it is 0 rather than a
    // division by zero.
    float Ratio() const { return Total > 0 ? float(Remaining) / float(Total) : 0; }            // still to be beaten
};

class TowerBattleController : public Component {
    COMPONENT(TowerBattleController, Component, player, spawnController)
public:
    void PauseBattle();
    void ResumeBattle();
    // Works in Preparing and Paused too, and does nothing once an end has begun.
    void ExitBattle() { Finish(TowerBattleEndReason::ManualExit); }

    TowerBattleState State() const { return state; }
    float BattleTimeRemaining() const;
    Listeners<TowerBattleState> StateChanged{"TowerBattleController.StateChanged"};
    Listeners<int> CountdownChanged{"TowerBattleController.CountdownChanged"};                 // whole seconds
    Listeners<const TowerBattleProgress&> ProgressChanged{"TowerBattleController.ProgressChanged"};
    Listeners<float, float> PlayerHealthChanged{"TowerBattleController.PlayerHealthChanged"};
    Listeners<bool> AutoAttackStateChanged{"TowerBattleController.AutoAttackStateChanged"};
    // After a victory it waits for the slow motion, after a death for the animation and one more
    // second. The other ends call it from within Finish, so a listener may run before ExitBattle
    // returns.
    Listeners<const TowerBattleResult&> BattleEnded{"TowerBattleController.BattleEnded"};      // once

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnFrameEnd() override;
    void OnDestroy() override;

private:
    void PrepareAndStartBattle();
    void BeginFloor();
    void Prewarm();
    void StartFloorCombat();
    void SetState(TowerBattleState value);
    void PublishCountdown();
    void PublishProgress();
    void OnPlayerDied();
    void OnSpawnFailed(const std::string& message) { Finish(TowerBattleEndReason::SpawnError, message); }
    void Finish(TowerBattleEndReason reason, const std::string& error = {});
    // Takes the result by value, because the routine goes on after Finish and its local result are
    // gone.
    Routine ShowVictory(TowerBattleResult result);
    Routine ShowDeath(TowerBattleResult result);

    Ref<TowerPlayer> player;
    Ref<TowerSpawnController> spawnController;
    TowerBattleState state = TowerBattleState::Preparing;
    // Grows only in Running while the player lives, and stops at the battle's duration.
    float elapsedTime = 0;                               // seconds of battle
    // The countdown can't be below 0, so -1 makes sure that its first value is published.
    int publishedRemainingSeconds = -1, floor = 0;
    float timeScaleBeforePause = 1;
    // Once set, ending is not taken back: another floor needs a new controller.
    bool initialized = false, ending = false;
};
