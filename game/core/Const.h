// Numbers that hold in the whole game. What a designer tunes stands in the tables instead.
#pragma once

#include "engine/base/Maths.h"
#include "game/core/GameTypes.h"

#include <array>

namespace Const {
// ---- abilities for a while, in seconds
inline constexpr float AutoAttackDuration = 600;
inline constexpr float BackHomeDuration = 60;
inline constexpr float BackHomeTransferDuration = 1;
inline constexpr float BackHomeMinimumDistance = 10;                         // refused when home is nearer

// ---- rewards of the first times
inline constexpr int InitialRewardSourceForge = 1;
inline constexpr int InitialRewardSourceSceneBox = 2;
inline constexpr int InitialRewardSourceShopBox = 3;
inline constexpr int SilverWeaponBoxID = 1001;
inline constexpr int GoldWeaponBoxID = 1002;
inline constexpr int SkinBoxID = 1001;

// ---- fights
inline constexpr float EnemyTipBaseCameraDepth = 25.46f;
inline constexpr float EnemyTipMinScale = 0.75f;
inline constexpr float EnemyTipMaxScale = 1.25f;
inline constexpr float CurrencyDestroyTime = 30;
inline constexpr float PlayerRecoveryInterval = 1;
inline constexpr float KnockbackSecondsPerUnit = 0.2f;
inline constexpr float MinimumKnockbackDuration = 0.1f;
inline constexpr float HitFlashDuration = 0.1f;
inline constexpr float HitFlashEmissionIntensity = 0.3f;
inline constexpr float EnemyDeepSleepEnterDistance = 15;
inline constexpr float EnemyDeepSleepExitDistance = 12;
inline constexpr float BossRangeShowDistance = 10;
inline constexpr float EnemyAutoRecoverySpeed = 0.5f;
inline constexpr float FriendAttSpeed = 0.1f;
inline constexpr float AttRangeScale = 0.6f;
inline constexpr Colour SkillWarningBackgroundColor{1, 0, 0, 0.18f};
// A foe's plain attack pushes nobody back.
inline constexpr float EnemyNormalAttackKnockbackDistance = 0, EnemyNormalAttackKnockbackHeight = 0;
// The boss in chains: the check and the texts of his fight go by this one id.
inline constexpr int ChainedBossID = 6108;
inline constexpr int ChallengeBuildingEnemyID = 2108;                        // beating it opens the tower's building site

// ---- tower
inline constexpr int TowerBattleDuration = 30;                               // seconds; so are these
inline constexpr float TowerSpawnWarningDuration = 2;
inline constexpr int TowerTicketADDailyLimit = 5;
inline constexpr int TowerWinRewardADDailyLimit = 5;

// ---- countdowns of PlayerModel, by name, and their seconds
inline constexpr const char* Key_ADRefreshTime = "Key_ADRefreshTime";
inline constexpr const char* Key_SilverWeaponBoxADRefreshTime = "Key_SilverWeaponBoxADRefreshTime";
inline constexpr const char* Key_GoldWeaponBoxADRefreshTime = "Key_GoldWeaponBoxADRefreshTime";
inline constexpr const char* Key_SkinBoxADRefreshTime = "Key_SkinBoxADRefreshTime";
inline constexpr const char* Key_ForgeADRefreshTime = "Key_ForgeADRefreshTime";
inline constexpr const char* Key_IOEnterTime = "Key_IOEnterTime";
inline constexpr int ADRefreshTime = 3600;
inline constexpr int ShopBoxADRefreshTime = 3600;
inline constexpr int ForgeADRefreshTime = 3600;
inline constexpr int MaxADNum = 5;
inline constexpr int ForgeADLimit = 5;

// ---- seats
inline constexpr const char* Friend_Unlock = "Friend_Unlock";                // counter: adverts watched for a seat, seat number behind
inline constexpr int AllFriendNum = 5;
inline constexpr int AllWeaponNum = 6;
inline constexpr std::array<int, 5> FriendADNum{0, 1, 2, 2, 3};
inline constexpr std::array<int, 6> WeaponUnlockLV{0, 5, 25, 40, 55, 80};    // ExpItemModel::Rank from which a seat is open
static_assert(FriendADNum.size() == AllFriendNum && WeaponUnlockLV.size() == AllWeaponNum);

// ---- shop and screens
inline constexpr int DiamondPrice = 10;
inline constexpr float UI_3DShowTime = 0.2f;
inline constexpr std::array EquipMaterialCurrencyTypes{CurrencyType::WeaponStone, CurrencyType::WeaponUpgradeTicket,
    CurrencyType::UpgradeTokenA, CurrencyType::UpgradeTokenB, CurrencyType::Elixir, CurrencyType::HomeScroll};
inline constexpr std::array ShopDiamondRewardRequiresAdvertisement{false, true, true, true};
inline constexpr std::array ShopDiamondRewardAmounts{20, 30, 50, 100};

// ---- layers of the physics
inline constexpr int IgnoreRaycastLayerIndex = 2;
inline constexpr int PlayerLayerIndex = 6, PlayerLayer = 1 << PlayerLayerIndex;
inline constexpr int ItemLayerIndex = 7;
inline constexpr int PlayerTriggerLayerIndex = 10;
inline constexpr int AILayerIndex = 11, AILayer = 1 << AILayerIndex;
inline constexpr int AreaLayerIndex = 14;

constexpr bool IsBasicUpgradeItemID(int id) { return id >= 1000 && id < 2000; }
constexpr bool IsAdvancedUpgradeItemID(int id) { return id >= 2000 && id < 2100; }
}
