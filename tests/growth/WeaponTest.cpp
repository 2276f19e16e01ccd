/*
 * Tries weapons from being granted to levelling, merging, seating and loading, mostly against the
 * real tables, with single rows broken to force a refusal. A test sets up weapons, acts through
 * the model, and then compares State for what the player has and an EventLog for what listeners
 * were told. IDs count up from 1 in the order of adding, so the expected lists name weapons by
 * that order. Open seats are set directly in the saved record instead of being earned through
 * levels.
 */
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "game/growth/WeaponMergeResult.h"
#include "tests/growth/GrowthTest.h"

class WeaponTest : public GrowthTest {
protected:
    // Bound once the base constructor has loaded the game. It belongs to that load, so a test that
    // calls Restart has to fetch the model again.
    WeaponModel& weapons = DataContral::Weapon();
    WeaponMergeResult result;
    static std::vector<int> Ids(const WeaponModel::Items& items) {
        std::vector<int> ids;
        for (const auto& item : items) ids.push_back(item->ID());
        return ids;
    }
};

TEST_F(WeaponTest, ALevelCostsWhatItsResetPaysBack) {
    const auto sword = AddWeapon(102);
    GiveAll(1e6f);
    // Taken after the money was given and before the first level, so three levels and a reset have
    // to lead back to exactly this text.
    const std::string before = State();
    for (int i = 0; i < 3; i++) {
        ASSERT_TRUE(sword->CanUp());
        sword->PayConsume();
        sword->AddLV();
    }
    EXPECT_LT(Money(CurrencyType::Gold), 1e6f);
    sword->ResetLevelAndRefund(true);
    EXPECT_EQ(State(), before);

    // Sets the level without paying. At the cap there is no price and no next value to show, so
    // NextValue repeats the present one.
    sword->SetLV(sword->MaxLv());
    EXPECT_TRUE(sword->IsMax() && !sword->CanUp() && sword->ConsumeTypes().empty());
    EXPECT_EQ(sword->NextValue(), sword->Value());
    EXPECT_EQ(sword->Progress(), 1);
}

TEST_F(WeaponTest, AMergeKeepsTheBestLevelAndSeatAndPaysTheOthersBack) {
    weapons.Info().UnlockFightIndex = 6;
    // IDs 1, 2 and 3. The second and third share the best level, so the seat decides which of them
    // is kept.
    const auto low = AddWeapon(101, 2), seated = AddWeapon(101, 4), high = AddWeapon(101, 4);
    weapons.Equip(3, seated->ID());
    // Added up before the merge, because the weapons are gone afterwards. The seated one is left
    // out: its levels live on in the result and are not paid back.
    const float refund = low->GetResetRefunds().Nums[0] + high->GetResetRefunds().Nums[0], gold = Money(CurrencyType::Gold);
    EventLog log;
    log.On<Events::OnCurrentWeaponChange>("seat")
        .On<Events::OnWeaponValueChange>("value")
        .On<Events::OnWeaponItemListChange>("list")
        .On<Events::OnWeaponMerged>("merged");
    ASSERT_TRUE(weapons.TryMergeWeapons({low, high, seated}, result));
    // Seat events give the old ID, the new ID and the seat: 2 leaves seat 3, then the new weapon 4
    // takes it. The list and merge events come last.
    EXPECT_EQ(log.Take(), "seat(2,-1,3) seat(-1,4,3) value(4) list merged ");
    EXPECT_EQ(result.Target->DataID(), 102);
    EXPECT_EQ(result.Target->LV(), 4);
    EXPECT_EQ(weapons.GetCurrentWeapon(3), result.Target.get());
    EXPECT_EQ(Money(CurrencyType::Gold), gold + refund);
    EXPECT_EQ(Ids(weapons.ItemList()), std::vector{4});
    EXPECT_EQ(AddWeapon(101)->ID(), 5);                  // ids never come back
}

