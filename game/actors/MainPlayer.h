// The hero on the map: he carries what he picks up, pays for buildings, and gets up again after a defeat.
#pragma once

#include "game/actors/BasePlayer.h"

#include <array>

class Click;
class CurrencyObj;
class LookAtArrow;
class NavAgent;
class ParticleSystem;
class PlayerInteractionOBJ;
class PlayerInteractionSensor;
class SceneBoxObject;
class TaskNPC;
class TutorialArrow;
class TutorialWeaponObject;
class Unlock;

class MainPlayer : public BasePlayer {
    COMPONENT(MainPlayer, BasePlayer)
public:
    using Resources = std::array<int, 11>;               // carried, by CurrencyType
    static constexpr Vec3 BuiltHomeBirthPoint{-4, 0, 1.2f};

    void OnCreate() override;
    void OnDisable() override;
    void OnDestroy() override;
    void Init() override;                                // stands still until now

    // ---- what he carries; only gold counts against the capacity
    int Capacity = 0;
    const Resources& TempResources() const { return tempResources; }
    int ResourcesWeight() const { return tempResources[0]; }
    bool IsFull() const { return ResourcesWeight() >= Capacity; }
    int FreeSpace() const { return std::max(0, Capacity - ResourcesWeight()); }
    void RefreshMaxCapacity();
    void SetInfiniteCapacity();
    void RefreshCapacity();
    void CleanAllResources();
    void SetResources(const Resources& resources, bool isAdd);
    void Back();                                                             // what he had when he left for another scene

    // ---- what he touches. True: it was taken.
    Collider* InteractionSensorCollider() const;
    bool TryHandlePlayerInteraction(PlayerInteractionOBJ* target);
    bool TryCollectCurrency(CurrencyObj* currency);
    bool TryCollectSceneBox(SceneBoxObject* box);
    bool TryTriggerTaskNPC(TaskNPC* npc);
    bool TryCollectTutorialWeapon(TutorialWeaponObject* tutorialWeapon);
    void TriggerEnter(Click& area);                                          // a pad that takes gold, or a pile that gives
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
    void OnEnemyDefeated(BaseEnemy& enemy) override;
    bool IsInBase = true;                                                    // told by the home building
    LookAtArrow* Arrow() const { return arrow.Get(); }
    ::TutorialArrow* TutorialArrow() const { return tutorialArrow.Get(); }

    // ---- defeat and return
    Vec3 BirthPoint() const;
    void ReceiveDamage(const DamageResult& result) override;
    void OnDeath() override;
    void RespawnAtBirthPoint();
    void BeginRevive(bool resetFriends);
    void CompleteRevive(bool resetFriends);
    void NotifyPlayerLeaveArea();
    void TeleportTo(Vec3 position);

    void ApplyPause() override;
    void ApplyRestore() override;

private:
    void OnAttributeRefresh(const EvtArgs& args);
    void OnCurrentWeaponChange(const EvtArgs& args);
    void OnCurrentSkinChanged(const EvtArgs& args);
    void OnAutoAttackState(bool state);
    void OnAttackState(bool isAttacking);
    Routine HideAttackArea();

    Routine PayInto(Ref<Unlock> pad);
    Routine TakeFrom(Ref<Click> pile);

    void OnDeathAnimationFinished();
    void OnDeathChoiceFinished(bool shouldRevive);
    void OnCameraAtBirthPoint();
    void ShowDeathEffect();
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
    Ref<::TutorialArrow> tutorialArrow;
    RoutineHandle payment, pile, hideAttackArea;

    bool IsRevive = false;                               // the last defeat ended with getting up on the spot
    bool deathChoiceHandled = false, revivesWithFriends = false;
    int damageSourceMonsterID = 0;
    bool isBodyPhysicsSuspended = false;
};
