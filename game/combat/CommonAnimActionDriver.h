// Plays a unit's four layers: how it stands and walks, how it holds its weapon, what it does, how it flinches.
//
// Its owner ticks it once a frame. A finished action keeps its last pose until the owner fades the action layer out.
#pragma once

#include "game/combat/CombatAction.h"

#include <string_view>

struct CommonAnimLayerConfig {
    int BaseLayerIndex = 0, HoldLayerIndex = -1, ActionLayerIndex = 1, HitLayerIndex = 2;

    static constexpr CommonAnimLayerConfig WithHold(int base, int hold, int action, int hit) { return {base, hold, action, hit}; }
    static constexpr CommonAnimLayerConfig WithoutHold(int base, int action, int hit) { return {base, -1, action, hit}; }
    bool HasHoldLayer() const { return HoldLayerIndex >= 0; }
};

class CommonAnimActionDriver : public Object {
public:
    // True: a faded-out skill clip freezes in its last pose while it fades.
    explicit CommonAnimActionDriver(bool preserveExternalActionPoseOnFadeOut)
        : preservesExternalPose(preserveExternalActionPoseOnFadeOut) {}

    void Initialize(AnimationPlayer& component, CommonAnimLayerConfig config);
    void SetMasks(std::shared_ptr<const BodyMask> hold, std::shared_ptr<const BodyMask> action, std::shared_ptr<const BodyMask> hit);
    void RestoreLayerWeights();
    void Tick(float externalActionFadeOutDuration, float hitReactionFadeOutDuration);

    Listeners<const CommonAnimActionEventContext&> ActionEventTriggered{"ActionEventTriggered"};
    Listeners<const CombatActionContext&, int> ActionFinished{"ActionFinished"};             // with the token of that play

    // ---- base layer
    bool PlayLocomotion(const ClipRef& clip, float fadeDuration, bool forceRestart);
    bool PlayBaseOneShotAndHold(const ClipRef& clip, float fadeDuration, Callback<> onEnd);  // holds its last frame
    void CancelBaseOneShot(bool stopState);
    bool PlayLocomotionFirstFrame(const ClipRef& clip);
    bool HoldBaseLastFrame(const ClipRef& clip);

    // ---- action layer
    bool PlayAction(const CombatActionContext& context);
    void StopAction(bool immediate, float fadeDuration);
    // Stands still for a moment and catches up afterwards: the action still ends when it would have.
    void HoldAction(float seconds);
    // Clips that somebody else times, such as skills: stretched to `duration`, without events.
    bool PlayExternalAction(
        const ClipRef& clip, float duration, const std::string& actionKey, float fadeDuration, float actionFadeOutDuration);
    void StopExternalAction(bool immediate, float fadeDuration);
    void FadeOutActionLayer(float fadeDuration);
    void FadeOutActionLayerIfOwner(int token, float fadeDuration);           // unless another action has begun since

    // ---- hold layer
    bool RefreshHold(const ClipRef& clip, float fadeInDuration, bool forceRestart);
    void StopHold(float fadeOutDuration);
    void FadeOutHold(float fadeOutDuration);

    // ---- hit layer
    bool PlayHitReaction(const ClipRef& clip, float fadeDuration);
    void StopHitReaction(bool immediate, float fadeDuration);

    const CombatActionContext& CurrentAction() const { return playingAction; }
    bool HasPlayingAction() const { return actionState && playingAction.Action; }
    bool HasLocomotionState() const { return bool(locomotionState); }
    bool IsExternalActionPlaying() const { return isExternalActionPlaying; }
    const std::string& ExternalActionKey() const { return externalActionKey; }
    bool IsActionLayerBusy() const { return HasPlayingAction() || isExternalActionPlaying; }
    bool IsHitReactionPlaying() const { return bool(hitState); }
    bool IsHoldVisible() const { return isHoldVisible; }

private:
    ClipState* PlayClip(int layer, const ClipRef& clip, float fadeDuration, bool fromStart);
    void FadeLayer(int layer, float weight, float seconds);
    static void LetGo(Ref<ClipState>& state, float fadeDuration);
    void TickAction();
    void TickHold();
    void FireEvents(float normalisedTime);
    void ForgetExternalAction();
    void OnBaseOneShotEnd();

    const bool preservesExternalPose;
    Ref<AnimationPlayer> anim;
    CommonAnimLayerConfig layers;
    Ref<ClipState> locomotionState, holdState, actionState, hitState, baseOneShotState;
    CombatActionContext playingAction;
    uint32_t triggeredEvents = 0;                        // one bit for each event of the action
    int actionToken = 0;
    float holdLeft = 0, timeAfterHold = 0;               // seconds
    Callback<> baseOneShotEnd;
    bool isHoldVisible = false, isExternalActionPlaying = false;
    std::string externalActionKey;
};
