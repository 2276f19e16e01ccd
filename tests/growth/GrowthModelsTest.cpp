// The forge, upgrades, evolution, characters, studies and followers: what is paid for is given, and nothing else.
#include "engine/animation/Animation.h"
#include "engine/object/Template.h"
#include "game/core/Const.h"
#include "game/core/GameSupport.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/FriendItemModel.h"
#include "game/growth/FriendModel.h"
#include "game/growth/PASystem.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "tests/growth/GrowthTest.h"

using GrowthModelsTest = GrowthTest;

// ---- forge

TEST_F(GrowthModelsTest, TheForgeBeginsWithWhatIsWrittenAndStopsAtAFullRank) {
    // The loop goes through the first rank's whole room, so i is both the number of forges already
    // made and the index of the reward that may be written for it. An index without a row counts
    // as right whatever it gives.
    WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    ItemDisplayInfo reward;
    EXPECT_FALSE(forge.TryForge(reward));                // no stones
    Give(CurrencyType::WeaponStone, 1000);
    const int room = forge.MaxForgeExp();
    for (int i = 0; i < room; i++) {
        const InitialRewardData* written = Tables().TryGetInitialReward(Const::InitialRewardSourceForge, 0, i);
        ASSERT_TRUE(forge.TryForge(reward));
        EXPECT_TRUE(!written || reward.ItemID == written->RewardID);
    }
    // The rank has no room left, so a paid forge and one for an advert are both refused until
    // Upgrade has raised the rank.
    EXPECT_FALSE(forge.TryForge(reward) || forge.TryForgeAfterAdvertisement(reward));
    // A negative amount takes stones away. With none left Upgrade must leave the rank alone, and
    // it says so only through Rank, as it returns nothing.
    Give(CurrencyType::WeaponStone, -Money(CurrencyType::WeaponStone));
    forge.Upgrade();                                     // can't be paid
    EXPECT_EQ(forge.Rank(), 0);
    // Exactly the price is given, so a purse at zero afterwards shows that the upgrade was paid
    // once and in full. Any other sum would leave a rest or a refusal. The new rank also starts
    // its own count of forges from zero.
    Give(CurrencyType::WeaponStone, forge.UpgradeConsumeNums()[0]);
    forge.Upgrade();
    EXPECT_EQ(forge.Rank(), 1);
    EXPECT_EQ(forge.ForgeExp(), 0);
    EXPECT_EQ(Money(CurrencyType::WeaponStone), 0);
}

TEST_F(GrowthModelsTest, ARefusedForgePaysNothing) {
    WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    Give(CurrencyType::WeaponStone, 1000);
    DataContral::Player->SetEventNum("RewardCount_Forge", 500);              // chance decides by now
    // A reference into the live table: what is written here is what the forge reads on its next
    // try.
    WeaponForgeData& row = Tables().m_WeaponForgeData[0];
    row.WeaponProbability1 = row.WeaponProbability2 = row.WeaponProbability3 = 0;
    // The copy is taken after the three other grades were set to zero. Putting it back therefore
    // keeps them out of the draw, and each case below depends only on the fields it sets itself.
    const WeaponForgeData good = row;
    const std::string before = State();
    ItemDisplayInfo reward;
    const std::function<void()> breaks[]{
        // In turn: nothing at all can be drawn, a ticket is drawn but has no amount, a ticket has
        // the amount zero, and a weapon is drawn while there are no weapon types.
        [&] { row.TicketProbability = 0, row.WeaponProbability0 = 0; },
        [&] { row.TicketProbability = 1, row.WeaponProbability0 = 0, row.WeaponUpgradeTicketNum = {}; },
        [&] { row.TicketProbability = 1, row.WeaponProbability0 = 0, row.WeaponUpgradeTicketNum = {0}; },
        [&] {
            // This case has to stay last. The loop puts back only the forge row, and the cleared
            // weapon types would spoil any case after it.
            row.TicketProbability = 0, row.WeaponProbability0 = 1;
            Tables().m_WeaponTypeData.clear();
        }};
    for (const auto& breakTable : breaks) {
        breakTable();
        EXPECT_FALSE(forge.TryForge(reward));
        row = good;
        // The whole state is compared and not only the stones, so a count, a badge or an attribute
        // that moved during a refused forge would show as well.
        EXPECT_EQ(State(), before);
    }
}

