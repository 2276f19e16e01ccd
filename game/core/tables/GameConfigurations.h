// All tables of the game. Read once at the start, never changed afterwards: who needs other values takes a copy of the row.
#pragma once

#include "engine/base/Errors.h"
#include "game/core/ItemDisplayInfo.h"
#include "game/core/tables/GrowthRows.h"
#include "game/core/tables/WorldRows.h"

#include <map>

struct GameConfigurations {
    GameConfigurations();                                // all in the source file, where they compile once
    GameConfigurations(const GameConfigurations&);
    GameConfigurations(GameConfigurations&&) noexcept;
    GameConfigurations& operator=(GameConfigurations&&) noexcept;
    ~GameConfigurations();

    // A table's place in this list is its number in the file. A table without rows is the same as none.
    std::vector<AreaData> m_AreaData;
    std::vector<AttributeTypeData> m_AttributeTypeData;
    std::vector<BattlePassRewardData> m_BattlePassRewardData;
    std::vector<BuffData> m_BuffData;
    std::vector<InitialRewardData> m_InitialRewardData;
    std::vector<SkillData> m_SkillData;
    std::vector<TutorialData> m_TutorialData;
    std::vector<DayTaskData> m_DayTaskData;
    std::vector<DayTaskRewardData> m_DayTaskRewardData;
    std::vector<TaskData> m_TaskData;
    std::vector<TaskTypeData> m_TaskTypeData;
    std::vector<DungeonData> m_DungeonData;
    std::vector<TowerBattlePassRewardData> m_TowerBattlePassRewardData;
    std::vector<TowerBoxData> m_TowerBoxData;
    std::vector<TowerEnemyData> m_TowerEnemyData;
    std::vector<TowerLayerData> m_TowerLayerData;
    std::vector<TowerTemplateData> m_TowerTemplateData;
    std::vector<ShopDayRewardData> m_ShopDayRewardData;
    std::vector<ShopSkinBoxData> m_ShopSkinBoxData;
    std::vector<ShopWeaponBoxData> m_ShopWeaponBoxData;
    std::vector<CollectionData> m_CollectionData;
    std::vector<SceneBoxData> m_SceneBoxData;
    std::vector<SceneBoxRefreshData> m_SceneBoxRefreshData;
    std::vector<SceneBoxRewardData> m_SceneBoxRewardData;
    std::vector<AIData> m_AIData;
    std::vector<StudyItemData> m_StudyItemData;
    std::vector<WeaponAffixPoolData> m_WeaponAffixPoolData;
    std::vector<WeaponEffectData> m_WeaponEffectData;
    std::vector<WeaponForgeData> m_WeaponForgeData;
    std::vector<WeaponGradeData> m_WeaponGradeData;
    std::vector<WeaponItemData> m_WeaponItemData;
    std::vector<WeaponTypeData> m_WeaponTypeData;
    std::vector<WeaponValueData> m_WeaponValueData;
    std::vector<AdvancedData> m_AdvancedData;
    std::vector<BaseUpgradeData> m_BaseUpgradeData;
    std::vector<LVData> m_LVData;
    std::vector<LVRewardData> m_LVRewardData;
    std::vector<UpgradeItemData> m_UpgradeItemData;
    std::vector<SkinEffectData> m_SkinEffectData;
    std::vector<SkinItemData> m_SkinItemData;
    std::vector<SkinValueData> m_SkinValueData;
    std::vector<FriendEffectData> m_FriendEffectData;
    std::vector<FriendItemData> m_FriendItemData;
    std::vector<FriendValueData> m_FriendValueData;

    // ---- what the first times pay in place of chance
    // The counter of PlayerModel that a source counts with; empty for anything else.
    static std::string GetInitialRewardCounterKey(int sourceType, int sourceID);
    // Raises InvalidOperation at the first broken rule; what was there before stays then.
    void ValidateInitialRewards();
    // The reward written for the time after `completedCount`; none when chance decides.
    const InitialRewardData* TryGetInitialReward(int sourceType, int sourceID, int completedCount) const;
    // False when a currency has no icon. `weapon` is none for a currency.
    bool TryResolveInitialReward(const InitialRewardData& reward, const WeaponItemData*& weapon, ItemDisplayInfo& display) const;

private:
    std::map<std::string, std::vector<InitialRewardData>> initialRewardSequences;
};
DESCRIBE(GameConfigurations, (), (m_AreaData, m_AttributeTypeData, m_BattlePassRewardData, m_BuffData, m_InitialRewardData,
    m_SkillData, m_TutorialData, m_DayTaskData, m_DayTaskRewardData, m_TaskData, m_TaskTypeData, m_DungeonData,
    m_TowerBattlePassRewardData, m_TowerBoxData, m_TowerEnemyData, m_TowerLayerData, m_TowerTemplateData,
    m_ShopDayRewardData, m_ShopSkinBoxData, m_ShopWeaponBoxData, m_CollectionData, m_SceneBoxData,
    m_SceneBoxRefreshData, m_SceneBoxRewardData, m_AIData, m_StudyItemData, m_WeaponAffixPoolData, m_WeaponEffectData,
    m_WeaponForgeData, m_WeaponGradeData, m_WeaponItemData, m_WeaponTypeData, m_WeaponValueData, m_AdvancedData,
    m_BaseUpgradeData, m_LVData, m_LVRewardData, m_UpgradeItemData, m_SkinEffectData, m_SkinItemData, m_SkinValueData,
    m_FriendEffectData, m_FriendItemData, m_FriendValueData))

// The first row whose field has this value: FindRow(tables.m_SkinItemData, &SkinItemData::ID, 1001). None when there is none.
template <class Row, class Field, class T>
const Row* FindRow(const std::vector<Row>& rows, Field Row::*field, const T& value) {
    for (const Row& row : rows) if (row.*field == value) return &row;
    return nullptr;
}

// A row breaks a rule. The build knows its line.
struct RowError : InvalidOperation {
    const void* row;
    RowError(const std::string& rule, const void* row) : InvalidOperation(rule), row(row) {}
};

// What a check of this row raises is a RowError, about this one when it names no other.
template <class Check>
void CheckRow(const void* row, Check&& check) {
    try { check(); } catch (const RowError&) { throw; } catch (const InvalidOperation& error) { throw RowError(error.what(), row); }
}

template <class Row, class Check>
void CheckEach(const std::vector<Row>& rows, Check&& check) { for (const Row& row : rows) CheckRow(&row, [&] { check(row); }); }
