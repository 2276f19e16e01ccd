// A foe that walks, chases, strikes and goes home.
#pragma once

#include "game/combat/CombatActionShowPlayback.h"
#include "game/combat/skills/SkillCastContext.h"
#include "game/enemies/BaseEnemy.h"
#include "game/enemies/EnemyCombatRuntime.h"
#include "game/enemies/EnemyVisibilityTier.h"
#include "game/enemies/IState.h"

#include <array>

class BasePlayer;
class EnemyAnimController;
class EnemyMoveAreaMode;
class EnemySpawnArea;
class NavAgent;
class SkillExecutor;

class AI : public BaseEnemy {
    COMPONENT(AI, BaseEnemy, MoveRandomRange, chaseBoostHitThreshold, chaseBoostHitInterval, chaseBoostSpeedMultiplier, fixedPosition,
              limitFacingRotation, initialFacingAngle, leftRotationLimit, rightRotationLimit, extraVisibilityCheckRadius, deathEffectColor)
public:
    AI();
    ~AI() override;

    float MoveRandomRange = 4;                           // half of the square that a foe without a circle wanders in
    Ref<EnemyMoveAreaMode> MoveAreaMode;
    Ref<EnemyAnimController> enemyAnim;
    bool IsAttacking = false;                            // from the start of a blow to its end

    // ---- set-up
    using BaseEnemy::Init;
    void Init(AIMap* map, const AIData* runtimeData = nullptr) override;
    // The tower uses its foes again: a new life where it stands now. When it has fallen, `recycle` gets it back, switched off.
    void InitTowerSpawn(Callback<AI&> recycle, const AIData& runtimeData);
    void UnbindTowerSpawnOwner() { recycleToTower = {}; }
    virtual void InitMoveAreaMode();
    bool IsTowerEnemy() const;
    bool IsBoss() const;
    bool IsFixedPosition() const { return fixedPosition; }
    Vec3 InitPosition() const { return InitPos; }
    Colour DeathEffectColor() const { return deathEffectColor; }

    // ---- what it does
    AIState CurrentState() const { return currentState; }
    void ChangeState(AIState state);                     // the only way
    AIState DefaultIdleState() const;
    void DisengageReturn();                              // ends a fight
    void SetAnimator(AIState state);
    bool IsInCombat() const override { return currentState == AIState::Follow || currentState == AIState::Attack; }
    bool IsDeepSleeping() const { return currentState == AIState::DeepSleep; }
    bool CanPatrolMove() const;
    bool IsOutsideActivityLeash() const;
    bool IsTargetInsideSpawnArea(const BasePlayer* target) const;
    bool HasLost(const BasePlayer* target) const;        // it gives up: he is dead, gone or too far, or it is itself too far from home

    // ---- movement
    virtual Vec3 GetRandomPos();
    virtual bool IsInRange(Vec3 pos);
    void SetNavMeshAreaMask(uint32_t areaMask);
    void SetSpeed(float value) { speed = value; }
    void StartMove();
    void EndMove();
    void SetMovePos(Vec3 pos);
    void ResetChaseBoost();
    void FaceTarget(Vec3 target, float lerp);
    void RefreshFacingRotationBasis(bool applyInitialRotation);
    void SetAsleep(bool isAsleep);                       // deep sleep: neither body, nor way, nor steps

    // ---- blows
    bool IsPlayingNormalAttack() const { return combatRuntime.State() == EnemyCombatState::PlayingAction; }
    bool IsCastingSkill() const { return skillCaster && skillCaster->IsCastingSkill(); }
    bool IsExecutingCombatAction() const { return IsPlayingNormalAttack() || IsCastingSkill(); }
    bool CanContinueCombat() const;
    void CancelNormalAttack();

    // ---- what is seen of it
    EnemyVisibilityTier VisibilityTier() const { return visibilityTier; }
    float VisibilityCheckRadius() const { return BeAttackDistance() + std::max(0.f, extraVisibilityCheckRadius); }
    void SetVisibilityTier(EnemyVisibilityTier tier, bool force);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    bool CanRegisterRuntimeUpdates() const override { return !IsDeepSleeping(); }
    float RecoverySpeed() const override;
    bool IsFollow() const override { return true; }
    void ReceiveDamage(const DamageResult& result) override;
    void OnDamageReceived(const DamageResult& result) override;
    void OnDamageDealt(const DamageResult& result) override;
    void OnUpdate() override;
    void OnFreeUpdate() override;
    void Recovery() override;
    void ApplyKnockbackMovement(Vec3 delta) override;
    void OnKnockbackStarted() override;
    void OnKnockbackFinished() override;
    void OnDeath() override;
    void Revive(bool isRestorePos) override;
    void DestroySelf() override;

    virtual void PlayDeathPresentation();                // ends with DestroySelf

protected:
    virtual void StartAttack(const std::string& key);
    virtual void AttackOnce(const std::string& key);
    virtual void EndAttack(const std::string& key);

private:
    // ---- states
    IState* StateObject(AIState state);
    void RespondToHit();
    bool TryChangeStateForHurtResponse();

    // ---- blows
    void RestoreRevivedCombatState(bool rebuildSkills);
    void CancelCombat();
    void OnCombatRuntimeActionRequested(const CombatActionContext& context);
    void OnCombatRuntimeActionFinished(bool canContinueCombat);
    void OnAnimActionEventTriggered(const CommonAnimActionEventContext& context);
    void OnAnimActionFinished(const CombatActionContext& context);
    void ApplyActionDamage(const CommonAnimActionData* action);
    void PlayActionShow(const CommonAnimActionEventContext& context);
    bool CanFireActionProjectile(const BasePlayer* target) const;

    // ---- the skill of elites and kings
    void RebuildEnemySkillEntries();
    void TickSkillSystem(float deltaTime);
    bool TryStartQueuedEnemySkill();
    SkillContextRef MakeSkillContext(const SkillSourceEntry& source);
    void OnEnemySkillFinished(const SkillRuntimeRef& skill);
    void CancelSkill();                                  // it cools down as if it had been cast

    bool CanMove() const;                                // mobile, switched on, and able to ask for ways
    void ShowModel(bool isShown);

    int chaseBoostHitThreshold = 6;                      // pushed back so often while it chases, it runs faster
    float chaseBoostHitInterval = 0.2f, chaseBoostSpeedMultiplier = 1.5f;
    int chaseBoostHitCount = 0;
    double lastChaseBoostHitTime = 0;

    bool fixedPosition = false;                          // never moves, not even when it is pushed
    bool limitFacingRotation = false;
    float initialFacingAngle = 0, leftRotationLimit = 60, rightRotationLimit = 60;           // degrees
    Quat spawnRotation, facingRotationBasis;
    float extraVisibilityCheckRadius = 0;
    Colour deathEffectColor;
    Callback<AI&> recycleToTower;

    Ref<NavAgent> agent;
    float speed = 0;
    bool isKnockbackCaptured = false;                    // the agent was stopped by a push that still runs

    std::array<std::unique_ptr<IState>, 9> states;       // made when first needed; they live as long as the foe
    AIState currentState = AIState::Idle;
    bool isFightPaused = false;                          // a screen held the hero, and it hasn't been home or met him since

    EnemyCombatRuntime combatRuntime;
    CombatShootPointUtility::Cache shootPoint;
    Ref<SkillCaster> skillCaster;                        // these two: only who has a skill
    Ref<SkillExecutor> skillExecutor;
    EnemyVisibilityTier visibilityTier = EnemyVisibilityTier::Visible;
    std::vector<Ref<Renderer>> renderers;
};
