/*
 * Runs one enemy: a state machine decides what it does, a navigation agent carries it and
 * combatRuntime times its blows. In each update the current state goes first, then the skills,
 * then the combat clock if it is attacking. A blow goes round in a ring: the runtime asks for an
 * action, the animator plays it, the events of the animation start, strike and end it, and its
 * finish is reported back to the runtime. One object may live several lives, by revival or through
 * the tower, so whatever a life leaves behind is reset before the next.
 */
#include "game/enemies/AI.h"

#include "engine/base/Log.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Particles.h"
#include "engine/time/Time.h"
#include "game/actors/BasePlayer.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/WorldRows.h"
#include "game/enemies/EnemyAnimController.h"
#include "game/enemies/EnemyMoveAreaMode.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/enemies/EnemyStates.h"
#include "game/enemies/EnemyVisibilityManager.h"

COMPONENT_TYPE(AI)

namespace {
// With minus infinity as the last time, the first hit of a chase passes the interval check however
// early it comes.
constexpr double Never = -std::numeric_limits<double>::infinity();
// 0 to 360 turned into -180 (left) to 180 (right).
float Signed(float degrees) { return DeltaAngle(0, degrees); }
}

AI::AI() = default;
AI::~AI() = default;

// ---- set-up

void AI::OnCreate() {
    BaseEnemy::OnCreate();
    agent = GetNode().Get<NavAgent>();
    enemyAnim = GetNode().GetInChildren<EnemyAnimController>();
    spawnRotation = GetNode().Rotation();
    RefreshFacingRotationBasis(true);
    // A fixed foe keeps its agent switched off, which also makes CanMove() false for it.
    if (agent) agent->SetEnabled(!fixedPosition);
    if (enemyAnim) {
        enemyAnim->ActionEventTriggered.Add(Bind<&AI::OnAnimActionEventTriggered>(this));
        enemyAnim->ActionFinished.Add(Bind<&AI::OnAnimActionFinished>(this));
    }
    combatRuntime.ActionRequested.Add(Bind<&AI::OnCombatRuntimeActionRequested>(this));
    combatRuntime.ActionFinished.Add(Bind<&AI::OnCombatRuntimeActionFinished>(this));
}

void AI::Init(AIMap* map, const AIData* runtimeData) {
    ResetChaseBoost();
    shootPoint.isResolved = false;
    BaseEnemy::Init(map, runtimeData);
    // Without data there are no attack times to set up, and no state is entered.
    if (!Data) return;
    // Must come before the first state is chosen: IsTowerEnemy() asks MoveAreaMode and says no
    // while it is null. A tower foe starts with the chase, others at rest.
    InitMoveAreaMode();
    RebuildEnemySkillEntries();
    combatRuntime.Init(enemyAnim ? enemyAnim->AnimSet : nullptr, Data->AttackTime, Data->AttackInterval);
    ChangeState(IsTowerEnemy() ? AIState::Follow : DefaultIdleState());
    EnemyVisibilityManager::RefreshEnemyNow(this);
}

// Starts another life for a tower foe. The caller must have placed and turned the node already, as
// both are read here as the new home. The node is activated before Init(), because StartMove()
// does nothing on an inactive one.
void AI::InitTowerSpawn(Callback<AI&> recycle, const AIData& runtimeData) {
    recycleToTower = std::move(recycle);
    ResetForNewSpawn();
    InitPos = Pos();
    spawnRotation = GetNode().Rotation();
    RefreshFacingRotationBasis(true);
    IsSleep = false;
    GetNode().SetActive(true);
    RestoreRevivedCombatState(false);
    Init(nullptr, &runtimeData);
}

void AI::InitMoveAreaMode() {
    // A mode already on the node wins. One added here stays there, so a later Init() finds it
    // again and doesn't choose anew by the profile.
    MoveAreaMode = GetNode().Get<EnemyMoveAreaMode>();
    if (!MoveAreaMode) {
        if (BehaviorProfile.MoveMode == EnemyMoveMode::WorldWander) MoveAreaMode = GetNode().Add<WorldEnemyMoveAreaMode>();
        else MoveAreaMode = GetNode().Add<LocalEnemyMoveAreaMode>();
    }
    MoveAreaMode->Init(*this);
}

