/*
 * Checks the loaded collection and enemy tables against each other and returns readable problem
 * texts, or an empty list when nothing was found. The collection rows go first and fill the set of
 * configured enemy types. The enemy rows are then held against that set, so the two loops cannot
 * change places.
 */
#include "game/guidance/EnemyCollectionTables.h"

#include "game/core/tables/GameConfigurations.h"
#include "game/guidance/EnemyCollectionModel.h"

#include <set>

static std::string ProblemOf(const std::vector<int>& targets) {
    if (targets.empty()) return "不能为空";
    if (targets[0] != 1) return "首项必须为 1，当前为 " + std::to_string(targets[0]);
    for (size_t i = 1; i < targets.size(); i++) {
        const std::string which = "第 " + std::to_string(i + 1) + " 项";
        // Tested before the comparison, so that {1, -2} is told to be positive and not merely
        // larger than the item before.
        if (targets[i] <= 0) return which + "必须大于 0";
        // Targets must rise strictly: {1, 5, 5} fails at i = 2 and is reported as item 3.
        if (targets[i] <= targets[i - 1]) return which + " " + std::to_string(targets[i]) + " 必须大于前一项 " + std::to_string(targets[i - 1]);
    }
    return {};
}

std::vector<std::string> FindCollectionProblems(const GameConfigurations& tables) {
    std::vector<std::string> problems;
    // A type enters the set even if its targets or reward then fail, so its enemies are not also
    // reported as unconfigured.
    std::set<int> types, ids;
    for (size_t i = 0; i < tables.m_CollectionData.size(); i++) {
        const CollectionData& row = tables.m_CollectionData[i];
        if (row.CollectionType != MonsterCollectionType) continue;
        const std::string type = std::to_string(row.CustomType);
        // The chain reports at most one problem per row. The row number counts from 1 over the
        // whole table, skipped rows included.
        if (EnumName(BaseEnemyType(row.CustomType)).empty()) problems.push_back("CollectionData 第 " + std::to_string(i + 1) + " 行怪物类型 " + type + " 无效。");
        else if (!types.insert(row.CustomType).second) problems.push_back("CollectionData 存在重复组合：CollectionType=1，CustomType=" + type + "。");
        else if (const std::string problem = ProblemOf(row.TargetNumList); !problem.empty())
            problems.push_back("CollectionData 怪物类型 " + type + " 的目标数组无效：" + problem);
        else if (row.RewardNum <= 0) problems.push_back("CollectionData 怪物类型 " + type + " 的每阶段钻石奖励必须大于 0。");
    }
    for (const AIData& row : tables.m_AIData) {
        const std::string id = std::to_string(row.ID), enemy = "AIData 怪物 " + id, area = std::to_string(EnemyCollectionModel::AreaOf(row.ID));
        // Of the enemies that share an ID only the first is checked further.
        if (row.ID <= 0 || !ids.insert(row.ID).second) {
            problems.push_back(row.ID <= 0 ? enemy + " 的 ID 必须大于 0。" : "AIData 存在重复怪物 ID：" + id + "。");
            continue;
        }
        if (!FindRow(tables.m_AreaData, &AreaData::Index, EnemyCollectionModel::AreaOf(row.ID)))
            problems.push_back(enemy + " 首位数字对应 AreaData.Index=" + area + "，但该区域不存在。");
        if (!types.contains(int(row.EnemyType))) problems.push_back(enemy + " 类型 " + std::to_string(int(row.EnemyType)) + " 缺少 CollectionData 配置。");
        // Written as a negated condition so that NaN, which is not greater than 0, is caught too.
        if (!(row.ShowScale > 0 && std::isfinite(row.ShowScale))) problems.push_back(enemy + " 的 ShowScale 必须为有限正数，当前为 " + std::to_string(row.ShowScale) + "。");
    }
    return problems;
}
