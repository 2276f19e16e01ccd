/*
 * Runs the game's own shop rules, then checks weapon boxes against the rewards written for them,
 * and daily rewards for currencies that can't be scaled by level.
 */
#include "tools/bake/tables/Rules.h"

#include "game/core/Const.h"
#include "game/shop/ShopTables.h"

void CheckShop(const GameConfigurations& t, Faults& faults) {
    TryTables(faults, t, "ShopDayRewardData", [&] { CheckShopTables(t); });
    // A written reward on a forced draw would make the purchase fail.
    const TableFaults boxes(faults, "ShopWeaponBoxData", t.m_ShopWeaponBoxData);
    // With 2 rewards written for a box, PityInfo may start at 3 but not at 2. Boxes whose PityInfo
    // hasn't two entries aren't tested.
    for (const ShopWeaponBoxData& box : t.m_ShopWeaponBoxData) {
        const auto written = std::ranges::count_if(t.m_InitialRewardData, [&](auto& r) {
            return r.SourceType == Const::InitialRewardSourceShopBox && r.SourceID == box.Id;
        });
        boxes.Expect(box, box.PityInfo.size() != 2 || box.PityInfo[0] > written,
            "a draw whose reward is written in InitialRewardData is also forced by PityInfo");
    }
    TableFaults(faults, "ShopDayRewardData", t.m_ShopDayRewardData).Each("LVData has no amounts of its currency", [](auto& r) {
        return r.NumType != int(ShopNumType::CurrencyBaseValue) || r.CustomValue <= int(CurrencyType::TowerTicket);
    });
}