void AI::OnEnable() {
    BaseEnemy::OnEnable();
    ResetChaseBoost();
    ClearKnockbackState();
    isKnockbackCaptured = false;
    EnemyVisibilityManager::Register(this);
    // Forced, because the tier may already read Visible, and the call would then change nothing.
    SetVisibilityTier(EnemyVisibilityTier::Visible, true);
    // At the first enabling the data may not be there yet; Init() then does this refresh itself.
    if (Data) EnemyVisibilityManager::RefreshEnemyNow(this);
}

void AI::OnDisable() {
    BaseEnemy::OnDisable();
    if (IsCastingSkill()) CancelCombat();
    ResetChaseBoost();
    isKnockbackCaptured = false;
    EnemyVisibilityManager::Unregister(this);
    SetVisibilityTier(EnemyVisibilityTier::Visible, true);
}

bool AI::IsTowerEnemy() const { return MoveAreaMode && MoveAreaMode->IsTower(); }
bool AI::IsBoss() const { return Data && Data->EnemyType == BaseEnemyType::Boss; }
float AI::RecoverySpeed() const { return Const::EnemyAutoRecoverySpeed; }

// ---- what it does

void AI::ChangeState(AIState state) {
    // The boost belongs to one chase. Changing to the current state isn't filtered out: it runs
    // OnExit and OnEnter again, and from Follow to Follow the boost stays.
    if (state != AIState::Follow) ResetChaseBoost();
    // At the very first change the old state was never entered, yet its OnExit runs, so states
    // must bear that.
    IState* old = StateObject(currentState);
    // First the new value: waking up registers its steps again, which is refused while it still reads asleep.
    currentState = state;
    if (old) old->OnExit();
    if (IState* next = StateObject(state)) next->OnEnter();
}

IState* AI::StateObject(AIState state) {
    // State objects are made at first use and then kept, so what they store outlasts a change of
    // state and even a revival.
    std::unique_ptr<IState>& object = states[size_t(state)];
    if (!object) object = MakeEnemyState(*this, state);
    return object.get();
}

AIState AI::DefaultIdleState() const { return IsBoss() && !IsTowerEnemy() ? AIState::BossIdle : AIState::Patrol; }

bool AI::CanPatrolMove() const {
    const EnemyMoveMode mode = BehaviorProfile.MoveMode;
    return !fixedPosition && (mode == EnemyMoveMode::LocalWander || mode == EnemyMoveMode::WorldWander);
}

bool AI::IsOutsideActivityLeash() const {
    // Without a spawn area, or with another leash mode, there is no leash to be outside of.
    return BehaviorProfile.LeashMode == EnemyLeashMode::SpawnArea && SpawnArea && !SpawnArea->IsInsideLeash(Pos());
}

bool AI::IsTargetInsideSpawnArea(const BasePlayer* target) const {
    return target && !target->IsDeath && SpawnArea && SpawnArea->IsInsideLeash(target->CombatTargetPos());
}

bool AI::HasLost(const BasePlayer* target) const {
    // A fixed foe can't follow, so it gives up as soon as the target leaves the spawn area, and at
    // once if there is no target. A moving one gives up when it has itself gone beyond the leash
    // or the target is out of follow range.
    return fixedPosition ? !IsTargetInsideSpawnArea(target) : IsOutsideActivityLeash() || !IsTargetInFollowRange(target);
}

void AI::DisengageReturn() {
    if (IsDeath || currentState == AIState::DisengageReturn) return;
    // A moving foe walks home in a state of its own. A fixed one is there already, so it only
    // drops the fight and rests.
    if (!fixedPosition) return ChangeState(AIState::DisengageReturn);
    CancelCombat();
    ChangeState(DefaultIdleState());
}

