/*
 * Checks the tower's entry in DungeonData, then its floors, then the boxes on every tenth floor.
 * Floors and boxes are checked against each other in both directions.
 */
#include "game/tower/TowerConfigValidator.h"
#include "tools/bake/tables/Rules.h"

void CheckTower(const GameConfigurations& t, Faults& faults) {
    const TableFaults entries(faults, "DungeonData", t.m_DungeonData);
    entries.Expect(!t.m_DungeonData.empty(), "the first row is the tower");
    if (!t.m_DungeonData.empty()) {
        const DungeonData& tower = t.m_DungeonData[0];
        const bool isOwn = tower.Currency != CurrencyType::Gold && tower.Currency != CurrencyType::Diamond;
        entries.Expect(tower, isOwn && tower.MaxCurrencyNum > 0, "its ticket is a currency of its own");
        entries.Expect(tower, std::ranges::all_of(tower.ShowCurrency, IsCurrency), "ShowCurrency names no currency");
    }

    const TableFaults floors(faults, "TowerLayerData", t.m_TowerLayerData);
    floors.Counts(&TowerLayerData::Layer, 1);
    // Each floor has its own TryTables, so an error in one doesn't hide those in the floors after
    // it.
    for (const TowerLayerData& row : t.m_TowerLayerData)
        TryTables(faults, t, "TowerLayerData", [&] { CheckRow(&row, [&] { TowerConfigValidator::Read(row.Layer, t); }); });
    floors.Each("rewards are pairs of a currency and an amount", [](auto& r) {
        // The test for empty comes first because min needs at least one element.
        return !r.RewardCurrencyIDs.empty() && r.RewardCurrencyIDs.size() == r.RewardNums.size() && std::ranges::min(r.RewardNums) > 0 &&
               std::ranges::all_of(r.RewardCurrencyIDs, IsCurrency);
    });
    // A box that can't be claimed would end the way up.
    floors.Each("its box has no rewards", [&](auto& r) {
        // Floor 20 needs a TowerBoxData row with Layer 20; floor 7 passes without one.
        return r.Layer % 10 != 0 || FindRow(t.m_TowerBoxData, &TowerBoxData::Layer, r.Layer);
    });
    // `true` lets a box give several weapons: 3 of one are tested as 1.
    TableFaults(faults, "TowerBoxData", t.m_TowerBoxData).Each("every tenth floor has a box, with a reward that exists", [&](auto& r) {
        return r.Layer % 10 == 0 && IsReward(t, r.RewardType, r.CustomValue, r.RewardNum, true);
    });
}
