// Moves a foe's body. Off the screen it does so a few times a second, and not at all in deep sleep.
#pragma once

#include "engine/object/Component.h"
#include "game/combat/CommonAnimActionDriver.h"
#include "game/enemies/EnemyAnimSet.h"
#include "game/enemies/EnemyVisibilityTier.h"

class EnemyAnimController : public Component {
    COMPONENT(EnemyAnimController, Component, AnimSet)
public:
    static constexpr int BaseLayerIndex = 0, WeaponHoldLayerIndex = 1, ActionLayerIndex = 2, HitLayerIndex = 3;
    static constexpr float NearOffscreenUpdatesPerSecond = 5, FarOffscreenUpdatesPerSecond = 1;

    EnemyAnimSetRef AnimSet;                             // none: it stands still

    Listeners<const CommonAnimActionEventContext&> ActionEventTriggered{"EnemyAnimController.ActionEventTriggered"};
    Listeners<const CombatActionContext&> ActionFinished{"EnemyAnimController.ActionFinished"};

    void PlayIdle();
    void PlayMove();
    void PlayIdleFirstFrame();                           // a still pose, at once
    void PlayDeath();
    void ResetAfterRevive();
    void PlayAction(const CombatActionContext& context);
    void StopAttack();
    bool PlaySkillAnimation(const ClipRef& clip, float duration);            // stretched to that many seconds
    void StopSkillAnimation(bool immediate);
    void PlayHitReaction();
    bool IsPlayingAttack() const { return driver.IsActionLayerBusy(); }
    float GetFadeOutDuration() const { return AnimSet ? AnimSet->UpperBodyFadeOutDuration : 0.08f; }
    float GetHitReactionFadeOutDuration() const { return AnimSet ? AnimSet->HitReactionFadeDuration : 0.05f; }

    void SetVisibilityTier(EnemyVisibilityTier tier);
    void SetDeepSleep(bool isDeepSleeping);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void ApplyGraphMode();
    void EvaluateByHand();                               // all the game time since it was last done
    void OnDriverEvent(const CommonAnimActionEventContext& context);
    void OnDriverActionFinished(const CombatActionContext& context, int token);

    Ref<AnimationPlayer> anim;
    CommonAnimActionDriver driver{true};
    EnemyVisibilityTier visibilityTier = EnemyVisibilityTier::Visible;
    double lastManualUpdateTime = 0;
    bool isDeepSleeping = false;
};
