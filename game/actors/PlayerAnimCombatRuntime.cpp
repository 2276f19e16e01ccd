/*
 * Turns a weapon into a timed combo and translates between the common combat runtime and the
 * hero's own action contexts. SetWeapon and the speed methods build a list of strikes from the
 * animation set and the weapon item and hand it to the inner runtime. That runtime's requests and
 * cancels come back through two handlers, which keep currentAction in step and pass on a context
 * with weapon and item added.
 */
#include "game/actors/PlayerAnimCombatRuntime.h"

#include "game/growth/WeaponItemModel.h"

PlayerAnimCombatRuntime::PlayerAnimCombatRuntime() {
    runtime.ActionRequested.Add(Bind<&PlayerAnimCombatRuntime::OnActionRequested>(this));
    runtime.ActionCancelled.Add(Bind<&PlayerAnimCombatRuntime::OnActionCancelled>(this));
}

void PlayerAnimCombatRuntime::SetWeapon(const PlayerWeaponAnimSet* set, ::WeaponItemModel* item) {
    if (set == weapon && weaponItem == item) return;
    // The old strike ends before weapon and item are replaced. Both must then be in place before
    // the attacks are built, since BuildAttacks and AttackInterval read them.
    CancelCurrentAction(true);
    weapon = set;
    weaponItem = item;
    runtime.SetNormalAttacks({}, 0, 0);                  // a broken combo leaves him without attacks
    runtime.SetNormalAttacks(BuildAttacks(), AttackInterval() / attackSpeedMultiplier, weapon ? weapon->ComboResetTime : 0);
}

float PlayerAnimCombatRuntime::AttackDuration() const {
    // An item's time counts only when above 0; otherwise the set's AttackTime applies, and failing
    // that 1. So an item with 0 and a set with 0.6 give 0.6.
    if (weaponItem && weaponItem->AttAnimationTime() > 0) return weaponItem->AttAnimationTime();
    return weapon && weapon->AttackTime > 0 ? weapon->AttackTime : 1;
}

float PlayerAnimCombatRuntime::AttackInterval() const {
    // Unlike the duration, an interval of 0 from the item is a valid answer and doesn't fall back
    // to the set; negative values become 0.
    if (weaponItem) return std::max(0.f, weaponItem->AttWaitTime());
    return weapon ? std::max(0.f, weapon->AttackInterval) : 0.5f;
}

CommonCombatRuntime::ActionList PlayerAnimCombatRuntime::BuildAttacks() const {
    CommonCombatRuntime::ActionList attacks;
    if (!weapon) return attacks;
    // The item may unlock fewer strikes than the set has: a MaxComboNum of 2 with three animations
    // uses the first two. Only an item can make count exceed available, so weaponItem is never
    // null in the error below.
    const int available = int(weapon->NormalAttacks.size()), count = weaponItem ? weaponItem->MaxComboNum() : available;
    if (count > available)
        throw InvalidOperation(fmt::format("WeaponItemData.MaxComboNum 超过武器动画动作数量，武器ID:{0} 配置:{1} 动作:{2}",
            weaponItem->DataID(), count, available));
    // Speed shortens the strike but not its fade-out: a duration of 0.9 at a multiplier of 1.5
    // gives 0.6.
    const float duration = AttackDuration() / attackSpeedMultiplier, fadeOut = weapon->UpperBodyFadeOutDuration;
    for (int i = 0; i < count; i++)
        attacks.push_back(CombatActionDataFactory::FromCommonAction(weapon->NormalAttacks[size_t(i)], duration, fadeOut));
    return attacks;
}

void PlayerAnimCombatRuntime::UpdateAttackSpeed(float multiplier) { SetAttackSpeed(std::max(1.f, multiplier)); }
// The floor of 0.1 allows slowing to a tenth of the speed and keeps the divisions by the
// multiplier away from 0.
void PlayerAnimCombatRuntime::UpdateTowerAttackSpeed(float multiplier) { SetAttackSpeed(std::max(0.1f, multiplier)); }

void PlayerAnimCombatRuntime::SetAttackSpeed(float multiplier) {
    attackSpeedMultiplier = multiplier;
    runtime.UpdateNormalAttackTiming(BuildAttacks(), AttackInterval() / attackSpeedMultiplier);
}

PlayerAnimActionFinishResult PlayerAnimCombatRuntime::NotifyActionFinished() {
    // Emptied before the call: should the runtime request the next strike within it,
    // OnActionRequested fills currentAction anew, and clearing afterwards would wipe that out.
    currentAction = {};
    return runtime.NotifyActionFinished();
}

void PlayerAnimCombatRuntime::CancelCurrentAction(bool notify) {
    // The other way round from NotifyActionFinished: OnActionCancelled needs currentAction still
    // filled to report what was broken off.
    runtime.CancelCurrentAction(notify);
    currentAction = {};
}

void PlayerAnimCombatRuntime::ResetRuntime() {
    runtime.ResetRuntime();
    currentAction = {};
}

void PlayerAnimCombatRuntime::OnActionRequested(const CombatActionContext& request) {
    if (!request.Source) return;
    currentAction = {PlayerAnimActionType::NormalAttack, request.Source, weapon, weaponItem, request.Target, request.ComboIndex,
        request.Action ? request.Action->Duration : 0};
    // Listeners get a copy, because one of them may cancel the action and so empty currentAction
    // while others still read the reference.
    const PlayerAnimActionContext requested = currentAction;
    ActionRequested(requested);
}

void PlayerAnimCombatRuntime::OnActionCancelled(const CombatActionContext&, bool notify) {
    // Taken out before it is announced, so a listener sees no current action, and a second cancel
    // finds no Action and stays silent.
    const PlayerAnimActionContext cancelled = std::exchange(currentAction, {});
    if (cancelled.Action) ActionCancelled(cancelled, notify);
}
