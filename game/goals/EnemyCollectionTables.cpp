/*
 * Checks the foes' rows in CollectionData and then all of AIData, gathering problems with their
 * rows instead of stopping at the first. The first pass collects the types that have stages, and
 * the second uses them to find foes without any. EnemyCollectionModel opens its book only when the
 * list comes back empty.
 */
#include "game/goals/EnemyCollectionTables.h"

#include "game/core/tables/GameConfigurations.h"
#include "game/goals/EnemyCollectionModel.h"

#include <set>

static std::string ProblemOf(const std::vector<int>& targets) {
    if (targets.empty()) return "不能为空";
    // A first target of 1 means that the first kill completes a stage, and that no stage is
    // complete without one.
    if (targets[0] != 1) return fmt::format("首项必须为 1，当前为 {0}", targets[0]);
    for (size_t i = 1; i < targets.size(); i++) {
        if (targets[i] <= 0) return fmt::format("第 {0} 项必须大于 0", i + 1);
        // Targets must rise strictly, as GetProgress searches them by halves: 1, 10, 10 fails at
        // item 3.
        if (targets[i] <= targets[i - 1]) return fmt::format("第 {0} 项 {1} 必须大于前一项 {2}", i + 1, targets[i], targets[i - 1]);
    }
    return {};
}

std::vector<RowError> FindCollectionProblems(const GameConfigurations& tables) {
    std::vector<RowError> problems;
    const auto add = [&](const auto& row, const std::string& problem) { problems.emplace_back(problem, &row); };
    std::set<int> types, ids;
    for (size_t i = 0; i < tables.m_CollectionData.size(); i++) {
        const CollectionData& row = tables.m_CollectionData[i];
        if (row.CollectionType != MonsterCollectionType) continue;
        const int type = row.CustomType;
        // The chain reports at most one problem per row. A known type is noted even if its targets
        // or reward are bad, so its foes aren't reported as lacking a row too.
        if (EnumName(BaseEnemyType(type)).empty()) add(row, fmt::format("CollectionData 第 {0} 行怪物类型 {1} 无效。", i + 1, type));
        else if (!types.insert(type).second)
            add(row, fmt::format("CollectionData 存在重复组合：CollectionType=1，CustomType={0}。", type));
        else if (const std::string problem = ProblemOf(row.TargetNumList); !problem.empty())
            add(row, fmt::format("CollectionData 怪物类型 {0} 的目标数组无效：{1}", type, problem));
        else if (row.RewardNum <= 0) add(row, fmt::format("CollectionData 怪物类型 {0} 的每阶段钻石奖励必须大于 0。", type));
    }
    for (const AIData& row : tables.m_AIData) {
        const int area = EnemyCollectionModel::AreaOf(row.ID);
        // A foe with a bad or repeated id is reported once and skips the other checks.
        if (row.ID <= 0) {
            add(row, fmt::format("AIData 怪物 {0} 的 ID 必须大于 0。", row.ID));
            continue;
        }
        if (!ids.insert(row.ID).second) {
            add(row, fmt::format("AIData 存在重复怪物 ID：{0}。", row.ID));
            continue;
        }
        if (!FindRow(tables.m_AreaData, &AreaData::Index, area))
            add(row, fmt::format("AIData 怪物 {0} 首位数字对应 AreaData.Index={1}，但该区域不存在。", row.ID, area));
        if (!types.contains(int(row.EnemyType)))
            add(row, fmt::format("AIData 怪物 {0} 类型 {1} 缺少 CollectionData 配置。", row.ID, int(row.EnemyType)));
        // Written as a negation so that NaN, which fails every comparison, is caught too.
        if (!(row.ShowScale > 0 && std::isfinite(row.ShowScale)))
            add(row, fmt::format("AIData 怪物 {0} 的 ShowScale 必须为有限正数，当前为 {1:f}。", row.ID, row.ShowScale));
    }
    return problems;
}
