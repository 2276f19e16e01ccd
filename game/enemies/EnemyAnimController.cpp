/*
 * Plays a foe's clips through a layered driver and spends less on those out of sight. A visible
 * foe is animated by the running player and ticks its driver every frame; off screen the player is
 * paused and both advance by hand, a few times a second, while in deep sleep nothing moves at all.
 * Requests to play go to the driver, whose events and finished actions are passed on to this
 * controller's own listeners.
 */
#include "game/enemies/EnemyAnimController.h"

#include "engine/object/Node.h"
#include "engine/time/Time.h"

COMPONENT_TYPE(EnemyAnimController)

void EnemyAnimController::OnCreate() {
    anim = GetNode().GetOrAdd<AnimationPlayer>();
    driver.Initialize(*anim, CommonAnimLayerConfig::WithHold(BaseLayerIndex, WeaponHoldLayerIndex, ActionLayerIndex, HitLayerIndex));
    if (AnimSet) driver.SetMasks(AnimSet->WeaponHoldMask, AnimSet->UpperBodyMask, AnimSet->HitReactionMask);
    driver.ActionEventTriggered.Add(Bind<&EnemyAnimController::OnDriverEvent>(this));
    driver.ActionFinished.Add(Bind<&EnemyAnimController::OnDriverActionFinished>(this));
    ApplyGraphMode();
}

void EnemyAnimController::OnEnable() {
    // Time spent switched off is not caught up on.
    lastManualUpdateTime = Time::Now();
    ApplyGraphMode();
}

void EnemyAnimController::OnDisable() { if (anim) anim->Resume(); }

void EnemyAnimController::OnFrame() {
    if (isDeepSleeping) return;
    if (visibilityTier == EnemyVisibilityTier::Visible) return driver.Tick(GetFadeOutDuration(), GetHitReactionFadeOutDuration());
    const float rate = visibilityTier == EnemyVisibilityTier::NearOffscreen ? NearOffscreenUpdatesPerSecond : FarOffscreenUpdatesPerSecond;
    // The interval is the inverse of the rate: 5 updates a second would mean one every 0.2
    // seconds.
    if (Time::Now() - lastManualUpdateTime >= 1 / rate) EvaluateByHand();
}

void EnemyAnimController::EvaluateByHand() {
    const float seconds = float(Time::Now() - lastManualUpdateTime);
    if (seconds <= 0) return;
    // The pose advances by the whole stretch since the last step, so playback keeps its speed at a
    // low rate. The driver ticks afterwards and sees the new clip times.
    anim->Evaluate(seconds);
    lastManualUpdateTime = Time::Now();
    driver.Tick(GetFadeOutDuration(), GetHitReactionFadeOutDuration());
}

void EnemyAnimController::ApplyGraphMode() {
    if (!anim) return;
    if (isDeepSleeping || visibilityTier != EnemyVisibilityTier::Visible) anim->Pause();
    else anim->Resume();
}

// Coming into view catches up at once, so the pose is current in the first visible frame. A change
// between the off-screen tiers just restarts the count.
void EnemyAnimController::SetVisibilityTier(EnemyVisibilityTier tier) {
    if (tier == visibilityTier) return;
    visibilityTier = tier;
    // Whoever wakes up begins where it fell asleep.
    if (tier == EnemyVisibilityTier::Visible && !isDeepSleeping && anim) EvaluateByHand();
    else lastManualUpdateTime = Time::Now();
    ApplyGraphMode();
}

void EnemyAnimController::SetDeepSleep(bool value) {
    if (value == isDeepSleeping) return;
    isDeepSleeping = value;
    // Set on falling asleep and on waking, so the time slept through is not played afterwards.
    lastManualUpdateTime = Time::Now();
    ApplyGraphMode();
}

void EnemyAnimController::PlayIdle() { if (AnimSet) driver.PlayLocomotion(AnimSet->Idle, AnimSet->LocomotionFadeDuration, false); }

void EnemyAnimController::PlayMove() { if (AnimSet) driver.PlayLocomotion(AnimSet->Move, AnimSet->LocomotionFadeDuration, false); }

void EnemyAnimController::PlayIdleFirstFrame() { if (AnimSet) driver.PlayLocomotionFirstFrame(AnimSet->Idle); }

void EnemyAnimController::PlayDeath() {
    if (!AnimSet || !AnimSet->Death) return;
    // Actions and hit reactions lie on layers of their own and are cut without a fade, so they
    // don't play over the fall.
    driver.StopAction(true, 0);
    driver.StopHitReaction(true, 0);
    driver.PlayLocomotion(AnimSet->Death, AnimSet->LocomotionFadeDuration, true);
}

void EnemyAnimController::ResetAfterRevive() {
    driver.StopAction(true, 0);
    driver.StopHitReaction(true, 0);
    driver.StopHold(0);
    driver.RestoreLayerWeights();
    if (AnimSet) driver.PlayLocomotion(AnimSet->Idle, AnimSet->LocomotionFadeDuration, true);
}

void EnemyAnimController::PlayAction(const CombatActionContext& context) {
    // Listeners hear of a start only if the driver accepted the action.
    if (!driver.PlayAction(context)) return;
    ActionEventTriggered({CombatActionEventType::Start, context.Action ? std::string(EnumName(context.Action->ActionKey)) : "", context});
}

void EnemyAnimController::StopAttack() { if (driver.HasPlayingAction()) driver.StopAction(false, GetFadeOutDuration()); }

bool EnemyAnimController::PlaySkillAnimation(const ClipRef& clip, float duration) {
    return driver.PlayExternalAction(clip, duration, "Skill", AnimSet ? AnimSet->LocomotionFadeDuration : 0.1f, GetFadeOutDuration());
}

void EnemyAnimController::StopSkillAnimation(bool immediate) { driver.StopExternalAction(immediate, GetFadeOutDuration()); }

void EnemyAnimController::PlayHitReaction() { if (AnimSet) driver.PlayHitReaction(AnimSet->HitReaction, AnimSet->HitReactionFadeDuration); }

void EnemyAnimController::OnDriverEvent(const CommonAnimActionEventContext& context) { ActionEventTriggered(context); }

void EnemyAnimController::OnDriverActionFinished(const CombatActionContext& context, int token) {
    ActionFinished(context);
    // A listener may have begun a new action just now. The token lets the layer fade only if the
    // finished action still owns it, so the new one isn't faded out.
    driver.FadeOutActionLayerIfOwner(token, GetFadeOutDuration());
}
