// One attempt to hurt somebody, and what became of it. Both live for a call: who keeps a unit longer keeps a reference.
#pragma once

#include "engine/base/Describe.h"
#include "engine/base/Maths.h"
#include "game/combat/ICombat.h"
#include "game/core/KnockbackData.h"
#include "game/growth/AttributeTypes.h"

// Both structs have a field named like this class, hence the :: where they name the type.
class LifeStealTipContext;

// One bit each, so they combine: the weapon flags below are 1 + 2 + 4 = 7. A new flag needs the
// next free power of two, 16.
enum class CombatDamageFlags : int { None = 0, CanCrit = 1, CanLifeSteal = 2, CanTriggerMultiAttack = 4, AdditionalHit = 8 };
constexpr CombatDamageFlags operator|(CombatDamageFlags a, CombatDamageFlags b) { return CombatDamageFlags(int(a) | int(b)); }
constexpr CombatDamageFlags operator&(CombatDamageFlags a, CombatDamageFlags b) { return CombatDamageFlags(int(a) & int(b)); }
// Given several flags at once it is true if any of them is set; asked for None it is false.
constexpr bool Has(CombatDamageFlags flags, CombatDamageFlags flag) { return (flags & flag) != CombatDamageFlags::None; }
// What the player's own weapons may do.
inline constexpr CombatDamageFlags WeaponHitFlags = CombatDamageFlags::CanCrit | CombatDamageFlags::CanLifeSteal
    | CombatDamageFlags::CanTriggerMultiAttack;

enum class CombatDamageSourceType : int { NormalAttack, Projectile, Skill, FriendAttack, Environment };
DESCRIBE_ENUM(CombatDamageSourceType, NormalAttack, Projectile, Skill, FriendAttack, Environment)

struct DamageRequest {
    // May be null: a projectile can land after its shooter is gone.
    ICombat* Attacker = nullptr;
    ICombat* Defender = nullptr;
    float DamageAmount = 0;                              // before a critical hit
    CombatDamageSourceType SourceType = CombatDamageSourceType::NormalAttack;
    // Nothing is allowed unless the caller says so; the shorter constructor leaves it at None.
    CombatDamageFlags Flags = CombatDamageFlags::None;
    AttributeQueryContext AttributeContext = AttributeQueryContext::OwnerPanel;
    KnockbackData Knockback;
    Vec3 KnockbackOrigin;                                // the defender is pushed away from here
    // Tells a push from the world's origin apart from no origin given, since KnockbackOrigin is
    // zero in both cases.
    bool HasKnockbackOrigin = false;
    ::LifeStealTipContext* LifeStealTipContext = nullptr;

    DamageRequest() = default;
    DamageRequest(ICombat* attacker, ICombat* defender, float amount, CombatDamageSourceType source)
        : Attacker(attacker), Defender(defender), DamageAmount(amount), SourceType(source) {}
    // Marks the origin as given, even a zero one, and grants at most a critical hit: life steal
    // and multi attacks have to be added to Flags afterwards.
    DamageRequest(ICombat* attacker, ICombat* defender, float amount, CombatDamageSourceType source, KnockbackData knockback, Vec3 origin,
        bool canCrit)
        : Attacker(attacker), Defender(defender), DamageAmount(amount), SourceType(source),
          Flags(canCrit ? CombatDamageFlags::CanCrit : CombatDamageFlags::None), Knockback(knockback), KnockbackOrigin(origin),
          HasKnockbackOrigin(true) {}
};

// ReceiveDamage and OnDamageDealt are handed only this, hence the fields repeated from the
// request.
struct DamageResult {
    bool IsHit = false, IsCrit = false, WasKilled = false;
    float RawDamage = 0;                                 // as requested
    float FinalDamage = 0;                               // as applied
    float ActualDamage = 0;                              // hit points really lost; known to the attacker only
    ICombat* Attacker = nullptr;
    ICombat* Defender = nullptr;
    CombatDamageSourceType SourceType = CombatDamageSourceType::NormalAttack;
    CombatDamageFlags Flags = CombatDamageFlags::None;
    AttributeQueryContext AttributeContext = AttributeQueryContext::OwnerPanel;
    KnockbackData Knockback;
    Vec3 KnockbackOrigin;
    bool HasKnockbackOrigin = false;
    Vec3 AttackPosition;
    bool HasAttackPosition = false;
    ::LifeStealTipContext* LifeStealTipContext = nullptr;

    DamageResult() = default;
    // Amounts stay 0 and IsHit false until somebody fills them in, and flags and knockback are not
    // taken over from the request either.
    DamageResult(ICombat* attacker, ICombat* defender, CombatDamageSourceType source)
        : Attacker(attacker), Defender(defender), SourceType(source) {}
    // Extra strikes neither push nor make anyone flinch.
    bool IsAdditionalHit() const { return Has(Flags, CombatDamageFlags::AdditionalHit); }
};
