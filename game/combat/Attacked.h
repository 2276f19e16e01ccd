// Everything that can be hit: hit points, death, being pushed back, the flash of a hit.
#pragma once

#include "engine/object/Node.h"
#include "engine/render/Material.h"
#include "game/combat/DamageRequest.h"

class Renderer;

class Attacked : public Component, public ICombat {
    COMPONENT(Attacked, Component)
public:
    Ref<Node> Model;                                     // what hops and flashes; may be none
    Ref<Collider> collider;
    float HP = 0;                                        // 0 to FullHP()
    bool IsDeath = false;                                // until a subclass brings the unit back to life
    Vec3 LastAttackPosition;                             // where the last hit came from
    bool HasLastAttackPosition = false;
    int SpawnVersion = 0;                                // rises with every new life: who kept the old one has lost its target

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrameEnd() override;
    void OnDestroy() override;

    virtual void Init();
    virtual bool CanRegisterRuntimeUpdates() const { return true; }
    virtual float BeAttackDistance() const { return 1; }                     // body radius, added to an attacker's reach
    virtual Vec3 AttackPoint() const { return Pos() + Vec3::Up(); }          // where shots aim
    virtual float FullHP() const { return 1; }
    virtual float RecoverySpeed() const { return 0; }                        // share of FullHP a second
    virtual float Weight() const { return 1; }
    virtual bool IsFollow() const { return false; }
    virtual Vec3 TopPos() const { return Pos(); }                            // where numbers rise

    bool IsCombatDead() const override { return IsDeath; }
    float GetAttribute(int) const override { return 0; }
    void ReceiveDamage(const DamageResult& result) override;
    virtual void OnDamageReceived(const DamageResult&) {}                    // before its hit points change
    void OnDamageDealt(const DamageResult&) override {}
    virtual float AdjustHP(float value);                                     // returns the share that is left
    virtual void RefreshHP() {}
    virtual void OnUpdate();                                                 // each frame, from the game clock
    virtual void OnFreeUpdate() {}                                           // some six times a second
    virtual void ApplyKnockbackMovement(Vec3 delta);
    virtual void OnKnockbackStarted() {}
    virtual void OnKnockbackFinished() {}
    virtual void Recovery();
    virtual void RecoveryAll();
    virtual void OnDeath() {}

    void RegisterRuntimeUpdates();
    void UnregisterRuntimeUpdates();
    void ResetForNewSpawn();                                                 // a new life: who aimed at the old one has lost it
    void ClearKnockbackState();
    void TriggerHitFlash();
    void ResetHitFlash();

    virtual Vec3 Pos() const { return GetNode().Position(); }
    bool IsKnockbackActive() const { return push.isActive || hop.isActive; }
    bool IsHpFull() const { return HP >= FullHP(); }
    void Lock() { isLock = true; }
    void Release() { isLock = false; }

protected:
    Node* ShowDeathEffect(float scale) const;            // blown away from whoever struck last; none without an effect

private:
    void StartKnockback(const DamageResult& result);
    void AdvanceKnockback(float seconds);
    void AdvanceHitFlash(float seconds);
    void FindHitFlashTargets();
    void ShowHitFlash(bool on);

    // The body is pushed along the ground, only the model hops.
    struct Push { bool isActive = false; float elapsed = 0, duration = 0, distance = 0, progress = 0; Vec3 direction, delta; } push;
    struct Hop { bool isActive = false; float elapsed = 0, duration = 0, height = 0; } hop;
    bool isKnockbackApplyPending = false, isKnockbackFinishPending = false;
    Vec3 modelInitPos;

    struct HitFlashMaterialTarget {
        Ref<Renderer> renderer;
        int materialIndex;
        Colour originalEmissionColor;
        Properties scratch;                              // kept, so that a flash allocates nothing
    };
    std::vector<HitFlashMaterialTarget> hitFlashTargets;
    bool areHitFlashTargetsCached = false, isHitFlashActive = false;
    float hitFlashRemaining = 0;

    bool isLock = false, isInitialized = false, areRuntimeUpdatesRegistered = false;
};