void AI::SetAnimator(AIState state) {
    if (!enemyAnim) return;
    switch (state) {
    case AIState::Idle: return enemyAnim->PlayIdle();
    case AIState::Patrol:
    case AIState::FearRun:
    case AIState::Follow:
    case AIState::DisengageReturn: return enemyAnim->PlayMove();
    // No clip starts here: the animation of a blow is played when the runtime raises
    // ActionRequested.
    case AIState::Attack: return combatRuntime.Reset();
    case AIState::Death: return enemyAnim->PlayDeath();
    default: return;
    }
}

static bool IsHeroOnlyPaused() {
    const BasePlayer* player = BasePlayer::Inst();
    return player && player->IsPause && !player->IsDeath;
}

void AI::OnUpdate() {
    // The mark is only set here, never cleared, and it is set before the base update so that a
    // Recovery() called from there already respects it.
    isFightPaused |= IsHeroOnlyPaused();
    BaseEnemy::OnUpdate();
    if (IState* state = StateObject(currentState)) state->OnUpdate();
    TickSkillSystem(Time::Delta());
    // The state is read afresh, since its own update or a skill may just have left Attack, and
    // then no blow may be timed.
    if (currentState == AIState::Attack) combatRuntime.Tick(Time::Delta());
}

void AI::OnFreeUpdate() {
    if (IState* state = StateObject(currentState)) state->OnFreeUpdate();
    // A foe on its way home keeps the mark, even when the pause is over, until it has left
    // DisengageReturn.
    if (currentState != AIState::DisengageReturn && !IsHeroOnlyPaused()) isFightPaused = false;
}

// Whoever reads a screen in the middle of a fight finds his foe as he left him.
void AI::Recovery() { if (!isFightPaused) BaseEnemy::Recovery(); }

void AI::ReceiveDamage(const DamageResult& result) {
    BaseEnemy::ReceiveDamage(result);
    // Additional hits hurt but don't provoke.
    if (!IsDeath && !result.IsAdditionalHit()) RespondToHit();
}

void AI::RespondToHit() {
    // Only a foe at rest or on its way home reacts; one that chases, attacks or flees carries on.
    // On the way home, a profile without a hurt response still takes up the chase again if it
    // attacks or chases on range, unless it ignores hits while returning.
    const bool isReturning = currentState == AIState::DisengageReturn;
    if (!isReturning && currentState != AIState::Patrol && currentState != AIState::BossIdle) return;
    if (isReturning && BehaviorProfile.DisengageHurtMode == EnemyDisengageHurtMode::IgnoreStateChange) return;
    if (TryChangeStateForHurtResponse() || !isReturning) return;
    const EnemyAggroMode aggro = BehaviorProfile.AggroMode;
    if (aggro == EnemyAggroMode::AttackOnRange || aggro == EnemyAggroMode::ChaseOnRange) ChangeState(AIState::Follow);
}

bool AI::TryChangeStateForHurtResponse() {
    if (fixedPosition) {
        if (IsTargetInsideSpawnArea(BasePlayer::Inst())) ChangeState(AIState::Follow);
        // True even when the target is outside the area and nothing happens, so that a fixed foe
        // never gets to the responses below, which would make it run.
        return true;
    }
    switch (BehaviorProfile.HurtResponse) {
    case EnemyHurtResponse::None: return false;
    case EnemyHurtResponse::Flee: ChangeState(AIState::FearRun); return true;
    case EnemyHurtResponse::CounterAttack:
    case EnemyHurtResponse::Chase: ChangeState(AIState::Follow); return true;
    }
    return false;
}

// ---- movement

Vec3 AI::GetRandomPos() { return MoveAreaMode->GetRandomPos(); }
bool AI::IsInRange(Vec3 pos) { return MoveAreaMode->IsInRange(pos); }

void AI::SetNavMeshAreaMask(uint32_t areaMask) { if (!fixedPosition && agent) agent->areaMask = areaMask; }

// StartMove, EndMove and SetMovePos all ask this first, so an agent that is switched off gets no
// orders from them.
bool AI::CanMove() const { return !fixedPosition && GetNode().IsActive() && agent && agent->IsEnabled(); }

