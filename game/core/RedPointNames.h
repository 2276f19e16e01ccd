// The paths of the red points, and when each may show.
#pragma once

#include "game/core/GameTypes.h"

#include <string>

class FeatureUnlockModel;

namespace RedPointNames {
// A path lists the names from the top down, parted by bars. RedPointTree splits it there, and a
// count written on a path also adds to every open node above it.
inline constexpr const char* Root = "Root";
// Task appends the task's id to this, so single tasks add up here.
inline constexpr const char* MainTask = "Root|MainTask";
inline constexpr const char* Evo = "Root|Evo";
inline constexpr const char* Evo_LevelUP = "Root|Evo|LevelUP";
inline constexpr const char* Evo_Evolution = "Root|Evo|Evolution";
inline constexpr const char* Study = "Root|Study";
inline constexpr const char* Friend = "Root|Friend";                         // below it: the followers, by their place in the list
inline constexpr const char* MeatFactory = "Root|MeatFactory";
inline constexpr const char* MeatFactory_LevelUP = "Root|MeatFactory|LevelUP";
inline constexpr const char* MeatFactory_Evolution = "Root|MeatFactory|Evolution";
inline constexpr const char* MeatFactory_Full = "Root|MeatFactory|Full";
// Parent of the paths that Enemy builds, one for each enemy id.
inline constexpr const char* EnemyCollection = "Root|EnemyCollection";
inline constexpr const char* BattlePass = "Root|BattlePass";
inline constexpr const char* TowerBattlePass = "Root|TowerBattlePass";
inline constexpr const char* DayTask = "Root|DayTask";
inline constexpr const char* Shop = "Root|Shop";
inline constexpr const char* Shop_FreeDiamond = "Root|Shop|FreeDiamond";
// Must be spelled as ShopBox writes it, with the enum name Skin, or the skin boxes would add up on
// another node.
inline constexpr const char* Shop_SkinBox = "Root|Shop|Box|Skin";
inline constexpr const char* Equipment = "Root|Equipment";
inline constexpr const char* Equipment_Equip = "Root|Equipment|Equip";
// Upgrade and Best lie below Equip, not beside it: Equipment_Equip shows the sum of both.
inline constexpr const char* Equipment_Upgrade = "Root|Equipment|Equip|Upgrade";
inline constexpr const char* Equipment_Best = "Root|Equipment|Equip|Best";
inline constexpr const char* Equipment_Merge = "Root|Equipment|Merge";
// This and the next lie below Evo_Evolution, so they count there first and then in Evo.
inline constexpr const char* Evo_AdvancedUpgrade = "Root|Evo|Evolution|Upgrade";
inline constexpr const char* Evo_Breakthrough = "Root|Evo|Evolution|Breakthrough";

// The tree makes these nodes when it is built and marks them as named, which keeps them when paths
// below them are deleted. The order is free, since missing parents are made on the way. A path not
// listed comes into being on its first write.
inline constexpr const char* NodeList[]{Root, MainTask, Evo, Evo_LevelUP, Evo_Evolution, Study, Friend, MeatFactory, MeatFactory_LevelUP,
    MeatFactory_Evolution, MeatFactory_Full, EnemyCollection, BattlePass, TowerBattlePass, DayTask, Shop, Shop_FreeDiamond, Shop_SkinBox,
    Equipment, Equipment_Equip, Equipment_Upgrade, Equipment_Best, Equipment_Merge, Evo_AdvancedUpgrade, Evo_Breakthrough};

std::string ShopBox(ShopBoxType type, int boxID);
std::string Enemy(int enemyID);
std::string Task(int taskID);

// Each branch is closed while its feature is.
void InitializeOpenConditions(const FeatureUnlockModel& features);
}
