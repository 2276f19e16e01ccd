// The hero on the map: he carries what he picks up, pays for buildings, and gets up again after a defeat.
#pragma once

#include "game/actors/BasePlayer.h"
#include "game/core/GameTypes.h"

#include <array>

class BaseArea;
class Click;
class LookAtArrow;
class NavAgent;
class ParticleSystem;
class PlayerInteractionOBJ;
class PlayerInteractionSensor;
class Unlock;

class MainPlayer : public BasePlayer {
    COMPONENT(MainPlayer, BasePlayer)
public:
    using Resources = std::array<int, 11>;               // carried, by CurrencyType
    static constexpr Vec3 BuiltHomeBirthPoint{-4, 0, 1.2f};

    void OnCreate() override;
    void OnDisable() override;
    void Init() override;                                // stands still until now

    // ---- what he carries; only gold counts against the capacity
    int Capacity = 0;
    const Resources& TempResources() const { return tempResources; }
    int ResourcesWeight() const { return tempResources[0]; }
    bool IsFull() const { return ResourcesWeight() >= Capacity; }
    int FreeSpace() const { return std::max(0, Capacity - ResourcesWeight()); }
    void RefreshMaxCapacity();
    void SetInfiniteCapacity();
    void RefreshCapacity();                                                  // the screen shows what he carries
    void CleanAllResources();
    void SetResources(const Resources& resources, bool isAdd);
    void Leave();                                                            // for another scene
    void Back();                                                             // as he was when he left

    // ---- what he touches. True: it was taken.
    Collider* InteractionSensorCollider() const;
    bool TryHandlePlayerInteraction(PlayerInteractionOBJ* target);
    bool TryCollectCurrency(CurrencyType type, int amount);                  // gold only while there is room; what is too much is lost
    void TriggerEnter(Click& area);                                          // ground that takes his gold, or gives him some
    void TriggerExit();

    // ---- hit points
    float FullHP() const override { return fullHP; }
    float AdjustHP(float value) override;
    void RefreshHP() override;
    void RefreshMaxHealth() override { RefreshFullHP(); }
    void RefreshFullHP();
    void Recovery() override;                                                // full, with a light: at home
    void RecoveryAll() override;
    void SetRecoveryEffect(bool on);
    void ShowLevelUPEffect();

    void RefreshSpeed() override;
    void RefreshRange();
    void OnEnemyDefeated(Attacked& enemy) override;                          // he learns from it
    bool IsInBase = true;                                                    // told by the home building

    // ---- defeat and return
    Vec3 BirthPoint() const;
    void ReceiveDamage(const DamageResult& result) override;
    void OnDeath() override;
    void RespawnAtBirthPoint();
    void BeginRevive();
    void CompleteRevive();
    void NotifyPlayerLeaveArea();
    void TeleportTo(Vec3 position);

    void ApplyPause() override;
    void ApplyRestore() override;

private:
    void OnCapacityAttribute(const EvtArgs& args);
    void OnCurrentWeaponChange(const EvtArgs& args);
    void OnCurrentSkinChanged(const EvtArgs& args);
    void OnAutoAttackState(bool isAutoAttacking);
    void OnAttackState(bool isAttacking);
    Routine HideAttackArea();
    void ShowFighting(bool isFighting);                  // the reach of his weapon, and nothing in the way
    void RefreshArrow();
    Routine ReleaseResources(Ref<Unlock> pad);
    Routine TakePieces(Ref<BaseArea> pile);
    void SendCoin(Unlock& pad, int amount);

    void OnDeathAnimationFinished();
    Routine DecideDeath();
    void OnDeathChoiceFinished(bool shouldRevive);
    void OnCameraAtBirthPoint();
    void SetBodyPhysicsSuspended(bool suspended);

    Resources tempResources{};
    float fullHP = 0;
    bool IsInfiniteCapacity = false;
    Vec3 InitPos;

    Ref<Node> attArea, triggerTra;
    Ref<PlayerInteractionSensor> interactionSensor;
    Ref<Collider> interactionSensorCollider;
    Ref<ParticleSystem> recoveryEffect, onceRecoveryEffect;
    Ref<NavAgent> navMeshAgent;
    Ref<LookAtArrow> arrow;
    RoutineHandle hideAttackArea, exchange;              // the second: with the ground under him

    bool IsRevive = false;                               // the last defeat ended with getting up on the spot
    bool deathChoiceHandled = false;
    int damageSourceMonsterID = 0;                       // whose hit is being taken; 0: nobody's
    bool isBodyPhysicsSuspended = false;
};
