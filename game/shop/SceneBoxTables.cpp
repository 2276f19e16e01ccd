/*
 * Checks the tables of boxes, rewards and spots, alone and against each other, and throws at the
 * first broken row. The order of the passes matters: the sets of ids that the earlier ones fill
 * are what the later ones look up.
 */
#include "game/shop/SceneBoxTables.h"

#include "engine/base/Errors.h"
#include "game/core/tables/GameConfigurations.h"

#include <climits>
#include <set>

namespace {
void Demand(bool isFine, const std::string& rule) { if (!isFine) throw InvalidOperation(rule); }

template <class Rows, class Rule>
void CheckRows(const Rows& rows, const std::string& what, const std::string& table, Rule&& isFine) {
    Demand(!rows.empty(), fmt::format("场景宝箱初始化失败：{0} 为空。", table));
    CheckEach(rows, [&](const auto& row) {
        // The index is the row's distance from the start of the table, so rows must lie
        // contiguously and be passed by reference.
        Demand(isFine(row), fmt::format("场景宝箱{0}非法，{1} 索引:{2}", what, table, &row - rows.data()));
    });
}
}

void CheckSceneBoxTables(const GameConfigurations& tables) {
    std::set<int> boxes, points, pools;
    CheckRows(tables.m_SceneBoxData, "配置", "SceneBoxData", [&](const SceneBoxData& row) {
        return row.ID > 0 && !row.Image.empty() && row.RewardDataID > 0 && row.RewardNum > 0 && row.OpenTime >= 0
            && boxes.insert(row.ID).second;
    });
    CheckRows(tables.m_SceneBoxRewardData, "奖励配置", "SceneBoxRewardData", [&](const SceneBoxRewardData& row) {
        const bool isKind = row.RewardType >= SceneBoxStones && row.RewardType <= SceneBoxWeapons;
        // CustomValue is read as a grade only in rows of weapons, and at least one weapon must
        // have that grade.
        const bool hasWeapons = row.RewardType != SceneBoxWeapons ||
            FindRow(tables.m_WeaponItemData, &WeaponItemData::WeaponGrade, WeaponGradeType(row.CustomValue));
        // Rows may share an ID, as together they form one pool, so duplicates are no error here.
        pools.insert(row.ID);
        return row.ID > 0 && row.Weight > 0 && row.MinNum > 0 && row.MaxNum >= row.MinNum && row.MaxNum != INT_MAX && isKind && hasWeapons;
    });
    // A pass of its own, since the pools are complete only after the whole reward table was read.
    CheckEach(tables.m_SceneBoxData, [&](const SceneBoxData& row) {
        Demand(pools.contains(row.RewardDataID), fmt::format("场景宝箱缺少奖励组，BoxDataID:{0} RewardDataID:{1}", row.ID, row.RewardDataID));
    });
    CheckRows(tables.m_SceneBoxRefreshData, "刷新配置", "SceneBoxRefreshData", [&](const SceneBoxRefreshData& row) {
        return row.ID > 0 && row.RefreshTime >= 0 && !row.BoxLoopList.empty() && points.insert(row.ID).second &&
            std::ranges::all_of(row.BoxLoopList, [&](int box) { return boxes.contains(box); });
    });
}
