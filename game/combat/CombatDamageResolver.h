// Every hit in the game, whoever deals it, goes through here.
#pragma once

#include "game/combat/DamageRequest.h"
#include "game/growth/AttributeTypes.h"

namespace CombatDamageResolver {
// With the extra strikes that it may trigger. Returns the first one; the others reach both sides through ICombat.
DamageResult ApplyDamage(const DamageRequest& request);
DamageResult ApplySingleDamage(const DamageRequest& request);
int RollMultiAttackCount(const DamageRequest& request);                      // 0, 1 or 2 extra strikes
Vec3 ResolveAttackPosition(const ICombat* attacker, const ICombat* defender);
}

namespace CombatCalculator {
float GetAttribute(const ICombat* attacker, int typeID, AttributeQueryContext context);
bool RollCrit(const ICombat* attacker, AttributeQueryContext context);
float CalculateDamage(float damageAmount, const ICombat* attacker, bool isCrit, AttributeQueryContext context);
}
