#include "tools/bake/tables/Rules.h"

#include <set>

void CheckTower(const GameConfigurations& t, Faults& faults) {
    const TableFaults entries(faults, "DungeonData", t.m_DungeonData);
    entries.Expect(!t.m_DungeonData.empty(), "the first row is the tower");
    if (!t.m_DungeonData.empty()) {
        const DungeonData& tower = t.m_DungeonData[0];
        entries.Expect(tower, tower.Currency != CurrencyType::Gold && tower.Currency != CurrencyType::Diamond && tower.MaxCurrencyNum > 0, "its ticket is a currency of its own");
    }

    const TableFaults floors(faults, "TowerLayerData", t.m_TowerLayerData);
    floors.Counts(&TowerLayerData::Layer, 1);
    floors.Each("its template isn't there", [&](auto& r) { return FindRow(t.m_TowerTemplateData, &TowerTemplateData::EnemyTemplate, r.EnemyTemplate); });
    floors.Each("rewards are pairs of a currency and an amount", [](auto& r) {
        return !r.RewardCurrencyIDs.empty() && r.RewardCurrencyIDs.size() == r.RewardNums.size() && std::ranges::min(r.RewardNums) > 0 &&
               std::ranges::none_of(r.RewardCurrencyIDs, [](int id) { return EnumName(CurrencyType(id)).empty(); });
    });
    std::map<int, std::multiset<int>> seats;
    for (const TowerEnemyData& row : t.m_TowerEnemyData) seats[row.Layer].insert(row.EnemySeat);
    floors.Each("each of its seats 1 to 4 needs one row in TowerEnemyData", [&](auto& r) { return seats[r.Layer] == std::multiset{1, 2, 3, 4}; });
    // A box that can't be claimed would end the way up.
    floors.Each("its box has no rewards", [&](auto& r) { return r.Layer % 10 != 0 || FindRow(t.m_TowerBoxData, &TowerBoxData::Layer, r.Layer); });

    TableFaults(faults, "TowerEnemyData", t.m_TowerEnemyData).Each("no such foe or skill, or a number that isn't above 0", [&](auto& r) {
        return FindRow(t.m_AIData, &AIData::ID, r.EnemyID) && r.EnemyDPS > 0 && r.EnemyHP > 0 && r.EnemyMoveSpeed > 0 && r.EnemyScale > 0 &&
               (r.SkillID.empty() || FindRow(t.m_SkillData, &SkillData::SkillID, r.SkillID));
    });
    TableFaults(faults, "TowerBoxData", t.m_TowerBoxData).Each("every tenth floor has a box, with a reward that exists", [&](auto& r) {
        return r.Layer % 10 == 0 && IsReward(t, r.RewardType, r.CustomValue, r.RewardNum, true);
    });

    const TableFaults waves(faults, "TowerTemplateData", t.m_TowerTemplateData);
    waves.Each("seats are 1 to 4, and somebody comes", [](auto& r) { return r.EnemySeat >= 1 && r.EnemySeat <= 4 && r.CreatNum > 0 && r.CreatTime >= 0 && r.CreatRadius >= 0; });
    std::map<std::string, std::set<int>> numbers;
    for (const TowerTemplateData& row : t.m_TowerTemplateData) numbers[row.EnemyTemplate].insert(row.AttWave);
    for (const auto& [name, known] : numbers)
        waves.Expect(*known.begin() == 1 && *known.rbegin() == int(known.size()), name + ": waves count from 1 on");
}
