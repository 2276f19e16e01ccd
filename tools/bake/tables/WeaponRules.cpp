/*
 * Checks weapons from the grades up: CheckGrades settles levels, affixes and level costs, then
 * CheckWeapons tests the types, the weapons that join a type with a grade, and the forge. Most
 * rules look for a partner row in another table, so a new weapon, grade or type usually needs rows
 * in several tables at once.
 */
#include "tools/bake/tables/Rules.h"

#include <cmath>

static const WeaponGradeData* GradeRow(const GameConfigurations& t, WeaponGradeType grade) {
    return FindRow(t.m_WeaponGradeData, &WeaponGradeData::WeaponGrade, grade);
}

// Takes a copy, because sorting brings equal ids side by side and the table must keep its order.
static bool AreCurrencies(std::vector<int> ids) {         // each once
    std::ranges::sort(ids);
    return std::ranges::adjacent_find(ids) == ids.end() && std::ranges::all_of(ids, IsCurrency);
}

// Floats seldom hold such decimals exactly, hence the tolerance. 0.0123 becomes about 123 and
// passes; 0.01234 becomes 123.4, which is 0.4 off, and fails.
static bool IsOnGrid(float value) { return std::fabs(value * 10000 - std::round(value * 10000)) < 0.01f; }

static void CheckGrades(const GameConfigurations& t, Faults& faults) {
    const TableFaults rows(faults, "WeaponGradeData", t.m_WeaponGradeData);
    rows.Unique(&WeaponGradeData::WeaponGrade);
    rows.Expect(t.m_WeaponGradeData.size() == 6, "there are 6 grades");
    rows.Each("RandomK is [least, most], above 0", [](auto& r) {
        return r.RandomK.size() == 2 && r.RandomK[0] > 0 && r.RandomK[0] <= r.RandomK[1];
    });
    // The highest MaxLv so far. After the loop it is the top level of all grades, which the rules
    // for effects and costs below rely on, so they must come after it.
    int before = 1;
    for (const WeaponGradeData& row : t.m_WeaponGradeData) {
        rows.Expect(row, row.MaxLv >= before, "MaxLv never falls from one grade to the next, or high weapons can't merge");
        before = std::max(before, row.MaxLv);
        // Affixes with weight 0 don't count: a grade with AffixNum 3 needs three rows with a
        // weight above 0.
        const auto isDrawn = [&](const WeaponAffixPoolData& affix) { return affix.RankID == row.WeaponGrade && affix.Weight > 0; };
        rows.Expect(row, row.AffixNum >= 0 && row.AffixNum <= std::ranges::count_if(t.m_WeaponAffixPoolData, isDrawn),
            "WeaponAffixPoolData has too few rows for it");
    }
    const TableFaults affixes(faults, "WeaponAffixPoolData", t.m_WeaponAffixPoolData);
    affixes.Each("values lie on the grid of 0.0001, the smaller one first", [](auto& r) {
        return r.MinValue <= r.MaxValue && IsOnGrid(r.MinValue) && IsOnGrid(r.MaxValue);
    });
    TableFaults(faults, "WeaponEffectData", t.m_WeaponEffectData).Each("no weapon reaches its level", [&](auto& r) {
        return r.TargetLV > 0 && r.TargetLV <= before;
    });
    const TableFaults costs(faults, "WeaponValueData", t.m_WeaponValueData);
    costs.Unique(&WeaponValueData::LV);
    // The top level needs no cost row: with a top of 100, levels 1 to 99 must be there.
    for (int level = 1; level < before; level++)
        costs.Expect(FindRow(t.m_WeaponValueData, &WeaponValueData::LV, level), "level " + std::to_string(level) + " is missing");
    costs.Each("further costs are pairs, each of another currency, and coins stand in CoinConsume", [](auto& r) {
        // A single entry may be 0, but a list of two or more may not contain it. Two empty lists
        // pass.
        return AreCurrencies(r.ConsumeType) && r.ConsumeType.size() == r.OtherConsume.size() &&
               (r.ConsumeType.size() < 2 || std::ranges::count(r.ConsumeType, 0) == 0);
    });
}

void CheckWeapons(const GameConfigurations& t, Faults& faults) {
    CheckGrades(t, faults);
    TableFaults(faults, "WeaponTypeData", t.m_WeaponTypeData).Each("a blow takes time, the rest is 0 or more", [](auto& r) {
        return r.AttAnimationTime > 0 && r.AttWaitTime >= 0 && r.DamageMultiplier >= 0 && r.AttRange > 0;
    });
    const TableFaults rows(faults, "WeaponItemData", t.m_WeaponItemData);
    rows.Unique(&WeaponItemData::ID);
    // Both fields must match to count as a double: the same type in another grade is fine.
    rows.Unique("another weapon has its type and grade, and the hand would show that one", &WeaponItemData::WeaponType,
        &WeaponItemData::WeaponGrade);
    rows.Each("WeaponTypeData has no row for its type", [&](auto& r) {
        return FindRow(t.m_WeaponTypeData, &WeaponTypeData::WeaponType, r.WeaponType);
    });
    rows.Each("WeaponGradeData has no row for its grade", [&](auto& r) { return GradeRow(t, r.WeaponGrade); });
    rows.Each("WeaponEffectData has no row for its effects", [&](auto& r) {
        return FindRow(t.m_WeaponEffectData, &WeaponEffectData::EffectID, r.EffectID);
    });
    rows.Each("a combo has at least one blow", [](auto& r) { return r.MaxComboNum > 0 && r.LastHitMultiplier >= 0; });
    rows.Each("SkillData has no row for its skill", [&](auto& r) {
        return r.SkillId.empty() || FindRow(t.m_SkillData, &SkillData::SkillID, r.SkillId);
    });
    rows.Each("there is no weapon of its type that three of it merge into", [&](auto& r) {
        // Myth is the end of the chain. Any other weapon needs one of its type exactly one grade
        // higher; a gap of two grades fails.
        return r.WeaponGrade == WeaponGradeType::Myth || std::ranges::any_of(t.m_WeaponItemData, [&](const WeaponItemData& next) {
            return next.WeaponType == r.WeaponType && int(next.WeaponGrade) == int(r.WeaponGrade) + 1;
        });
    });

    const TableFaults forge(faults, "WeaponForgeData", t.m_WeaponForgeData);
    forge.Counts(&WeaponForgeData::Rank, 1);
    // Ranks count from 1 in order, so back() is the highest rank.
    forge.Expect(!t.m_WeaponForgeData.empty() && t.m_WeaponForgeData.back().NeedLV >= 1'000'000,
        "the last rank must never fill up: a full last rank ends forging for good");
    forge.Each("costs are pairs, each of another currency", [](auto& r) {
        return r.ConsumeTypes.size() == r.ConsumeNums.size() && AreCurrencies(r.ConsumeTypes);
    });
    forge.Each("its chances make 1 together, as the player reads them", [](auto& r) {
        const float others = r.WeaponProbability0 + r.WeaponProbability1 + r.WeaponProbability2 + r.WeaponProbability3;
        // The ticket's chance is part of the sum: 0.5 and 0.2, 0.15, 0.1, 0.05 make 1. The
        // tolerance allows for rounding in float sums.
        return std::abs(r.TicketProbability + others - 1) < 1e-4f;
    });
    forge.Each("it gives scrolls from 1 on", [](auto& r) {
        // One or two numbers, each above 0; the empty test must stand before min.
        return !r.WeaponUpgradeTicketNum.empty() && r.WeaponUpgradeTicketNum.size() <= 2 && std::ranges::min(r.WeaponUpgradeTicketNum) > 0;
    });
}
