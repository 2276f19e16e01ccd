/*
 * Checks the shop's tables against the rules that its boxes and offers rely on, and stops at the
 * first broken one by throwing from Demand. The weapon boxes come first, then the skin box, then
 * the daily offers, and in each table the ids are checked before the contents. Both kinds of box
 * share CheckBox, which is handed the function that looks for candidates of a grade. Nothing is
 * changed or kept.
 */
#include "game/shop/ShopTables.h"

#include "engine/base/Errors.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/shop/ShopModel.h"

#include <numeric>
#include <set>

namespace {
constexpr int Grades = int(WeaponGradeType::Myth) + 1;
// Ten times this is 2,147,483,640, just below the largest int, 2,147,483,647. One more would
// overflow the weapon box's TenConsume.
constexpr int MaxConsume = 214'748'364;                  // ten times as much can still be counted

// Callers build the message before the call, even when the rule holds, so whatever goes into it
// must be readable for good rows too.
void Demand(bool isFine, const std::string& rule) { if (!isFine) throw InvalidOperation("[ShopModel] 初始化失败: " + rule); }

template <class Rows>
void CheckIds(const Rows& rows, const std::string& rule) {
    std::set<int> ids;
    CheckEach(rows, [&](const auto& row) {
        // The index is the distance from the first row, which works only while rows lie side by
        // side and are visited by reference, not as copies.
        Demand(row.Id > 0 && ids.insert(row.Id).second, fmt::format("{0}，索引:{1}", rule, &row - rows.data()));
    });
}

// Draw takes the ID from what AnyWeapon returns without asking whether there is one, so a grade
// that can come up needs at least one weapon.
void CheckWeapons(const GameConfigurations& tables, int grade, const std::string& source, int id) {
    Demand(FindRow(tables.m_WeaponItemData, &WeaponItemData::WeaponGrade, WeaponGradeType(grade)),
        fmt::format("{0} 缺少武器品质候选，ID:{1} 品质:{2}", source, id, EnumName(WeaponGradeType(grade))));
}

void CheckSkins(const GameConfigurations& tables, int grade, const std::string& source, int id) {
    Demand(FindRow(tables.m_SkinItemData, &SkinItemData::SkinGrade, WeaponGradeType(grade)),
        fmt::format("{0} 缺少角色品质候选，ID:{1} 品质:{2}", source, id, EnumName(WeaponGradeType(grade))));
}

using CheckGrade = void (*)(const GameConfigurations&, int grade, const std::string& source, int id);

template <class Row>
void CheckBox(const GameConfigurations& tables, const Row& row, ShopBoxType type, const std::string& table,
    int otherWeight, CheckGrade checkGrade) {
    ShopModel::GetAdvertisementRefreshEventKey(type, row.Id);                // raises when it has none
    // The seventh weight stands where the weapon box has its scrolls; the skin box passes 0 for
    // it.
    const int weights[]{row.Weight0, row.Weight1, row.Weight2, row.Weight3, row.Weight4, row.Weight5, otherWeight};
    for (size_t i = 0; i < std::size(weights); i++) Demand(weights[i] >= 0, fmt::format("{0} 权重不能为负，ID:{1} 索引:{2}", table, row.Id, i));
    // Added up in 64 bits, since seven large weights could overflow an int before the limit below
    // is tested.
    const int64_t sum = std::accumulate(std::begin(weights), std::end(weights), int64_t(0));
    Demand(sum >= 1 && sum <= INT32_MAX, fmt::format("{0} 参与项总权重非法，ID:{1} 总权重:{2}", table, row.Id, sum));
    Demand(row.Consume >= 1 && row.Consume <= MaxConsume && row.FreeADNum >= 0,
        fmt::format("{0} 单抽消耗必须允许安全计算十连，且广告次数不能为负，ID:{1}", table, row.Id));

    const std::vector<int>& pity = row.PityInfo;
    // {10, 0} is a valid pity, {0, 2} is not, because the count must be above zero. Without a pity
    // the list must be exactly {0}; an empty list fails.
    const bool hasPity = pity.size() == 2 && pity[0] > 0 && pity[1] >= 0 && pity[1] < Grades;
    Demand(hasPity || pity == std::vector{0}, fmt::format("{0}.PityInfo 必须为 0 或合法的 次数,品质，ID:{1}", table, row.Id));
    for (int grade = 0; grade < Grades; grade++) if (weights[grade] > 0) checkGrade(tables, grade, table, row.Id);
    // Asked apart from the weights: the guaranteed grade may weigh nothing, and then the loop
    // above has passed over it.
    if (hasPity) checkGrade(tables, pity[1], table + ".PityInfo", row.Id);
}

void CheckWeaponBoxes(const GameConfigurations& tables) {
    const auto& rows = tables.m_ShopWeaponBoxData;
    Demand(rows.size() == 2, fmt::format("ShopWeaponBoxData 必须配置两个武器箱，当前数量:{0}", rows.size()));
    CheckIds(rows, "ShopWeaponBoxData 存在空行、非法 ID 或表内重复 ID");
    CheckEach(rows, [&](const ShopWeaponBoxData& row) {
        CheckBox(tables, row, ShopBoxType::Weapon, "ShopWeaponBoxData", row.OtherWeight, CheckWeapons);
        const std::vector<int>& scrolls = row.OtherValue;
        // A box whose scrolls weigh nothing may leave OtherValue empty or odd. Otherwise Draw
        // reads both values unasked, so there must be two, in order.
        Demand(row.OtherWeight == 0 || (scrolls.size() == 2 && scrolls[0] > 0 && scrolls[1] >= scrolls[0]),
            fmt::format("ShopWeaponBoxData 武器卷轴数量必须配置为[最小值, 最大值]，且最小值大于零、最大值不小于最小值，ID:{0}", row.Id));
    });
}

void CheckSkinBoxes(const GameConfigurations& tables) {
    const auto& rows = tables.m_ShopSkinBoxData;
    Demand(rows.size() == 1, fmt::format("ShopSkinBoxData 必须配置一个角色箱，当前数量:{0}", rows.size()));
    CheckIds(rows, "ShopSkinBoxData 存在空行、非法 ID 或表内重复 ID");
    CheckEach(rows, [&](const ShopSkinBoxData& row) {
        CheckBox(tables, row, ShopBoxType::Skin, "ShopSkinBoxData", 0, CheckSkins);
        Demand(row.CardNum > 0, fmt::format("ShopSkinBoxData 碎片数必须大于零，ID:{0}", row.Id));
    });
}

void CheckOffer(const GameConfigurations& tables, const ShopDayRewardData& row) {
    const auto demand = [&](bool isFine, const std::string& rule) {
        Demand(isFine, fmt::format("ShopDayRewardData{0}，ID:{1}", rule, row.Id));
    };
    // The table holds plain numbers; one that has no name in its enum counts as unknown.
    const auto isKnown = [](auto type) { return !EnumName(type).empty(); };
    const bool isFixed = ShopNumType(row.NumType) == ShopNumType::Fixed;
    const bool isGrade = row.CustomValue >= 0 && row.CustomValue < Grades;
    demand(row.SeatID >= 1 && row.SeatID <= 6, ".SeatID 只能为 1~6");
    demand(isKnown(BaseItemType(row.ItemType)) && isKnown(ShopNumType(row.NumType)) && isKnown(ShopBuyType(row.BuyType)), " 存在非法类型值");
    demand(std::isfinite(row.Num) && row.Num > 0 && std::isfinite(row.BuyConsume) && row.BuyConsume >= 0, " 数量或购买消耗非法");
    demand(ShopBuyType(row.BuyType) != ShopBuyType::Diamond || row.BuyConsume > 0, " 钻石商品消耗必须大于零");
    // The tolerance grows with the amount: for 3 it is 0.000003, so 2.999999 passes as a whole
    // number and 2.5 doesn't. An amount of 0.001 fails too, as it is far from 0 by its own size.
    demand(!isFixed || std::fabs(row.Num - std::nearbyint(row.Num)) < 1e-6f * row.Num, " 固定数量必须为整数");
    // For a currency CustomValue names the currency, not a grade, and the amount needn't be fixed,
    // so the rules below don't apply.
    if (BaseItemType(row.ItemType) == BaseItemType::Currency) return demand(isKnown(CurrencyType(row.CustomValue)), " 货币类型非法");
    demand(isFixed, " 角色和武器商品只允许固定数量");
    const bool isWeapon = BaseItemType(row.ItemType) == BaseItemType::Weapon;
    demand(isGrade, isWeapon ? " 武器品质非法" : " 角色品质非法");
    (isWeapon ? CheckWeapons : CheckSkins)(tables, row.CustomValue, "ShopDayRewardData", row.Id);
}
}

void CheckShopTables(const GameConfigurations& tables) {
    CheckWeaponBoxes(tables);
    CheckSkinBoxes(tables);
    Demand(!tables.m_ShopDayRewardData.empty(), "ShopDayRewardData 表为空");
    CheckIds(tables.m_ShopDayRewardData, "ShopDayRewardData 存在空行、非法 ID 或重复 ID");
    CheckEach(tables.m_ShopDayRewardData, [&](const ShopDayRewardData& row) { CheckOffer(tables, row); });
    // CheckOffer has kept the seats within 1 to 6; this makes sure that none of the six is left
    // without a candidate. Several rows may share a seat.
    for (int seat = 1; seat <= 6; seat++) {
        const bool hasOffer = FindRow(tables.m_ShopDayRewardData, &ShopDayRewardData::SeatID, seat);
        Demand(hasOffer, fmt::format("ShopDayRewardData 缺少槽位候选，SeatID:{0}", seat));
    }
}
