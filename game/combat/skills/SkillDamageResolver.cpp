/*
 * Deals one hit of a skill to the units standing in its shape. The range config becomes a query
 * first; a physics sphere around that shape gathers candidates cheaply, and the exact shape then
 * decides among them before damage is offered. Nothing is kept here between calls: what lasts over
 * several ticks is the caller's list of hit targets, which is both read and extended.
 */
#include "game/combat/skills/SkillDamageResolver.h"

#include "engine/physics/Physics.h"
#include "game/combat/CombatDamageResolver.h"

namespace {
constexpr int MaxOverlapTargets = 128;
constexpr float BodyMargin = 0.5f;                       // bodies are round at their feet: a sphere on the ground would just miss some

bool IsValidRangeConfig(const SkillRangeConfig& range) {
    switch (range.ShapeType) {
    case AttackRangeShapeType::Point: return true;
    case AttackRangeShapeType::Circle: return range.Radius > 0;
    case AttackRangeShapeType::Sector: return range.SectorRadius > 0 && range.SectorAngle > 0;
    case AttackRangeShapeType::Rectangle: return range.Length > 0 && range.Width > 0;
    case AttackRangeShapeType::Line: return range.LineLength > 0 && range.LineWidth > 0;
    }
    return false;
}

// Of a sphere around the whole shape; the sizes of the other shapes are 0.
float CalculateBroadphaseRadius(const AttackRangeQuery& query) {
    // The farthest corner of a shape that starts at the origin and reaches half its width to
    // either side. A rectangle 4 long and 6 wide gives (4, 3), so 5, and 5.5 with the margin.
    const Vec2 corner{query.Length + query.LineLength, (query.Width + query.LineWidth) / 2};
    return std::max({query.Radius, query.SectorRadius, corner.Length()}) + BodyMargin;
}

bool IsCasterSelf(const SkillCastContext& context, const Attacked& unit) {
    return context.CasterTransform && unit.GetNode().IsBelow(*context.CasterTransform);
}

// All of them before the first is hit: what a hit sets off may hit others, and remove colliders.
std::vector<Ref<Attacked>> CollectCandidates(const SkillCastContext& context, const AttackRangeQuery& query) {
    std::array<Collider*, MaxOverlapTargets> found;
    const int count = Physics::OverlapSphere(query.Origin, CalculateBroadphaseRadius(query), context.TargetLayerMask, true, found);
    // A full buffer can't be told from one that was too small, so exactly 128 colliders warn too.
    // Colliders count here, not units.
    if (count >= MaxOverlapTargets)
        Log::Warning(fmt::format("[SkillDamageResolver] 目标粗筛数量达到上限 {0}，可能存在漏判。请增大 MaxOverlapTargets。", MaxOverlapTargets));
    std::vector<Ref<Attacked>> candidates;
    for (int i = 0; i < count; i++) {
        // A unit with several colliders turns up once for each; without the duplicate test it
        // would be hit that often.
        Attacked* const unit = found[size_t(i)]->GetNode().GetInParents<Attacked>();
        if (!unit || unit->IsDeath || IsCasterSelf(context, *unit) || std::ranges::count(candidates, unit) > 0) continue;
        if (!context.CanHitTarget || context.CanHitTarget(*unit)) candidates.emplace_back(unit);
    }
    return candidates;
}

bool TryCreateRangeQuery(const SkillCastContext& context, Vec3 origin, const SkillRangeConfig& range, AttackRangeQuery& query) {
    const auto refuse = [&](const char* lack) {
        Log::Warning(fmt::format("[SkillDamageResolver] {0} {1}", context.Definition->GetDisplayName(), lack));
        return false;
    };
    if (!IsValidRangeConfig(range)) return refuse("has invalid range config.");
    if (!context.TargetLayerMask) return refuse("has no target layer mask in cast context.");
    // Written only after both checks have passed, so a refusal leaves the caller's query as it
    // was.
    query = range.CreateRangeQuery(origin, context.LockedReleaseDirection, true);
    return true;
}
}

SkillHitResult SkillDamageResolver::ApplyRangeDamage(
    const SkillCastContext& context, Vec3 origin, float damageScale, const SkillRangeConfig* range, SkillHitTargets* hitOnceTargets) {
    SkillHitResult result{context.Runtime, context.Definition, {}, 0, {}};
    if (!context.Definition) return result;
    // Runtime must be set whenever Definition is. 1.5 * 100 * 0.2 offers 30 to each target; a
    // negative product becomes 0, and the hit still goes ahead.
    result.Damage = std::max(0.f, context.Runtime->DamageMultiplier * context.DamageBase * damageScale);
    if (!TryCreateRangeQuery(context, origin, range ? *range : context.Definition->SkillRange, result.RangeQuery)) return result;

    for (const Ref<Attacked>& candidate : CollectCandidates(context, result.RangeQuery)) {
        Attacked* const unit = candidate.Get();
        // Asked again although the candidates were filtered: an earlier hit in this loop may have
        // killed or removed this one.
        if (!unit || unit->IsDeath) continue;
        const std::pair life{unit->Id(), unit->SpawnVersion};
        if (hitOnceTargets && std::ranges::count(*hitOnceTargets, life) > 0) continue;
        if (!AttackRangeUtility::Contains(result.RangeQuery, {context.GetTargetPosition(*unit), unit->BeAttackDistance()})) continue;

        DamageRequest request(context.Caster.Get(), unit, result.Damage, context.DamageSourceType);
        request.Flags = context.DamageFlags;
        request.AttributeContext = context.AttributeContext;
        // A request that didn't count as a hit enters neither list, so a later call with the same
        // hitOnceTargets can still hit the unit.
        if (!CombatDamageResolver::ApplyDamage(request).IsHit) continue;
        result.Targets.push_back(candidate);
        if (hitOnceTargets) hitOnceTargets->push_back(life);
    }
    return result;
}
