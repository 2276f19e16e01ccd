/*
 * Links the combat logic, which decides when a blow begins, with the driver, which plays clips on
 * the layers. Combat requests a blow, the driver plays it, and its end goes back to combat, which
 * may chain the next. playingAction is the blow on show, and it goes along with the events passed
 * to outside listeners. Clips for the whole body shut all this out through
 * isFullBodyAnimationLocked until RestoreBaseAnimation or OnDisable lifts it.
 */
#include "game/actors/PlayerAnimAttackController.h"

#include "engine/base/Log.h"
#include "engine/time/Time.h"
#include "game/actors/AnimationEventHandler.h"

COMPONENT_TYPE(PlayerAnimAttackController)

void PlayerAnimAttackController::OnCreate() {
    if (!animComponent) animComponent = GetNode().GetInChildren<AnimationPlayer>();
    if (!moveRigidbody) moveRigidbody = GetNode().GetInParents<RigidBody>();
    if (animComponent) {
        animComponent->GetNode().GetOrAdd<AnimationEventHandler>();
        driver.Initialize(*animComponent, CommonAnimLayerConfig::WithHold(0, 1, 2, 3));
    }
    // Handlers are bound before SetWeapon below, so that whatever combat raises while taking its
    // first weapon is heard.
    driver.ActionEventTriggered.Add(Bind<&PlayerAnimAttackController::OnDriverEvent>(this));
    driver.ActionFinished.Add(Bind<&PlayerAnimAttackController::OnDriverFinished>(this));
    combat.ActionRequested.Add(Bind<&PlayerAnimAttackController::OnActionRequested>(this));
    combat.ActionCancelled.Add(Bind<&PlayerAnimAttackController::OnCombatCancelled>(this));
    combat.AttackIntervalStarted().Add(Bind<&PlayerAnimAttackController::OnAttackIntervalStarted>(this));
    combat.AttackIntervalFinished().Add(Bind<&PlayerAnimAttackController::OnAttackIntervalFinished>(this));
    combat.CombatReset().Add(Bind<&PlayerAnimAttackController::OnCombatReset>(this));
    SetWeapon(startWeaponType);
}

void PlayerAnimAttackController::OnFrame() {
    // Combat isn't ticked either, so its timing stands still during a full-body clip.
    if (isFullBodyAnimationLocked) return;
    // Only the level part counts: falling isn't walking.
    if (readRigidbodyVelocity && moveRigidbody) moveValue = moveRigidbody->Velocity().Flat().Length();
    combat.Tick(Time::Delta());
    // wasMoving changes only when a clip was really taken, so a refused one is tried again next
    // frame.
    if (!driver.HasLocomotionState() || IsMoving() != wasMoving) RefreshLocomotion(false);
    TickHold();
    driver.Tick(ActionFadeOut(), HitFade());
}

void PlayerAnimAttackController::OnDisable() {
    // Locks are lifted here too, or he would come back unable to move or strike if switched off in
    // the middle of a clip.
    isWeaponGetPlaying = false;
    driver.CancelBaseOneShot(true);
    combat.SetExternalActionLocked(false);
    isFullBodyAnimationLocked = false;
}

// The fixed times serve as long as there is no weapon set.
float PlayerAnimAttackController::ActionFadeOut() const { return CurrentWeapon() ? CurrentWeapon()->UpperBodyFadeOutDuration : 0.08f; }
float PlayerAnimAttackController::HoldFadeOut() const { return CurrentWeapon() ? CurrentWeapon()->WeaponHoldFadeOutDuration : 0.15f; }
float PlayerAnimAttackController::HitFade() const { return CurrentWeapon() ? CurrentWeapon()->HitReactionFadeDuration : 0.05f; }

// ---- weapon

bool PlayerAnimAttackController::SetWeapon(BaseWeaponType type, WeaponItemModel* item) {
    // A type without a set leaves the present weapon in place.
    const PlayerWeaponAnimSet* const set = PlayerWeaponAnimSet::Find(type);
    if (!set) {
        Log::Warning(fmt::format("[PlayerAnimAttackController] 未找到武器配置: {0}，请检查 Resources/{1} 下是否存在对应配置。",
            EnumName(type), WeaponConfigResourcesPath));
        return false;
    }
    SetWeapon(set, item);
    return true;
}

