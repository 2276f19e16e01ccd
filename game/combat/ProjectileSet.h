// How one kind of projectile flies and what it does where it hits. Text assets under content/config.
#pragma once

#include "engine/base/Describe.h"
#include "engine/object/Template.h"

#include <cstdint>

enum class ProjectileMoveType : int { Straight, GravityArc, Homing, FixedTarget };
DESCRIBE_ENUM(ProjectileMoveType, Straight, GravityArc, Homing, FixedTarget)

enum class ProjectileHitPolicy : int { DestroyOnFirstHit, PierceTargets, AreaOnHit, PassThrough };
DESCRIBE_ENUM(ProjectileHitPolicy, DestroyOnFirstHit, PierceTargets, AreaOnHit, PassThrough)

struct ProjectileSet {
    ProjectileMoveType MoveType = ProjectileMoveType::Straight;
    float Speed = 18;
    float MaxDistance = 12, LifeTime = 2;                // it ends at either; 0 is without a limit
    bool UseGravity = false;
    float Gravity = 9.8f;
    ProjectileHitPolicy HitPolicy = ProjectileHitPolicy::DestroyOnFirstHit;
    bool CanPierce = false;
    int PierceCount = 1;                                 // hits beyond the first
    float HitRadius = 0;                                 // above 0 every hit reaches everybody this near
    uint32_t TargetLayer = 0;                            // 0: the shooter's own
    TemplateRef HitEffectTemplate, DestroyEffectTemplate;
};
DESCRIBE(ProjectileSet, (), (MoveType, Speed, MaxDistance, LifeTime, UseGravity, Gravity, HitPolicy, CanPierce, PierceCount, HitRadius,
    TargetLayer, HitEffectTemplate, DestroyEffectTemplate))

using ProjectileSetRef = std::shared_ptr<const ProjectileSet>;
void ReadValue(const struct Value& value, ProjectileSetRef& out, struct TemplateScope& scope);   // "Config/Projectile/Arrow"