TEST_F(GrowthModelsTest, FiveAdvertsAnHourAndTenForgesAtOnce) {
    WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    Tables().m_WeaponForgeData[0].NeedLV = 27;
    ItemDisplayInfo reward;
    for (int i = 0; i < Const::ForgeADLimit; i++) EXPECT_TRUE(forge.TryForgeAfterAdvertisement(reward));
    EXPECT_FALSE(forge.TryForgeAfterAdvertisement(reward));
    DataContral::SaveData();
    Restart();
    // An hour away, in seconds, brings the spent adverts back to the full limit.
    EvtDispatcher::Trigger(Events::OnOfflineBack, 3600.f);
    // The model is fetched anew after Restart, and the table row is set again below, so nothing
    // here leans on references or changes from before it.
    WeaponForgeModel& later = *DataContral::Weapon().Forge;
    EXPECT_EQ(later.AdvertisementRemainingCount(), Const::ForgeADLimit);

    Tables().m_WeaponForgeData[0].NeedLV = 27;
    DataContral::PlayerData().HasMultipleForge = true;
    // Stones for 17 forges come out as batches of 10, 5, 1 and 1: after 10 there are 7 left, which
    // pay for 5, and the last 2 go one by one. With none left the batch is refused.
    Give(CurrencyType::WeaponStone, float(later.ForgeConsume() * 17));
    std::vector<ItemDisplayInfo> rewards;
    for (const size_t expected : {10u, 5u, 1u, 1u}) {
        EXPECT_TRUE(later.TryForgeBatch(rewards));
        EXPECT_EQ(rewards.size(), expected);
    }
    EXPECT_FALSE(later.TryForgeBatch(rewards));
}

// ---- upgrades and evolution

TEST_F(GrowthModelsTest, LevelsBetweenTheWrittenOnes) {
    // Rows are written for levels 0, 2 and 6 only, so levels 1 and 3 have to be worked out from
    // the rows on either side.
    auto& rows = Tables().m_BaseUpgradeData;
    rows = {
        {1001, 0, 0, CurrencyType::Gold, 100},
        {1001, 2, 3, CurrencyType::Gold, 301},
        {1001, 6, 4.5f, CurrencyType::Diamond, 10, CurrencyType::Gold, 5}};
    BaseItemInfo record{{}, 0, 99};
    // A copy of the row, so the cap of 6 holds for this item alone and the table keeps its own.
    UpgradeItemData data = *FindRow(Tables().m_UpgradeItemData, &UpgradeItemData::ID, 1001);
    data.MaxLv.assign(1, 6);
    BaseItemModel item(DataContral::EvolveSystem(), data, record);
    EXPECT_EQ(item.LV(), 6);                             // a level above the cap comes down
    // Level 1 is halfway between its rows: 1.5 becomes 2 and 200.5 becomes 200, so a half goes to
    // the even number. Level 3 is a quarter of the way from 3 to 4.5 and keeps its fraction,
    // 3.375. It has no price, as the rows around it don't ask for the same currencies.
    struct { int level; float value; std::vector<int> types; std::vector<float> nums; } const expected[]{
        {0, 0, {0}, {100}}, {1, 2, {0}, {200}}, {2, 3, {0}, {301}}, {3, 3.375f, {}, {}}, {6, 4.5f, {1, 0}, {10, 5}}};
    for (const auto& each : expected) {
        // The item reads its level from this record, so writing here is enough. A value or price
        // remembered from an earlier level would fail the next lines.
        record.Lv = each.level;
        EXPECT_NEAR(item.Value(), each.value, 1e-5f) << each.level;
        EXPECT_EQ(item.ConsumeTypes(), each.types) << each.level;
        EXPECT_EQ(item.ConsumeNums(), each.nums) << each.level;
    }
}

TEST_F(GrowthModelsTest, EvolutionIsPaidOnceAndCountsForGood) {
    EvolveModel& evolve = DataContral::EvolveSystem();
    GiveAll(1e8f);
    // Money alone doesn't evolve: the upgrades of this rank have not been raised yet, so the call
    // must change nothing.
    evolve.Evolve();
    EXPECT_EQ(evolve.Rank(), 0);
    RaiseAll(evolve.AdvancedItemModels());
    ASSERT_TRUE(evolve.CanAdvanced());
    EXPECT_EQ(evolve.EvolutionProgress(), 1);
    // Rewards and price are copied before Evolve, because afterwards the model answers for the
    // next rank.
    const std::vector<AdvancedReward> rewards = evolve.AdvancedRewards();
    ASSERT_FALSE(rewards.empty());
    const float gold = Money(CurrencyType::Gold), price = evolve.AdvancedConsumeNums()[0];
    const float before = PASystem::Inst().GetAttribute(rewards[0].AttributeID);
    evolve.Evolve();
    // The second call comes while the next rank's upgrades are still low. It must be refused, or
    // the rank would be 2 and the price gone twice.
    evolve.Evolve();
    EXPECT_EQ(evolve.Rank(), 1);
    EXPECT_EQ(Money(CurrencyType::Gold), gold - price);
    EXPECT_EQ(evolve.LastEvolutionRewards(), rewards);
    EXPECT_NEAR(PASystem::Inst().GetAttribute(rewards[0].AttributeID), before + rewards[0].Value, 2e-4);
    while (!evolve.IsMaxRank()) {
        const int rank = evolve.Rank();
        RaiseAll(evolve.AdvancedItemModels());
        evolve.Evolve();
        // The assertion also ends the loop: a rank that fails to rise would otherwise keep it
        // running for ever. No more money is given here, so the first sum has to last through
        // every rank.
        ASSERT_EQ(evolve.Rank(), rank + 1);
    }
    EXPECT_FALSE(evolve.CanAdvanced());
}

