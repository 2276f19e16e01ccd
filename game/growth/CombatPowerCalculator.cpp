/*
 * Estimates damage per second from attributes and weapons, then folds it together with health and
 * healing into one number. GetDps walks the open seats; for each, SeatDps multiplies attack, the
 * scale of an attack's hits and shots, and the average gain from critical and repeated blows, then
 * adds the weapon's skill. Calculate reads the attributes for survival and passes all of it to
 * CalculatePower. Nothing is stored or changed, so a result holds only for the attributes and
 * weapons of that moment.
 */
#include "game/growth/CombatPowerCalculator.h"

#include "game/actors/PlayerWeaponAnimSet.h"
#include "game/actors/SubWeaponConfig.h"
#include "game/actors/WeaponShowSet.h"
#include "game/combat/skills/SkillCaster.h"
#include "game/core/DataContral.h"
#include "game/core/tables/WorldRows.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"

namespace {
// Negative inputs count as 0 throughout, so that two of them can't multiply into a gain.
float Positive(float value) { return std::max(value, 0.f); }
float Share(float value) { return std::clamp(value, 0.f, 1.f); }

int CountHits(const std::vector<CommonAnimActionEvent>& events) {
    return int(std::ranges::count(events, CommonAnimActionEventType::Hit, &CommonAnimActionEvent::Type));
}

// What all shots of an attack deal together.
float GetProjectileScale(const WeaponShowSet* show, CombatActionKey key, const std::vector<CommonAnimActionEvent>& events) {
    float scale = 0;
    if (!show) return scale;
    for (const CommonAnimActionEvent& event : events) {
        const auto type = CombatActionDataFactory::ConvertCommonEventType(event.Type);
        const CombatActionShow* action = show->FindAction(key, type, event.CustomEventName);
        // An event without a complete shot adds nothing. A shot scaled 0.5 with an effective count
        // of 3 adds 1.5.
        if (!action || !action->Shot.HasProjectile || !action->Shot.Projectile || !action->Shot.ProjectileTemplate) continue;
        scale += Positive(action->Shot.DamageScalePerProjectile) * float(action->Shot.GetEffectiveCount());
    }
    return scale;
}

// What a weapon's skill adds, cast as often as it can be.
float SkillDps(const PASystem& attributes, const WeaponItemModel& weapon, float attack, AttributeQueryContext context) {
    const SkillData* row = nullptr;
    if (weapon.SkillId().empty() || !SkillDatabase::TryGetData(weapon.SkillId(), row)) return 0;
    const SkillDefinition* const skill = SkillDatabase::Get().GetSkill(row->SkillConfigID);
    if (!skill) return 0;
    const auto get = [&](int id) { return attributes.GetAttribute(id, context); };
    // Held to the caster's own limit, so that power doesn't rise with reduction that has no
    // effect.
    const float reduction = std::clamp(get(AttributeId::SkillCooldown), 0.f, SkillCaster::MostCooldownReduction);
    const float raise = 1 + Positive(get(AttributeId::SkillDamage));
    const float hit = weapon.BasicAttackCycle() * attack * raise * Positive(row->DamageMultiplier);
    // A hit of 240 every 8 seconds with a reduction of 0.25 comes to 240 / 6 = 40 a second. The
    // floor of 0.01 keeps a cooldown of 0 from dividing by zero.
    return CombatPowerCalculator::GetSkillHitScale(*skill) * hit / std::max(row->Cooldown * (1 - reduction), 0.01f);
}

// `weapon` may be null for seat 0 only, the bare hand; the branch for other seats dereferences it.
float SeatDps(const PASystem& attributes, const WeaponItemModel* weapon, int seat) {
    const auto context = seat == 0 ? AttributeQueryContext::MainHand : AttributeQueryContext::SubWeapon;
    const auto get = [&](int id) { return attributes.GetAttribute(id, context); };
    // The weapon's power goes in as base, so the attack percentage raises it too.
    const float attack = Positive(attributes.GetAttributeWithExternalBase(AttributeId::Attack, weapon ? weapon->Value() : 0, context));
    // Only the hand strikes twice or three times.
    const float doubleRate = seat == 0 ? get(AttributeId::DoubleHitRate) : 0, tripleRate = seat == 0 ? get(AttributeId::TripleHitRate) : 0;
    const float factor = CombatPowerCalculator::GetNormalAttackFactor(
        get(AttributeId::CritRate), get(AttributeId::CritDamage), get(AttributeId::AttackSpeed), doubleRate, tripleRate);
    const float scale = seat == 0 ? CombatPowerCalculator::GetMainAttackScale(weapon) : CombatPowerCalculator::GetSubAttackScale(*weapon);
    return attack * scale * factor + (weapon ? SkillDps(attributes, *weapon, attack, context) : 0);
}
}

// Has to name each attribute that the formulas here read. One that is added to them belongs in
// this list as well.
bool CombatPowerCalculator::IsPowerAttribute(int typeID) {
    using namespace AttributeId;
    constexpr int ids[]{Attack, Health, Recovery, CritRate, CritDamage, AttackSpeed, DoubleHitRate, TripleHitRate,
        LifeSteal, SkillDamage, SkillCooldown};
    return std::ranges::count(ids, typeID) > 0;
}

