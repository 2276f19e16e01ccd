// Words of the attribute system.
#pragma once

#include "engine/base/Describe.h"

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
