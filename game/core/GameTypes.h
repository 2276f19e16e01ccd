// Words that the whole game shares. Their numbers stand in tables, whose // lines explain them, and saves: only ever add at the end.
#pragma once

#include "engine/base/Describe.h"

#include <cstdint>

enum class CurrencyType : int {
    Gold, Diamond, WeaponStone, WeaponUpgradeTicket, UpgradeTokenA, UpgradeTokenB, Elixir, HomeScroll, TowerTicket, SilverKey, GoldKey
};
DESCRIBE_ENUM(CurrencyType, Gold, Diamond, WeaponStone, WeaponUpgradeTicket, UpgradeTokenA, UpgradeTokenB, Elixir, HomeScroll,
    TowerTicket, SilverKey, GoldKey)

// Kinds of rewards. Their item id is a CurrencyType, a character or a weapon.
enum class BaseItemType : int { Currency, SkinShard, Weapon };
DESCRIBE_ENUM(BaseItemType, Currency, SkinShard, Weapon)

enum class WeaponGradeType : int { Common, Fine, Rare, Epic, Legendary, Myth };
DESCRIBE_ENUM(WeaponGradeType, Common, Fine, Rare, Epic, Legendary, Myth)
// What the player reads: EnumName(WeaponGradeNameType(grade)).
enum class WeaponGradeNameType : int { 普通, 精良, 稀有, 史诗, 传奇, 神话 };
DESCRIBE_ENUM(WeaponGradeNameType, 普通, 精良, 稀有, 史诗, 传奇, 神话)

enum class BaseWeaponType : int { Empty, Sword, Crossbow, Dagger, Dart, Heavy, Long };
DESCRIBE_ENUM(BaseWeaponType, Empty, Sword, Crossbow, Dagger, Dart, Heavy, Long)
enum class BaseWeaponName : int { 无, 单手剑, 弩, 匕首, 投掷, 重型武器, 长柄武器 };                  // read by the player, like the grades
DESCRIBE_ENUM(BaseWeaponName, 无, 单手剑, 弩, 匕首, 投掷, 重型武器, 长柄武器)

enum class BaseEnemyType : int { Ordinary, Elite, Boss };
DESCRIBE_ENUM(BaseEnemyType, Ordinary, Elite, Boss)

enum class FeatureId : int {
    Upgrade = 1, Forge, Equipment, Shop, Challenge, Collection, BattlePass, Blessing, FreeDiamond, DailyShop, CharacterBox, Merge,
    EquipmentCharacter, BasicUpgrade, AdvancedUpgrade, Settings, Tasks, Level, Currency, HomeBuilding, WeaponBuilding, BoxBuilding,
    ChallengeBuilding, ADBox, BackHome, AutoAttack, CurrencyAD
};
DESCRIBE_ENUM(FeatureId, Upgrade, Forge, Equipment, Shop, Challenge, Collection, BattlePass, Blessing, FreeDiamond, DailyShop,
    CharacterBox, Merge, EquipmentCharacter, BasicUpgrade, AdvancedUpgrade, Settings, Tasks, Level, Currency, HomeBuilding,
    WeaponBuilding, BoxBuilding, ChallengeBuilding, ADBox, BackHome, AutoAttack, CurrencyAD)

// What is built on a pad of its own.
enum class UnlockBuildType : int { BoxShop = 0, WeaponShop = 1, Tower = 2, HomeArea = 3, TelFactory = 5 };
DESCRIBE_ENUM(UnlockBuildType, BoxShop, WeaponShop, Tower, HomeArea, TelFactory)

// What changed on a character, in OnSkinItemChanged.
enum class SkinChangeType : int { Cards, Unlock, Level, Star };
DESCRIBE_ENUM(SkinChangeType, Cards, Unlock, Level, Star)

enum class ShopBoxType : int { Weapon, Skin };
DESCRIBE_ENUM(ShopBoxType, Weapon, Skin)

// How much of something the daily shop offers, and how it is paid.
enum class ShopNumType : int { CurrencyBaseValue, Fixed };
DESCRIBE_ENUM(ShopNumType, CurrencyBaseValue, Fixed)
enum class ShopBuyType : int { Free, Diamond, Advertisement };
DESCRIBE_ENUM(ShopBuyType, Free, Diamond, Advertisement)
