// What is bought is paid and given, or nothing happens at all.
#include "game/core/Const.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/WorldInfo.h"
#include "game/goals/BattlePassModel.h"
#include "game/growth/RewardBundle.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/shop/ShopBoxModel.h"
#include "game/shop/ShopDayRewardModel.h"
#include "game/shop/ShopItemModel.h"
#include "game/shop/ShopModel.h"
#include "game/shop/ShopTables.h"
#include "tests/growth/GrowthTest.h"

// Buys from the shop in each of its ways, with diamonds, keys, adverts or for free, and compares
// money, rewards and State before and after. Tests change Tables or the saved info and then call
// Rebuild or Reload, so that the models take the change up. SetDraws moves past the first draws,
// whose rewards are written down, to those that chance decides. `rewards` and `reward` take what a
// deal gave, for the checks after it.
class ShopTest : public GrowthTest {
protected:
    // Asked anew at each call, here and in the helpers below, since a Restart or Rebuild puts
    // other objects in place of those a kept reference would name.
    static ShopModel& Shop() { return DataContral::Shop(); }
    static ShopBoxModel& Silver() { return *Shop().WeaponBoxes()[0]; }
    static ShopBoxModel& Skins() { return *Shop().SkinBoxes()[0]; }
    static ShopInfo& Saved() { return DataContral::CurrentWorld().Info().ShopInfo; }
    // As after so many draws of any kind.
    static void SetDraws(int count) { DataContral::Player->SetEventNum("RewardCount_SilverBox", count); }
    // Changes made through Saved are written out first and so come back with the load. Reload(1)
    // opens the game at noon of the next day.
    void Reload(int days = 0) {
        DataContral::SaveData();
        Restart(Noon + days * 86400);
    }
    // As after a load with other tables.
    static void Rebuild() {
        // The world stays and just its shop is replaced, built from the saved info as it is in
        // memory. Init comes before LaterInit.
        WorldModel& world = DataContral::CurrentWorld();
        world.Shop = std::make_unique<ShopModel>();
        world.Shop->Init(Saved(), world);
        world.Shop->LaterInit();
    }

    ShopBoxModel::Displays rewards;
    ItemDisplayInfo reward;
};

TEST_F(ShopTest, ADrawIsPaidAndTheFirstOneIsWritten) {
    const int price = Silver().SingleConsume();
    // One diamond short, and then exactly enough: the limit is tested from both sides.
    Give(CurrencyType::Diamond, float(price - 1));
    const std::string before = State();
    EXPECT_FALSE(Silver().CanDrawSingle() || Silver().TryDrawSingle(rewards));
    EXPECT_EQ(State(), before);
    Give(CurrencyType::Diamond, 1);
    ASSERT_TRUE(Silver().TryDrawSingle(rewards));
    EXPECT_EQ(Money(CurrencyType::Diamond), 0);
    ASSERT_EQ(rewards.size(), 1u);
    EXPECT_EQ(rewards[0].ItemID, Tables().TryGetInitialReward(Const::InitialRewardSourceShopBox, Const::SilverWeaponBoxID, 0)->RewardID);
    EXPECT_EQ(DataContral::Weapon().ItemList().size(), 1u);
}

TEST_F(ShopTest, KeysOpenWeaponBoxesOneOrTenAtATime) {
    Give(CurrencyType::SilverKey, 11);
    // Five keys at once are refused although there are eleven, and skin boxes don't open with
    // keys.
    EXPECT_FALSE(Silver().TryDrawWithKey(5, rewards) || Skins().CanDrawWithKey(1));
    EXPECT_TRUE(Silver().TryDrawWithKey(10, rewards));
    EXPECT_EQ(rewards.size(), 10u);
    EXPECT_LT(std::ranges::count(rewards, rewards[0].ItemID, &ItemDisplayInfo::ItemID), 10) << "only the first one is written";
    // 11 - 10 leaves one key, and the refused draw must not take it.
    EXPECT_FALSE(Silver().TryDrawWithKey(10, rewards));
    EXPECT_EQ(Money(CurrencyType::SilverKey), 1);
}

