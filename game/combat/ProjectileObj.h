// A flying projectile. It is taken from the effect pool, flies and hits by itself, and goes back there.
#pragma once

#include "engine/object/Component.h"
#include "game/combat/DamageRequest.h"
#include "game/combat/ProjectileSet.h"
#include "game/combat/TargetRef.h"

class AnimationPlayer;
class ParticleSystem;
class RigidBody;
class SphereCollider;
class TrailRenderer;

// One shot: who, at whom, for how much.
struct ShotContext {
    CombatRef Attacker;                                  // never hit by its own shot
    TargetRef Target;
    Vec3 StartPosition;
    Quat StartRotation;
    Vec3 Direction;                                      // of any length; none: where the projectile looks
    Vec3 TargetPosition;
    float Damage = 0;
    CombatDamageFlags DamageFlags = CombatDamageFlags::None;
    AttributeQueryContext AttributeContext = AttributeQueryContext::OwnerPanel;
    uint32_t TargetLayer = 0;
    KnockbackData Knockback;
    std::shared_ptr<::LifeStealTipContext> LifeStealTipContext;
};

class ProjectileObj : public Component {
    COMPONENT(ProjectileObj, Component)
public:
    void Init(ProjectileSetRef set, const ShotContext& shot);
    bool IsAttackerSelf(const Attacked& unit) const;
    bool IsReady() const { return isReady; }             // in flight

    void OnCreate() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    void OnDisable() override;

private:
    void ClearFlight();
    void ResetLooks();
    void Steer(float seconds);
    void Hit(Attacked& unit);
    void ForEachWithin(float radius, void (ProjectileObj::*strike)(Attacked&));              // who may still be hit
    bool FlyPast(Vec3 step);                             // hits who stands in a long step; false when that ended the flight
    void Damage(Attacked& unit);
    void Expire(bool byHit);
    bool IsNewTarget(const Attacked& unit) const;
    void ShowEffect(const TemplateRef& effect) const;

    struct Struck { uint64_t unit; int spawnVersion; };
    ProjectileSetRef set;
    ShotContext context;
    Vec3 startPosition, velocity;
    float lifeTimer = 0;
    int hitCount = 0;
    bool isReady = false;
    Ref<SphereCollider> body;
    std::vector<Ref<ParticleSystem>> particles;
    std::vector<Ref<TrailRenderer>> trails;
    std::vector<bool> trailEmitting;                     // as the template has it
    std::vector<Ref<RigidBody>> bodies;
    std::vector<Ref<AnimationPlayer>> animators;
    std::vector<Struck> hitTargets;
};