// Whatever is wrong, it shows before the first weapon or coin is gone.
TEST_F(WeaponTest, AMergeThatCannotEndNeverBegins) {
    weapons.Info().UnlockFightIndex = 6;
    const auto a = AddWeapon(101, 3), b = AddWeapon(101), c = AddWeapon(101), dagger = AddWeapon(301);
    const auto other = AddWeapon(201), myth = AddWeapon(106), myth2 = AddWeapon(106), myth3 = AddWeapon(106);
    // One of the three sits, so a merge that gave up halfway would also show in the seats.
    weapons.Equip(0, b->ID());
    const std::string before = State();
    // Has the same record as a, but was never added to the list. Matching data must not be enough
    // to be used as material.
    const auto gone = std::make_shared<WeaponItemModel>();
    gone->Init(std::make_shared<WeaponItemInfo>(a->Info()));
    // In turn: too few, too many, a null, one weapon twice, another kind, one that isn't owned,
    // and a grade with nothing above it.
    const std::vector<WeaponModel::Items> wrong{
        {a, b}, {a, b, c, dagger}, {a, b, nullptr}, {a, b, b}, {a, b, dagger}, {a, b, gone}, {myth, myth2, myth3}};
    for (const auto& materials : wrong) EXPECT_FALSE(weapons.TryMergeWeapons(materials, result));

    const WeaponGradeData fine = *WeaponModel::FindGradeData(WeaponGradeType::Fine);
    // The model hands out its rows as const, so the cast is what lets a test break the live row.
    // The copy above puts it back after each case.
    WeaponGradeData& row = const_cast<WeaponGradeData&>(*WeaponModel::FindGradeData(WeaponGradeType::Fine));
    const std::function<void()> breaks[]{
        // In turn: a range whose end lies below its start, a cap of 2 under the level 3 that a
        // would bring along, 99 affixes, and a cap of zero.
        [&] { row.RandomK = {1.2f, 1.1f}; }, [&] { row.MaxLv = 2; }, [&] { row.AffixNum = 99; }, [&] { row.MaxLv = 0; }};
    std::vector<WeaponMergeResult> results;
    for (const auto& breakTable : breaks) {
        breakTable();
        EXPECT_FALSE(weapons.TryMergeWeapons({a, b, c}, result));
        EXPECT_FALSE(weapons.TryQuickMergeWeapons(results));
        row = fine;
        EXPECT_EQ(State(), before);
    }
    // The same three merge once the row is whole again, so the refusals above came from the row
    // and not from the weapons.
    EXPECT_TRUE(weapons.TryMergeWeapons({a, b, c}, result));
}

TEST_F(WeaponTest, QuickMergeSpendsTheLowestAndKeepsWhatSits) {
    for (const int level : {0, 3, 0, 5, 1, 0, 2, 0}) AddWeapon(301, level);  // 1 to 8
    for (const int level : {7, 2, 0, 1}) AddWeapon(101, level);              // 9 to 12
    weapons.Equip(0, 11);
    const auto groups = weapons.GetQuickMergeMaterialGroups();
    ASSERT_EQ(groups.size(), 3u);
    // Each group begins with the weapon that is kept and is filled with the lowest levels. Weapon
    // 4 has level 5 and takes 1 and 3; weapon 2 has level 3 and takes 6 and 8. Two are left over,
    // 5 and 7.
    EXPECT_EQ(Ids(groups[0]), (std::vector{4, 1, 3}));
    EXPECT_EQ(Ids(groups[1]), (std::vector{2, 6, 8}));
    // Weapon 11 leads at level 0 because it sits. It takes levels 1 and 2, and weapon 9 with level
    // 7 stays out of it.
    EXPECT_EQ(Ids(groups[2]), (std::vector{11, 12, 10}));
    std::vector<WeaponMergeResult> results;
    ASSERT_TRUE(weapons.HasQuickMergeWeapons() && weapons.TryQuickMergeWeapons(results));
    EXPECT_EQ(Ids(weapons.ItemList()), (std::vector{5, 7, 9, 13, 14, 15}));
    // The result takes over the seat of 11 and the best level of its group, which is the 2 of
    // weapon 10.
    EXPECT_EQ(weapons.GetCurrentWeapon(0)->LV(), 2);
    EXPECT_FALSE(weapons.HasQuickMergeWeapons() || weapons.TryQuickMergeWeapons(results));
}

TEST_F(WeaponTest, ABatchIsGrantedWholeOrNotAtAll) {
    const auto row = [&](int id) { return FindRow(Tables().m_WeaponItemData, &WeaponItemData::ID, id); };
    const std::string before = State();
    EventLog log;
    log.On<Events::OnWeaponItemListChange>("list").On<Events::OnGetOneEquip>("got").On<Events::OnWeaponAcquired>("weapon");
    // An empty batch succeeds, but gives nothing and sends no event, as the empty log below shows.
    EXPECT_TRUE(weapons.TryAddWeapons({}, true));
    EXPECT_FALSE(weapons.TryAddWeapons({row(101), nullptr}, true));
    WeaponAffixPoolData& affix = *std::ranges::find(Tables().m_WeaponAffixPoolData, WeaponGradeType::Rare, &WeaponAffixPoolData::RankID);
    const float min = std::exchange(affix.MinValue, 0.00005f);               // lies between two steps
    // Weapons that could be made stand before the one that fails, so giving them out one by one
    // would leave some behind.
    EXPECT_FALSE(weapons.TryAddWeapons({row(101), row(102), row(103)}, true));
    affix.MinValue = min;
    Tables().m_WeaponTypeData.erase(Tables().m_WeaponTypeData.begin());      // no more swords
    EXPECT_FALSE(weapons.TryAddWeapons({row(301), row(101)}, true));
    EXPECT_EQ(State(), before);
    EXPECT_EQ(log.Take(), "");
    EXPECT_TRUE(weapons.TryAddWeapons({row(301), row(302)}, true));
    // List and equipment events come once for the batch, the last one once for each weapon.
    EXPECT_EQ(log.Take(), "list got weapon weapon ");
}

