/*
 * Wraps the shared combat runtime for a foe that fights the player. Init turns the animation set's
 * normal attacks into timed actions; Tick keeps the target current and moves the inner runtime on.
 * When that runtime asks for an action, the request is stored and passed to this class's
 * listeners. NotifyActionFinished closes the round: it clears the stored action, tells the
 * listeners and then the inner runtime.
 */
#include "game/enemies/EnemyCombatRuntime.h"

#include "game/actors/BasePlayer.h"

EnemyCombatRuntime::EnemyCombatRuntime() { runtime.ActionRequested.Add(Bind<&EnemyCombatRuntime::OnActionRequested>(this)); }

void EnemyCombatRuntime::Init(EnemyAnimSetRef set, float time, float interval) {
    animSet = std::move(set);
    // Must come before BuildNormalAttacks, which reads it; zero or less becomes 1 second.
    attackTime = time > 0 ? time : 1;
    runtime.SetNormalAttacks(BuildNormalAttacks(), interval, animSet ? animSet->ComboResetTime : 1);
    TargetPlayer();
}

void EnemyCombatRuntime::SetAnimSet(EnemyAnimSetRef set) {
    animSet = std::move(set);
    runtime.SetNormalAttacks(BuildNormalAttacks(), 0, animSet ? animSet->ComboResetTime : 1);
}

CommonCombatRuntime::ActionList EnemyCombatRuntime::BuildNormalAttacks() const {
    CommonCombatRuntime::ActionList attacks;
    if (!animSet) return attacks;
    for (const CommonAnimActionData& entry : animSet->NormalAttacks)
        attacks.push_back(CombatActionDataFactory::FromCommonAction(entry, attackTime, animSet->UpperBodyFadeOutDuration));
    return attacks;
}

void EnemyCombatRuntime::TargetPlayer() {
    const BasePlayer* player = BasePlayer::Inst();
    runtime.SetTarget(player ? &player->GetNode() : nullptr);
}

void EnemyCombatRuntime::Reset() {
    runtime.ResetRuntime();
    currentAction = {};
    TargetPlayer();
}

void EnemyCombatRuntime::Tick(float deltaTime) {
    // Looked up anew each tick, so a player who appears or goes is noticed.
    TargetPlayer();
    runtime.Tick(deltaTime);
}

void EnemyCombatRuntime::OnActionRequested(const CombatActionContext& context) {
    // Stored first, so listeners already find it in CurrentAction().
    currentAction = context;
    ActionRequested(context);
}

CombatActionFinishResult EnemyCombatRuntime::NotifyActionFinished(bool canContinueCombat) {
    currentAction = {};
    // The target stays empty until the next Tick or Reset, which look up the player again.
    if (!canContinueCombat) runtime.SetTarget(nullptr);
    ActionFinished(canContinueCombat);
    return runtime.NotifyActionFinished();
}