void PlayerAnimAttackController::SetWeapon(const PlayerWeaponAnimSet* set, WeaponItemModel* item) {
    if (!set) set = PlayerWeaponAnimSet::Find(BaseWeaponType::Empty);
    if (!set) return Log::Warning("[PlayerAnimAttackController] 未找到空手武器配置，请检查 Resources/Config/WeaponConfig。");
    // Both must match: another item with the same set still goes through the change.
    if (set == CurrentWeapon() && item == CurrentWeaponItem()) return;       // a running blow goes on
    // The old blow and hold end before combat takes the new set, because the fade times are read
    // from the current weapon.
    CancelCurrentAction();
    driver.StopHold(HoldFadeOut());
    combat.SetWeapon(set, item);
    currentWeaponType = set->WeaponType;
    ApplyMasks();
    // Under the lock only the weapon and masks change; RestoreBaseAnimation later plays the idle
    // clip of whatever weapon is current then.
    if (!isFullBodyAnimationLocked) {
        RefreshLocomotion(true);
        if (IsMoving() && !isCarryingSceneBox) driver.RefreshHold(set->WeaponHold, set->WeaponHoldFadeDuration, true);
        else driver.FadeOutHold(set->WeaponHoldFadeOutDuration);
    }
    // Told last, so listeners find the new weapon fully in place.
    WeaponChanged(*set);
}

void PlayerAnimAttackController::ApplyMasks() {
    // Needs a current weapon; SetWeapon calls this only after combat has been given one.
    const PlayerWeaponAnimSet& set = *CurrentWeapon();
    // Hold and hit reaction fall back to the upper body mask when they have none.
    const auto orUpperBody = [&](const BodyMaskRef& mask) { return mask ? mask : set.UpperBodyMask; };
    driver.SetMasks(orUpperBody(set.WeaponHoldMask), set.UpperBodyMask, orUpperBody(set.HitReactionMask));
}

// ---- moving

void PlayerAnimAttackController::RefreshLocomotion(bool force) {
    const PlayerWeaponAnimSet* const set = CurrentWeapon();
    if (!set) return;
    const bool isMoving = IsMoving();
    const ClipRef& clip = isCarryingSceneBox ? (isMoving ? carryMove : carryIdle) : (isMoving ? set->Move : set->Idle);
    if (driver.PlayLocomotion(clip, set->LocomotionFadeDuration, force)) wasMoving = isMoving;
}

void PlayerAnimAttackController::TickHold() {
    const PlayerWeaponAnimSet* const set = CurrentWeapon();
    // A carried box rules out the weapon hold. Otherwise the hold shows while he moves and fades
    // when he stands, and fading is asked for only while something is visible.
    if (isCarryingSceneBox) {
        if (driver.IsHoldVisible()) driver.StopHold(HoldFadeOut());
    } else if (set && IsMoving()) {
        driver.RefreshHold(set->WeaponHold, set->WeaponHoldFadeDuration, false);
    } else if (driver.IsHoldVisible()) {
        driver.FadeOutHold(HoldFadeOut());
    }
}

void PlayerAnimAttackController::SetCarryingSceneBox(bool carrying) {
    // Only picking up cuts a blow; a repeated call just plays the locomotion clip again.
    if (carrying && !isCarryingSceneBox) {
        CancelCurrentAction();
        driver.StopHold(HoldFadeOut());
    }
    isCarryingSceneBox = carrying;
    if (!isFullBodyAnimationLocked) RefreshLocomotion(true);
}

// ---- normal attacks

void PlayerAnimAttackController::OnActionRequested(const PlayerAnimActionContext& context) {
    // A flinch still running is cut without a fade, so it doesn't cover the blow.
    driver.StopHitReaction(true, 0);
    if (!driver.PlayAction(combat.CurrentRequest())) return;
    playingAction = context;
    ActionStarted(context);
}

void PlayerAnimAttackController::OnDriverEvent(const CommonAnimActionEventContext& context) {
    // Events that come while no blow of his own is on show are dropped.
    if (!playingAction.Action) return;
    const int type = int(context.EventType);
    // Types 0 to 2 keep their number; from 3 up they become Custom, and the key has to tell them
    // apart.
    ActionEventTriggered({type < 3 ? PlayerAnimActionEventType(type) : PlayerAnimActionEventType::Custom, context.Key, playingAction});
}

