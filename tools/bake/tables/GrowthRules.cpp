/*
 * Checks what makes a player stronger: attributes, upgrades, levels, skins, studies and friends,
 * and the prices of it all. CheckGrowth runs the checks one after the other; they share nothing
 * but the tables, which they read, and `faults`, which they add to. Much of the work is following
 * ids from one table into another, so that a row can't name an attribute, upgrade or friend that
 * has no row. Where a broken row would make a later step meaningless, that step skips it, because
 * an earlier rule has already reported it.
 */
#include "tools/bake/tables/Rules.h"

#include "game/core/Const.h"

#include <array>
#include <set>

// First the attribute table itself, then the tables that name attributes. The faults of the second
// part are told at the row that names the unknown id, not at AttributeTypeData.
static void CheckAttributes(const GameConfigurations& t, Faults& faults) {
    const TableFaults rows(faults, "AttributeTypeData", t.m_AttributeTypeData);
    rows.Unique(&AttributeTypeData::ID);
    for (const int id : {1001, 1002, 1003, 1004, 1005, 20010, 20020, 20030, 20040, 20050, 20060, 20080, 20090, 20100, 20110})
        rows.Expect(FindRow(t.m_AttributeTypeData, &AttributeTypeData::ID, id), "attribute " + std::to_string(id) + " is missing");
    for (const int id : {1002, 1003, 1004}) {
        const AttributeTypeData* row = FindRow(t.m_AttributeTypeData, &AttributeTypeData::ID, id);
        // A missing row was reported by the loop above, so there is nothing to test here.
        if (row) rows.Expect(*row, row->BaseValue > 0, "a new player has nothing else of it");
    }
    // Only ids from 10000 to 10050 are held to this; all others pass at once.
    rows.Each("a percentage partner starts at 0", [](auto& r) { return r.ID < 10000 || r.ID > 10050 || r.BaseValue == 0; });

    const auto isKnown = [&](int id) { return FindRow(t.m_AttributeTypeData, &AttributeTypeData::ID, id) != nullptr; };
    const std::string rule = "its attribute is in no row of AttributeTypeData";
    TableFaults(faults, "WeaponAffixPoolData", t.m_WeaponAffixPoolData).Each(rule, [&](auto& r) { return isKnown(r.AttributeList); });
    TableFaults(faults, "WeaponEffectData", t.m_WeaponEffectData).Each(rule, [&](auto& r) { return isKnown(r.Attribute); });
    TableFaults(faults, "UpgradeItemData", t.m_UpgradeItemData).Each(rule, [&](auto& r) { return isKnown(r.Attribute); });
    TableFaults(faults, "SkinEffectData", t.m_SkinEffectData).Each(rule, [&](auto& r) { return isKnown(r.Attribute); });
    TableFaults(faults, "SkinItemData", t.m_SkinItemData).Each(rule, [&](auto& r) { return isKnown(r.AttributeID); });
    TableFaults(faults, "BuffData", t.m_BuffData).Each(rule, [&](auto& r) { return isKnown(r.AttributeID); });
    // all_of accepts an empty list. For studies, CheckStudyAndFriends demands one or two
    // attributes, so an empty list is caught there.
    TableFaults(faults, "StudyItemData", t.m_StudyItemData).Each(rule, [&](auto& r) { return std::ranges::all_of(r.Attribute, isKnown); });
    TableFaults(faults, "FriendEffectData", t.m_FriendEffectData).Each(rule, [&](auto& r) {
        return std::ranges::all_of(r.AttributeList, isKnown);
    });
    TableFaults(faults, "AdvancedData", t.m_AdvancedData).Each("values are an attribute and what it gains, or empty", [&](auto& r) {
        // [1001, 0.5] passes if attribute 1001 has a row, and so does an empty value; [1001] alone
        // fails. The id is stored as a float and cut to an int for the search.
        return std::ranges::all_of(std::array{r.Value1, r.Value2, r.Value3}, [&](const std::vector<float>& value) {
            return value.empty() || (value.size() == 2 && isKnown(int(value[0])));
        });
    });
}

