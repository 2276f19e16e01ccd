// Names under which saves and attribute modifiers keep things.
#pragma once

#include "game/core/GameTypes.h"

#include <fmt/format.h>

#include <string>

namespace GameKey {
// Counters of what the first times have paid already.
inline constexpr const char* ForgeRewardCountKey = "RewardCount_Forge";
inline constexpr const char* SceneBoxRewardCountKey = "RewardCount_SceneBox";
inline constexpr const char* SilverBoxRewardCountKey = "RewardCount_SilverBox";
inline constexpr const char* GoldBoxRewardCountKey = "RewardCount_GoldBox";

// Counter of what has been paid for a building. Built means that it stands, and only that.
inline std::string UnlockPad(UnlockBuildType type) { return fmt::format("Unlcok_{0}", EnumName(type)); }
inline constexpr int Built = -1;

// Sources of attribute modifiers. The full key of one is source_attribute.
namespace Attribute {
inline constexpr const char* BaseUp = "BaseLevelUP";
inline constexpr const char* AdvancedUp = "AdvancedLevelUP";
inline constexpr const char* AdvancedReward = "AdvancedReward";
inline constexpr const char* ExpLevel = "ExpLevelUP";
inline constexpr const char* Study = "Study_Learned";
inline constexpr const char* EquipmentWeapon = "Equipment_Weapon_";
inline constexpr const char* Skin = "Skin_";
inline constexpr const char* SkinEquippedValue = "Skin_EquippedValue";
inline constexpr const char* SkinWeaponSpecialization = "Skin_WeaponSpecialization";
inline constexpr const char* SkinEquippedEffect = "Skin_EquippedEffect";
inline constexpr const char* SkinGlobalEffect = "Skin_GlobalEffect";

inline std::string GetSkinEquippedEffect(int skinID, int effectIndex) {
    return fmt::format("{0}_{1}_Row_{2}", SkinEquippedEffect, skinID, effectIndex);
}
inline std::string GetSkinGlobalEffect(int skinID, int effectIndex) {
    return fmt::format("{0}_{1}_Row_{2}", SkinGlobalEffect, skinID, effectIndex);
}
}
}