TEST_F(GrowthModelsTest, ALevelOpensTheSeatOnceItHasRisen) {
    ExpItemModel& exp = DataContral::EXP();
    EventLog log;
    log.On<Events::OnWeaponUnlockChange>("seats");
    // A negative amount must not bring the level below zero.
    exp.AddExp(-5);
    EXPECT_EQ(exp.LV(), 0);
    // The largest amount must not overflow. It also doesn't raise the rank by itself: each rank
    // waits for its own call to Advanced.
    exp.AddExp(INT64_MAX);
    EXPECT_EQ(exp.Rank(), 0);
    while (exp.CanAdvanced()) exp.Advanced();
    // Each event carries the number of open seats before and after, so five of them lead from 1 to
    // 6 without a gap, and the loaded game below still has 6.
    EXPECT_EQ(log.Take(), "seats(1,2) seats(2,3) seats(3,4) seats(4,5) seats(5,6) ");
    EXPECT_TRUE(DataContral::Weapon().HasNewWeaponSlotTip());
    EXPECT_EQ(exp.Rank(), int(Tables().m_LVData.size()) - 1);
    EXPECT_EQ(exp.Progress(), 1);
    DataContral::SaveData();
    Restart();
    EXPECT_EQ(DataContral::Weapon().UnlockFightIndex(), 6);
}

// ---- characters

TEST_F(GrowthModelsTest, CardsUnlockAndRaiseCharacters) {
    SkinModel& skins = DataContral::Skin();
    const std::string before = State();
    // A batch is taken whole or not at all. The five cards for 1002 would be fine alone, but an
    // amount of zero or an unknown character beside them refuses everything.
    EXPECT_FALSE(skins.TryAddCards({{1002, 5}, {1003, 0}}));
    EXPECT_FALSE(skins.TryAddCards({{1002, 5}, {7, 1}}));
    EXPECT_FALSE(skins.TryUnlock(1002) || skins.TryAdvance(1002) || skins.TryLevelUp(1002) || skins.TryEquip(1002) || skins.TryEquip(1001));
    EXPECT_EQ(State(), before);
    // The count of cards is full now, and a single card more would overflow it, so it is refused
    // instead of wrapping round.
    EXPECT_TRUE(skins.TryAddCards(1002, INT32_MAX));
    EXPECT_FALSE(skins.CanAddCards(1002, 1));
    EXPECT_TRUE(skins.TryUnlock(1002));
    GiveAll(1e6f);
    SkinItemModel& skin = *skins.GetItem(1002);
    // At each star the level goes up to that star's cap, and then the next star opens. Only at the
    // last star must the advance fail, with the level at its cap.
    for (int star = 1; star <= SkinItemModel::MaxStar; star++) {
        EXPECT_EQ(skin.Star(), star);
        while (skins.TryLevelUp(1002)) {}
        EXPECT_EQ(skin.DisplayLevel(), skin.CurrentMaxLevel());
        EXPECT_EQ(skins.TryAdvance(1002), star < SkinItemModel::MaxStar);
    }
    // Its effects for everybody count although another one is worn.
    EXPECT_GT(PASystem::Inst().GetAttribute(10020), 0);
    DataContral::SaveData();
    Restart();
    EXPECT_EQ(DataContral::Skin().GetItem(1002)->DisplayLevel(), 50);
}

// ---- studies

