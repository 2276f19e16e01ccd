// How a foe behaves, in seven settings. A row of the foe table picks one of four ready sets.
#pragma once

#include "engine/base/Describe.h"

struct AIData;

enum class EnemyMoveMode : int { Static, LocalWander, WorldWander, ChaseOnly };
DESCRIBE_ENUM(EnemyMoveMode, Static, LocalWander, WorldWander, ChaseOnly)
// What the player's approach starts.
enum class EnemyAggroMode : int { None, AttackOnRange, ChaseOnRange, FearOnRange };
DESCRIBE_ENUM(EnemyAggroMode, None, AttackOnRange, ChaseOnRange, FearOnRange)
// What a hit starts while the foe is calm.
enum class EnemyHurtResponse : int { None, Flee, CounterAttack, Chase };
DESCRIBE_ENUM(EnemyHurtResponse, None, Flee, CounterAttack, Chase)
enum class EnemyLeashMode : int { None, SpawnArea };
DESCRIBE_ENUM(EnemyLeashMode, None, SpawnArea)
// Whether hits count while it walks home.
enum class EnemyDisengageHurtMode : int { UseConfiguredBehavior, IgnoreStateChange };
DESCRIBE_ENUM(EnemyDisengageHurtMode, UseConfiguredBehavior, IgnoreStateChange)
enum class EnemyRecoveryMode : int { OutOfCombat, AfterDamageDelay, Disabled };
DESCRIBE_ENUM(EnemyRecoveryMode, OutOfCombat, AfterDamageDelay, Disabled)

enum class EnemyBehaviorTemplate : int { LocalNeutral, LocalCounterAttack, LocalAggressiveChase, BossAggressiveChase };
DESCRIBE_ENUM(EnemyBehaviorTemplate, LocalNeutral, LocalCounterAttack, LocalAggressiveChase, BossAggressiveChase)

struct EnemyBehaviorProfile {
    EnemyMoveMode MoveMode = EnemyMoveMode::LocalWander;
    EnemyAggroMode AggroMode = EnemyAggroMode::None;
    EnemyHurtResponse HurtResponse = EnemyHurtResponse::None;
    EnemyLeashMode LeashMode = EnemyLeashMode::None;
    EnemyDisengageHurtMode DisengageHurtMode = EnemyDisengageHurtMode::UseConfiguredBehavior;
    EnemyRecoveryMode RecoveryMode = EnemyRecoveryMode::OutOfCombat;
    float RecoveryDelayAfterDamage = 0;                  // seconds

    static EnemyBehaviorProfile FromTemplate(EnemyBehaviorTemplate which);   // an unknown one: wanders and never fights
    static EnemyBehaviorProfile FromAIData(const AIData& data);
    bool operator==(const EnemyBehaviorProfile&) const = default;
};
