// Words of the attribute system.
#pragma once

#include "engine/base/Describe.h"

// The attributes' ids. Below 10000 they are values, above fractions; value 1001 is raised by the fraction 10010, and so on.
namespace AttributeId {
inline constexpr int Attack = 1001, Health = 1002, Capacity = 1003, Speed = 1004, Recovery = 1005;       // attack and recovery a second
inline constexpr int CritRate = 20010, CritDamage = 20020, AttackSpeed = 20030, DoubleHitRate = 20040, TripleHitRate = 20050;
inline constexpr int LifeSteal = 20060, SkillDamage = 20080, SkillCooldown = 20090, ExperienceBonus = 20100, GoldBonus = 20110;
}

// Where a modifier comes from.
enum class ModifierSource : int { Persistent, System, GameSession, Equipment, Temporary };
DESCRIBE_ENUM(ModifierSource, Persistent, System, GameSession, Equipment, Temporary)

// Which hand it counts for.
enum class AttributeScope : int { Global, MainHand, SubWeapon };
DESCRIBE_ENUM(AttributeScope, Global, MainHand, SubWeapon)

enum class AttributeApplyTarget : int { Owner, Weapon };
DESCRIBE_ENUM(AttributeApplyTarget, Owner, Weapon)

enum class AttributeConditionType : int { Always, MainHandWeaponTypeMatch };
DESCRIBE_ENUM(AttributeConditionType, Always, MainHandWeaponTypeMatch)

// Who asks for a value.
enum class AttributeQueryContext : int { OwnerPanel, MainHand, SubWeapon };
DESCRIBE_ENUM(AttributeQueryContext, OwnerPanel, MainHand, SubWeapon)
