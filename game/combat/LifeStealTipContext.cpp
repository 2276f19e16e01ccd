/*
 * Adds up what the hits of one attack healed and shows the sum once, when the attack is completed;
 * without any healing nothing is shown.
 */
#include "game/combat/LifeStealTipContext.h"

#include <algorithm>

void LifeStealTipContext::Record(ICombat* target, float actualRecovery) {
    if (isCompleted) return;
    if (mode == LifeStealTipMode::RangedAttack) {
        if (!hasFirstRangedTarget) {
            firstRangedTarget = target;
            hasFirstRangedTarget = true;
        }
        if (target != firstRangedTarget) return;
    }
    actualRecoveryAmount += std::max(0.f, actualRecovery);
}

void LifeStealTipContext::CompleteMeleeHitEvent() {
    if (mode == LifeStealTipMode::MeleeHitEvent) Complete();
}

void LifeStealTipContext::CompleteRangedTarget(ICombat* target) {
    if (mode == LifeStealTipMode::RangedAttack && hasFirstRangedTarget && target == firstRangedTarget) Complete();
}

void LifeStealTipContext::Complete() {
    // Completion can be asked for more than once; only the first call shows a tip, and Record
    // ignores what comes later.
    if (isCompleted) return;
    isCompleted = true;
    if (actualRecoveryAmount > 0) showTip(actualRecoveryAmount);
}