// Costs are tested one by one: a currency named twice would pass with too little money.
static bool NamesNoCurrencyTwice(std::initializer_list<std::pair<CurrencyType, float>> costs) {
    std::set<CurrencyType> named;
    // Costs of 0 are left out, so an unused slot may repeat a currency. 100 gold and 50 gold in
    // two slots fail: a purse of 120 covers either one, but not the 150 together.
    for (const auto& [type, amount] : costs) if (amount > 0 && !named.insert(type).second) return false;
    return true;
}

// Checks each upgrade alone, then its place among the others, then its levels in BaseUpgradeData,
// which it finds by DataID and not by its own ID.
static void CheckUpgrades(const GameConfigurations& t, Faults& faults) {
    const TableFaults rows(faults, "UpgradeItemData", t.m_UpgradeItemData);
    rows.Unique(&UpgradeItemData::ID);
    for (const int id : {1001, 1002, 1003})
        rows.Expect(FindRow(t.m_UpgradeItemData, &UpgradeItemData::ID, id), "upgrade " + std::to_string(id) + " is missing");
    rows.Each("ids are 1000 to 1999 or 2000 to 2099", [](auto& r) {
        return Const::IsBasicUpgradeItemID(r.ID) || Const::IsAdvancedUpgradeItemID(r.ID);
    });
    rows.Each("basic upgrades have one cap, the others one for each stage", [&](auto& r) {
        // AdvancedData has one row for each stage, so its size is the number of caps. A new stage
        // therefore needs a further cap in every advanced upgrade. Caps may stay equal from one
        // stage to the next, but not fall.
        const size_t caps = Const::IsBasicUpgradeItemID(r.ID) ? 1 : t.m_AdvancedData.size();
        return r.MaxLv.size() == caps && std::ranges::is_sorted(r.MaxLv) && r.MaxLv.back() > 0;
    });
    rows.Each("UnlockConditions is [0] or [upgrade, level]", [&](auto& r) {
        // [0] stands for no condition. With [1001, 10], upgrade 1001 must have a row; the level
        // isn't tested here.
        return r.UnlockConditions == std::vector{0} ||
               (r.UnlockConditions.size() == 2 && FindRow(t.m_UpgradeItemData, &UpgradeItemData::ID, r.UnlockConditions[0]));
    });
    // Saves match upgrades by position: new ones get the highest id of their family.
    for (size_t i = 1; i < t.m_UpgradeItemData.size(); i++)
        rows.Expect(t.m_UpgradeItemData[i], t.m_UpgradeItemData[i - 1].ID < t.m_UpgradeItemData[i].ID,
            "ids rise; a new one comes last in its family");

    // The key is family and attribute together: a basic and an advanced upgrade may raise the same
    // attribute, two basic ones may not. The later row gets the fault.
    std::set<std::pair<bool, int>> raised;
    for (const UpgradeItemData& item : t.m_UpgradeItemData) {
        rows.Expect(item, raised.insert({Const::IsBasicUpgradeItemID(item.ID), item.Attribute}).second,
            "another upgrade of its family raises the same attribute");
        // The map sorts the rows by level, so the walk below goes upwards whatever their order in
        // the table. If a level is there twice, the later row replaces the earlier.
        std::map<int, const BaseUpgradeData*> anchors;
        for (const BaseUpgradeData& level : t.m_BaseUpgradeData) if (level.ID == item.DataID) anchors[level.LV] = &level;
        // The lines below take the last cap, and an empty list has none.
        if (item.MaxLv.empty()) continue;
        // Levels in between may be missing: with a top of 50, rows for 0, 10 and 50 are enough,
        // but 0 and 10 are not.
        rows.Expect(item, anchors.contains(0) && anchors.contains(item.MaxLv.back()),
            "BaseUpgradeData needs its level 0 and its top level, or the levels are free");
        const BaseUpgradeData* before = nullptr;
        for (const auto& [level, row] : anchors) {
            // Each row is compared with the one below it, so a single main currency must run
            // through all of them. With gold at 0 and 10 and diamonds at 50, the fault names level
            // 50.
            rows.Expect(item, !before || before->MainConsumeType == row->MainConsumeType,
                "its levels are free around " + std::to_string(level) + ", where the currency changes");
            before = row;
        }
    }
    TableFaults(faults, "BaseUpgradeData", t.m_BaseUpgradeData).Each("a cost names a currency twice", [](auto& r) {
        return NamesNoCurrencyTwice({{r.MainConsumeType, r.MainConsume}, {r.ConsumeType1, r.Consume1}, {r.ConsumeType2, r.Consume2}});
    });
    const TableFaults ranks(faults, "AdvancedData", t.m_AdvancedData);
    // Together with the size below, this fixes the ranks as 0 to 4.
    ranks.Counts(&AdvancedData::Rank, 0);
    ranks.Expect(t.m_AdvancedData.size() == 5, "there are 5 stages");
    ranks.Each("a cost names a currency twice", [](auto& r) {
        return NamesNoCurrencyTwice({{r.ConsumeType1, r.Consume1}, {r.ConsumeType2, r.Consume2}, {r.ConsumeType3, r.Consume3}});
    });
}

