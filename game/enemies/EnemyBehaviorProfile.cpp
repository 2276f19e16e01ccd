/*
 * Maps a template number from a foe's row to one of four fixed groups of settings, or to the
 * struct's defaults when the number matches none.
 */
#include "game/enemies/EnemyBehaviorProfile.h"

#include "game/core/tables/WorldRows.h"

EnemyBehaviorProfile EnemyBehaviorProfile::FromTemplate(EnemyBehaviorTemplate which) {
    using Move = EnemyMoveMode;
    using Aggro = EnemyAggroMode;
    using Hurt = EnemyHurtResponse;
    using Leash = EnemyLeashMode;
    using Return = EnemyDisengageHurtMode;
    using Heal = EnemyRecoveryMode;
    switch (which) {
    // The values fill the struct's fields from top to bottom, the last being the recovery delay: 5
    // seconds here, 0 in the sets that recover by OutOfCombat.
    case EnemyBehaviorTemplate::LocalNeutral:
        return {Move::LocalWander, Aggro::None, Hurt::None, Leash::None, Return::UseConfiguredBehavior, Heal::AfterDamageDelay, 5};
    case EnemyBehaviorTemplate::LocalCounterAttack:
        return {Move::LocalWander, Aggro::None, Hurt::CounterAttack, Leash::None, Return::UseConfiguredBehavior, Heal::OutOfCombat, 0};
    case EnemyBehaviorTemplate::LocalAggressiveChase:
        return {Move::LocalWander, Aggro::ChaseOnRange, Hurt::None, Leash::None, Return::UseConfiguredBehavior, Heal::OutOfCombat, 0};
    case EnemyBehaviorTemplate::BossAggressiveChase:
        return {Move::Static, Aggro::ChaseOnRange, Hurt::None, Leash::SpawnArea, Return::IgnoreStateChange, Heal::OutOfCombat, 0};
    }
    return {};
}

EnemyBehaviorProfile EnemyBehaviorProfile::FromAIData(const AIData& data) {
    // The cast checks nothing: a row with 7 matches no case in FromTemplate and gets the defaults.
    return FromTemplate(EnemyBehaviorTemplate(data.BehaviorTemplate));
}