TEST_F(WeaponTest, ADrawGivesOneWeaponOfTheDrawnGrade) {
    const size_t before = weapons.ItemList().size();
    // With no weight at all the draw gives -1. Index 0 is a valid draw that holds no weapon, so
    // the list doesn't grow.
    EXPECT_EQ(weapons.GetRandomWeapon({0, 0}), -1);
    EXPECT_EQ(weapons.GetRandomWeapon({5, 0}), 0);
    EXPECT_EQ(weapons.ItemList().size(), before);
    EventLog log;
    log.On<Events::OnWeaponItemListChange>("list").On<Events::OnGetOneEquip>("got").On<Events::OnWeaponAcquired>("new");
    EXPECT_EQ(weapons.GetRandomWeapon({0, 0, 0, 1}), 3);
    EXPECT_EQ(log.Take(), "list got new ");
    ASSERT_EQ(weapons.ItemList().size(), before + 1);
    // As index 0 means no weapon, grades begin at index 1, and the drawn 3 stands for grade 2.
    EXPECT_EQ(int(weapons.ItemList().back()->GradeType()), 2);
    EXPECT_TRUE(Instantiate(*weapons.ItemList().back()->ModelTra()).Need<ModelRenderer>().Data());
}

TEST_F(WeaponTest, AffixesAreRolledAnewEachTime) {
    // Sets keep different values only, so more than one entry for an attribute proves that it was
    // rolled again and not copied.
    std::map<int, std::set<float>> rolled;
    for (int i = 0; i < 100; i++) {
        const auto sword = AddWeapon(104);
        for (int affix = 0; affix < sword->AffixCount(); affix++) {
            const float value = sword->GetAffixValue(affix);
            EXPECT_GE(value, sword->GetAffixPoolData(affix)->MinValue);
            EXPECT_LE(value, sword->GetAffixPoolData(affix)->MaxValue);
            rolled[sword->GetAffixAttribute(affix)].insert(value);
        }
    }
    EXPECT_GT(rolled.size(), 1u);
    for (const auto& [attribute, values] : rolled) EXPECT_GT(values.size(), 1u) << attribute;
}

TEST_F(WeaponTest, TheBestLoadoutLeavesEqualsWhereTheySit) {
    weapons.Info().UnlockFightIndex = 3;
    const auto a = AddWeapon(101), b = AddWeapon(201), c = AddWeapon(301);   // all common, so equally strong
    weapons.Equip(0, c->ID());
    weapons.Equip(2, a->ID());
    // All three are equally strong, so c and a keep seats 0 and 2, and b fills the empty seat
    // between them.
    EXPECT_EQ(weapons.BuildBestWeaponLoadout(), (std::vector{c->ID(), b->ID(), a->ID()}));
    EXPECT_TRUE(weapons.TryEquipBestWeapons());
    EventLog log;
    log.On<Events::OnCurrentWeaponChange>("seat").On<Events::OnEquipChange>("equip").On<Events::OnAttributeConditionChanged>("type");
    EXPECT_FALSE(weapons.TryEquipBestWeapons());
    EXPECT_EQ(log.Take(), "");
    // Now b is the strongest and belongs in seat 0. It changes places with c, while a stays in
    // seat 2 and causes no event.
    b->SetLV(3);
    EXPECT_TRUE(weapons.TryEquipBestWeapons());          // b comes into the hand, c moves
    EXPECT_EQ(log.Take(), "seat(3,2,0) type equip(2,0) seat(2,3,1) equip(3,1) ");
    for (int seat = 0; seat < 3; seat++) EXPECT_EQ(weapons.GetCurrentWeapon(seat)->SeatIndex(), seat);
}

// What a save may hold after tables changed or a file was mended by hand.
TEST_F(WeaponTest, OddSavesLoad) {
    const auto sword = AddWeapon(101), dagger = AddWeapon(301);
    WeaponInfo& info = weapons.Info();
    // An ID that doesn't exist, then the same sword in two seats. Loading empties the first, keeps
    // the sword in the earlier of its seats and fills the list up to six.
    info.CurrentWeaponList = {99, sword->ID(), sword->ID()};
    // Lower than the highest ID in use, which is 2. The next weapon must still get 3, or it would
    // take the place of the dagger.
    info.WeaponCreatNum = 1;
    info.ItemDictionary[dagger->ID()]->Lv = -4;
    info.ForgeInfo = {{}, 99, -5, 7};
    DataContral::SaveData();
    Restart();
    WeaponModel& loaded = DataContral::Weapon();
    EXPECT_EQ(loaded.CurrentWeaponList(), (std::vector{-1, 1, -1, -1, -1, -1}));
    EXPECT_EQ(loaded.GetItem(2).LV(), 0);
    EXPECT_EQ(AddWeapon(101)->ID(), 3);
    Restart();                                           // the same, twice in one process: nobody listens twice
    EventLog log;
    log.On<Events::OnWeaponItemListChange>("list");
    AddWeapon(101);
    EXPECT_EQ(log.Take(), "list ");
}
