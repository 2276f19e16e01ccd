// Shared by all hits of one attack, so that the player sees one number for what the attack healed.
#pragma once

#include "engine/object/Callback.h"
#include "game/combat/ICombat.h"

enum class LifeStealTipMode : int { MeleeHitEvent, RangedAttack };

class LifeStealTipContext {
public:
    LifeStealTipContext(LifeStealTipMode mode, Callback<float> showTip) : mode(mode), showTip(std::move(showTip)) {}

    // A ranged attack counts what its first target gave.
    void Record(ICombat* target, float actualRecovery);
    void CompleteMeleeHitEvent();
    void CompleteRangedTarget(ICombat* target);
    void Complete();

private:
    LifeStealTipMode mode;
    Callback<float> showTip;
    const ICombat* firstRangedTarget = nullptr;          // compared, never used
    float actualRecoveryAmount = 0;
    bool hasFirstRangedTarget = false;
    bool isCompleted = false;
};
