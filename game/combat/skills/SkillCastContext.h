// Everything that one cast needs to know: who casts, at whom, how hard, whom it may hit, and where it lands.
//
// Its owner fills a new one for each cast. Place and direction are taken once, at the first moment that needs them, and stay:
// so the ground warns exactly where the blow will fall, however everybody moves meanwhile.
#pragma once

#include "game/combat/DamageRequest.h"
#include "game/combat/TargetRef.h"
#include "game/combat/skills/SkillCaster.h"

class SkillCastContext {
public:
    // ---- from the owner
    CombatRef Caster;                                    // who deals the damage
    Ref<Node> CasterTransform;                           // where it comes from: he himself, or a weapon that floats beside him
    float DamageBase = 0;                                // of one full hit
    uint32_t TargetLayerMask = 0;
    std::function<bool(const Attacked&)> CanHitTarget;
    std::function<Vec3(const Attacked&)> ResolveTargetPosition;              // none: where the unit is
    std::function<Node*()> ShootPointResolver;
    CombatDamageSourceType DamageSourceType = CombatDamageSourceType::Skill;
    CombatDamageFlags DamageFlags = CombatDamageFlags::None;
    AttributeQueryContext AttributeContext = AttributeQueryContext::OwnerPanel;
    std::function<bool()> IsCasterDead;                  // he can't act any more: everything that he has cast ends
    bool ForceInstantCast = false;
    std::optional<Vec3> AimPoint;                        // for shots from above, which have no target to turn after

    void SetTargetTransform(Node* target);
    void SetLockedTargetPosition(Vec3 position);         // instead of a target

    // ---- from the cast
    SkillRuntimeRef Runtime;
    const SkillDefinition* Definition = nullptr;
    Vec3 LockedReleasePosition, LockedReleaseDirection;  // the direction: level and one metre long, or none

    void Prepare(const SkillRuntimeRef& runtime, Node& fallbackCaster);
    bool ReleaseParametersLocked() const { return releaseParametersLocked; }
    // False, with the reason in the log, when the skill lacks what it needs for that. `moment`: "cast start".
    bool EnsureReleaseParametersLocked(std::string_view moment);

    bool IsDead() const { return IsCasterDead && IsCasterDead(); }
    Node* TargetTransform() const;                       // none once that unit has begun another life
    Attacked* Target() const { return target.Get(); }
    Vec3 GetReleasePosition() const;
    Vec3 ResolveCurrentCasterReleasePosition() const;    // for what goes with him
    Quat ReleaseRotation() const;                        // along its direction, if it has one
    Node* ResolveShootPoint() const;
    Vec3 GetTargetPosition(const Attacked& unit) const { return ResolveTargetPosition ? ResolveTargetPosition(unit) : unit.Pos(); }

private:
    bool LockReleaseParametersFromCurrent(std::string_view moment);
    Vec3 CasterPosition() const;
    Vec3 CasterForward() const { return CasterTransform ? CasterTransform->Forward() : Vec3::Forward(); }
    Vec3 ResolveCasterToTargetDirection(std::string_view moment) const;
    Vec3 ResolveReleasePositionOffset(Vec3 direction) const;

    Ref<Node> targetTransform;
    TargetRef target;
    bool hasTargetUnit = false, hasLockedTargetPosition = false, releaseParametersLocked = false;
};
using SkillContextRef = std::shared_ptr<SkillCastContext>;
