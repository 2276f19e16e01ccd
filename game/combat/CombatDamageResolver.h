// Every hit in the game, whoever deals it, goes through here.
#pragma once

#include "game/combat/DamageRequest.h"

namespace CombatDamageResolver {
// With the extra strikes that it may trigger. Returns the first one; the others reach both sides through ICombat.
DamageResult ApplyDamage(const DamageRequest& request);
DamageResult ApplySingleDamage(const DamageRequest& request);
int RollMultiAttackCount(const DamageRequest& request);                      // 0, 1 or 2 extra strikes
Vec3 ResolveAttackPosition(const ICombat* attacker, const ICombat* defender);
}

namespace CombatCalculator {
inline constexpr int AttrCritRate = 20010, AttrCritDamage = 20020, AttrDoubleHitRate = 20040, AttrTripleHitRate = 20050;

float GetAttribute(const ICombat* attacker, int typeID, AttributeQueryContext context);
bool RollCrit(const ICombat* attacker, AttributeQueryContext context);
float CalculateDamage(float damageAmount, const ICombat* attacker, bool isCrit, AttributeQueryContext context);
}
