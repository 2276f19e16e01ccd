#include "tools/bake/tables/Rules.h"

#include "game/core/Const.h"

static constexpr int MostDiamonds = 214'748'364;         // ten draws stay a number

template <class Box>
static bool HasFairOdds(const Box& box, int otherWeight) {
    const int weights[]{box.Weight0, box.Weight1, box.Weight2, box.Weight3, box.Weight4, box.Weight5, otherWeight};
    int64_t sum = 0;
    for (const int weight : weights) { if (weight < 0) return false; sum += weight; }
    return sum >= 1 && sum < INT32_MAX;
}

template <class Box>
static bool HasGrades(const Box& box, const std::function<bool(WeaponGradeType)>& exists) {
    const int weights[]{box.Weight0, box.Weight1, box.Weight2, box.Weight3, box.Weight4, box.Weight5};
    for (int grade = 0; grade < 6; grade++) if (weights[grade] > 0 && !exists(WeaponGradeType(grade))) return false;
    const bool hasPity = box.PityInfo.size() == 2 && box.PityInfo[0] > 0 && box.PityInfo[1] >= 0 && box.PityInfo[1] < 6 && exists(WeaponGradeType(box.PityInfo[1]));
    return hasPity || box.PityInfo == std::vector{0};
}

void CheckShop(const GameConfigurations& t, Faults& faults) {
    const auto hasWeapon = [&](WeaponGradeType grade) { return FindRow(t.m_WeaponItemData, &WeaponItemData::WeaponGrade, grade) != nullptr; };
    const auto hasSkin = [&](WeaponGradeType grade) { return FindRow(t.m_SkinItemData, &SkinItemData::SkinGrade, grade) != nullptr; };

    const TableFaults boxes(faults, "ShopWeaponBoxData", t.m_ShopWeaponBoxData);
    boxes.Expect(t.m_ShopWeaponBoxData.size() == 2 && FindRow(t.m_ShopWeaponBoxData, &ShopWeaponBoxData::Id, Const::SilverWeaponBoxID) &&
                 FindRow(t.m_ShopWeaponBoxData, &ShopWeaponBoxData::Id, Const::GoldWeaponBoxID), "there are the boxes 1001 and 1002, no others");
    boxes.Each("its weights", [](auto& r) { return HasFairOdds(r, r.OtherWeight); });
    boxes.Each("a grade without weapons, or PityInfo is neither 0 nor [draws, grade]", [&](auto& r) { return HasGrades(r, hasWeapon); });
    boxes.Each("its price, adverts or scrolls", [](auto& r) {
        return r.Consume >= 1 && r.Consume <= MostDiamonds && r.FreeADNum >= 0 &&
               (r.OtherWeight == 0 || (r.OtherValue.size() == 2 && r.OtherValue[0] > 0 && r.OtherValue[0] <= r.OtherValue[1]));
    });
    // A written reward on a forced draw would make the purchase fail.
    for (const ShopWeaponBoxData& box : t.m_ShopWeaponBoxData) {
        const auto written = std::ranges::count_if(t.m_InitialRewardData, [&](auto& r) { return r.SourceType == Const::InitialRewardSourceShopBox && r.SourceID == box.Id; });
        boxes.Expect(box, box.PityInfo.size() != 2 || box.PityInfo[0] > written, "a draw whose reward is written in InitialRewardData is also forced by PityInfo");
    }

    const TableFaults bundles(faults, "ShopSkinBoxData", t.m_ShopSkinBoxData);
    bundles.Expect(t.m_ShopSkinBoxData.size() == 1 && t.m_ShopSkinBoxData[0].Id == Const::SkinBoxID, "there is the box 1001, no other");
    bundles.Each("its weights, price, adverts or cards", [](auto& r) { return HasFairOdds(r, 0) && r.Consume >= 1 && r.Consume <= MostDiamonds && r.FreeADNum >= 0 && r.CardNum > 0; });
    bundles.Each("a grade without characters, or PityInfo is neither 0 nor [draws, grade]", [&](auto& r) { return HasGrades(r, hasSkin); });

    const TableFaults offers(faults, "ShopDayRewardData", t.m_ShopDayRewardData);
    offers.Unique(&ShopDayRewardData::Id);
    for (int seat = 1; seat <= 6; seat++) offers.Expect(FindRow(t.m_ShopDayRewardData, &ShopDayRewardData::SeatID, seat), "seat " + std::to_string(seat) + " has no offer");
    offers.Each("its item, amount or price", [&](auto& r) {
        const bool isWhole = r.NumType == int(ShopNumType::Fixed) && r.Num == float(int(r.Num));
        const bool hasItem = r.ItemType == int(BaseItemType::Currency) ? r.CustomValue >= 0 && r.CustomValue <= int(CurrencyType::TowerTicket)
                           : r.ItemType == int(BaseItemType::Weapon) ? isWhole && hasWeapon(WeaponGradeType(r.CustomValue))
                           : r.ItemType == int(BaseItemType::SkinShard) && isWhole && hasSkin(WeaponGradeType(r.CustomValue));
        return r.Id > 0 && r.SeatID >= 1 && r.SeatID <= 6 && hasItem && r.Num > 0 && r.BuyType >= 0 && r.BuyType <= 2 && r.BuyConsume >= 0 &&
               (r.BuyType != int(ShopBuyType::Diamond) || r.BuyConsume > 0);
    });
}
