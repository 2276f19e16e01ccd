// Rows of the tables for the world, its foes, goals, shop and tower. Nothing changes a row after loading.
#pragma once

#include "engine/base/Describe.h"
#include "game/core/GameTypes.h"

#include <cstdint>
#include <string>
#include <vector>

// Areas of the map, from 0.
struct AreaData {
    int Index = 0;
    std::string Name;
};
DESCRIBE(AreaData, (), (Index, Name))

// Rewards by level of the player.
struct BattlePassRewardData {
    int LV = 0;
    BaseItemType NormalRewardType = {};
    int NormalCustomValue = 0, NormalRewardNum = 0;
    BaseItemType ADRewardType = {};
    int ADCustomValue = 0, ADRewardNum = 0;
};
DESCRIBE(BattlePassRewardData, (), (LV, NormalRewardType, NormalCustomValue, NormalRewardNum, ADRewardType, ADCustomValue, ADRewardNum))

// The three blessings.
struct BuffData {
    int ID = 0;
    std::string Name, Info;
    int AttributeID = 0;
    float BaseValue = 0, UpValue = 0;
    int MaxLV = 0;
    float Duration = 0;
    int OneLevelNum = 0;
};
DESCRIBE(BuffData, (), (ID, Name, Info, AttributeID, BaseValue, UpValue, MaxLV, Duration, OneLevelNum))

// What the first times pay, in place of chance.
struct InitialRewardData {
    int SourceType = 0, SourceID = 0, Count = 0;
    BaseItemType RewardType = {};
    int RewardID = 0, Amount = 0;
    std::string Remark;
};
DESCRIBE(InitialRewardData, (), (SourceType, SourceID, Count, RewardType, RewardID, Amount, Remark))

// Skills as the player meets them; how they act stands in Config/Skill/SkillDatabase.
struct SkillData {
    std::string SkillID;
    int SkillConfigID = 0;
    std::string Name, ImageName, Info;
    float Cooldown = 0, DamageMultiplier = 0, SkillDuration = 0;
    std::string CastVfxName, AreaLoopVfxName, ProjectileName;
};
DESCRIBE(SkillData, (), (SkillID, SkillConfigID, Name, ImageName, Info, Cooldown, DamageMultiplier, SkillDuration, CastVfxName,
    AreaLoopVfxName, ProjectileName))

// Steps of the tutorial.
struct TutorialData {
    int id = 0, tutorial_type = 0, group_id = 0, next_id = 0;
    bool is_save = false;
    int guide_type = 0;
    std::string key;
};
DESCRIBE(TutorialData, (), (id, tutorial_type, group_id, next_id, is_save, guide_type, key))

// Daily tasks.
struct DayTaskData {
    int Id = 0;
    std::string Info;
    int TaskType = 0, TargetValue = 0, RewardPoints = 0;
};
DESCRIBE(DayTaskData, (), (Id, Info, TaskType, TargetValue, RewardPoints))

// Chests for the points of a day.
struct DayTaskRewardData {
    int Id = 0, RequiredPoints = 0;
    BaseItemType RewardType = {};
    int CustomValue = 0, RewardNum = 0;
};
DESCRIBE(DayTaskRewardData, (), (Id, RequiredPoints, RewardType, CustomValue, RewardNum))

// Tasks. Group 1 is the main line.
struct TaskData {
    int TaskGroup = 0, Id = 0, TaskType = 0, TargetValue = 0, CustomValue = 0;
    CurrencyType RewardType = {};
    int RewardNum = 0;
    int64_t EXPReward = 0;
};
DESCRIBE(TaskData, (), (TaskGroup, Id, TaskType, TargetValue, CustomValue, RewardType, RewardNum, EXPReward))

// Kinds of tasks with their texts.
struct TaskTypeData {
    int Id = 0;
    std::string Notes, Info;
    bool IsSelect = false;
};
DESCRIBE(TaskTypeData, (), (Id, Notes, Info, IsSelect))

// Places entered with a ticket. The first row is the tower.
struct DungeonData {
    int ID = 0;
    std::string Name, Info;
    CurrencyType Currency = {};
    int MaxCurrencyNum = 0;
    float CurrencyRecoveryTime = 0;
    int ADUseNum = 0;
    std::vector<int> ShowCurrency;
};
DESCRIBE(DungeonData, (), (ID, Name, Info, Currency, MaxCurrencyNum, CurrencyRecoveryTime, ADUseNum, ShowCurrency))

// Rewards by floor of the tower.
struct TowerBattlePassRewardData {
    int LV = 0;
    BaseItemType NormalRewardType = {};
    int NormalCustomValue = 0, NormalRewardNum = 0;
    BaseItemType ADRewardType = {};
    int ADCustomValue = 0, ADRewardNum = 0;
};
DESCRIBE(TowerBattlePassRewardData, (), (LV, NormalRewardType, NormalCustomValue, NormalRewardNum, ADRewardType, ADCustomValue,
    ADRewardNum))

// What the box on every tenth floor holds.
struct TowerBoxData {
    int Layer = 0;
    BaseItemType RewardType = {};
    int CustomValue = 0, RewardNum = 0, OBJNum = 0;
};
DESCRIBE(TowerBoxData, (), (Layer, RewardType, CustomValue, RewardNum, OBJNum))

