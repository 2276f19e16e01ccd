/*
 * Gives a foe its behaviour as one state object at a time, built by MakeEnemyState and holding a
 * reference to the AI it steers. A state acts through its hooks: OnEnter sets animation and
 * movement, the updates watch position and player, and a transition is asked for with
 * AI::ChangeState. States share the helpers of State, whose OnExit ends the movement unless a
 * state replaces it. Patrol and BossIdle notice the player, Follow and Attack hand over to one
 * another by range, and DisengageReturn leads back to the default idle state.
 */
#include "game/enemies/EnemyStates.h"

#include "engine/base/Random.h"
#include "engine/time/Time.h"
#include "game/actors/BasePlayer.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/WorldRows.h"
#include "game/enemies/AI.h"
#include "game/enemies/EnemyAnimController.h"
#include "game/enemies/EnemySpawnArea.h"

using EngineExtension::DistanceXZ;

namespace {
constexpr float Arrived = 0.5f;                          // metres
constexpr float FaceLerp = 0.25f;

class State : public IState {
public:
    explicit State(AI& npc) : Npc(npc) {}
    void OnExit() override { Npc.EndMove(); }

protected:
    const AIData& Data() const { return *Npc.Data; }
    static BasePlayer* Player() { return BasePlayer::Inst(); }
    static bool IsPlayerAlive() { return Player() && !Player()->IsDeath; }
    // A paused hero is out of reach of everything: nobody turns to look for him there.
    void FacePlayer() const { if (IsPlayerAlive() && !Player()->IsPause) Npc.FaceTarget(Player()->CombatTargetPos(), FaceLerp); }

    // Sets no destination: the caller has to follow with WalkTo or SetMovePos.
    void Walk(AIState animation, float speed) const {
        Npc.SetAnimator(animation);
        Npc.SetSpeed(speed);
        Npc.StartMove();
    }
    // Keeps the target as well as passing it on, because HasArrived measures against TargetPos.
    void WalkTo(Vec3 target) {
        TargetPos = target;
        Npc.SetMovePos(target);
    }
    void Stand() const {
        Npc.SetAnimator(AIState::Idle);
        Npc.EndMove();
    }
    // The mode is copied first and equals at most one of the three values, so no second
    // ChangeState can follow the first.
    void NoticePlayer(bool isWorthChasing) const {
        const EnemyAggroMode mode = Npc.BehaviorProfile.AggroMode;
        if (mode == EnemyAggroMode::AttackOnRange && Npc.IsTargetInAttackRange(Player())) Npc.ChangeState(AIState::Attack);
        if (mode == EnemyAggroMode::FearOnRange && Npc.IsTargetInFearRange(Player())) Npc.ChangeState(AIState::FearRun);
        if (mode == EnemyAggroMode::ChaseOnRange && isWorthChasing) Npc.ChangeState(AIState::Follow);
    }
    bool HasArrived() const { return DistanceXZ(Npc.Pos(), TargetPos) <= Arrived; }

    AI& Npc;
    Vec3 TargetPos;
};

class PatrolState : public State {
public:
    using State::State;

    // FarPoint stands for no destination, so the arrival test in Wander isn't met by an old
    // target. A foe that can't patrol now keeps restEnd at 0 and stands until the state is entered
    // again.
    void OnEnter() override {
        TargetPos = BasePlayer::FarPoint;
        restEnd = 0;
        if (Npc.CanPatrolMove()) WalkSomewhere();
        else Stand();
    }
    // NoticePlayer comes last because it may change the state: a walking order from Wander after
    // that would disturb the next state's movement.
    void OnFreeUpdate() override {
        if (Npc.IsOutsideActivityLeash()) return Npc.DisengageReturn();
        Wander();
        NoticePlayer(Npc.IsTargetInFollowRange(Player()));
    }

private:
    void WalkSomewhere() {
        Walk(AIState::Patrol, Data().MoveSpeed);
        WalkTo(Npc.GetRandomPos());
    }
    // Walks and rests by turns. Arriving at second 100 with a draw of 4.5, it stands until 104.5
    // and sets out at the first free update from then on.
    void Wander() {
        if (DistanceXZ(Npc.Pos(), TargetPos) < Arrived) {
            TargetPos = BasePlayer::FarPoint;
            restEnd = Time::Now() + Random().Float(3, 6);
            return Stand();
        }
        // While it walks restEnd is 0, so nothing happens here until it arrives.
        if (restEnd == 0 || Time::Now() < restEnd) return;
        restEnd = 0;
        if (Npc.CanPatrolMove()) WalkSomewhere();
    }

    double restEnd = 0;                                  // 0: it walks
};

class BossIdleState : public State {
public:
    using State::State;

    void OnEnter() override { Stand(); }
    void OnUpdate() override { if (ShouldFacePlayer()) FacePlayer(); }
    void OnFreeUpdate() override { if (IsPlayerAlive()) NoticePlayer(Npc.IsTargetInsideSpawnArea(Player())); }

private:
    // It watches who walks around its circle.
    bool ShouldFacePlayer() const {
        // The ring it watches begins outside the radius and ends at BossRangeShowDistance from the
        // centre. With a radius of 8 and a show distance of 12, a player at 10 is watched and one
        // at 8 is not; inside, NoticePlayer decides.
        if (!IsPlayerAlive() || !Npc.SpawnArea || Npc.IsFixedPosition()) return false;
        const float distance = DistanceXZ(Player()->CombatTargetPos(), Npc.SpawnArea->Center());
        return distance > Npc.SpawnArea->Radius() && distance <= Const::BossRangeShowDistance;
    }
};

class FearRunState : public State {
public:
    using State::State;

