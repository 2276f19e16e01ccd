// Animates the hero: how he walks, holds his weapon, strikes, flinches, falls and gets up again.
#pragma once

#include "engine/physics/Physics.h"
#include "game/actors/PlayerAnimCombatRuntime.h"
#include "game/combat/CommonAnimActionDriver.h"

enum class PlayerAnimActionEventType : int { ActionStart, Hit, ActionEnd, Custom };

// A timed moment of a normal attack.
struct PlayerAnimActionEventContext {
    // The default is ActionStart, so a context filled only in part reads as the beginning of an
    // action; set EventType explicitly for the other moments.
    PlayerAnimActionEventType EventType = PlayerAnimActionEventType::ActionStart;
    std::string Key;
    // A full copy of the action's context, so a listener can read weapon, target and combo index
    // from it even after the combat runtime has emptied its own current action.
    PlayerAnimActionContext ActionContext;
};

// Joins two helpers to one body. The combat runtime holds weapon, target and combo and asks for
// strikes, the driver plays them and reports their moments and their end, and the public listeners
// tell the rest of the game. Movement comes in as a plain number through SetMoveValue, and skills
// take the body through the external lock. Death, revival and the opening pose use the whole body,
// for which isFullBodyAnimationLocked is kept.
class PlayerAnimAttackController : public Component {
    COMPONENT(PlayerAnimAttackController, Component, animComponent, startWeaponType, readRigidbodyVelocity, moveRigidbody, moveThreshold,
              carryIdle, carryMove, deathAnimation, reviveAnimation, weaponGetAnimation, lifecycleAnimationFadeDuration)
public:
    static constexpr const char* WeaponConfigResourcesPath = "Config/WeaponConfig";

    Listeners<const PlayerAnimActionContext&> ActionStarted{"ActionStarted"}, ActionFinished{"ActionFinished"},
        ActionCancelled{"ActionCancelled"};
    Listeners<const PlayerAnimActionEventContext&> ActionEventTriggered{"ActionEventTriggered"};
    // Carries the length of the pause exactly as the combat runtime reports it, already divided by
    // the attack speed.
    Listeners<float> AttackIntervalStarted{"AttackIntervalStarted"};
    Listeners<> AttackIntervalFinished{"AttackIntervalFinished"};
    // Listeners get a reference, so there has to be a set to announce; empty hands are told by its
    // HasWeapon being false, not by null.
    Listeners<const PlayerWeaponAnimSet&> WeaponChanged{"WeaponChanged"};

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

    // ---- weapon
    bool SetWeapon(BaseWeaponType type, WeaponItemModel* item = nullptr);    // false when there is no set for the type
    void SetWeapon(const PlayerWeaponAnimSet* set, WeaponItemModel* item = nullptr);
    void ClearWeapon() { SetWeapon(BaseWeaponType::Empty); }
    const PlayerWeaponAnimSet* CurrentWeapon() const { return combat.Weapon(); }
    WeaponItemModel* CurrentWeaponItem() const { return combat.WeaponItem(); }
    BaseWeaponType CurrentWeaponType() const { return currentWeaponType; }
    // False in two cases: no set at all, or a set for empty hands. Check this rather than
    // CurrentWeapon(), which isn't null for empty hands that have a set of their own.
    bool HasWeapon() const { return CurrentWeapon() && CurrentWeapon()->HasWeapon; }

    // ---- fighting: he strikes by himself while he has a target
    void SetTarget(Node* target) { combat.SetTarget(target); }
    Node* CurrentTarget() const { return combat.Target(); }
    bool IsTargetInRange() const { return combat.IsTargetInRange(); }
    bool CanAutoAttack() const { return combat.CanAutoAttack(); }
    PlayerAnimCombatState CombatState() const { return combat.State(); }
    // The combat runtime raises anything below 1 to 1, so 0.8 has the same effect as 1.
    void UpdateAttackSpeed(float multiplier) { combat.UpdateAttackSpeed(multiplier); }
    void UpdateTowerAttackSpeed(float multiplier);       // of the tower's hero only
    void CancelCurrentAction();                                              // the combo begins anew
    void PlayHitReaction();
    void HoldOnContact() { driver.HoldAction(0.05f); }                       // the blade meets something

    // ---- skills have the body while they play
    void SetExternalActionLocked(bool locked);
    bool PlayExternalSkillAnimation(const ClipRef& clip, float duration, const std::string& actionKey, float fadeDuration);
    void StopExternalSkillAnimation(bool immediate);

    // ---- moving
    void SetMoveValue(float value) { moveValue = std::max(0.f, value); }
    // Standing exactly on the threshold counts as still: with 0.05, a value of 0.05 is not moving
    // and 0.06 is. Negative input was already raised to 0 by SetMoveValue.
    bool IsMoving() const { return moveValue > moveThreshold; }
    void SetCarryingSceneBox(bool carrying);

    // ---- with the whole body; nothing else plays meanwhile
    void PlayDeath(Callback<> onComplete);                                   // stays down
    void PlayRevive(Callback<> onComplete);
    void HoldOpeningPose();                                                  // lies on the ground
    // Ask before PlayWeaponGet: it needs a clip to be set and no full-body animation in progress.
    bool CanPlayWeaponGet() const { return weaponGetAnimation && !isFullBodyAnimationLocked; }
    void PlayWeaponGet(Callback<> onComplete);
    void StopWeaponGet();
    void ResetAfterRevive() { RestoreBaseAnimation(); }
    void CompleteReviveAnimation(Callback<> onComplete);

private:
    void OnActionRequested(const PlayerAnimActionContext& context);
    void OnCombatCancelled(const PlayerAnimActionContext& context, bool notify);
    void OnCombatReset();
    void OnAttackIntervalStarted(float seconds) { AttackIntervalStarted(seconds); }
    void OnAttackIntervalFinished() { AttackIntervalFinished(); }
    void OnDriverEvent(const CommonAnimActionEventContext& context);
    void OnDriverFinished(const CombatActionContext& context, int token);
    void OnReviveClipEnd();

    void ApplyMasks();
    void RefreshLocomotion(bool force);
    void TickHold();
    void PrepareFullBody();
    void RestoreBaseAnimation();
    void StopAllLayers();
    float ActionFadeOut() const;
    float HoldFadeOut() const;
    float HitFade() const;

    Ref<AnimationPlayer> animComponent;
    BaseWeaponType startWeaponType = BaseWeaponType::Empty, currentWeaponType = BaseWeaponType::Empty;
    bool readRigidbodyVelocity = true;
    Ref<RigidBody> moveRigidbody;
    float moveThreshold = 0.05f;
    ClipRef carryIdle, carryMove, deathAnimation, reviveAnimation, weaponGetAnimation;
    float lifecycleAnimationFadeDuration = 0.1f;

    float moveValue = 0;
    PlayerAnimCombatRuntime combat;
    CommonAnimActionDriver driver{false};
    // Kept apart from combat.CurrentAction(), which the runtime empties as soon as a finish or a
    // cancel is reported to it; whoever handles the end of an action can still read here what was
    // playing.
    PlayerAnimActionContext playingAction;
    Callback<> reviveCompleted;
    bool wasMoving = false, isCarryingSceneBox = false, isFullBodyAnimationLocked = false, isWeaponGetPlaying = false;
};
