/*
 * Checks the task type table and the task table, also against the tables that tasks point into.
 * CheckTaskTables is the way in: it makes sure that there are rows at all, then takes the type
 * rows, then the task rows. CheckType holds the rules for a type's text, CheckTask those for a
 * single task. Both draw on Named and Single, so a kind added to one of these lists changes what
 * is asked of its text and of its tasks alike.
 */
#include "game/goals/TaskTables.h"

#include "engine/base/Errors.h"
#include "game/core/Const.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/TaskKinds.h"

#include <set>

namespace {
using Kind = TaskKind;
using Types = std::initializer_list<int>;
// Kinds whose tasks point at something by CustomValue. Their text needs {name}; tasks of other
// kinds must leave CustomValue at 0.
constexpr Types Named{Kind::Build, Kind::KillOne, Kind::BodyLevel, Kind::PointLevel, Kind::OpenArea};
// Single kinds must have a TargetValue of 1, so their text may go without {target}. IsSelect must
// be set for the selectable kinds and for no other.
constexpr Types Single{Kind::Build, Kind::ChangeWeapon, Kind::OpenArea, Kind::PickUpWeapon}, Selectable{Kind::Build, Kind::KillOne};

bool IsOneOf(Types types, int type) { return std::ranges::count(types, type) > 0; }
bool IsKind(int type) { return type >= TaskKind::First && type <= TaskKind::Last; }

void CheckType(const TaskTypeData& row) {
    const auto demand = [&](bool isFine, const std::string& rule) {
        if (!isFine) throw InvalidOperation(fmt::format("{0}，类型ID：{1}", rule, row.Id));
    };
    demand(row.Info.find_first_not_of(" \t\r\n") != std::string::npos, "任务类型文案为空");
    // Compared both ways: a Build row without IsSelect fails just as a BodyLevel row with it does.
    demand(row.IsSelect == IsOneOf(Selectable, row.Id), "任务导航仅允许类型1和类型3开启");
    demand(!IsOneOf(Named, row.Id) || row.Info.find("{name}") != std::string::npos, "任务类型文案缺少{name}占位符");
    demand(IsOneOf(Single, row.Id) || row.Info.find("{target}") != std::string::npos, "任务类型文案缺少{target}占位符");
}

void CheckTask(const TaskData& row, const GameConfigurations& tables) {
    const int type = row.TaskType, custom = row.CustomValue;
    const auto demand = [&](bool isFine, const std::string& rule) {
        if (!isFine) throw InvalidOperation(fmt::format("{0}，任务ID：{1}", rule, row.Id));
    };
    // The ID must belong to the right sort and also have a row; if the sort is wrong, the table
    // isn't searched.
    const auto isUpgrade = [&](bool isKind) { return isKind && FindRow(tables.m_UpgradeItemData, &UpgradeItemData::ID, custom); };
    const auto hasWeaponBox = [&](int box) { return FindRow(tables.m_ShopWeaponBoxData, &ShopWeaponBoxData::Id, box) != nullptr; };
    demand(row.TaskGroup > 0 && row.TargetValue > 0, "任务分组和目标值必须大于0");
    demand(IsKind(type), "任务类型必须在1-23之间");
    demand(!EnumName(row.RewardType).empty() && row.RewardNum >= 0 && row.EXPReward >= 0, "任务奖励配置非法");
    demand(!IsOneOf(Single, type) || row.TargetValue == 1, "该任务类型目标值必须为1");
    demand(IsOneOf(Named, type) || custom == 0, "该任务类型不使用CustomValue");
    // The rules common to all kinds hold from here on; a case adds only what its own kind depends
    // on.
    switch (type) {
    case Kind::Build: return demand(!EnumName(UnlockBuildType(custom)).empty(), "建筑任务配置了非法建筑ID");
    case Kind::KillOne: return demand(FindRow(tables.m_AIData, &AIData::ID, custom), "指定击杀任务找不到怪物ID");
    case Kind::BodyLevel: return demand(isUpgrade(Const::IsBasicUpgradeItemID(custom)), "锻体升级任务的升级项ID非法");
    case Kind::PointLevel: return demand(isUpgrade(Const::IsAdvancedUpgradeItemID(custom)), "进阶升级任务的升级项ID非法");
    case Kind::OpenArea: return demand(FindRow(tables.m_AreaData, &AreaData::Index, custom), "区域任务找不到区域ID");
    case Kind::DrawSilver: return demand(hasWeaponBox(Const::SilverWeaponBoxID), "武器宝箱任务缺少宝箱1001");
    case Kind::DrawGold: return demand(hasWeaponBox(Const::GoldWeaponBoxID), "武器宝箱任务缺少宝箱1002");
    case Kind::DrawSkin: return demand(FindRow(tables.m_ShopSkinBoxData, &ShopSkinBoxData::Id, Const::SkinBoxID), "角色宝箱任务缺少宝箱1001");
    // CustomValue plays no part here: one row of type Boss anywhere in the table is enough.
    case Kind::KillKings: return demand(FindRow(tables.m_AIData, &AIData::EnemyType, BaseEnemyType::Boss), "Boss 击杀任务找不到 Boss 类型怪物配置");
    case Kind::OpenSeats: return demand(row.TargetValue <= Const::AllWeaponNum, "武器槽任务目标超出可解锁槽位数量");
    default: return;
    }
}
}

void CheckTaskTables(const GameConfigurations& tables) {
    if (tables.m_TaskData.empty() || tables.m_TaskTypeData.empty()) throw InvalidOperation("任务系统初始化失败：任务配置尚未加载。");
    if (!FindRow(tables.m_TaskData, &TaskData::TaskGroup, 1)) throw InvalidOperation("TaskData 缺少主线任务配置。");
    std::set<int> types, ids;
    CheckEach(tables.m_TaskTypeData, [&](const TaskTypeData& row) {
        if (!IsKind(row.Id) || !types.insert(row.Id).second) throw InvalidOperation("TaskTypeData 存在空行、非法ID或重复ID。");
        CheckType(row);
    });
    // Unknown and repeated IDs were refused above, so this leaves exactly one row per kind, and a
    // type that CheckTask accepts has its text.
    for (int type = TaskKind::First; type <= TaskKind::Last; type++)
        if (!types.contains(type)) throw InvalidOperation(fmt::format("TaskTypeData 缺少类型：{0}", type));
    CheckEach(tables.m_TaskData, [&](const TaskData& row) {
        if (!ids.insert(row.Id).second) throw InvalidOperation("TaskData 存在空行或重复任务ID。");
        CheckTask(row, tables);
    });
}