static void CheckLevels(const GameConfigurations& t, Faults& faults) {
    const TableFaults rows(faults, "LVData", t.m_LVData);
    rows.Counts(&LVData::LV, 1);
    // Levels count from 1, so the number of rows is the top level. If the last entry were 30, the
    // seat would open at 31 and the table would need 31 rows.
    rows.Expect(int(t.m_LVData.size()) > Const::WeaponUnlockLV.back(),
        "the last weapon seat opens at level " + std::to_string(Const::WeaponUnlockLV.back() + 1));
    int64_t sum = 0;
    // The builtin adds into `sum` and returns true if the result doesn't fit in 64 bits. It runs
    // only for experience above 0, so a wrong row doesn't change the sum.
    for (const LVData& row : t.m_LVData)
        rows.Expect(row, row.MaxExp > 0 && !__builtin_add_overflow(sum, row.MaxExp, &sum), "experience is above 0, and all of it a number");
    rows.Each("ADWeights has 5 entries, or is 0", [](auto& r) { return r.ADWeights.size() == 5 || r.ADWeights == std::vector{0}; });
    TableFaults(faults, "LVRewardData", t.m_LVRewardData).Each("it pays something at a level that there is", [&](auto& r) {
        return r.RewardNum > 0 && r.LV <= int(t.m_LVData.size());
    });
}

// Checks the skins first, then for each skin the value and effect rows that belong to it. Rows
// that several skins share are tested against the top level of each.
static void CheckSkins(const GameConfigurations& t, Faults& faults) {
    const TableFaults rows(faults, "SkinItemData", t.m_SkinItemData);
    rows.Unique(&SkinItemData::ID);
    rows.Expect(FindRow(t.m_SkinItemData, &SkinItemData::ID, 1001), "character 1001 is missing");
    rows.Each("StarNeedCards has 5 numbers above 0", [](auto& r) {
        return r.StarNeedCards.size() == 5 && std::ranges::min(r.StarNeedCards) > 0;
    });
    rows.Each("MaxLvList has 6 rising numbers, the first 0", [](auto& r) {
        // Finds the first neighbours where the left is not smaller, so equal numbers fail as well:
        // 0, 10, 10 doesn't rise.
        const bool rises = std::ranges::adjacent_find(r.MaxLvList, std::greater_equal<>()) == r.MaxLvList.end();
        return r.MaxLvList.size() == 6 && r.MaxLvList[0] == 0 && rises;
    });
    const TableFaults values(faults, "SkinValueData", t.m_SkinValueData);
    const TableFaults effects(faults, "SkinEffectData", t.m_SkinEffectData);
    for (const SkinItemData& skin : t.m_SkinItemData) {
        // Without six entries the last one is no dependable top level, and the rule above has
        // already named the skin.
        if (skin.MaxLvList.size() != 6) continue;
        const int top = skin.MaxLvList.back();
        std::set<int> levels;
        for (const SkinValueData& value : t.m_SkinValueData) {
            if (value.ID != skin.ValueDataID) continue;
            // The insert comes last on purpose: only rows that pass the other tests enter
            // `levels`, so a row out of reach or for nothing can't satisfy the rule after the
            // loop.
            values.Expect(value, value.LV >= 1 && value.LV <= top && value.Consume > 0 && levels.insert(value.LV).second,
                "a level twice, out of reach or for nothing");
        }
        rows.Expect(skin, levels.contains(1) && levels.contains(top), "SkinValueData needs level 1 and the top level");
        // Effects of other skins pass by the first condition; the range counts only for those that
        // this skin refers to.
        for (const SkinEffectData& effect : t.m_SkinEffectData)
            effects.Expect(effect, effect.EffectID != skin.EffectID || (effect.TargetLV >= 1 && effect.TargetLV <= top),
                "no level reaches it");
    }
}

