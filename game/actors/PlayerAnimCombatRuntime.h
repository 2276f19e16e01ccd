// The hero's rhythm of attacks: the combo of his weapon, as fast as he is.
#pragma once

#include "game/actors/PlayerWeaponAnimSet.h"
#include "game/combat/CommonCombatRuntime.h"

class WeaponItemModel;

enum class PlayerAnimActionType : int { NormalAttack, Skill };
using PlayerAnimCombatState = CombatRuntimeState;
using PlayerAnimActionFinishResult = CombatActionFinishResult;

// A snapshot of one strike, taken when it is requested. ActionDuration already includes the attack
// speed of that moment; a later change of speed doesn't alter it.
struct PlayerAnimActionContext {
    PlayerAnimActionType ActionType = PlayerAnimActionType::NormalAttack;
    const CommonAnimActionData* Action = nullptr;        // none: no action
    const PlayerWeaponAnimSet* Weapon = nullptr;
    Ref<::WeaponItemModel> WeaponItem;
    Ref<Node> Target;
    int ComboIndex = 0;
    float ActionDuration = 0;
};

// Wraps CommonCombatRuntime for the hero. The owner calls Tick with the frame time, plays what
// ActionRequested hands it and answers with NotifyActionFinished or CancelCurrentAction. Weapon,
// item and speed live here, while state, target and external lock live in the inner runtime and
// are only passed through.
class PlayerAnimCombatRuntime : public Object {
public:
    PlayerAnimCombatRuntime();

    Listeners<const PlayerAnimActionContext&> ActionRequested{"ActionRequested"};
    Listeners<const PlayerAnimActionContext&, bool> ActionCancelled{"ActionCancelled"};
    // These three hand out the inner runtime's own listeners, so subscribers hear it directly,
    // without a handler in between.
    Listeners<float>& AttackIntervalStarted() { return runtime.AttackIntervalStarted; }
    Listeners<>& AttackIntervalFinished() { return runtime.AttackIntervalFinished; }
    Listeners<>& CombatReset() { return runtime.CombatReset; }

    void SetWeapon(const PlayerWeaponAnimSet* set, WeaponItemModel* item);
    void UpdateAttackSpeed(float multiplier);                                // never slower than 1
    // Goes down to 0.1, where UpdateAttackSpeed stops at 1. Both write the same multiplier, so the
    // last call wins.
    void UpdateTowerAttackSpeed(float multiplier);
    void SetTarget(Node* target) { runtime.SetTarget(target); }
    void SetExternalActionLocked(bool locked) { runtime.SetExternalActionLocked(locked); }
    void Tick(float deltaTime) { runtime.Tick(deltaTime); }
    PlayerAnimActionFinishResult NotifyActionFinished();
    void CancelCurrentAction(bool notify);
    void ResetRuntime();

    const PlayerWeaponAnimSet* Weapon() const { return weapon; }
    ::WeaponItemModel* WeaponItem() const { return weaponItem.Get(); }
    const PlayerAnimActionContext& CurrentAction() const { return currentAction; }
    const CombatActionContext& CurrentRequest() const { return runtime.CurrentAction(); }    // the same, as the driver plays it
    PlayerAnimCombatState State() const { return runtime.State(); }
    Node* Target() const { return runtime.Target(); }
    bool IsTargetInRange() const { return runtime.IsTargetInRange(); }
    bool ExternalActionLocked() const { return runtime.ExternalActionLocked(); }
    // Range isn't part of the answer: with a weapon, a target and no lock this is true even when
    // the target is too far away; ask IsTargetInRange for that.
    bool CanAutoAttack() const { return !ExternalActionLocked() && weapon && weapon->HasWeapon && Target(); }

private:
    void OnActionRequested(const CombatActionContext& request);
    void OnActionCancelled(const CombatActionContext& request, bool notify);
    void SetAttackSpeed(float multiplier);
    CommonCombatRuntime::ActionList BuildAttacks() const;
    float AttackDuration() const;
    float AttackInterval() const;

    // A plain pointer that isn't owned, so the set must outlive its use here. Those from
    // PlayerWeaponAnimSet::Find do, as they sit in a static map.
    const PlayerWeaponAnimSet* weapon = nullptr;
    Ref<::WeaponItemModel> weaponItem;
    PlayerAnimActionContext currentAction;
    CommonCombatRuntime runtime;
    // Survives a change of weapon, since SetWeapon applies it to the new attacks too. Both ways of
    // setting it keep it at 0.1 or more, so dividing by it is sound.
    float attackSpeedMultiplier = 1;
};