void AI::StartMove() {
    if (!CanMove()) return;
    // A push moves the agent by itself; OnKnockbackFinished() starts the walk again.
    if (IsKnockbackActive()) return EndMove();
    // The boost sets in when the count reaches the threshold: with speed 4, threshold 3 and
    // multiplier 1.5, the agent runs at 4 after two counted hits and at 6 after three. Bosses
    // don't get it.
    const bool isBoosted = currentState == AIState::Follow && !IsBoss() && chaseBoostHitCount >= chaseBoostHitThreshold
        && chaseBoostSpeedMultiplier > 1;
    agent->SetStopped(false);
    agent->speed = isBoosted ? speed * chaseBoostSpeedMultiplier : speed;
}

void AI::EndMove() {
    if (!CanMove()) return;
    agent->SetStopped(true);
    agent->speed = 0;
}

void AI::SetMovePos(Vec3 pos) { if (CanMove()) agent->SetDestination(pos); }

void AI::ResetChaseBoost() {
    chaseBoostHitCount = 0;
    lastChaseBoostHitTime = Never;
}

void AI::OnDamageReceived(const DamageResult& result) {
    BaseEnemy::OnDamageReceived(result);
    // Once the threshold is reached, counting stops, as more hits wouldn't make it faster.
    const bool canCount = currentState == AIState::Follow && !fixedPosition && !IsBoss() && chaseBoostSpeedMultiplier > 1
        && chaseBoostHitCount < chaseBoostHitThreshold;
    // Only weapon hits of the player that carry a push count. The count itself changes no speed;
    // that waits for the next StartMove(), for instance at the end of the push.
    if (!canCount || result.IsAdditionalHit() || !IsPlayerWeaponAttack(result) || result.Knockback.Distance <= 0) return;
    // Hits in quick succession count as one. The time is that of the last counted hit, so a steady
    // hail still counts once per interval.
    if (Time::Now() - lastChaseBoostHitTime < chaseBoostHitInterval) return;
    chaseBoostHitCount++;
    lastChaseBoostHitTime = Time::Now();
}

void AI::OnDamageDealt(const DamageResult& result) {
    BaseEnemy::OnDamageDealt(result);
    if (currentState != AIState::Follow || chaseBoostHitCount <= 0) return;
    if (result.ActualDamage <= 0 || !dynamic_cast<const BasePlayer*>(result.Defender)) return;
    ResetChaseBoost();
    // Without this the agent would keep the boosted speed until something else started it again.
    StartMove();
}

void AI::ApplyKnockbackMovement(Vec3 delta) {
    if (fixedPosition) return;
    if (!agent || !agent->IsEnabled()) return BaseEnemy::ApplyKnockbackMovement(delta);
    // The agent is held still at each step, so that its own path doesn't pull against the push;
    // Move() then shifts it by the delta alone.
    agent->SetStopped(true);
    agent->speed = 0;
    if (delta != Vec3{}) agent->Move(delta);
}

void AI::OnKnockbackStarted() {
    // A further push during the first changes nothing. Without a working agent nothing is
    // captured, and OnKnockbackFinished() then leaves the movement alone.
    if (isKnockbackCaptured || !agent || !agent->IsEnabled()) return;
    isKnockbackCaptured = true;
    EndMove();
}

void AI::OnKnockbackFinished() {
    if (!isKnockbackCaptured) return;
    isKnockbackCaptured = false;
    // Only states that walk get going again; in all others the agent stays stopped.
    const bool isUnderWay = currentState == AIState::Patrol || currentState == AIState::FearRun || currentState == AIState::Follow
        || currentState == AIState::DisengageReturn;
    if (isUnderWay && !IsDeath) StartMove();
    else EndMove();
}

