// What the main scene presents: a place that the camera visits, the beginning of a new game, the first weapon.
#include "engine/base/Log.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/BaseEnemy.h"
#include "game/enemies/EnemyVisibilityManager.h"
#include "game/goals/DayTaskModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TaskKinds.h"
#include "game/goals/TutorialManager.h"
#include "game/screens/LoadPanel.h"
#include "game/screens/goals/TutorialPanel.h"
#include "game/screens/goals/UnlockNewPanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/FreeControl.h"
#include "game/world/Presentation.h"
#include "game/world/village/Unlock.h"

// Moves the camera and holds back the HUD for the scene's set pieces: a visit to a place, a
// building's screen, the opening, the first weapon and the new tower pad. Visits and the weapon
// pass MayPresent first, which refuses while either is running, while the player is missing or
// paused, or when another panel is open. Their routines keep what must be undone in guards within
// an inner block, so it is undone before the completion callback or event. Building screens work
// differently, as a stack in playerFocuses whose last entry sets the view.
bool FreeControl::MayPresent() const {
    if (isPlayingSceneFocus || isPlayingWeaponGet || !Player || Player->IsPause) return false;
    return UIRoot::Inst() && UIRoot::Inst()->ChackIsMainPanel();
}

// ---- a place that the camera visits

bool FreeControl::TryStartSceneFocus(Node* target, MainPanelHideType hideType, float stayDuration, Callback<> onFocusArrived,
    Callback<> onFocusExit, Callback<> onCompleted, float transitionDuration) {
    // After a refusal none of the three callbacks is ever called, so the caller has to act on the
    // false itself.
    if (!target || !MayPresent()) return false;
    // Set before the routine starts, which reads it for the camera; CancelSceneFocus compares
    // against it later.
    sceneFocusTarget = target;
    // Zero is kept as a real value: -1 becomes the scene's usual duration, 0 stays 0.
    const float transition = transitionDuration < 0 ? sceneFocusTransitionDuration : transitionDuration;
    sceneFocusRoutine = StartRoutine(IPlaySceneFocus(
        {hideType, stayDuration, transition, std::move(onFocusArrived), std::move(onFocusExit), std::move(onCompleted)}));
    return true;
}

// With a transition of 1 second and a stay of 2, onArrived comes at 1, onExit at 3 and onCompleted
// at 4 seconds, when the camera is back at the player.
Routine FreeControl::IPlaySceneFocus(SceneFocus focus) {
    {
        const Presentation stage(isPlayingSceneFocus, focus.hideType);
        // Brings back the house that CheckBossFirstEncounter hid. For other visits none is
        // remembered and this does nothing.
        const struct Encounter { FreeControl& scene; ~Encounter() { scene.RestoreEncounterHouse(); } } encounter{*this};
        FreeCameraControl& camera = *FreeCameraControl::Inst();
        camera.SwitchFollowTarget(sceneFocusTarget.Get(), FreeCameraType::Normal, focus.transition);
        co_await Seconds(focus.transition);
        EnemyVisibilityManager::RefreshAllNow();
        focus.onArrived();
        co_await Seconds(focus.stay);
        focus.onExit();
        camera.RestorePlayerTarget(focus.transition);
        co_await Seconds(focus.transition);
        EnemyVisibilityManager::RefreshAllNow();
    }
    // Outside the block, so the guards are already gone when the listener runs.
    focus.onCompleted();
}

void FreeControl::CancelSceneFocus(const Node* expectedTarget) {
    // Only a visit to this very target is stopped; one that somebody else has started meanwhile
    // goes on.
    if (sceneFocusRoutine.IsRunning() && sceneFocusTarget == expectedTarget) sceneFocusRoutine.Stop();
}

// Takes the type as a number because tasks carry it in CustomValue. All pads are searched so that
// a second match is reported with the caller's text; null means none.
Unlock* FreeControl::FindPad(int buildType, const std::string& doubled) const {
    Unlock* found = nullptr;
    for (const Ref<Unlock>& pad : UnlockList) {
        if (int(pad->BuildType) != buildType) continue;
        if (found) throw InvalidOperation(doubled);
        found = pad.Get();
    }
    return found;
}

