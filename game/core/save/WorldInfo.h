// Saved: everything that belongs to the world, one record for each feature.
#pragma once

#include "game/core/save/OtherInfo.h"
#include "game/enemies/AreaInfo.h"
#include "game/goals/BattlePassInfo.h"
#include "game/goals/BuffInfo.h"
#include "game/goals/DayTaskModelInfo.h"
#include "game/goals/EnemyCollectionInfo.h"
#include "game/goals/TempAbilityRecord.h"
#include "game/growth/EvolveInfo.h"
#include "game/growth/ExpItemInfo.h"
#include "game/growth/FriendInfo.h"
#include "game/growth/SkinInfo.h"
#include "game/growth/StudyInfo.h"
#include "game/growth/WeaponInfo.h"
#include "game/shop/SceneBoxInfo.h"
#include "game/shop/ShopInfo.h"
#include "game/tower/TowerInfo.h"

// Gathers the progress of one world, with a nested record for each feature that InitDefault starts
// in turn. On loading, nested records and AreaInfos are laid over their defaults, while plain
// lists and maps come from the save. An older save's CurrencyAmounts can therefore lack the
// tower's currency until EnsureTowerData adds it. The :: before a type is needed where the member
// has the same name and would hide it.
struct DungeonData;

struct WorldInfo : BaseSaveInfo {
    std::map<int, float> CurrencyAmounts;                // by CurrencyType
    ExpItemInfo Exp;
    SkinInfo Skin;
    std::vector<AreaInfo> AreaInfos;                     // at least one for each row of AreaData
    int AreaUnlockIndex = 0;                             // the farthest open area
    ::EvolveInfo EvolveInfo;
    ::ShopInfo ShopInfo;
    DayTaskModelInfo NewDayTaskModelInfo;
    ::StudyInfo StudyInfo;
    ::OtherInfo OtherInfo;
    ::FriendInfo FriendInfo;
    ::WeaponInfo WeaponInfo;
    TowerInfo NewTowerInfo;
    ::SceneBoxInfo SceneBoxInfo;
    ::EnemyCollectionInfo EnemyCollectionInfo;
    std::vector<int> EncounteredBossIDs;
    std::vector<int> DefeatedAreaBossIndices;
    ::BuffInfo BuffInfo;
    ::BattlePassInfo BattlePassInfo;
    // Not a list of records, so it goes to ReadJson as a whole instead of being laid over defaults
    // entry by entry.
    std::map<std::string, TempAbilityRecord> TempAbilityRecords;
    DungeonInfo BankDungeon;
    // A new game starts with Const::MaxADNum, but a save without this key gets the 0 written here.
    int ADNum = 0;                                       // resource adverts left

    void InitDefault();
    // Saves from before the tower get its tickets.
    void EnsureTowerData(const DungeonData* towerData);
};
DESCRIBE(WorldInfo, (BaseSaveInfo), (CurrencyAmounts, Exp, Skin, AreaInfos, AreaUnlockIndex, EvolveInfo, ShopInfo, NewDayTaskModelInfo,
    StudyInfo, OtherInfo, FriendInfo, WeaponInfo, NewTowerInfo, SceneBoxInfo, EnemyCollectionInfo, EncounteredBossIDs,
    DefeatedAreaBossIndices, BuffInfo, BattlePassInfo, TempAbilityRecords, BankDungeon, ADNum))