float CombatPowerCalculator::GetDps(const PASystem& attributes) {
    const WeaponModel& weapons = DataContral::Weapon();
    const int open = std::min(weapons.UnlockFightIndex(), int(weapons.CurrentWeaponList().size()));
    float dps = 0;
    // Seat 0 counts even when no seat is open, then without a weapon. With 3 unlocked and a list
    // of 5, seats 0 to 2 are walked, and empty ones after the first are skipped.
    for (int seat = 0; seat < std::max(open, 1); seat++) {
        const WeaponItemModel* weapon = seat < open ? weapons.GetCurrentWeapon(seat) : nullptr;
        if (weapon || seat == 0) dps += SeatDps(attributes, weapon, seat);
    }
    return dps;
}

float CombatPowerCalculator::Calculate(const PASystem& attributes) {
    // The stolen share is capped at 1: 200 damage a second at 0.05 heals 10 a second.
    const float dps = GetDps(attributes), stolen = dps * Share(attributes.GetAttribute(AttributeId::LifeSteal));
    return CalculatePower(dps, attributes.GetAttribute(AttributeId::Health), attributes.GetAttribute(AttributeId::Recovery), stolen);
}

float CombatPowerCalculator::CalculatePower(float dps, float hp, float recovery, float lifeStealPerSecond) {
    // Damage and endurance are multiplied, so either at 0 gives 0. With 100 damage, 1000 health
    // and 9 recovery: 100 * (1000 + 10) * 0.1 = 10100, and to the power 0.59 about 230. Doubling
    // the damage raises the result only about 1.5 times. A negative base would make std::pow
    // return NaN, hence Positive.
    return std::pow(Positive(dps) * (Positive(hp) + (Positive(recovery) + Positive(lifeStealPerSecond)) / 0.9f) * 0.1f, 0.59f);
}

float CombatPowerCalculator::GetNormalAttackFactor(
    float critRate, float critDamage, float attackSpeed, float doubleRate, float tripleRate) {
    const float triple = Share(tripleRate);
    // A double blow counts only where no triple one falls: 3t + (1 - t)(1 + d) is the same as 2t +
    // 1 + d(1 - t). With critical 0.5 at damage 2, speed 0.2, double 0.2 and triple 0.1, this is
    // 1.2 * 1.5 * 1.38 = 2.484.
    return (1 + Positive(attackSpeed)) *
        ((Share(critRate) * (std::max(1.f, critDamage) - 1) + 1) * (2 * triple + 1 + Share(doubleRate) * (1 - triple)));
}

float CombatPowerCalculator::GetMainAttackScale(const WeaponItemModel* weapon) {
    const PlayerWeaponAnimSet* set = PlayerWeaponAnimSet::Find(weapon ? weapon->WeaponType() : BaseWeaponType::Empty);
    if (!set) return 0;
    const int combo = weapon ? weapon->MaxComboNum() : int(set->NormalAttacks.size());
    // A combo longer than the animation list would index past its end.
    if (combo < 1 || combo > int(set->NormalAttacks.size())) return 0;
    const WeaponShowSet* show = weapon ? WeaponShowSet::Find(weapon->WeaponType(), weapon->GradeType()) : nullptr;
    float sum = 0;
    for (int i = 0; i < combo; i++) {
        const CommonAnimActionData& attack = set->NormalAttacks[size_t(i)];
        // Hit events count only for area attacks; shots are added in either mode.
        const int hits = attack.DamageMode == CommonActionDamageMode::Area ? CountHits(attack.Events) : 0;
        const float multiplier = weapon ? weapon->GetMainHandNormalAttackMultiplier(i) : 1;
        sum += (float(hits) + GetProjectileScale(show, attack.ActionKey, attack.Events)) * (multiplier * Positive(attack.DamageScale));
    }
    // The mean of the combo's attacks: scales of 1, 1 and 2 give 1.33.
    return sum / float(combo);
}

float CombatPowerCalculator::GetSubAttackScale(const WeaponItemModel& weapon) {
    const SubWeaponAnimSet* const set = SubWeaponConfig::LoadDefault().GetAnimSet(weapon.WeaponType());
    if (!set) return 0;
    const WeaponShowSet* const show = WeaponShowSet::Find(weapon.WeaponType(), weapon.GradeType());
    const int hits = set->IsMelee ? CountHits(set->Events) : 0;
    return weapon.DamageMultiplier() * (float(hits) + GetProjectileScale(show, set->ActionKey, set->Events));
}

float CombatPowerCalculator::GetSkillHitScale(const SkillDefinition& skill) {
    switch (skill.ExecutionType) {
    case SkillExecutionType::DirectHit: return 1;
    case SkillExecutionType::ProjectileLogic:
        return Positive(skill.Projectile.DamageScalePerProjectile) * float(skill.Projectile.GetEffectiveCount());
    case SkillExecutionType::AreaDuration:
        if (skill.AreaDuration.TickCount < 1) return 0;
        // With HitOnce, one tick out of all reaches the foe: 5 ticks give 0.2. Otherwise the ticks
        // together make one full hit.
        return skill.SkillRange.HitOnce ? 1 / float(skill.AreaDuration.TickCount) : 1;
    case SkillExecutionType::DropLogic: return float(std::max(1, skill.Drop.Count));
    case SkillExecutionType::MoveCaster: break;
    }
    // Moving the caster deals nothing, and a type without a case above also ends here.
    return 0;
}
