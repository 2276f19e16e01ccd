/*
 * Turns a DamageRequest into HP lost. ApplyDamage lands the first strike through
 * ApplySingleDamage, then rolls for extra strikes and sends each the same way. A single strike
 * checks both sides, rolls the crit, works out the amount, hands it to the defender and then
 * reports to the attacker. CombatCalculator supplies the attributes and the arithmetic, always
 * under the request's attribute context.
 */
#include "game/combat/CombatDamageResolver.h"

#include "engine/base/Random.h"
#include "game/actors/BasePlayer.h"
#include "game/core/NumberTexts.h"
#include "game/growth/PASystem.h"

namespace {
// A chance is a fraction: 0.25 passes about one time in four. Zero or less fails without drawing a
// random number.
bool Roll(float chance) { return chance > 0 && Random().Unit() < chance; }
}

float CombatCalculator::GetAttribute(const ICombat* attacker, int typeID, AttributeQueryContext context) {
    if (!attacker) return 0;
    // What the hero's weapons add counts only for the hand that holds them.
    if (dynamic_cast<const BasePlayer*>(attacker)) return PASystem::Inst().GetAttribute(typeID, context);
    return attacker->GetAttribute(typeID);
}

bool CombatCalculator::RollCrit(const ICombat* attacker, AttributeQueryContext context) {
    return attacker && Roll(GetAttribute(attacker, AttributeId::CritRate, context));
}

float CombatCalculator::CalculateDamage(float damageAmount, const ICombat* attacker, bool isCrit, AttributeQueryContext context) {
    float damage = std::max(0.f, damageAmount);
    // The floor of 1 keeps a crit from hurting less than a plain hit: 10 damage with a CritDamage
    // of 0.8 stays 10, with 1.5 it becomes 15.
    if (isCrit) damage *= std::max(1.f, GetAttribute(attacker, AttributeId::CritDamage, context));
    return EngineExtension::NumRound(damage, 2);
}

Vec3 CombatDamageResolver::ResolveAttackPosition(const ICombat* attacker, const ICombat* defender) {
    // The attacker's place comes first, the defender's is the fallback. A null unit fails the cast
    // and is passed over.
    for (const ICombat* unit : {attacker, defender})
        if (const auto* component = dynamic_cast<const Component*>(unit)) return component->GetNode().Position();
    return {};
}

DamageResult CombatDamageResolver::ApplySingleDamage(const DamageRequest& request) {
    DamageResult result(request.Attacker, request.Defender, request.SourceType);
    if (!request.Attacker || !request.Defender || request.Defender->IsCombatDead()) return result;
    auto* const unit = dynamic_cast<Attacked*>(request.Defender);
    auto* const player = dynamic_cast<BasePlayer*>(unit);
    // A paused hero takes no damage, and the attacker hears nothing of the attempt.
    if (player && player->IsPause) return result;

    result.IsHit = true;
    result.RawDamage = request.DamageAmount;
    result.Knockback = request.Knockback;
    result.KnockbackOrigin = request.KnockbackOrigin;
    result.HasKnockbackOrigin = request.HasKnockbackOrigin;
    result.Flags = request.Flags;
    result.AttributeContext = request.AttributeContext;
    result.LifeStealTipContext = request.LifeStealTipContext;
    result.AttackPosition = ResolveAttackPosition(request.Attacker, request.Defender);
    result.HasAttackPosition = true;
    result.IsCrit = Has(request.Flags, CombatDamageFlags::CanCrit)
        && CombatCalculator::RollCrit(request.Attacker, request.AttributeContext);
    result.FinalDamage = CombatCalculator::CalculateDamage(request.DamageAmount, request.Attacker, result.IsCrit, request.AttributeContext);
    if (player) result.FinalDamage *= player->IncomingDamageMultiplier();
    // Written as a negation so that NaN is turned away along with zero and negative amounts.
    // Neither side is notified then.
    if (!(result.FinalDamage > 0)) {
        result.IsHit = false;
        return result;
    }

    // ActualDamage is measured, not computed: HP falling from 30 to 12 gives 18, whatever
    // FinalDamage said. Healing during the call counts as 0.
    const float before = unit ? unit->HP : 0;
    request.Defender->ReceiveDamage(result);
    if (unit) result.ActualDamage = std::max(0.f, before - unit->HP);
    result.WasKilled = request.Defender->IsCombatDead();
    // Comes after ActualDamage and WasKilled are filled in, so the attacker is handed both.
    request.Attacker->OnDamageDealt(result);
    // A hero's normal hit that left the foe alive may still finish it. The answer goes into
    // WasKilled, which also keeps ApplyDamage from adding strikes.
    if (!result.WasKilled && result.SourceType == CombatDamageSourceType::NormalAttack && !result.IsAdditionalHit())
        if (auto* const hero = dynamic_cast<BasePlayer*>(request.Attacker)) result.WasKilled = hero->TryFinishNormalHit(result);
    return result;
}

int CombatDamageResolver::RollMultiAttackCount(const DamageRequest& request) {
    const auto rate = [&](int attribute) { return CombatCalculator::GetAttribute(request.Attacker, attribute, request.AttributeContext); };
    // The double is rolled only when the triple fails. With rates of 0.1 and 0.5, two extra
    // strikes come in 10% of cases, one in 45% (0.9 * 0.5) and none in 45%.
    if (Roll(rate(AttributeId::TripleHitRate))) return 2;
    return Roll(rate(AttributeId::DoubleHitRate)) ? 1 : 0;
}

DamageResult CombatDamageResolver::ApplyDamage(const DamageRequest& request) {
    const DamageResult first = ApplySingleDamage(request);
    if (!first.IsHit || first.WasKilled || !Has(request.Flags, CombatDamageFlags::CanTriggerMultiAttack)) return first;

    DamageRequest extra = request;
    // Extra strikes keep the right to crit and steal life only if the request had it. Each rolls
    // its own crit, and none pushes the defender again.
    extra.Flags = (request.Flags & (CombatDamageFlags::CanCrit | CombatDamageFlags::CanLifeSteal)) | CombatDamageFlags::AdditionalHit;
    extra.Knockback = {};
    extra.KnockbackOrigin = {};
    extra.HasKnockbackOrigin = false;
    for (int count = RollMultiAttackCount(request); count > 0 && !request.Defender->IsCombatDead(); count--) {
        const DamageResult result = ApplySingleDamage(extra);
        if (!result.IsHit || result.WasKilled) break;
    }
    return first;
}
