/*
 * Paces the normal attacks of a unit as a small state machine. Tick counts down the pause and,
 * once idle with a target and no lock, has RequestNormalAttack pick the next attack of the combo
 * and announce it. Tick does not end an attack: the owner must call NotifyActionFinished, which
 * begins the pause or chains the next attack at once.
 */
#include "game/combat/CommonCombatRuntime.h"

#include "engine/time/Time.h"

#include <algorithm>

// Entries without a clip are dropped, so combo positions count only those that can be played.
void CommonCombatRuntime::TakeActions(const ActionList& actions) {
    normalAttacks.clear();
    for (const auto& action : actions) if (action && action->Clip) normalAttacks.push_back(action);
}

void CommonCombatRuntime::SetNormalAttacks(const ActionList& actions, float attackInterval, float comboResetTime) {
    // Cancel first: listeners still get the old action, which ResetRuntime would wipe silently.
    CancelCurrentAction(true);
    ResetRuntime();
    TakeActions(actions);
    this->attackInterval = std::max(0.f, attackInterval);
    this->comboResetTime = std::max(0.f, comboResetTime);
    intervalTimer = 0;
    CombatReset();
}

void CommonCombatRuntime::UpdateNormalAttackTiming(const ActionList& actions, float attackInterval) {
    TakeActions(actions);
    this->attackInterval = std::max(0.f, attackInterval);
    // A shorter list must not leave the combo past its end: position 2 of a list cut to two
    // becomes 1.
    comboIndex = std::clamp(comboIndex, 0, std::max(0, int(normalAttacks.size()) - 1));
}

void CommonCombatRuntime::SetExternalActionLocked(bool locked) {
    isExternalActionLocked = locked;
    // The timer runs on, so a lock does not shorten the pause.
    if (locked && state == CombatRuntimeState::AttackInterval) state = CombatRuntimeState::Idle;
}

void CommonCombatRuntime::Tick(float deltaTime) {
    if (intervalTimer > 0) {
        intervalTimer -= deltaTime;
        if (intervalTimer <= 0) {
            // With 0.02 s left and a frame of 0.05 s, 0.03 s are carried over: a pause of 0.5 s
            // next time lasts 0.47 s.
            overdue = -intervalTimer;
            intervalTimer = 0;
            if (state == CombatRuntimeState::AttackInterval) state = CombatRuntimeState::Idle;
            AttackIntervalFinished();
        }
    }
    isTargetInRange = bool(target);
    if (!CanAutoAttack()) {
        if (state == CombatRuntimeState::AttackInterval) state = CombatRuntimeState::Idle;
        return;
    }
    if (state == CombatRuntimeState::PlayingAction) return;
    if (intervalTimer > 0) state = CombatRuntimeState::AttackInterval;
    else if (state == CombatRuntimeState::Idle) RequestNormalAttack();
}

bool CommonCombatRuntime::RequestNormalAttack() {
    if (normalAttacks.empty()) return false;
    // Measured from the start of the last attack, so the reset time has to cover the attack and
    // its pause.
    if (Time::Now() - lastNormalAttackTime > comboResetTime) comboIndex = 0;
    const int count = int(normalAttacks.size()), index = std::clamp(comboIndex, 0, count - 1);
    const auto action = normalAttacks[size_t(index)];
    comboIndex = (index + 1) % count;
    lastNormalAttackTime = Time::Now();
    currentAction = {CombatActionType::NormalAttack, action, target, index, action->Source};
    state = CombatRuntimeState::PlayingAction;
    // A copy, since a listener may cancel and so clear currentAction during the call.
    const CombatActionContext requested = currentAction;
    ActionRequested(requested);
    return true;
}

CombatActionFinishResult CommonCombatRuntime::NotifyActionFinished() {
    if (state != CombatRuntimeState::PlayingAction) return CombatActionFinishResult::StopCombat;
    currentAction = {};
    intervalTimer = std::max(0.f, attackInterval - std::exchange(overdue, 0.f));
    if (!CanAutoAttack()) {
        state = CombatRuntimeState::Idle;
        intervalTimer = 0;
        return CombatActionFinishResult::StopCombat;
    }
    if (intervalTimer > 0) {
        state = CombatRuntimeState::AttackInterval;
        AttackIntervalStarted(intervalTimer);
        return CombatActionFinishResult::EnterInterval;
    }
    state = CombatRuntimeState::Idle;
    AttackIntervalFinished();
    return RequestNormalAttack() ? CombatActionFinishResult::ChainNext : CombatActionFinishResult::StopCombat;
}

void CommonCombatRuntime::CancelCurrentAction(bool notify) {
    if (state == CombatRuntimeState::PlayingAction && currentAction.Action) {
        const CombatActionContext cancelled = currentAction;
        ActionCancelled(cancelled, notify);
    }
    state = CombatRuntimeState::Idle;
    currentAction = {};
}

void CommonCombatRuntime::ResetRuntime() {
    state = CombatRuntimeState::Idle;
    currentAction = {};
    isTargetInRange = false;
    comboIndex = 0;
    lastNormalAttackTime = -999;
}