// Who stands in the four seats of a floor.
struct TowerEnemyData {
    int Layer = 0, EnemySeat = 0, EnemyID = 0;
    float EnemyDPS = 0, EnemyHP = 0, EnemyMoveSpeed = 0, EnemyScale = 0;
    std::string SkillID;
};
DESCRIBE(TowerEnemyData, (), (Layer, EnemySeat, EnemyID, EnemyDPS, EnemyHP, EnemyMoveSpeed, EnemyScale, SkillID))

// Floors of the tower, from 1.
struct TowerLayerData {
    int Layer = 0;
    std::string EnemyTemplate;
    std::vector<float> EnemySize;
    std::vector<int> RewardCurrencyIDs, RewardNums;
};
DESCRIBE(TowerLayerData, (), (Layer, EnemyTemplate, EnemySize, RewardCurrencyIDs, RewardNums))

// When the seats of a floor send their foes.
struct TowerTemplateData {
    std::string EnemyTemplate;
    int AttWave = 0, EnemySeat = 0;
    float CreatTime = 0;
    int CreatNum = 0;
    float CreatRadius = 0;
};
DESCRIBE(TowerTemplateData, (), (EnemyTemplate, AttWave, EnemySeat, CreatTime, CreatNum, CreatRadius))

// What the daily shop may offer in each seat.
struct ShopDayRewardData {
    int Id = 0, SeatID = 0, ItemType = 0, CustomValue = 0, NumType = 0;
    float Num = 0;
    int BuyType = 0;
    float BuyConsume = 0;
};
DESCRIBE(ShopDayRewardData, (), (Id, SeatID, ItemType, CustomValue, NumType, Num, BuyType, BuyConsume))

// The character box.
struct ShopSkinBoxData {
    int Id = 0;
    std::string Name, Key;
    int Weight0 = 0, Weight1 = 0, Weight2 = 0, Weight3 = 0, Weight4 = 0, Weight5 = 0;
    int Consume = 0, FreeADNum = 0, CardNum = 0;
    std::vector<int> PityInfo;
};
DESCRIBE(ShopSkinBoxData, (), (Id, Name, Key, Weight0, Weight1, Weight2, Weight3, Weight4, Weight5, Consume, FreeADNum, CardNum, PityInfo))

// The silver and the gold weapon box.
struct ShopWeaponBoxData {
    int Id = 0;
    std::string Name, Key;
    int Weight0 = 0, Weight1 = 0, Weight2 = 0, Weight3 = 0, Weight4 = 0, Weight5 = 0;
    int OtherWeight = 0;
    std::vector<int> OtherValue;
    int FreeADNum = 0, Consume = 0;
    std::vector<int> PityInfo;
};
DESCRIBE(ShopWeaponBoxData, (), (Id, Name, Key, Weight0, Weight1, Weight2, Weight3, Weight4, Weight5, OtherWeight, OtherValue, FreeADNum,
    Consume, PityInfo))

// Milestones of the enemy collection.
struct CollectionData {
    int CollectionType = 0, CustomType = 0;
    std::vector<int> TargetNumList;
    int RewardNum = 0;
};
DESCRIBE(CollectionData, (), (CollectionType, CustomType, TargetNumList, RewardNum))

// Kinds of treasure boxes.
struct SceneBoxData {
    int ID = 0;
    std::string Name, Image;
    int RewardDataID = 0, RewardNum = 0, OpenTime = 0;
};
DESCRIBE(SceneBoxData, (), (ID, Name, Image, RewardDataID, RewardNum, OpenTime))

// What lies at a treasure spot, in turn.
struct SceneBoxRefreshData {
    int ID = 0, RefreshTime = 0;
    std::vector<int> BoxLoopList;
};
DESCRIBE(SceneBoxRefreshData, (), (ID, RefreshTime, BoxLoopList))

// What the boxes hold: rows of one ID are one pool.
struct SceneBoxRewardData {
    int ID = 0, Weight = 0, RewardType = 0, CustomValue = 0, MinNum = 0, MaxNum = 0;
};
DESCRIBE(SceneBoxRewardData, (), (ID, Weight, RewardType, CustomValue, MinNum, MaxNum))

// All foes.
struct AIData {
    int ID = 0;
    std::string Notes;
    BaseEnemyType EnemyType = {};
    bool UnlockNextLevel = false;
    std::string Name, AssetName;
    float ShowScale = 0;
    std::string Info;
    float DPSValue = 0, HP = 0, ExtraHP_K = 0, Knockback_K = 0;
    int CoinNum = 0, CoinOBJNum = 0, RewardType1 = 0, RewardNum1 = 0, RewardOBJNum1 = 0;
    int RewardType2 = 0, RewardNum2 = 0, RewardOBJNum2 = 0;
    int64_t ExpNum = 0;
    std::string SkillId;
    int BehaviorTemplate = 0;
    float MoveSpeed = 0, AttFollowRange = 0, FollowSpeed = 0, AttackTime = 0, AttackInterval = 0;
    float AttackRange = 0;
    bool SleepOffline = false;
    float SleepTime = 0;
};
DESCRIBE(AIData, (), (ID, Notes, EnemyType, UnlockNextLevel, Name, AssetName, ShowScale, Info, DPSValue, HP, ExtraHP_K, Knockback_K,
    CoinNum, CoinOBJNum, RewardType1, RewardNum1, RewardOBJNum1, RewardType2, RewardNum2, RewardOBJNum2, ExpNum, SkillId, BehaviorTemplate,
    MoveSpeed, AttFollowRange, FollowSpeed, AttackTime, AttackInterval, AttackRange, SleepOffline, SleepTime))
