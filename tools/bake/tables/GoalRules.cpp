/*
 * Checks tasks, tutorial steps, battle passes and blessings against the other tables, and adds
 * what breaks a rule to `faults` without changing a table. CheckGoals is the way in and runs
 * CheckTasks, CheckLessons and CheckPass in turn, so a fault found by one doesn't keep the next
 * from running. Rules that the game's own code holds come in through TryTables, which turns their
 * errors into faults. The tower's box rule calls IsReward too, so a change to it reaches beyond
 * the passes.
 */
#include "tools/bake/tables/Rules.h"

#include "game/core/Const.h"
#include "game/goals/DayTaskModel.h"
#include "game/goals/TaskKinds.h"
#include "game/goals/TaskTables.h"
#include "game/growth/RewardBundle.h"

#include <climits>
#include <set>

// With `severalWeapons`, a weapon amount above 1 is tested as 1: a reward of 5 weapons passes if a
// single one does. Amounts of 0 or less go through unchanged.
bool IsReward(const GameConfigurations& t, BaseItemType type, int item, int amount, bool severalWeapons) {
    return RewardBundle::Problem({type, item, severalWeapons && type == BaseItemType::Weapon ? std::min(amount, 1) : amount}, t).empty();
}

// The most that a player can ever have of what a task wants. What is done again and again has no top.
static int TopOf(const GameConfigurations& t, const TaskData& task) {
    // The last cap counts as the highest, which relies on the rule in CheckUpgrades that caps are
    // sorted.
    const auto topOf = [](const UpgradeItemData& upgrade) { return upgrade.MaxLv.empty() ? 0 : upgrade.MaxLv.back(); };
    const UpgradeItemData* const upgrade = FindRow(t.m_UpgradeItemData, &UpgradeItemData::ID, task.CustomValue);
    switch (task.TaskType) {
    // Forge ranks and player levels have rules that they count from 1 without gaps, so the number
    // of rows is also the highest one.
    case TaskKind::ForgeRank: return int(t.m_WeaponForgeData.size());
    case TaskKind::PlayerLevel: return int(t.m_LVData.size());
    case TaskKind::BodyLevel:
    case TaskKind::PointLevel: return upgrade ? topOf(*upgrade) : 0;
    case TaskKind::RaiseAny: {
        int all = 0;
        for (const UpgradeItemData& each : t.m_UpgradeItemData) all += topOf(each);
        return all;
    }
    // No int is above this, so the target rule in CheckTasks can't fail for these kinds.
    default: return INT_MAX;
    }
}

// The building that a task is done in. Its ground is only for sale from the task on that wants it built.
static std::optional<UnlockBuildType> PlaceFor(int taskType) {
    switch (taskType) {
    case TaskKind::Forge:
    case TaskKind::ForgeRank: return UnlockBuildType::WeaponShop;
    case TaskKind::StoreBox:
    case TaskKind::OpenBox: return UnlockBuildType::BoxShop;
    default: return {};
    }
}

// Takes the tasks in table order, since `built` must hold just the buildings that the main line
// has reached so far.
static void CheckTasks(const GameConfigurations& t, Faults& faults) {
    TryTables(faults, t, "TaskData", [&] { CheckTaskTables(t); });
    const TableFaults tasks(faults, "TaskData", t.m_TaskData);
    int mainLine = 0;
    bool isInOrder = true;
    std::set<UnlockBuildType> built;
    for (const TaskData& task : t.m_TaskData) {
        tasks.Expect(task, task.TaskType != TaskKind::Build || UnlockBuildType(task.CustomValue) != UnlockBuildType::Tower,
            "the tower has no name there");
        tasks.Expect(task, task.RewardNum > 0 && task.RewardNum <= 4'000'000, "rewards are 1 to 4 000 000");
        const int top = TopOf(t, task);
        tasks.Expect(task, task.TargetValue <= top, fmt::format("nobody can fulfil it: {0} is the most there is", top));
        // Other groups stop here: they don't count for the main line, and a building in them opens
        // nothing for it.
        if (task.TaskGroup != 1) continue;
        if (task.TaskType == TaskKind::Build) built.insert(UnlockBuildType(task.CustomValue));
        const auto place = PlaceFor(task.TaskType);
        // insert returns true if the building wasn't in the set yet, and that is the fault. It is
        // then in the set, so further tasks for the same building aren't reported again.
        tasks.Expect(task, !place || !built.insert(*place).second, "nobody can fulfil it: its building comes with a later task");
        // Only the first wrong number is told. With ids 1, 2, 4, 5 the third row is named, as 4 is
        // not 3; the fourth is wrong too, but isInOrder is false by then.
        if (task.Id != ++mainLine && std::exchange(isInOrder, false))
            tasks.Expect(task, false, "the main line counts from 1 on, and saves and code know its numbers: a new task goes to its end");
    }
    tasks.Expect(mainLine >= 50, "features open with main tasks up to 50");
}