void AI::SetAsleep(bool isAsleep) {
    if (isAsleep) {
        if (agent && agent->IsEnabled()) {
            // Path and speed are cleared before the agent is switched off, as EndMove() does
            // nothing afterwards.
            agent->ResetPath();
            EndMove();
            agent->SetEnabled(false);
        }
        if (enemyAnim) enemyAnim->SetDeepSleep(true);
        ShowModel(false);
        if (collider) collider->SetEnabled(false);
        return UnregisterRuntimeUpdates();
    }
    // Waking doesn't show the model. SetVisibilityTier() does that, once IsDeepSleeping() is
    // false.
    if (collider) collider->SetEnabled(true);
    if (agent && !fixedPosition) {
        agent->SetEnabled(true);
        if (GetNode().IsActive() && !agent->IsOnMesh()) {
            Log::Warning("怪物 '" + GetNode().name + "' 退出深度休眠后不在 NavMesh 上，已保持寻路关闭以避免无效路径调用。");
            // Off the mesh the agent stays off, and the foe stands still until a later waking,
            // revival or spawn switches it on.
            agent->SetEnabled(false);
        }
    }
    if (enemyAnim) enemyAnim->SetDeepSleep(false);
    RegisterRuntimeUpdates();
}

// ---- facing

void AI::RefreshFacingRotationBasis(bool applyInitialRotation) {
    // Keeps the tilt of the spawn but replaces its heading, so that the limits to the left and
    // right are counted from initialFacingAngle.
    const Vec3 spawn = spawnRotation.Degrees();
    facingRotationBasis = Quat::FromDegrees({spawn.x, initialFacingAngle, spawn.z});
    if (applyInitialRotation && limitFacingRotation) GetNode().SetRotation(facingRotationBasis);
}

void AI::FaceTarget(Vec3 target, float lerp) {
    if (!limitFacingRotation) return EngineExtension::LookAtLerp(GetNode(), target, lerp);
    const Vec3 offset = (target - Pos()).Flat();
    // A target straight above or below gives no direction to turn to.
    if (offset.LengthSquared() < 0.0001f) return;
    const float left = std::clamp(leftRotationLimit, 0.f, 180.f), right = std::clamp(rightRotationLimit, 0.f, 180.f);
    // Angles are taken relative to initialFacingAngle and signed, so the turn between two allowed
    // ones leads through the front and never through the forbidden part behind.
    const float current = std::clamp(Signed(GetNode().Rotation().Degrees().y - initialFacingAngle), -left, right);
    // 0 is along +z and 90 along +x.
    const float bearing = std::atan2(offset.x, offset.z) / DegreesToRadians;
    // With a start of 90, a right limit of 60 and a target at 200, the offset of 110 is cut to 60.
    // From 0 with a lerp of 0.5 the foe turns to 30, a heading of 120 if the spawn has no tilt.
    const float wanted = std::clamp(Signed(bearing - initialFacingAngle), -left, right);
    GetNode().SetRotation(Quat::AboutAxis(Vec3::Up(), Lerp(current, wanted, Clamp01(lerp))) * facingRotationBasis);
}

// ---- blows

void AI::OnCombatRuntimeActionRequested(const CombatActionContext& context) { if (enemyAnim) enemyAnim->PlayAction(context); }

void AI::OnAnimActionEventTriggered(const CommonAnimActionEventContext& context) {
    // Effects and projectiles are shown for each event; for Custom ones nothing else happens.
    PlayActionShow(context);
    switch (context.EventType) {
    case CombatActionEventType::Start: return StartAttack(context.Key);
    case CombatActionEventType::Hit: return AttackOnce(context.Key);
    case CombatActionEventType::End: return EndAttack(context.Key);
    case CombatActionEventType::Custom: return;
    }
}

void AI::StartAttack(const std::string&) { IsAttacking = true; }
void AI::AttackOnce(const std::string&) { ApplyActionDamage(combatRuntime.CurrentAction().Source); }
void AI::EndAttack(const std::string&) { IsAttacking = false; }

bool AI::CanContinueCombat() const {
    const BasePlayer* player = BasePlayer::Inst();
    return currentState == AIState::Attack && !IsDeath && !HasLost(player) && IsTargetInAttackRange(player);
}