// CustomValue is a building type for Build tasks and an enemy ID for KillOne. A sleeping foe is
// accepted as a target, and whatever can't be found throws.
Node& FreeControl::GetTaskFocusTarget(const TaskData& task) const {
    if (task.TaskType == TaskKind::Build) {
        if (Unlock* const pad = FindPad(task.CustomValue, fmt::format("任务建筑重复：{0}", task.CustomValue))) return pad->GetNode();
        throw InvalidOperation(fmt::format("任务镜头缺少建筑：{0}", task.CustomValue));
    }
    if (task.TaskType != TaskKind::KillOne) throw InvalidOperation(fmt::format("任务不支持镜头导航：{0}", task.Id));
    if (BaseEnemy* const enemy = FindEnemy(task.CustomValue)) return enemy->GetNode();
    throw InvalidOperation(fmt::format("任务镜头缺少怪物目标：{0}", task.CustomValue));
}

Vec3 FreeControl::GetBuildPosition(UnlockBuildType buildType) const {
    const std::string doubled = fmt::format("场景存在重复建筑类型：{0}", EnumName(buildType));
    if (const Unlock* const pad = FindPad(int(buildType), doubled)) return pad->GetNode().Position();
    throw InvalidOperation(fmt::format("场景缺少任务建筑类型：{0}", EnumName(buildType)));
}

// ---- the view of a screen that belongs to a building

void FreeControl::BeginPlayerFocus(FreeCameraType cameraType, MainPanelHideType hideType, float transitionDuration) {
    playerFocuses.push_back({cameraType, hideType});
    ShowHud(hideType, false);
    FreeCameraControl& camera = *FreeCameraControl::Inst();
    // PlayerView is set in the same step, so that a later return to the player, as in LookAt, uses
    // this view too.
    camera.SwitchCamMode(camera.PlayerView = cameraType, transitionDuration);
}

void FreeControl::ShowHudAgain(MainPanelHideType part) {
    ShowHud(part, true);
    // Screens may hide the same part. If two of them hide it and one closes, it is shown above and
    // hidden again here for the other.
    if (Inst()) for (const PlayerFocus& each : Inst()->playerFocuses) ShowHud(each.hidden, false);
}

void FreeControl::EndPlayerFocus(float transitionDuration) {
    if (playerFocuses.empty()) return;
    const MainPanelHideType hidden = playerFocuses.back().hidden;
    // The entry has to go before ShowHudAgain, which would otherwise hide its part again.
    playerFocuses.pop_back();
    ShowHudAgain(hidden);
    // Falls back to the screen below: with A and then B open, the first end returns to A's view
    // and the second to Normal.
    const FreeCameraType remaining = playerFocuses.empty() ? FreeCameraType::Normal : playerFocuses.back().cameraType;
    if (FreeCameraControl* const camera = FreeCameraControl::Inst())
        camera->SwitchCamMode(camera->PlayerView = remaining, transitionDuration);
}

// ---- a new game begins: he lies there, gets up, and the HUD comes with his first step

void FreeControl::StartOpeningPresentation() {
    if (DataContral::PlayerData().HasCompletedOpening) return;
    if (!Player->AnimAttackController()) throw InvalidOperation("开局演出缺少玩家动画控制器。");
    // Hidden by hand and not by a guard, because the HUD stays away after the routine has ended,
    // until OnOpeningManualMove shows it.
    ShowHud(MainPanelHideType::All, false);
    openingRoutine = StartRoutine(IPlayOpeningPresentation());
}

Routine FreeControl::IPlayOpeningPresentation() {
    const Ref<PlayerAnimAttackController> body = Player->AnimAttackController();
    {
        const PauseHold pause(PlayerPauseSource::Presentation);
        const struct Pose { Ref<PlayerAnimAttackController> body; ~Pose() { if (body) body->ResetAfterRevive(); } } pose{body};
        body->HoldOpeningPose();
        // He is held in the lying pose while the loading screen is still up, and the second of
        // waiting counts only from when it has gone.
        co_await Until([] { return !UIRoot::Get<LoadPanel>(); });
        co_await NextFrame();
        co_await Seconds(1);
        // Lives in the routine across the wait, so the callback may write to it by reference.
        bool isUp = false;
        body->PlayRevive({this, [&isUp] { isUp = true; }});
        co_await Until([&isUp] { return isUp; });
    }
    // Added after the block, when the pause hold is released and the pose reset, so only a step
    // made from now on counts.
    Player->ManualMoveInputReceived.Add(Bind<&FreeControl::OnOpeningManualMove>(this));
    if (TutorialPanel* const guide = UIRoot::Get<TutorialPanel>()) guide->ShowOpeningMoveGuide();
}