void PlayerAnimAttackController::OnDriverFinished(const CombatActionContext&, int token) {
    // Cleared before listeners hear of it, so a blow started in answer isn't wiped afterwards.
    const PlayerAnimActionContext finished = std::exchange(playingAction, {});
    if (finished.Action) ActionFinished(finished);
    // When combat chains on, the next blow needs the layer, so it isn't faded. Otherwise the token
    // limits the fade to the action that ended.
    if (combat.NotifyActionFinished() != PlayerAnimActionFinishResult::ChainNext) driver.FadeOutActionLayerIfOwner(token, ActionFadeOut());
}

void PlayerAnimAttackController::OnCombatCancelled(const PlayerAnimActionContext& context, bool notify) {
    playingAction = {};
    driver.StopAction(false, ActionFadeOut());
    if (notify) ActionCancelled(context);
}

// Unlike a cancelled blow, a reset isn't told to outside listeners.
void PlayerAnimAttackController::OnCombatReset() {
    playingAction = {};
    driver.StopAction(false, ActionFadeOut());
}

void PlayerAnimAttackController::UpdateTowerAttackSpeed(float multiplier) {
    if (GetNode().FindComponentNamed("TowerPlayer")) combat.UpdateTowerAttackSpeed(multiplier);
}

void PlayerAnimAttackController::CancelCurrentAction() {
    combat.CancelCurrentAction(true);
    combat.ResetRuntime();
    playingAction = {};
    // Stopped here as well, so the layer is cleared even if combat had no blow to cancel.
    driver.StopAction(false, ActionFadeOut());
}

void PlayerAnimAttackController::PlayHitReaction() {
    // A flinch yields to full-body clips, blows and skills, and quick hits don't restart one that
    // is running.
    const bool isBusy = isFullBodyAnimationLocked || CombatState() == PlayerAnimCombatState::PlayingAction
        || driver.IsExternalActionPlaying() || driver.IsHitReactionPlaying();
    if (!isBusy && CurrentWeapon()) driver.PlayHitReaction(CurrentWeapon()->HitReaction, HitFade());
}

// ---- skills

void PlayerAnimAttackController::SetExternalActionLocked(bool locked) {
    // Locked before the blow is cut, so that combat can't begin another in between.
    combat.SetExternalActionLocked(locked);
    if (!locked) return;
    if (playingAction.Action) combat.CancelCurrentAction(true);              // else it would wait for the end of a blow that was cut
    driver.StopAction(false, ActionFadeOut());
}

bool PlayerAnimAttackController::PlayExternalSkillAnimation(
    const ClipRef& clip, float duration, const std::string& actionKey, float fadeDuration) {
    // False means that nothing was played, either because of the full-body lock or because the
    // driver refused.
    if (isFullBodyAnimationLocked) return false;
    driver.StopHitReaction(true, 0);
    return driver.PlayExternalAction(clip, duration, actionKey, fadeDuration, ActionFadeOut());
}

void PlayerAnimAttackController::StopExternalSkillAnimation(bool immediate) { driver.StopExternalAction(immediate, ActionFadeOut()); }

// ---- with the whole body

void PlayerAnimAttackController::StopAllLayers() {
    playingAction = {};
    driver.StopAction(true, 0);
    driver.StopHitReaction(true, 0);
    driver.StopHold(0);
    driver.RestoreLayerWeights();
    moveValue = 0;
    // If he is still moving afterwards, the next frame sees a change and brings back the moving
    // clip.
    wasMoving = false;
}

void PlayerAnimAttackController::PrepareFullBody() {
    // Raised first, so that calls made during the clean-up already find the lock. The blow is
    // cancelled without notice to listeners.
    isFullBodyAnimationLocked = true;
    combat.CancelCurrentAction(false);
    combat.SetExternalActionLocked(true);
    StopAllLayers();
}