void AI::ApplyActionDamage(const CommonAnimActionData* action) {
    BasePlayer* player = BasePlayer::Inst();
    // Checked again at the moment of the strike, because the animation may still send its event
    // after the fight has ended. Actions in another damage mode do no damage here.
    if (currentState != AIState::Attack || IsDeath || !action || action->DamageMode != CommonActionDamageMode::Area) return;
    if (!player || player->IsDeath || player->IsPause) return;
    // Who can be pushed back gets a step of grace, or a good blow would always make it miss.
    const float tolerance = !fixedPosition && RuntimeKnockbackScale > 0 ? 1.f : 0.f;
    if (!IsTargetInAttackRange(player, 1, tolerance)) return;
    const Vec3 towards = (player->CombatTargetPos() - Pos()).Flat();
    // AreaAngle is the whole cone: 90 reaches 45 degrees to each side, and 360 strikes all round.
    const float halfAngle = std::clamp(action->AreaAngle, 0.f, 360.f) * 0.5f;
    // A player on the very same spot has no direction and passes as being inside the cone.
    if (towards.LengthSquared() > 0.0001f && AngleBetween(towards, GetNode().Forward()) > halfAngle) return;
    const KnockbackData push{Const::EnemyNormalAttackKnockbackDistance, Const::EnemyNormalAttackKnockbackHeight};
    CombatDamageResolver::ApplyDamage(
        {this, player, BasicAttackDamage() * action->DamageScale, CombatDamageSourceType::NormalAttack, push, Pos(), false});
}

void AI::OnAnimActionFinished(const CombatActionContext&) {
    const bool canContinue = CanContinueCombat();
    if (combatRuntime.NotifyActionFinished(canContinue) == CombatActionFinishResult::EnterInterval && canContinue && enemyAnim)
        enemyAnim->PlayIdle();
}

void AI::OnCombatRuntimeActionFinished(bool canContinueCombat) {
    IsAttacking = false;
    // A queued skill gets its turn between two blows, but only while the fight goes on. If it
    // starts, the idle clip below must not cover its animation.
    if (canContinueCombat && TryStartQueuedEnemySkill()) return;
    if (canContinueCombat && enemyAnim && combatRuntime.State() == EnemyCombatState::AttackInterval) enemyAnim->PlayIdle();
}

void AI::CancelNormalAttack() {
    IsAttacking = false;
    if (enemyAnim) enemyAnim->StopAttack();
}

void AI::CancelCombat() {
    // Ends skill, blow and clock together. The lock is opened as well, or it would still hold in
    // the next fight.
    CancelSkill();
    combatRuntime.SetExternalActionLocked(false);
    combatRuntime.Reset();
    CancelNormalAttack();
    if (enemyAnim) enemyAnim->StopSkillAnimation(true);
}

bool AI::CanFireActionProjectile(const BasePlayer* target) const {
    // Measured without the step of grace that ApplyActionDamage() gives.
    return currentState == AIState::Attack && !IsDeath && target && !target->IsDeath && !target->IsPause && IsTargetInAttackRange(target);
}

void AI::PlayActionShow(const CommonAnimActionEventContext& context) {
    // Needs an animator; the call comes from an event of that animator, so it is there.
    const EnemyAnimSetRef set = enemyAnim->AnimSet;
    if (!set) return;
    const std::shared_ptr<const CombatActionData>& action = context.ActionContext.Action;
    // An event without an action is treated as one of the first normal attack.
    const CombatActionKey key = action ? action->ActionKey : CombatActionKey::NormalAttack1;
    const CombatActionShow* show = set->FindAction(key, context.EventType, context.Key);
    if (!show) return;

    BasePlayer* player = BasePlayer::Inst();
    CombatActionShowContext scene;
    scene.RoutineHost = this;
    scene.Attacker = this;
    scene.Target = player;
    scene.Owner = GetNode();
    scene.ActionAnchor = CombatShootPointUtility::ResolveCached(&GetNode(), shootPoint, show->Shot.HasProjectile);
    scene.ProjectileAnchor = scene.ActionAnchor;
    scene.HasTargetPosition = player;
    scene.TargetPosition = player ? player->AttackPoint() : Vec3{};
    // Speeds the effects up with the clip: one of 1.2 seconds played in 0.8 runs at 1.5. Without a
    // clip or a duration it is 1.
    scene.AnimationSpeed = action && action->Clip && action->Duration > 0 ? action->Clip->length / action->Duration : 1;
    scene.DamageBase = BasicAttackDamage();
    scene.DefaultTargetLayer = Const::PlayerLayer;
    // Settled now, when the event comes. The test below is asked later, and its SpawnVersion stops
    // a batch begun in an earlier life of this object.
    scene.CanFireProjectile = CanFireActionProjectile(player);
    // Asked by a routine of this foe: it is still there.
    scene.CanContinueProjectileBatch = [this, life = SpawnVersion] { return IsActive() && !IsDeath && SpawnVersion == life; };
    scene.Knockback = {Const::EnemyNormalAttackKnockbackDistance, Const::EnemyNormalAttackKnockbackHeight};
    CombatActionShowPlayback::Play(show, scene);
}