TEST_F(GrowthModelsTest, AStudyRunsOnWhileAwayAndCountsOnceClaimed) {
    const auto badge = [] { return RedPointTree::Inst().GetRedPointCnt(RedPointNames::Study); };
    // Fetched at each call and not once, so that the lines after Restart speak to the loaded
    // model.
    const auto study = []() -> StudyModel& { return DataContral::Study(); };
    EXPECT_EQ(badge(), 0);
    Give(CurrencyType::Gold, 1e6f);
    // The badge lights when the next study can be paid for, and goes out while one is running.
    EXPECT_EQ(badge(), 1);
    study().StartStudy(1);
    EXPECT_EQ(badge(), 0);
    const float time = study().StudyingTime();
    DataContral::SaveData();
    Restart();
    EvtDispatcher::Trigger(Events::OnTimeChange);        // by one, also after a second load
    EXPECT_EQ(study().StudyingTime(), time - 1);
    // Only time - 1 is left, so being away for the full time overshoots by one. The rest must stop
    // at 0 and not go to -1. The study still counts as running until StudyFinish claims it.
    EvtDispatcher::Trigger(Events::OnOfflineBack, time);
    EXPECT_EQ(study().StudyingTime(), 0);
    EXPECT_TRUE(study().IsStudying());
    const float before = PASystem::Inst().GetAttribute(10010);
    study().StudyFinish();
    EXPECT_NEAR(PASystem::Inst().GetAttribute(10010), before + 0.01f, 2e-4);
    EXPECT_EQ(study().CurrentID(), 2);
    EXPECT_EQ(badge(), 1);
    while (study().CurrentItem()) study().StudyFinish();
    // The loop above finishes studies it never started, so StudyFinish doesn't ask whether one is
    // running; callers have to check that. After the last study the ID is -1.
    EXPECT_EQ(study().CurrentID(), -1);
    EXPECT_EQ(badge(), 0);
    // With nothing left both calls must do nothing, even for an ID that exists but is already
    // done.
    study().StudyFinish();
    study().StartStudy(3);
    EXPECT_FALSE(study().IsStudying());
}

// ---- followers

TEST_F(GrowthModelsTest, AFollowerIsDrawnFromAGradeThatHasOne) {
    FriendModel& friends = DataContral::Friend();
    // One weight for each grade. No follower has the fourth grade, so a weight there alone draws
    // nobody, and beside another weight it must not swallow the draw: 9 to 1 still gives one of
    // the third grade.
    std::vector<int> nobody{0, 0, 0, 9}, some{0, 0, 1, 9};
    EXPECT_EQ(friends.GetRandomSkinShard(nobody), nullptr);
    EXPECT_EQ(friends.GetRandomSkinShard(some, 1), &friends.GetItem(2));
    EXPECT_EQ(friends.GetRandomSkinShard(some, 3), &friends.GetItem(3));
    // Weights below one work too, and the half that lies on the empty grade doesn't lead to a draw
    // of nothing.
    EXPECT_EQ(friends.GetRandomSkinShard({0.5f, 0, 0, 0.5f}), &friends.GetItem(1));
    for (const auto& each : friends.ItemList())
        EXPECT_TRUE(Instantiate(*each->ModelTra()).Need<AnimationPlayer>().Current()) << each->Name();
}

TEST_F(GrowthModelsTest, FollowersSitOnOneSeatEach) {
    FriendModel& friends = DataContral::Friend();
    EventLog log;
    log.On<Events::OnCurrentFriendChange>("seat");
    friends.Equip(1);
    friends.Equip(2);                                    // no seat is free
    // The only seat changes hands directly: follower 1 leaves and 2 sits down in one event.
    friends.Replace(0, 2);
    friends.AddUnlockFightIndex();
    friends.Equip(2);                                    // sits already
    friends.Equip(3);
    friends.UnEquip(0);
    friends.UnEquip(0);
    // Each event names who sat there and who sits there now, with -1 for nobody. The refused
    // second Equip, the repeated one and the second UnEquip of an empty seat must leave no event.
    EXPECT_EQ(log.Take(), "seat(-1,1) seat(1,2) seat(-1,3) seat(2,-1) ");
    EXPECT_EQ(friends.GetItem(3).SeatIndex(), 1);
    EXPECT_EQ(friends.GetItem(2).SeatIndex(), -1);

    FriendItemModel& wick = friends.GetItem(1);
    const std::string path = std::string(RedPointNames::Friend) + "|0";
    // The 40 levels fill the first rank. The badge stays dark all the same, because it also asks
    // for the gold that advancing costs.
    for (int i = 0; i < 40; i++) wick.AddLV();
    EXPECT_TRUE(wick.CanAdvanced());
    EXPECT_EQ(RedPointTree::Inst().GetRedPointCnt(path), 0);
    Give(CurrencyType::Gold, wick.Consume());
    EXPECT_EQ(RedPointTree::Inst().GetRedPointCnt(path), 1);
    wick.Advanced();
    EXPECT_EQ(wick.LocalLV(), 0);
    EXPECT_EQ(wick.LocalMaxLV(), 60);
}
