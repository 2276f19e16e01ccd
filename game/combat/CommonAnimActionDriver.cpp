/*
 * Plays a unit's clips on separate layers of one AnimationPlayer and reports the events and the
 * end of its actions. Initialize has to come first; without a player the play methods return
 * false. Tick fires due events, ends a finished action, then lets go of external clips and
 * flinches that have run out. Actions and external clips share one layer and one state, so
 * starting either replaces the other. PlayAction, PlayExternalAction and StopAction change
 * actionToken, by which a late callback can tell that its play is over.
 */
#include "game/combat/CommonAnimActionDriver.h"

#include "engine/time/Time.h"

void CommonAnimActionDriver::Initialize(AnimationPlayer& component, CommonAnimLayerConfig config) {
    anim = &component;
    layers = config;
    RestoreLayerWeights();
}

void CommonAnimActionDriver::SetMasks(
    std::shared_ptr<const BodyMask> hold, std::shared_ptr<const BodyMask> action, std::shared_ptr<const BodyMask> hit) {
    if (!anim) return;
    if (layers.HasHoldLayer()) anim->SetLayerMask(layers.HoldLayerIndex, std::move(hold));
    anim->SetLayerMask(layers.ActionLayerIndex, std::move(action));
    anim->SetLayerMask(layers.HitLayerIndex, std::move(hit));
}

void CommonAnimActionDriver::RestoreLayerWeights() {
    if (!anim) return;
    anim->SetLayerWeight(layers.BaseLayerIndex, 1);
    if (layers.HasHoldLayer()) anim->SetLayerWeight(layers.HoldLayerIndex, 0);
    anim->SetLayerWeight(layers.ActionLayerIndex, 0);
    anim->SetLayerWeight(layers.HitLayerIndex, 0);
}

void CommonAnimActionDriver::Tick(float externalActionFadeOutDuration, float hitReactionFadeOutDuration) {
    TickAction();
    // A missing state counts as finished, so a clip that could not be played does not leave the
    // layer busy.
    if (isExternalActionPlaying && (!actionState || actionState->NormalisedTime() >= 1))
        StopExternalAction(false, externalActionFadeOutDuration);
    if (hitState && hitState->NormalisedTime() >= 1) StopHitReaction(false, hitReactionFadeOutDuration);
}

ClipState* CommonAnimActionDriver::PlayClip(int layer, const ClipRef& clip, float fadeDuration, bool fromStart) {
    if (!anim || !clip || layer < 0) return nullptr;
    ClipState* const state = anim->Play(layer, clip, fadeDuration);
    if (!state) return nullptr;
    // Set afresh in case the state was used before: a stretch, hold or freeze from an earlier play
    // must not linger.
    state->speed = 1;
    state->isPlaying = true;
    if (fromStart) state->SetTime(0);
    return state;
}

void CommonAnimActionDriver::FadeLayer(int layer, float weight, float seconds) {
    // The check on the layer lets hold methods be called for units without a hold layer, whose
    // index is -1.
    if (anim && layer >= 0) anim->FadeLayer(layer, weight, seconds);
}

// While its layer fades a clip stays: an arm that snaps back would be seen.
void CommonAnimActionDriver::LetGo(Ref<ClipState>& state, float fadeDuration) {
    // Without a fade the clip stops at once. Either way the driver forgets the state, so it counts
    // as no longer playing while the layer still fades.
    if (state && fadeDuration <= 0) state->Stop();
    state = nullptr;
}

// ---- base layer

bool CommonAnimActionDriver::PlayLocomotion(const ClipRef& clip, float fadeDuration, bool forceRestart) {
    if (!anim || !clip) return false;
    CancelBaseOneShot(false);
    // Asking for the clip already in place changes nothing, so a caller may repeat its request
    // each frame without restarting the walk.
    if (!forceRestart && locomotionState && &locomotionState->GetClip() == clip.get()) return true;
    ClipState* const state = PlayClip(layers.BaseLayerIndex, clip, fadeDuration, forceRestart);
    locomotionState = state;
    return state;
}

bool CommonAnimActionDriver::PlayBaseOneShotAndHold(const ClipRef& clip, float fadeDuration, Callback<> onEnd) {
    if (!anim || !clip) return false;
    CancelBaseOneShot(false);
    ClipState* const state = PlayClip(layers.BaseLayerIndex, clip, fadeDuration, true);
    if (!state) return false;
    // The one-shot also becomes the locomotion state, since it takes over the base layer and keeps
    // its last frame there.
    locomotionState = baseOneShotState = state;
    baseOneShotEnd = std::move(onEnd);
    state->onEnd = Bind<&CommonAnimActionDriver::OnBaseOneShotEnd>(this);
    return true;
}

