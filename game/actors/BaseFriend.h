// A companion. It keeps to its seat beside the hero and walks where he goes; sent after a foe, it chases and bites it for two seconds.
// Nobody can hurt it.
#pragma once

#include "game/combat/ICombat.h"
#include "game/combat/TargetRef.h"

class FriendItemModel;
class NavAgent;
class ParameterAnimator;

enum class FriendState : int { Idle, Follow, Attack, AttFollow };

class BaseFriend : public Component, public ICombat {
    COMPONENT(BaseFriend, Component, AttackDistance)
public:
    float AttackDistance = 1;                            // to the edge of whom it bites

    void Init(FriendItemModel& model, Node& seat);
    int ID() const;
    void SetTargetEnemy(Attacked* enemy);
    void ResetPos();                                     // to its seat at once
    FriendState CurrentState() const { return currentState; }

    float GetAttribute(int typeID) const override;
    bool IsCombatDead() const override { return false; }
    void ReceiveDamage(const DamageResult&) override {}
    void OnDamageDealt(const DamageResult&) override {}

    void OnCreate() override;
    void OnClipEvent(std::string_view name, std::string_view text) override;
    void OnDestroy() override;

private:
    void OnUpdate();                                     // each frame, from the game clock
    void OnFreeUpdate();                                 // some six times a second
    void ChangeState(FriendState state);
    void Follow();
    void Walk(Vec3 to);
    void Stand();
    void AttackOnce();
    bool IsNear(const Attacked& enemy, float share) const;

    Ref<FriendItemModel> model;
    Ref<Node> seat;
    Ref<NavAgent> agent;
    Ref<ParameterAnimator> animator;
    FriendState currentState = FriendState::Idle;
    TargetRef targetEnemy;
    float attackTimeValue = 0, biteWait = 0;             // seconds until it forgets its target, and to the next bite
    bool isMoving = false;
};