// The game may be killed while the box still opens, and a task has counted the draw.
TEST_F(ShopTest, WhatFollowsFromADealIsSavedWithIt) {
    struct Task : Object { void Count() { DataContral::Player->AddEventNum("deals", 1); } } task;
    const std::array events{Events::OnShopBoxDrawCompleted, Events::OnWeaponForged, Events::OnBattlePassStateChanged};
    for (const Events deal : events) EvtDispatcher::AddListener(deal, Bind<&Task::Count>(&task));
    const auto counted = [] { return DataContral::Player->GetEventNum("deals", 0); };
    // Restarts without saving first, so a count survives if the deal itself saved it, listeners
    // included. Asking for more than 0 keeps the first check from passing on 0 == 0.
    const auto isKept = [&] {
        const int before = counted();
        Restart();
        return before > 0 && counted() == before;
    };
    Give(CurrencyType::SilverKey, 1);
    EXPECT_TRUE(Silver().TryDrawWithKey(1, rewards));
    EXPECT_TRUE(isKept());
    Give(CurrencyType::WeaponStone, 100);
    EXPECT_TRUE(DataContral::Weapon().Forge->TryForge(reward));
    EXPECT_TRUE(isKept());
    // Fetched after the restarts above, as they load the world anew.
    RewardTrack& pass = *DataContral::CurrentWorld().BattlePass;
    const int first = pass.Rewards().front().LV;
    RiseTo(first);
    EXPECT_TRUE(pass.TryClaimNormal(first, reward));
    EXPECT_TRUE(isKept());
}

TEST_F(ShopTest, TheCertainGradeComesInItsTurn) {
    // A Myth at the latest with the tenth draw. The count is part of the shop model, hence the
    // Rebuild.
    Tables().m_ShopWeaponBoxData[0].PityInfo = {10, int(WeaponGradeType::Myth)};
    Rebuild();
    SetDraws(100);
    const auto isMyth = [](const ItemDisplayInfo& each) {
        const WeaponItemData* row = FindRow(Tables().m_WeaponItemData, &WeaponItemData::ID, each.ItemID);
        // The type is checked before the row is read, since the ID of another kind of item need
        // not be in the weapon table.
        return each.ItemType == BaseItemType::Weapon && row->WeaponGrade == WeaponGradeType::Myth;
    };
    Give(CurrencyType::SilverKey, 100);
    for (int i = 0; i < 7; i++) EXPECT_TRUE(Silver().TryDrawWithKey(1, rewards) && !isMyth(rewards[0]));
    EXPECT_TRUE(Silver().TryDrawWithKey(10, rewards));
    // Seven draws went without a Myth, so the ten that follow are numbers 8 to 17. Number 10 is at
    // index 2, and the seven after it bring the count to 7 again.
    for (size_t i = 0; i < 10; i++) EXPECT_EQ(isMyth(rewards[i]), i == 2);
    EXPECT_EQ(Silver().PityCount(), 7);

    Saved().WeaponBoxPityCounts[1001] = 15;              // more than there can be
    Rebuild();
    // The saved 15 is brought down to 9, the highest count before the tenth draw.
    EXPECT_EQ(Silver().PityCount(), 9);
    Tables().m_ShopWeaponBoxData[0].PityInfo = {20, 4};  // another rule begins anew
    Rebuild();
    EXPECT_EQ(Silver().PityCount(), 0);
}

