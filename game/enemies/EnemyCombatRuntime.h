// The rhythm of a foe's blows at the player: each as long as its row says, with the row's rest in between.
#pragma once

#include "game/combat/CommonCombatRuntime.h"
#include "game/enemies/EnemyAnimSet.h"

using EnemyCombatState = CombatRuntimeState;

class EnemyCombatRuntime : public Object {
public:
    EnemyCombatRuntime();

    Listeners<const CombatActionContext&> ActionRequested{"EnemyCombatRuntime.ActionRequested"};
    Listeners<bool> ActionFinished{"EnemyCombatRuntime.ActionFinished"};     // whether the fight can go on

    void Init(EnemyAnimSetRef animSet, float attackTime, float attackInterval);
    void SetAnimSet(EnemyAnimSetRef animSet);            // without a rest between blows
    void Reset();
    void Tick(float deltaTime);
    CombatActionFinishResult NotifyActionFinished(bool canContinueCombat);
    void SetExternalActionLocked(bool locked) { runtime.SetExternalActionLocked(locked); }
    bool ExternalActionLocked() const { return runtime.ExternalActionLocked(); }
    EnemyCombatState State() const { return runtime.State(); }
    const CombatActionContext& CurrentAction() const { return currentAction; }

private:
    CommonCombatRuntime::ActionList BuildNormalAttacks() const;
    void TargetPlayer();
    void OnActionRequested(const CombatActionContext& context);

    CommonCombatRuntime runtime;
    CombatActionContext currentAction;
    EnemyAnimSetRef animSet;
    float attackTime = 1;
};
