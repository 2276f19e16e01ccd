/*
 * Moves a companion through its states and lets it bite. OnFreeUpdate chooses the state from the
 * target and its distance, while OnUpdate lets the target lapse, turns towards it and starts the
 * bite's animation. The damage comes later, with the clip's Hit event. Both callbacks share
 * targetEnemy and currentState, and they run only after Init has registered them.
 */
#include "game/actors/BaseFriend.h"

#include "engine/animation/Animation.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "game/actors/BasePlayer.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/core/GameSupport.h"
#include "game/growth/FriendItemModel.h"

COMPONENT_TYPE(BaseFriend)

using EngineExtension::DistanceXZ;

namespace {
constexpr float SeatRange = 0.5f, TargetTime = 2, ChaseSpeed = 1.5f, TurnLerp = 0.05f;
constexpr const char* Bite = "Attack1";
}

// ---- life

void BaseFriend::OnCreate() {
    agent = GetNode().Get<NavAgent>();
    animator = GetNode().Get<ParameterAnimator>();
}

void BaseFriend::Init(FriendItemModel& newModel, Node& newSeat) {
    model = newModel;
    seat = newSeat;
    GetNode().Need<ModelRenderer>().SetModel(model->ModelName());
    GetNode().Need<AnimationPlayer>().clips = model->ModelName();
    ResetPos();
    // Needs the seat set above, because entering Follow walks to it at once.
    ChangeState(FriendState::Follow);
    GameSupport::OnUpdate.Add(Bind<&BaseFriend::OnUpdate>(this));
    GameSupport::AddListener_FreeUpdate(Bind<&BaseFriend::OnFreeUpdate>(this));
}

// Takes back both registrations of Init, so that the clock keeps no binding to a destroyed friend.
void BaseFriend::OnDestroy() {
    GameSupport::OnUpdate.Remove(Bind<&BaseFriend::OnUpdate>(this));
    GameSupport::RemoveListener_FreeUpdate(Bind<&BaseFriend::OnFreeUpdate>(this));
}

int BaseFriend::ID() const { return model ? model->ID() : -1; }
float BaseFriend::GetAttribute(int typeID) const { return model ? model->GetAttributeValue(typeID) : 0; }

// Each call starts the countdown afresh, also for the same enemy. With null the next OnFreeUpdate
// returns to Follow.
void BaseFriend::SetTargetEnemy(Attacked* enemy) {
    targetEnemy = enemy;
    attackTimeValue = TargetTime;
}

void BaseFriend::ResetPos() {
    if (!seat) return;
    GetNode().SetPose(seat->Position(), seat->Rotation());
    if (agent) agent->Warp(seat->Position());
}

// ---- what it does

void BaseFriend::OnUpdate() {
    const float seconds = Time::Delta();
    attackTimeValue = std::max(0.f, attackTimeValue - seconds);
    const Attacked* const enemy = targetEnemy.Get();
    // Drops a dead or expired target before the bite below can use it. The state itself changes
    // later, in OnFreeUpdate.
    if (attackTimeValue <= 0 || !enemy || enemy->IsDeath) targetEnemy = {};
    if (currentState != FriendState::Attack || !targetEnemy) return;
    EngineExtension::LookAtLerp(GetNode(), targetEnemy.Get()->Pos(), TurnLerp);
    biteWait -= seconds;
    if (biteWait > 0 || !animator) return;
    animator->SetTrigger(Bite);
    const ClipState* const clip = animator->Player().Current();
    // The wait covers the clip and a pause after it: a clip of 0.8 seconds and a FriendAttSpeed of
    // 0.5 would give 1.3.
    biteWait = (clip ? clip->Length() : 0) + Const::FriendAttSpeed;
}

void BaseFriend::OnFreeUpdate() {
    const Attacked* const enemy = targetEnemy.Get();
    // Follow is repeated while there is no target, because the seat moves on. Any other state is
    // first changed to Follow.
    if (!enemy) return currentState == FriendState::Follow ? Follow() : ChangeState(FriendState::Follow);
    switch (currentState) {
    case FriendState::Idle:
    case FriendState::Follow: return ChangeState(FriendState::AttFollow);
    // The chase ends within a scaled reach, but an attack goes on up to the full one. With a scale
    // below 1 this gap keeps the friend from flipping between both states at the edge.
    case FriendState::AttFollow: return IsNear(*enemy, Const::AttRangeScale) ? ChangeState(FriendState::Attack) : Walk(enemy->Pos());
    case FriendState::Attack:
        if (!IsNear(*enemy, 1)) ChangeState(FriendState::AttFollow);
    }
}

// As fast as the hero was when it began.
void BaseFriend::ChangeState(FriendState state) {
    currentState = state;
    // A bite that was triggered but hasn't begun must not start in the new state.
    if (animator) animator->ResetTrigger(Bite);
    const BasePlayer* const player = BasePlayer::Inst();
    if (agent && player) agent->speed = player->Speed * (state == FriendState::AttFollow ? ChaseSpeed : 1);
    switch (state) {
    case FriendState::Follow: return Follow();
    // Reads the target without a check, so this state may be entered only while there is one, as
    // OnFreeUpdate ensures.
    case FriendState::AttFollow: return Walk(targetEnemy.Get()->Pos());
    case FriendState::Attack:
        // Lets the first bite start with the next OnUpdate.
        biteWait = 0;
        return Stand();
    case FriendState::Idle: return Stand();
    }
}

void BaseFriend::Follow() {
    if (!seat) return;
    if (DistanceXZ(GetNode().Position(), seat->Position()) > SeatRange) Walk(seat->Position());
    else if (isMoving) Stand();
}

void BaseFriend::Walk(Vec3 to) {
    isMoving = true;
    if (agent) {
        agent->SetStopped(false);
        agent->SetDestination(to);
    }
    if (animator) animator->SetInt("State", 1);
}

void BaseFriend::Stand() {
    isMoving = false;
    if (agent) agent->ResetPath();
    if (animator) animator->SetInt("State", 0);
}

// ---- bites

bool BaseFriend::IsNear(const Attacked& enemy, float share) const {
    // Adds the reach of both sides before scaling: 1 and 0.5 with a share of 0.8 give 1.2.
    return DistanceXZ(GetNode().Position(), enemy.Pos()) < (AttackDistance + enemy.BeAttackDistance()) * share;
}

void BaseFriend::OnClipEvent(std::string_view name, std::string_view) {
    if (name == "Hit") AttackOnce();
}

void BaseFriend::AttackOnce() {
    Attacked* const enemy = targetEnemy.Get();
    // Checked again when the bite lands, since the enemy may have gone or moved away after the
    // clip began.
    if (!enemy || !model || !IsNear(*enemy, 1)) return;
    if (CombatDamageResolver::ApplyDamage({this, enemy, model->Value(), CombatDamageSourceType::FriendAttack}).IsHit)
        AudioControl::ShowRandomSFX("撕咬攻击", 4, 0);
}