TEST_F(ShopTest, CardsOfOneCharacterAddUp) {
    Give(CurrencyType::Diamond, float(Skins().TenConsume()));
    // Ten cost as much as nine and a half, cut to a whole number: 25 each would give 237.
    EXPECT_EQ(Skins().TenConsume(), int(float(Skins().SingleConsume()) * 9.5f));
    // Sums over all characters, because ten draws may spread over several of them.
    const auto cards = [] {
        int sum = 0;
        for (const auto& skin : DataContral::Skin().GetItems()) sum += skin->CardCount();
        return sum;
    };
    const int before = cards();
    EXPECT_TRUE(Skins().TryDrawTen(rewards));
    EXPECT_EQ(cards(), before + 10 * Tables().m_ShopSkinBoxData[0].CardNum);
    EXPECT_EQ(Money(CurrencyType::Diamond), 0);
}

TEST_F(ShopTest, AdvertsComeBackAfterAnHour) {
    for (int i = 0; i < Silver().AdvertisementLimit(); i++) EXPECT_TRUE(Silver().TryDrawAfterAdvertisement(rewards));
    EXPECT_FALSE(Silver().TryDrawAfterAdvertisement(rewards));
    EXPECT_EQ(Silver().AdvertisementRefreshRemainingSeconds(), Const::ShopBoxADRefreshTime);
    // An update that allows fewer must not leave the box without a countdown.
    DataContral::Player->SetEventTime(Const::Key_SilverWeaponBoxADRefreshTime, 0);
    Tables().m_ShopWeaponBoxData[0].FreeADNum = 1;
    // The used adverts come down to the new limit of 1. With the stored time at 0, a new countdown
    // has to begin here, or the hour offline below would change nothing.
    Rebuild();
    EXPECT_EQ(Silver().AdvertisementUsedCount(), 1);
    EXPECT_FALSE(Silver().CanDrawAdvertisement());
    EvtDispatcher::Trigger(Events::OnOfflineBack, 3600.f);
    EXPECT_TRUE(Silver().CanDrawAdvertisement());
}

TEST_F(ShopTest, ARefusedRewardCostsNothing) {
    SetDraws(100);
    // There is money enough, so the refusal comes from the emptied table, and the price must not
    // be lost with it.
    GiveAll(10000);
    Tables().m_WeaponTypeData.clear();
    EXPECT_FALSE(Silver().TryDrawTen(rewards));          // some counters come into being when they are first asked
    const std::string before = State();
    EXPECT_FALSE(Silver().TryDrawTen(rewards));
    EXPECT_EQ(State(), before);
}

TEST_F(ShopTest, OffersOfADay) {
    // Writes the offers as one line with a minus behind each sold one, such as "12- 7 ", so that
    // two states can be compared at a glance.
    const auto offers = [] {
        std::string all;
        for (const auto& item : Shop().DayReward->Items()) all += std::to_string(item->DataID()) + (item->IsSold() ? "- " : " ");
        return all;
    };
    GiveAll(1000);
    for (const auto& item : Shop().DayReward->Items()) {
        const float diamonds = Money(CurrencyType::Diamond);
        const bool isDiamonds = item->RewardType() == BaseItemType::Currency && item->RewardID() == int(CurrencyType::Diamond);
        // An offer is had in one of three ways, and || stops at the one that works. Once it is
        // sold, all three have to refuse.
        EXPECT_TRUE(item->TryBuy(reward) || item->TryClaimFree(reward) || item->TryClaimAfterAdvertisement(reward));
        EXPECT_FALSE(item->TryBuy(reward) || item->TryClaimFree(reward) || item->TryClaimAfterAdvertisement(reward));
        const float price = item->BuyType() == ShopBuyType::Diamond ? item->BuyConsume() : 0;
        // An offer may cost diamonds, give them, or neither: from 1000, one that costs 50 and
        // gives something else leaves 950.
        EXPECT_EQ(Money(CurrencyType::Diamond), diamonds - price + float(isDiamonds ? item->GetRewardAmount() : 0));
    }
    const std::string sold = offers();
    Reload();
    EXPECT_EQ(offers(), sold);
    EXPECT_TRUE(Shop().DayReward->TryRefreshAfterAdvertisement() && Shop().DayReward->TryRefreshAfterAdvertisement());
    EXPECT_FALSE(Shop().DayReward->TryRefreshAfterAdvertisement());
    EXPECT_EQ(offers().find('-'), std::string::npos);
    // The clock stands at noon, and the offers change at midnight.
    EXPECT_EQ(Shop().DayReward->GetRemainingRefreshHours(), 12);

    // Two slots more than the shop has, and one whose row doesn't exist. The load has to come back
    // to six and put a fresh offer in the first.
    Saved().DayRewardSlots.resize(8);
    Saved().DayRewardSlots[0] = {{}, 777, 1, true};      // its row is gone
    Reload();
    EXPECT_EQ(Shop().DayReward->Items().size(), 6u);
    EXPECT_FALSE(Shop().DayReward->Items()[0]->IsSold());
    Reload(1);
    EXPECT_EQ(Shop().DayReward->RefreshADUsedCount(), 0);
}