void CommonAnimActionDriver::OnBaseOneShotEnd() {
    ClipState* const state = baseOneShotState.Get();
    if (!state) return;
    state->onEnd = {};
    state->SetNormalisedTime(1);
    state->isPlaying = false;
    baseOneShotState = nullptr;
    // The callback is taken out and the one-shot forgotten before the call, so the callback may
    // start the next base clip without being wiped afterwards.
    std::exchange(baseOneShotEnd, {})();
}

void CommonAnimActionDriver::CancelBaseOneShot(bool stopState) {
    // A cancelled one-shot never reports its end: both the stored callback and the state's own
    // hook are dropped.
    baseOneShotEnd = {};
    ClipState* const state = baseOneShotState.Get();
    baseOneShotState = nullptr;
    if (!state) return;
    state->onEnd = {};
    if (stopState) state->Stop();
}

bool CommonAnimActionDriver::PlayLocomotionFirstFrame(const ClipRef& clip) {
    if (!PlayLocomotion(clip, 0, true)) return false;
    // Poses the unit now, without advancing time, instead of at the animation's next update.
    anim->Evaluate(0);
    return true;
}

bool CommonAnimActionDriver::HoldBaseLastFrame(const ClipRef& clip) {
    if (!PlayLocomotion(clip, 0, true)) return false;
    locomotionState->SetNormalisedTime(1);
    locomotionState->isPlaying = false;
    anim->Evaluate(0);
    return true;
}

// ---- action layer

bool CommonAnimActionDriver::PlayAction(const CombatActionContext& context) {
    if (!context.Action || !context.Action->Clip || !anim) return false;
    const CombatActionContext next = context;            // it may be the one that is stopped here
    if (HasPlayingAction()) StopAction(true, 0);
    ForgetExternalAction();
    playingAction = next;
    // A new token marks this play. Bits and hold time start from zero, as those of the last action
    // would swallow events or freeze the clip.
    actionToken++;
    triggeredEvents = 0;
    holdLeft = 0;
    const CombatActionData& action = *next.Action;
    actionState = PlayClip(layers.ActionLayerIndex, action.Clip, action.FadeDuration, true);
    // Stretches the clip to the wanted duration: a clip of 1.2 seconds with a Duration of 0.8
    // plays at 1.5.
    if (actionState && action.Duration > 0) actionState->speed = action.Clip->length / action.Duration;
    FadeLayer(layers.ActionLayerIndex, 1, action.FadeDuration);
    return true;
}

void CommonAnimActionDriver::HoldAction(float seconds) {
    // A second hold during a running one is ignored, as the clip stands at speed 0 and its time
    // left could not be worked out.
    if (!HasPlayingAction() || holdLeft > 0 || actionState->speed <= 0) return;
    const float left = (actionState->Length() - actionState->Time()) / actionState->speed;
    // At most 30% of the time left is held, so that catching up stays moderate. With 0.6 seconds
    // left at speed 1, a hold of 0.1 leaves 0.5 for the rest, which then plays at 0.6 / 0.5 = 1.2.
    holdLeft = std::min(seconds, left * 0.3f);
    timeAfterHold = left - holdLeft;
    if (holdLeft > 0) actionState->speed = 0;
}

void CommonAnimActionDriver::TickHold() {
    if (holdLeft <= 0 || (holdLeft -= Time::Delta()) > 0 || !actionState) return;
    // By now holdLeft is zero or slightly negative. Adding it takes the overshoot of the last
    // frame off the time left, and the floor avoids a division by zero.
    actionState->speed = (actionState->Length() - actionState->Time()) / std::max(timeAfterHold + holdLeft, 0.01f);
}

void CommonAnimActionDriver::TickAction() {
    if (!playingAction.Action) return;
    TickHold();
    // Events go out before the end is checked, so one at time 1 still fires in the frame that
    // finishes the action.
    if (actionState) FireEvents(Clamp01(actionState->NormalisedTime()));
    // Asked again because a listener may have stopped or replaced the action. An action without a
    // state finishes on its first tick, with no events.
    if (!playingAction.Action || (actionState && actionState->NormalisedTime() < 1)) return;
    // Cleared before ActionFinished goes out, so a listener can start the next action from there.
    // The layer keeps its weight, which holds the last pose.
    const CombatActionContext finished = std::exchange(playingAction, {});
    const int token = actionToken;
    triggeredEvents = 0;
    if (actionState) {
        actionState->SetNormalisedTime(1);
        actionState->isPlaying = false;
        actionState = nullptr;
    }
    ActionFinished(finished, token);
}

void CommonAnimActionDriver::FireEvents(float normalisedTime) {
    // Holding a reference keeps the event list alive even if a listener stops the action. Only the
    // first 32 events can fire, one for each bit of triggeredEvents.
    const std::shared_ptr<const CombatActionData> action = playingAction.Action;
    const int token = actionToken;
    for (size_t i = 0; i < action->Events.size() && i < 32; i++) {
        const CombatActionEvent& event = action->Events[i];
        const uint32_t bit = 1u << i;
        if ((triggeredEvents & bit) || event.NormalizedTime > normalisedTime) continue;
        // Marked before the call, so the event cannot fire twice. After a long frame several may
        // be due; they go out in list order.
        triggeredEvents |= bit;
        ActionEventTriggered({event.Type, event.Key, playingAction});
        if (token != actionToken) return;                // a listener stopped it
    }
}

