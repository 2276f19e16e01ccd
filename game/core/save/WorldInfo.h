// Saved: everything that belongs to the world, one record for each feature.
#pragma once

#include "game/core/save/OtherInfo.h"
#include "game/enemies/AreaInfo.h"
#include "game/guidance/BattlePassInfo.h"
#include "game/guidance/BuffInfo.h"
#include "game/guidance/DayTaskModelInfo.h"
#include "game/guidance/EnemyCollectionInfo.h"
#include "game/guidance/TempAbilityRecord.h"
#include "game/progression/EvolveInfo.h"
#include "game/progression/ExpItemInfo.h"
#include "game/progression/FriendInfo.h"
#include "game/progression/SkinInfo.h"
#include "game/progression/StudyInfo.h"
#include "game/progression/WeaponInfo.h"
#include "game/shop/SceneBoxInfo.h"
#include "game/shop/ShopInfo.h"
#include "game/tower/TowerInfo.h"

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
    std::map<std::string, TempAbilityRecord> TempAbilityRecords;
    DungeonInfo BankDungeon;
    int ADNum = 0;                                       // resource adverts left

    void InitDefault();
    // Saves from before the tower get its tickets.
    void EnsureTowerData(const DungeonData* towerData);
};
DESCRIBE(WorldInfo, (BaseSaveInfo), (CurrencyAmounts, Exp, Skin, AreaInfos, AreaUnlockIndex, EvolveInfo, ShopInfo, NewDayTaskModelInfo,
         StudyInfo, OtherInfo, FriendInfo, WeaponInfo, NewTowerInfo, SceneBoxInfo, EnemyCollectionInfo, EncounteredBossIDs,
         DefeatedAreaBossIndices, BuffInfo, BattlePassInfo, TempAbilityRecords, BankDungeon, ADNum))
