#include "game/guidance/EnemyCollectionTables.h"

#include "game/core/tables/GameConfigurations.h"
#include "game/guidance/EnemyCollectionModel.h"

#include <set>

static std::string ProblemOf(const std::vector<int>& targets) {
    if (targets.empty()) return "不能为空";
    if (targets[0] != 1) return "首项必须为 1，当前为 " + std::to_string(targets[0]);
    for (size_t i = 1; i < targets.size(); i++)
        if (targets[i] <= targets[i - 1])
            return "第 " + std::to_string(i + 1) + " 项 " + std::to_string(targets[i]) + " 必须大于前一项 " + std::to_string(targets[i - 1]);
    return {};
}

std::vector<std::string> FindCollectionProblems(const GameConfigurations& tables) {
    std::vector<std::string> problems;
    std::set<int> types, ids;
    for (const CollectionData& row : tables.m_CollectionData) {
        if (row.CollectionType != MonsterCollectionType) continue;
        const std::string type = std::to_string(row.CustomType);
        if (EnumName(BaseEnemyType(row.CustomType)).empty()) problems.push_back("CollectionData 怪物类型 " + type + " 无效。");
        else if (!types.insert(row.CustomType).second) problems.push_back("CollectionData 存在重复组合：CollectionType=1，CustomType=" + type + "。");
        else if (const std::string problem = ProblemOf(row.TargetNumList); !problem.empty())
            problems.push_back("CollectionData 怪物类型 " + type + " 的目标数组无效：" + problem);
        else if (row.RewardNum <= 0) problems.push_back("CollectionData 怪物类型 " + type + " 的每阶段钻石奖励必须大于 0。");
    }
    for (const AIData& row : tables.m_AIData) {
        const std::string enemy = "AIData 怪物 " + std::to_string(row.ID);
        if (row.ID <= 0 || !ids.insert(row.ID).second) problems.push_back("AIData 存在非法或重复怪物 ID：" + std::to_string(row.ID) + "。");
        if (!FindRow(tables.m_AreaData, &AreaData::Index, EnemyCollectionModel::AreaOf(row.ID))) problems.push_back(enemy + " 首位数字对应的区域不存在。");
        if (!types.contains(int(row.EnemyType))) problems.push_back(enemy + " 类型 " + std::to_string(int(row.EnemyType)) + " 缺少 CollectionData 配置。");
        if (!(row.ShowScale > 0 && std::isfinite(row.ShowScale))) problems.push_back(enemy + " 的 ShowScale 必须为有限正数。");
    }
    return problems;
}