// Lessons of the tutorial wait for these: they must come, and by these ways.
static void CheckLessons(const GameConfigurations& t, Faults& faults) {
    const TableFaults rewards(faults, "InitialRewardData", t.m_InitialRewardData);
    const auto gives = [&](int source, int box, int weapon) {
        return std::ranges::any_of(t.m_InitialRewardData, [&](const InitialRewardData& r) {
            return r.SourceType == source && r.SourceID == box && r.RewardID == weapon;
        });
    };
    const bool areForged = gives(Const::InitialRewardSourceForge, 0, 301) && gives(Const::InitialRewardSourceForge, 0, 302);
    rewards.Expect(areForged, "the tutorial waits for weapons 301 and 302 from the forge");
    const bool isDrawn = gives(Const::InitialRewardSourceShopBox, Const::SilverWeaponBoxID, 102);
    rewards.Expect(isDrawn, "the tutorial waits for weapon 102 from the silver box");

    const TableFaults steps(faults, "TutorialData", t.m_TutorialData);
    steps.Unique(&TutorialData::id);
    // 16 steps by name and 102 to 164 from the loop make 79, and each that is missing becomes a
    // fault of its own.
    std::vector<int> needed{101, 10101, 12801, 14301, 10001, 10002, 10003, 10004, 201, 202, 203, 204, 205, 206, 301, 302};
    for (int id = 102; id <= 164; id++) needed.push_back(id);
    for (const int id : needed)
        steps.Expect(FindRow(t.m_TutorialData, &TutorialData::id, id), "step " + std::to_string(id) + " is missing");
}

// Both passes share their field names, so one template serves them. Levels must be unique and
// above 0, but may have gaps: 1, 2, 5 passes. Weapon amounts are tested in full here, unlike in
// the tower's boxes.
template <class Row>
static void CheckPass(const GameConfigurations& t, Faults& faults, std::string_view table, const std::vector<Row>& rows) {
    const TableFaults pass(faults, table, rows);
    pass.Expect(!rows.empty(), "the table is empty");
    pass.Unique(&Row::LV);
    pass.Each("levels count from 1, and both rewards exist", [&](auto& r) {
        return r.LV > 0 && IsReward(t, r.NormalRewardType, r.NormalCustomValue, r.NormalRewardNum, false)
            && IsReward(t, r.ADRewardType, r.ADCustomValue, r.ADRewardNum, false);
    });
}

void CheckGoals(const GameConfigurations& t, Faults& faults) {
    CheckTasks(t, faults);
    CheckLessons(t, faults);
    CheckPass(t, faults, "BattlePassRewardData", t.m_BattlePassRewardData);
    CheckPass(t, faults, "TowerBattlePassRewardData", t.m_TowerBattlePassRewardData);

    const TableFaults blessings(faults, "BuffData", t.m_BuffData);
    blessings.Expect(t.m_BuffData.size() == 3, "there are 3 blessings");
    blessings.Unique(&BuffData::ID);
    blessings.Each("its numbers are above 0", [](auto& r) { return r.ID > 0 && r.MaxLV > 0 && r.Duration > 0 && r.OneLevelNum > 0; });

    TryTables(faults, t, "DayTaskData", [&] { DayTaskModel::CheckTables(t); });
}