// ---- death and return

void AI::OnDeath() {
    // The fight is cleared away before the state changes, as stopping its animations afterwards
    // could cut off the one for death.
    CancelCombat();
    BaseEnemy::OnDeath();
    ChangeState(AIState::Death);
}

void AI::PlayDeathPresentation() {
    if (Node* const effect = ShowDeathEffect(2 * BeAttackDistance()))
        for (ParticleSystem* particles : effect->GetAllInChildren<ParticleSystem>()) particles->colour = deathEffectColor;
    DestroySelf();
}

void AI::DestroySelf() {
    if (!recycleToTower) return BaseEnemy::DestroySelf();
    // A second call in the same life finds the foe inactive and returns, so it isn't handed back
    // twice.
    if (!IsActive()) return;
    if (agent) agent->SetEnabled(false);
    GetNode().SetActive(false);
    // Comes last, when the foe is switched off and can be given out again.
    recycleToTower(*this);
}

void AI::Revive(bool isRestorePos) {
    BaseEnemy::Revive(isRestorePos);
    if (isRestorePos && limitFacingRotation) GetNode().SetRotation(facingRotationBasis);
    // No Init() follows in this method, so the skills are rebuilt by this call; InitTowerSpawn()
    // passes false and leaves them to Init().
    RestoreRevivedCombatState(true);
    ChangeState(DefaultIdleState());
    if (SpawnArea) SpawnArea->RestoreBossChains(*this);
    EnemyVisibilityManager::RefreshEnemyNow(this);
}

void AI::RestoreRevivedCombatState(bool rebuildSkills) {
    // Also undoes the switching off by DestroySelf() or by a waking off the mesh.
    if (agent) agent->SetEnabled(!fixedPosition);
    if (collider) collider->SetEnabled(true);
    IsAttacking = false;
    combatRuntime.SetExternalActionLocked(false);
    combatRuntime.Reset();
    if (rebuildSkills && skillCaster) skillCaster->RebuildRuntimeSkills();
    if (enemyAnim) enemyAnim->ResetAfterRevive();
}

// ---- what is seen of it

void AI::SetVisibilityTier(EnemyVisibilityTier tier, bool force) {
    if (!force && tier == visibilityTier) return;
    visibilityTier = tier;
    // Deep sleep hides the model even in the Visible tier.
    const bool isShown = tier == EnemyVisibilityTier::Visible && !IsDeepSleeping();
    // Hiding comes before the animator hears of the tier and showing after it, so the model is
    // never visible while the animator still has the old one.
    if (!isShown) ShowModel(false);
    if (enemyAnim) enemyAnim->SetVisibilityTier(tier);
    if (isShown) ShowModel(true);
}

void AI::ShowModel(bool isShown) {
    // Renderers are gathered at the first call and kept. Ones added to the model later aren't
    // switched, and ones that are gone are passed over.
    if (renderers.empty() && Model) for (Renderer* each : Model->GetAllInChildren<Renderer>()) renderers.emplace_back(each);
    for (const Ref<Renderer>& each : renderers) if (each) each->SetEnabled(isShown);
}