void CommonAnimActionDriver::ForgetExternalAction() {
    isExternalActionPlaying = false;
    externalActionKey.clear();
}

void CommonAnimActionDriver::StopAction(bool immediate, float fadeDuration) {
    // Makes a pending FadeOutActionLayerIfOwner of the stopped play do nothing. ActionFinished is
    // not raised for a stopped action.
    actionToken++;
    triggeredEvents = 0;
    playingAction = {};
    ForgetExternalAction();
    LetGo(actionState, immediate ? 0 : fadeDuration);
    FadeLayer(layers.ActionLayerIndex, 0, immediate ? 0 : fadeDuration);
}

bool CommonAnimActionDriver::PlayExternalAction(
    const ClipRef& clip, float duration, const std::string& actionKey, float fadeDuration, float actionFadeOutDuration) {
    if (!clip || !anim) return false;
    // Fades the layer out, but the FadeLayer below asks for full weight again right away.
    StopAction(false, actionFadeOutDuration);
    externalActionKey = actionKey;
    isExternalActionPlaying = true;
    actionToken++;
    actionState = PlayClip(layers.ActionLayerIndex, clip, fadeDuration, true);
    if (actionState && duration > 0) actionState->speed = clip->length / duration;
    FadeLayer(layers.ActionLayerIndex, 1, fadeDuration);
    return true;
}

void CommonAnimActionDriver::StopExternalAction(bool immediate, float fadeDuration) {
    if (!isExternalActionPlaying) return;
    ForgetExternalAction();
    // The state is let go only if no action owns it.
    if (actionState && !playingAction.Action) {
        const bool isSeenFading = !immediate && fadeDuration > 0 && anim && anim->LayerWeight(layers.ActionLayerIndex) > 0;
        // Freezing makes sense only while the pose can be seen: with a fade and some layer weight
        // left.
        if (preservesExternalPose && isSeenFading) actionState->isPlaying = false;
        LetGo(actionState, immediate ? 0 : fadeDuration);
    }
    FadeLayer(layers.ActionLayerIndex, 0, immediate ? 0 : fadeDuration);
}

void CommonAnimActionDriver::FadeOutActionLayer(float fadeDuration) { FadeLayer(layers.ActionLayerIndex, 0, fadeDuration); }

void CommonAnimActionDriver::FadeOutActionLayerIfOwner(int token, float fadeDuration) {
    if (token == actionToken) FadeOutActionLayer(fadeDuration);
}

// ---- hold layer

bool CommonAnimActionDriver::RefreshHold(const ClipRef& clip, float fadeInDuration, bool forceRestart) {
    if (!layers.HasHoldLayer() || !anim) return false;
    if (!clip) {
        // No clip means no weapon pose, and the fade-in time then serves as the fade-out time.
        StopHold(fadeInDuration);
        return false;
    }
    const bool isShown = holdState && holdState->Weight() > 0 && &holdState->GetClip() == clip.get();
    // The clip itself starts without a fade, because the layer's weight does the blending. If the
    // same clip is still showing, it is left running and only the layer is faded back in.
    if (forceRestart || !isShown) holdState = PlayClip(layers.HoldLayerIndex, clip, 0, true);
    if (forceRestart || !isShown || !isHoldVisible) FadeLayer(layers.HoldLayerIndex, 1, fadeInDuration);
    isHoldVisible = true;
    return true;
}

void CommonAnimActionDriver::StopHold(float fadeOutDuration) {
    LetGo(holdState, fadeOutDuration);
    FadeOutHold(fadeOutDuration);
}

void CommonAnimActionDriver::FadeOutHold(float fadeOutDuration) {
    FadeLayer(layers.HoldLayerIndex, 0, fadeOutDuration);
    isHoldVisible = false;
}

// ---- hit layer

bool CommonAnimActionDriver::PlayHitReaction(const ClipRef& clip, float fadeDuration) {
    if (!clip || !anim) return false;
    // The layer is at full weight at once, so a flinch shows even when the last one was fading
    // out. The clip restarts on each hit.
    anim->SetLayerWeight(layers.HitLayerIndex, 1);
    hitState = PlayClip(layers.HitLayerIndex, clip, fadeDuration, true);
    return bool(hitState);
}

void CommonAnimActionDriver::StopHitReaction(bool immediate, float fadeDuration) {
    LetGo(hitState, immediate ? 0 : fadeDuration);
    FadeLayer(layers.HitLayerIndex, 0, immediate ? 0 : fadeDuration);
}
