// One hit of a skill on everybody who stands in its shape.
#pragma once

#include "game/combat/skills/SkillCastContext.h"

struct SkillHitResult {
    SkillRuntimeRef Runtime;
    const SkillDefinition* Definition = nullptr;
    AttackRangeQuery RangeQuery;
    float Damage = 0;                                    // offered to each
    std::vector<Ref<Attacked>> Targets;                  // who was really hit
};

// Whom an area has hit so far. A unit that comes back to life is another one.
using SkillHitTargets = std::vector<std::pair<uint64_t, int>>;

namespace SkillDamageResolver {
// `range`: another shape than the definition's. `hitOnceTargets`: they are spared, and whoever is hit joins them.
SkillHitResult ApplyRangeDamage(const SkillCastContext& context, Vec3 origin, float damageScale = 1,
    const SkillRangeConfig* range = nullptr, SkillHitTargets* hitOnceTargets = nullptr);
}
