/*
 * Fires the projectiles of a skill. Execute checks that there is something to fire, shows the cast
 * effect and lets all shots go in one frame or, for a burst, one after another in a routine. For
 * each shot SpawnProjectile finds start and direction, takes a projectile from the pool and hands
 * it target, place and damage in a ShotContext.
 */
#include "engine/time/Time.h"
#include "game/combat/ProjectileObj.h"
#include "game/combat/skills/SkillExecutor.h"
#include "game/core/effects/Pool_Effect.h"

using AttackRangeUtility::NormalizeForward;

static bool IsAimedAtPlace(const SkillCastContext& context) {
    return context.Definition->ReleasePosition == SkillReleasePositionType::TargetPosition;
}

void ProjectileSkillExecutor::Execute(const SkillContextRef& context) {
    const SkillProjectileConfig& config = context->Definition->Projectile;
    if (!config.ProjectileSet || !context->Runtime->ProjectileTemplate)
        return Log::Warning(fmt::format("[ProjectileSkillExecutor] {0} 的发射物配置或预制体未配置。", context->Definition->GetDisplayName()));
    const Node* const point = context->ResolveShootPoint();
    Show(context->Runtime->CastVfx, point ? point->Position() : context->GetReleasePosition(), context->ReleaseRotation());
    const int count = config.GetEffectiveCount();
    // A burst without an interval falls through to the loop, and all its shots leave together.
    if (config.FireMode == SkillProjectileFireMode::Burst && config.Interval > 0) return StartTracked(FireBurst(context, count));
    for (int i = 0; i < count; i++) SpawnProjectile(*context, i, count);
}

Routine ProjectileSkillExecutor::FireBurst(SkillContextRef context, int count) {
    const double start = Time::Now();
    for (int i = 0; i < count; i++) {
        co_await WaitUntilOrDead(start + context->Definition->Projectile.Interval * float(i), context);
        // The caster may have died during the wait; the rest of the burst is then dropped.
        if (context->IsDead()) co_return;
        SpawnProjectile(*context, i, count);
    }
}

void ProjectileSkillExecutor::SpawnProjectile(const SkillCastContext& context, int index, int count) {
    const SkillProjectileConfig& config = context.Definition->Projectile;
    // Asked anew for each shot, so that a burst can follow a point that moves.
    const Node* const point = context.ResolveShootPoint();
    // Shots beyond the end of the list start without an offset.
    const Vec3 offset = size_t(index) < config.SpawnOffsets.size() ? config.SpawnOffsets[size_t(index)] : Vec3{};
    // With a shoot point the offset counts in that node's axes, without one in the world's.
    const Vec3 start = point ? point->World().Point(offset) : context.GetReleasePosition() + offset;
    const Quat rotation = point ? point->Rotation() : Quat::Look(context.LockedReleaseDirection);
    const Vec3 direction = ResolveShotDirection(context, rotation, index, count, start);
    ProjectileObj* const projectile = Pool_Effect::SpawnProjectile(context.Runtime->ProjectileTemplate, start, Quat::Look(direction));
    if (!projectile) return;

    const ProjectileSet& set = *config.ProjectileSet;
    const bool hasPlace = IsAimedAtPlace(context) || set.MoveType == ProjectileMoveType::FixedTarget;
    ShotContext shot;
    shot.Attacker = context.Caster;
    shot.Target = context.TargetTransform() ? context.Target() : nullptr;
    shot.StartPosition = start;
    shot.StartRotation = rotation;
    shot.Direction = direction;
    // A shot without a place gets the end of its range instead: MaxDistance along its own
    // direction.
    shot.TargetPosition = hasPlace ? context.LockedReleasePosition : start + direction * set.MaxDistance;
    const float whole = std::max(0.f, context.Runtime->DamageMultiplier) * context.DamageBase;
    // Base 100, multiplier 1.5 and scale 0.4 give 60 for each projectile, however many there are.
    // A negative multiplier or scale counts as 0.
    shot.Damage = std::max(0.f, whole * std::max(0.f, config.DamageScalePerProjectile));
    shot.DamageFlags = context.DamageFlags;
    shot.AttributeContext = context.AttributeContext;
    // A mask of 0 in the set leaves the choice to the cast.
    shot.TargetLayer = set.TargetLayer ? set.TargetLayer : context.TargetLayerMask;
    projectile->Init(config.ProjectileSet, shot);
}

Vec3 ProjectileSkillExecutor::ResolveShotDirection(const SkillCastContext& context, Quat rotation, int index, int count, Vec3 start) {
    const SkillProjectileConfig& config = context.Definition->Projectile;
    // Towards a place, shots from different starts turn to meet there; along the locked direction
    // they stay parallel.
    const Vec3 aim = (IsAimedAtPlace(context) ? context.LockedReleasePosition - start : context.LockedReleaseDirection).Flat();
    Vec3 direction = NormalizeForward(aim.LengthSquared() > 0.0001f ? aim : rotation * Vec3::Forward());
    if (context.AimPoint) {
        const Vec3 way = *context.AimPoint - start;
        // AimPoint gives the slope, while the heading stays: 4 metres away and 3 below makes 0.8
        // ahead and 0.6 down. The 0.1 keeps some heading when the point lies straight below.
        direction = (direction * std::max(way.Flat().Length(), 0.1f) + Vec3::Up() * way.y).Normalised();
    }
    if (config.FireMode != SkillProjectileFireMode::Spread || count < 2 || config.AngleSpread <= 0) return direction;
    // Three shots over 30 degrees turn by -15, 0 and 15. A single shot has returned above, as
    // count - 1 would be 0 here.
    const float share = float(index) / float(count - 1) - 0.5f;
    return Quat::AboutAxis(Vec3::Up(), share * config.AngleSpread) * direction;
}