TEST_F(ShopTest, OffersPayAtEveryLevel) {
    for (const ShopDayRewardData& row : Tables().m_ShopDayRewardData)
        if (ShopNumType(row.NumType) == ShopNumType::CurrencyBaseValue)
            for (const LVData& level : Tables().m_LVData) {
                // CustomValue is an index into this list, so the order has to follow the numbers
                // of the columns.
                const int values[]{level.Currency0, level.Currency1, level.Currency2, level.Currency3, level.Currency4, level.Currency5,
                    level.Currency6, level.Currency7, level.Currency8};
                // Below 1 nothing whole would be paid: 0.5 times 1 fails here, 0.5 times 2 is just
                // enough.
                EXPECT_GE(row.Num * float(values[row.CustomValue]), 1) << row.Id << " at level " << level.LV;
            }
}

TEST_F(ShopTest, FreeDiamondsInFourSteps) {
    // The advert steps open after the free one was claimed; that one and three adverts make 200
    // diamonds in all.
    EXPECT_FALSE(Shop().TryClaimFreeDiamondAfterAdvertisement(reward));
    EXPECT_TRUE(Shop().TryClaimFreeDiamond(reward));
    EXPECT_FALSE(Shop().TryClaimFreeDiamond(reward));
    for (int i = 0; i < 3; i++) EXPECT_TRUE(Shop().TryClaimFreeDiamondAfterAdvertisement(reward));
    EXPECT_FALSE(Shop().TryClaimFreeDiamondAfterAdvertisement(reward));
    EXPECT_EQ(Money(CurrencyType::Diamond), 200);
    Reload(1);
    EXPECT_TRUE(Shop().CanClaimFreeDiamond());
}

TEST_F(ShopTest, BrokenTablesStopTheLoad) {
    // A copy, and each case breaks another copy of it, so that one broken rule stands alone.
    const GameConfigurations good = Tables();
    // Among them are a row that is there twice, an amount with a fraction, and a seat that no
    // offer is left for.
    const std::function<void(GameConfigurations&)> cases[]{
        [](auto& t) { t.m_ShopWeaponBoxData.push_back(t.m_ShopWeaponBoxData[0]); },
        [](auto& t) { t.m_ShopWeaponBoxData[0].OtherValue = {3, 2}; },
        [](auto& t) { t.m_ShopSkinBoxData[0].PityInfo = {5, 9}; },
        [](auto& t) { t.m_ShopDayRewardData[5].Num = 2.5f; },
        [](auto& t) { std::erase_if(t.m_ShopDayRewardData, [](auto& row) { return row.SeatID == 3; }); }};
    for (const auto& breakTable : cases) {
        GameConfigurations tables = good;
        breakTable(tables);
        EXPECT_THROW(CheckShopTables(tables), InvalidOperation);
    }
    // The unbroken tables pass, which shows that the refusals above come from the changes.
    EXPECT_NO_THROW(CheckShopTables(good));
}
