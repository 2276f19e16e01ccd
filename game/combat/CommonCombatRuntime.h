// The rhythm of normal attacks: while there is a target, one attack after the other, with a pause in between.
#pragma once

#include "game/combat/CombatAction.h"

enum class CombatRuntimeState : int { Idle, PlayingAction, AttackInterval };
enum class CombatActionFinishResult : int { StopCombat, EnterInterval, ChainNext };

class CommonCombatRuntime : public Object {
public:
    using ActionList = std::vector<std::shared_ptr<const CombatActionData>>;

    Listeners<const CombatActionContext&> ActionRequested{"ActionRequested"};
    Listeners<const CombatActionContext&, bool> ActionCancelled{"ActionCancelled"};          // with the wish to tell others
    Listeners<float> AttackIntervalStarted{"AttackIntervalStarted"};
    Listeners<> AttackIntervalFinished{"AttackIntervalFinished"};
    Listeners<> CombatReset{"CombatReset"};

    void SetNormalAttacks(const ActionList& actions, float attackInterval, float comboResetTime);
    void UpdateNormalAttackTiming(const ActionList& actions, float attackInterval);          // the combo goes on
    void SetTarget(Node* target) { this->target = target; }
    void SetExternalActionLocked(bool locked);                               // a skill has the body: no new attack
    void Tick(float deltaTime);
    bool RequestNormalAttack();
    CombatActionFinishResult NotifyActionFinished();                         // the owner's animation of the attack has ended
    void CancelCurrentAction(bool notify);
    void ResetRuntime();

    CombatRuntimeState State() const { return state; }
    Node* Target() const { return target.Get(); }
    const CombatActionContext& CurrentAction() const { return currentAction; }
    bool ExternalActionLocked() const { return isExternalActionLocked; }
    bool IsTargetInRange() const { return isTargetInRange; }
    bool CanAutoAttack() const { return !isExternalActionLocked && target && !normalAttacks.empty(); }

private:
    void TakeActions(const ActionList& actions);

    CombatRuntimeState state = CombatRuntimeState::Idle;
    Ref<Node> target;
    CombatActionContext currentAction;
    bool isExternalActionLocked = false, isTargetInRange = false;
    ActionList normalAttacks;
    int comboIndex = 0;
    float intervalTimer = 0;
    // How late a frame ended the last pause: the next one is shorter, so that slow phones strike as often.
    float overdue = 0;
    double lastNormalAttackTime = -999;
    float attackInterval = 0, comboResetTime = 1;
};