void FreeControl::OnOpeningManualMove() {
    // Removes itself first, as only the first step matters.
    Player->ManualMoveInputReceived.Remove(Bind<&FreeControl::OnOpeningManualMove>(this));
    if (TutorialPanel* const guide = UIRoot::Get<TutorialPanel>()) guide->HideOpeningMoveGuide();
    ShowHud(MainPanelHideType::All, true);
    // Saved only with that first step, so a game left before it plays the opening again.
    DataContral::PlayerData().HasCompletedOpening = true;
    DataContral::SaveData();
}

// ---- the first weapon

bool FreeControl::CanStartWeaponGetPresentation() {
    // Being busy is an ordinary refusal and stays silent; a body that can't play the animation is
    // logged as an error.
    if (!MayPresent()) return false;
    const PlayerAnimAttackController* const body = Player->AnimAttackController();
    if (body && body->CanPlayWeaponGet()) return true;
    Log::Error("教程武器无法拾取：请检查玩家拿武器动画配置及全身动画占用。");
    return false;
}

// Makes no checks of its own. Call it only after CanStartWeaponGetPresentation has said yes, since
// the routine needs the animation controller to be there.
void FreeControl::StartWeaponGetPresentation() { weaponGetRoutine = StartRoutine(IPlayWeaponGetPresentation()); }

Routine FreeControl::IPlayWeaponGetPresentation() {
    {
        const Presentation stage(isPlayingWeaponGet, MainPanelHideType::All);
        const Ref<PlayerAnimAttackController> body = Player->AnimAttackController();
        const struct Pose { Ref<PlayerAnimAttackController> body; ~Pose() { if (body) body->StopWeaponGet(); } } pose{body};
        FreeCameraControl& camera = *FreeCameraControl::Inst();
        camera.SwitchCamMode(FreeCameraType::Focus, weaponGetTransitionDuration);
        co_await Seconds(weaponGetTransitionDuration);
        bool isHeld = false;
        body->PlayWeaponGet({this, [&isHeld] { isHeld = true; }});
        // The length is set by the animation's callback and not by a timer; the camera turns back
        // only after it.
        co_await Until([&isHeld] { return isHeld; });
        camera.RestorePlayerTarget(weaponGetTransitionDuration);
        co_await Seconds(weaponGetTransitionDuration);
    }
    // Sent once the guards have gone, so listeners no longer meet the pose or the hidden HUD.
    EvtDispatcher::Trigger(Events::OnWeaponGetPresentationFinished, this);
}

// ---- the tower can be built: the camera shows where, once

Routine FreeControl::PresentTowerBuilding() {
    Unlock& pad = TowerPad();
    const auto isOpen = [] { return DataContral::Player->Features->IsOpen(FeatureId::ChallengeBuilding); };
    const auto presented = Bind<&FreeControl::OnTowerBuildingPresented>(this);
    const PlayerInfo& saved = DataContral::PlayerData();
    // Set once before the loop, which is skipped entirely when the presentation has been seen in
    // an earlier session.
    pad.GetNode().SetActive(isOpen());
    // The saved data is held by reference, so the flag set in OnTowerBuildingPresented ends this
    // loop.
    while (!saved.HasCompletedTowerBuildingPresentation) {
        if (pad.GetNode().IsActiveSelf() != isOpen()) pad.GetNode().SetActive(isOpen());
        // Tried anew each frame and the result is ignored: a refusal is repeated on the next
        // frame, and a running visit makes MayPresent refuse. As only completion sets the flag, a
        // cancelled visit is started again.
        if (isOpen() && !TutorialManager::IsInteractionBlockedByTutorial() && !UIRoot::Get<UnlockNewPanel>())
            TryStartSceneFocus(&pad.GetNode(), MainPanelHideType::BossEncounter, 1, {}, {}, presented);
        co_await NextFrame();
    }
}

void FreeControl::OnTowerBuildingPresented() {
    // The flag and the unlocking of the day tasks go into one batch, as they belong to the same
    // step of progress.
    DataContral::CommitSaveBatch([] {
        DataContral::PlayerData().HasCompletedTowerBuildingPresentation = true;
        DataContral::CurrentWorld().DayTask->Unlock();
        return true;
    });
}