static void CheckStudyAndFriends(const GameConfigurations& t, Faults& faults) {
    const TableFaults study(faults, "StudyItemData", t.m_StudyItemData);
    study.Counts(&StudyItemData::ID, 1);
    study.Each("one or two attributes, each with a value; two of them have a SpecialLV", [](auto& r) {
        const size_t count = r.Attribute.size();
        // The last comparison works both ways: one attribute must have SpecialLV 0, two must have
        // another value.
        return (count == 1 || count == 2) && r.AttributeValue.size() == count && (r.SpecialLV != 0) == (count == 2);
    });
    study.Each("it takes time and costs something", [](auto& r) { return r.Time > 0 && r.Consume > 0; });

    const TableFaults friends(faults, "FriendItemData", t.m_FriendItemData);
    friends.Unique(&FriendItemData::ID);
    friends.Each("grades are 0 to 3", [](auto& r) { return r.Rank >= 0 && r.Rank <= 3; });
    friends.Each("FriendValueData needs a row for each level", [&](auto& r) {
        // Only the number of rows is compared: a friend with 5 entries in EXP needs at least 5
        // rows.
        return !r.EXP.empty() && size_t(std::ranges::count(t.m_FriendValueData, r.ID, &FriendValueData::FriendID)) >= r.EXP.size();
    });
    TableFaults(faults, "FriendEffectData", t.m_FriendEffectData).Each("it belongs to nobody, or its lists differ in length", [&](auto& r) {
        return FindRow(t.m_FriendItemData, &FriendItemData::ID, r.FriendID) && r.AttributeList.size() == r.ValueList.size();
    });
}

// `whose`: what the levels belong to, which get dearer one by one.
template <class Row, class Whose, class Price>
static void CheckPricesOf(Faults& faults, std::string_view table, const std::vector<Row>& rows, Whose whose, Price price) {
    const TableFaults prices(faults, table, rows);
    // Only neighbouring rows are compared, and a new owner starts afresh. The rows of one owner
    // must therefore stand together and in order of level for a falling price to be found. Equal
    // prices pass.
    const Row* before = nullptr;
    for (const Row& row : rows) {
        prices.Expect(row, price(row) <= 4'000'000, "a price is 4 000 000 at most, or a full purse could not tell it exactly");
        prices.Expect(row, !before || whose(*before) != whose(row) || price(*before) <= price(row), "its price falls with the level");
        before = &row;
    }
}

static void CheckPrices(const GameConfigurations& t, Faults& faults) {
    // Gives every row the same owner, so the whole table is one ladder of prices. With `id`, each
    // ID has its own ladder.
    const auto all = [](auto&) { return 0; };
    const auto id = [](auto& r) { return r.ID; };
    const auto consume = [](auto& r) { return r.Consume; };
    CheckPricesOf(faults, "BaseUpgradeData", t.m_BaseUpgradeData, id, [](auto& r) { return r.MainConsume; });
    CheckPricesOf(faults, "WeaponValueData", t.m_WeaponValueData, all, [](auto& r) { return r.CoinConsume; });
    CheckPricesOf(faults, "AdvancedData", t.m_AdvancedData, all, [](auto& r) { return r.Consume1; });
    CheckPricesOf(faults, "SkinValueData", t.m_SkinValueData, id, consume);
    CheckPricesOf(faults, "FriendValueData", t.m_FriendValueData, [](auto& r) { return r.FriendID; }, consume);
    // Study ids count from 1, so each row has an owner of its own and only the highest price
    // matters here.
    CheckPricesOf(faults, "StudyItemData", t.m_StudyItemData, id, consume);
}

void CheckGrowth(const GameConfigurations& tables, Faults& faults) {
    // A new check of this file runs only if it is added here. The order decides just the order in
    // which faults are added.
    for (const auto check : {CheckAttributes, CheckUpgrades, CheckLevels, CheckSkins, CheckStudyAndFriends, CheckPrices})
        check(tables, faults);
}
