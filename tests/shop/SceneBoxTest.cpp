// A treasure box on its way from its spot to what is in it.
#include "game/core/models/PlayerModel.h"
#include "game/core/save/WorldInfo.h"
#include "game/shop/SceneBoxModel.h"
#include "game/shop/SceneBoxRefreshModel.h"
#include "tests/growth/GrowthTest.h"

// Follows treasure boxes from the spot where they appear, through a slot where they cool, to the
// claimed reward. Boxes and Spot ask DataContral anew at each call, so they also fit after a
// Restart. Pass stands for time away from the game, and Saved reaches into the save data to make
// it look like that of other tables. Store leaves the slot it got in `slot`, for the claims that
// follow.
class SceneBoxTest : public GrowthTest {
protected:
    static SceneBoxModel& Boxes() { return DataContral::SceneBox(); }
    static SceneBoxRefreshModel& Spot(int id = 1) { return Boxes().GetRefreshModel(id); }
    static SceneBoxInfo& Saved() { return DataContral::CurrentWorld().Info().SceneBoxInfo; }
    // The number is set before the event goes out, so that whoever listens already finds it.
    static void BuildShop() {
        DataContral::Player->SetEventNum("Unlcok_BoxShop", -1);
        EvtDispatcher::Trigger(Events::OnBuildUnlock, 0);
    }
    bool Store(int box) { return Boxes().TryStoreItem(Boxes().CreateSceneItem(box), slot); }
    static void Pass(float seconds) { EvtDispatcher::Trigger(Events::OnOfflineBack, seconds); }

    int slot = -1;
    SceneBoxModel::Displays rewards;
};

TEST_F(SceneBoxTest, FromItsSpotToItsReward) {
    EXPECT_FALSE(Spot().CanSpawn());
    BuildShop();
    const int kind = Spot().GetCurrentBoxDataID();
    ASSERT_GT(kind, 0);
    // The box is made before OnCollected, while `kind` is still what the spot offers, and the same
    // object is stored further down.
    const auto box = Boxes().CreateSceneItem(kind);
    Spot().OnCollected();
    EXPECT_FALSE(Spot().CanSpawn());
    EXPECT_THROW(Spot().OnCollected(), InvalidOperation);
    EXPECT_TRUE(Boxes().TryStoreItem(box, slot));
    EXPECT_FALSE(Boxes().TryStoreItem(box, slot) || Store(1));               // there already; and the slots are full
    EXPECT_FALSE(Boxes().TryClaimSlot(0, rewards));
    Restart();
    EXPECT_EQ(Boxes().GetSlotState(0), SceneBoxSlotState::Cooling);
    // Nearly 28 hours, enough for the box to cool and for the spot to have a new one.
    Pass(100000);
    EXPECT_TRUE(Spot().CanSpawn());
    EXPECT_TRUE(Boxes().TryClaimSlot(0, rewards));
    EXPECT_EQ(rewards[0].ItemID, Tables().TryGetInitialReward(2, 0, 0)->RewardID);
    Restart();
    EXPECT_EQ(Boxes().GetSlotState(0), SceneBoxSlotState::Empty);
    EXPECT_EQ(DataContral::Weapon().ItemList().size(), 1u);
}

TEST_F(SceneBoxTest, AnAdvertOpensASlotOrABoxThatStillCools) {
    // Counts from 1 because one slot is open from the start; after the last one there is nothing
    // left to unlock.
    for (int i = 1; i < SceneBoxModel::SlotCount; i++) EXPECT_TRUE(Boxes().TryUnlockNextSlot());
    EXPECT_FALSE(Boxes().TryUnlockNextSlot());
    DataContral::Player->SetEventNum("RewardCount_SceneBox", 100);           // chance decides by now
    EXPECT_TRUE(Store(6));
    const float stones = Money(CurrencyType::WeaponStone), scrolls = Money(CurrencyType::WeaponUpgradeTicket);
    EXPECT_TRUE(Boxes().TryQuickClaimSlot(slot, rewards));
    // Adds up what really arrived and takes off what the rewards say. With 30 stones and one
    // weapon that is 31 - 30 - 1 = 0. All weapons count as new, so there must be none before the
    // claim.
    int given = int(Money(CurrencyType::WeaponStone) - stones + Money(CurrencyType::WeaponUpgradeTicket) - scrolls)
        + int(DataContral::Weapon().ItemList().size());
    for (const ItemDisplayInfo& each : rewards) given -= std::stoi(each.AmountText);
    EXPECT_EQ(given, 0);
    EXPECT_FALSE(Boxes().TryQuickClaimSlot(slot, rewards));
}

TEST_F(SceneBoxTest, AFailingScreenStopsNoReward) {
    Store(1);
    Pass(100000);
    // The listener throws while the claim is under way. The claim still has to succeed, and the
    // restart shows that the emptied slot was saved.
    Boxes().SlotsChanged.Add(Callback<>([] { throw InvalidOperation("no icon"); }));
    EXPECT_TRUE(Boxes().TryClaimSlot(0, rewards));
    Restart();
    EXPECT_EQ(Boxes().GetSlotState(0), SceneBoxSlotState::Empty);
}

TEST_F(SceneBoxTest, SavesOutliveChangedTables) {
    BuildShop();
    Store(1);
    Spot(2).OnCollected();
    // An index far along the loop must still lead to a box.
    Saved().RefreshItems[0].LoopIndex = 50;
    Saved().RefreshItems[2].RefreshDataID = 999;         // a spot that was taken away, and one that is new
    // A stored box that the tables don't know leaves its slot empty instead of stopping the load.
    Saved().SlotItems[0]->BoxDataID = 77;
    DataContral::SaveData();
    Restart();
    EXPECT_GT(Spot(1).GetCurrentBoxDataID(), 0);
    // Nobody touched the second spot's entry, so its countdown has to survive the broken ones
    // around it.
    EXPECT_GT(Spot(2).RemainingSeconds(), 0);
    EXPECT_EQ(Spot(3).RemainingSeconds(), 0);
    EXPECT_EQ(Boxes().GetSlotState(0), SceneBoxSlotState::Empty);
}