    void OnEnter() override {
        Walk(AIState::FearRun, Data().FollowSpeed);
        RunAway();
    }
    // It flees in short legs and looks for the player again only at the end of each.
    void OnUpdate() override {
        if (!HasArrived()) return;
        if (Npc.IsTargetInFearRange(Player())) RunAway();
        else Npc.ChangeState(AIState::Patrol);
    }

private:
    // Tries points from 2 metres down to 0 in steps of 0.2 and takes the farthest one in range. If
    // the range ends 1.3 metres behind it, 2.0 to 1.4 fail and 1.2 is taken. When even its own
    // place is out of range, it goes one metre the opposite way.
    void RunAway() {
        const Vec3 here = Npc.Pos(), away = Player() ? EngineExtension::NormalizedXZ(here, Player()->CombatTargetPos()) : Vec3{};
        for (int step = 10; step >= 0; step--) {
            const Vec3 candidate = here + away * (0.2f * float(step));
            if (Npc.IsInRange(candidate)) return WalkTo(candidate);
        }
        WalkTo(here - away);
    }
};

class FollowState : public State {
public:
    using State::State;

    void OnEnter() override {
        if (Npc.IsFixedPosition()) return Stand();
        Walk(AIState::Follow, Data().FollowSpeed);
        // Lets KeepUp set the first path at once instead of waiting for the interval.
        nextPathTime = 0;
        KeepUp();
    }
    void OnUpdate() override {
        if (Npc.HasLost(Player())) return Npc.DisengageReturn();
        const bool isFixed = Npc.IsFixedPosition();
        if (isFixed) FacePlayer();
        else KeepUp();
        // A fixed boss is measured with a scale of 1, others with AttRangeScale, fixed foes that
        // are no bosses included.
        if (Npc.IsTargetInAttackRange(Player(), isFixed && Npc.IsBoss() ? 1 : Const::AttRangeScale)) Npc.ChangeState(AIState::Attack);
    }

private:
    // Renews the path at most ten times a second. TargetPos stays untouched, as this state never
    // asks whether it has arrived.
    void KeepUp() {
        constexpr double PathUpdateInterval = 0.1;
        if (!Player() || Time::Now() < nextPathTime) return;
        nextPathTime = Time::Now() + PathUpdateInterval;
        Npc.SetMovePos(Player()->CombatTargetPos());
    }

    double nextPathTime = 0;
};

class AttackState : public State {
public:
    using State::State;

    void OnEnter() override { Npc.SetAnimator(AIState::Attack); }
    // The order matters: a running skill or action is finished before loss or range is looked at,
    // and loss comes before range, or a lost player would be followed instead of given up.
    void OnUpdate() override {
        if (Npc.IsCastingSkill()) return;                // the ground shows where it will strike: it doesn't turn after him
        if (Npc.IsExecutingCombatAction()) return FacePlayer();
        if (Npc.HasLost(Player())) return Npc.DisengageReturn();
        if (!Npc.IsTargetInAttackRange(Player())) return Npc.ChangeState(AIState::Follow);
        FacePlayer();
    }
    // Replaces the base OnExit without EndMove, since this state gives no walking orders.
    void OnExit() override { Npc.CancelNormalAttack(); }
};

class DisengageReturnState : public State {
public:
    using State::State;

    void OnEnter() override {
        Walk(AIState::DisengageReturn, Data().FollowSpeed);
        WalkTo(Npc.InitPos);
    }
    // The player isn't looked for on the way back, only once the idle state has taken over.
    void OnUpdate() override { if (HasArrived()) Npc.ChangeState(Npc.DefaultIdleState()); }
};

class DeathState : public State {
public:
    using State::State;

    void OnEnter() override {
        Npc.EndMove();
        Npc.SetAnimator(AIState::Death);
        // Comes last: with both durations at 0, RedAncientDemonAI runs through its whole end
        // inside this call, up to DestroySelf.
        Npc.PlayDeathPresentation();
    }
    void OnExit() override {}
};

// Has no update hooks, so it can't wake by itself: EnemyVisibilityManager changes it back to
// Patrol.
class DeepSleepState : public State {
public:
    using State::State;

    void OnEnter() override { Npc.SetAsleep(true); }
    void OnExit() override { Npc.SetAsleep(false); }
};
}

// A new AIState needs a case here, or it ends at the last return and gets no object, like Idle.
// The state keeps a reference to npc, which must outlive it.
std::unique_ptr<IState> MakeEnemyState(AI& npc, AIState state) {
    switch (state) {
    case AIState::Idle: return nullptr;
    case AIState::Patrol: return std::make_unique<PatrolState>(npc);
    case AIState::FearRun: return std::make_unique<FearRunState>(npc);
    case AIState::Follow: return std::make_unique<FollowState>(npc);
    case AIState::Attack: return std::make_unique<AttackState>(npc);
    case AIState::DisengageReturn: return std::make_unique<DisengageReturnState>(npc);
    case AIState::Death: return std::make_unique<DeathState>(npc);
    case AIState::DeepSleep: return std::make_unique<DeepSleepState>(npc);
    case AIState::BossIdle: return std::make_unique<BossIdleState>(npc);
    }
    return nullptr;
}