void PlayerAnimAttackController::RestoreBaseAnimation() {
    isFullBodyAnimationLocked = false;
    driver.CancelBaseOneShot(false);
    combat.CancelCurrentAction(false);
    combat.SetExternalActionLocked(false);
    StopAllLayers();
    const PlayerWeaponAnimSet* const set = CurrentWeapon();
    if (!set) return Log::Warning("[PlayerAnimAttackController] 全身动画复位失败：当前没有武器动画配置。");
    // Standing is played whatever his speed, and forced, to replace the held last frame; OnFrame
    // turns it to moving if need be.
    if (!driver.PlayLocomotion(isCarryingSceneBox ? carryIdle : set->Idle, set->LocomotionFadeDuration, true))
        Log::Warning(std::string("[PlayerAnimAttackController] 全身动画复位失败：没有配置 ") + (isCarryingSceneBox ? "携带待机" : "Idle") + " 动画。");
}

void PlayerAnimAttackController::PlayDeath(Callback<> onComplete) {
    // Death takes over from a weapon clip; with the flag down, a late StopWeaponGet can't lift the
    // lock and stand him up.
    isWeaponGetPlaying = false;
    PrepareFullBody();
    if (driver.PlayBaseOneShotAndHold(deathAnimation, lifecycleAnimationFadeDuration, onComplete)) return;
    Log::Error(deathAnimation ? "[PlayerAnimAttackController] 死亡动画播放失败，死亡流程将直接进入下一阶段。"
                              : "[PlayerAnimAttackController] 未配置死亡动画，死亡流程将直接进入下一阶段。");
    // Without a clip the next stage is called at once, before this method returns, so the defeat
    // doesn't get stuck.
    onComplete();
}

void PlayerAnimAttackController::PlayRevive(Callback<> onComplete) {
    PrepareFullBody();
    // Kept aside because the driver is given OnReviveClipEnd instead, which has to restore the
    // base first.
    reviveCompleted = onComplete;
    const Callback<> onEnd = Bind<&PlayerAnimAttackController::OnReviveClipEnd>(this);
    if (driver.PlayBaseOneShotAndHold(reviveAnimation, lifecycleAnimationFadeDuration, onEnd)) return;
    Log::Error(reviveAnimation ? "[PlayerAnimAttackController] 复活动画播放失败，复活流程将直接完成。"
                               : "[PlayerAnimAttackController] 未配置复活动画，复活流程将直接完成。");
    OnReviveClipEnd();
}

// Emptied before it is called, so a new revival begun from the callback keeps its own.
void PlayerAnimAttackController::OnReviveClipEnd() { CompleteReviveAnimation(std::exchange(reviveCompleted, {})); }

void PlayerAnimAttackController::CompleteReviveAnimation(Callback<> onComplete) {
    // Restored before the caller is told, so that he finds combat unlocked and the idle clip
    // running.
    RestoreBaseAnimation();
    onComplete();
}

void PlayerAnimAttackController::HoldOpeningPose() {
    // Both clips are required though only the fall is shown here, and the check comes before
    // anything is changed.
    if (!deathAnimation || !reviveAnimation) throw InvalidOperation("开局演出缺少倒地或起身动画。");
    PrepareFullBody();
    if (!driver.HoldBaseLastFrame(deathAnimation)) throw InvalidOperation("开局倒地姿势播放失败：基础动画层未初始化。");
}

void PlayerAnimAttackController::PlayWeaponGet(Callback<> onComplete) {
    if (!CanPlayWeaponGet()) throw InvalidOperation("拿武器动画未配置或全身动画正在占用。");
    PrepareFullBody();
    // Marks the lock as belonging to this clip. The end of the clip doesn't lift it: StopWeaponGet
    // has to be called.
    isWeaponGetPlaying = true;
    if (driver.PlayBaseOneShotAndHold(weaponGetAnimation, lifecycleAnimationFadeDuration, std::move(onComplete))) return;
    // Lifts the lock before throwing, so a failed start doesn't leave him frozen.
    StopWeaponGet();
    throw InvalidOperation("拿武器动画播放失败：基础动画层未初始化。");
}

void PlayerAnimAttackController::StopWeaponGet() {
    // Does nothing unless the weapon clip still owns the lock, so extra calls are harmless.
    if (!std::exchange(isWeaponGetPlaying, false)) return;
    RestoreBaseAnimation();
}
