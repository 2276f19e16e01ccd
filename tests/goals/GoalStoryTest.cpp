// The main line from its first task to its last, and a week of days with all that a day offers: done through the models, without
// their screens.
#include "engine/base/Random.h"
#include "game/core/GameKey.h"
#include "game/goals/BaseTask.h"
#include "game/goals/BattlePassModel.h"
#include "game/goals/BuffModel.h"
#include "game/goals/DayTaskModel.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TaskKinds.h"
#include "game/goals/TaskModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/shop/SceneBoxModel.h"
#include "game/shop/SceneBoxRefreshModel.h"
#include "game/shop/ShopBoxModel.h"
#include "game/shop/ShopDayRewardModel.h"
#include "game/shop/ShopItemModel.h"
#include "game/shop/ShopModel.h"
#include "game/tower/TowerBattlePassModel.h"
#include "game/tower/TowerModel.h"
#include "tests/growth/GrowthStory.h"

// Plays the goals by rule instead of by chance. The small helpers each do one deed, Work picks the
// deed that suits a main line task, and the helpers further down use up what a day offers. Deeds
// reach the models by direct calls or by the events they listen to, and the growth helpers such as
// Give, Forge and RiseTo come from the base.
class GoalStoryTest : public GrowthStory {
protected:
    static void Kill(int foe) { EvtDispatcher::Trigger(Events::OnKillEnemy, foe); }

    static void Build(int type) {
        // Set before the event, so that listeners already find the pad built.
        DataContral::Player->SetEventNum(GameKey::UnlockPad(UnlockBuildType(type)), GameKey::Built);
        EvtDispatcher::Trigger(Events::OnBuildUnlock, type);
    }

    static void Raise(int upgrade) {
        EvolveModel& evolve = DataContral::EvolveSystem();
        // Given on each call and before CanUp is asked, so that an empty purse does not hold the
        // upgrade back.
        for (const CurrencyType type : {CurrencyType::Gold, CurrencyType::UpgradeTokenA, CurrencyType::UpgradeTokenB}) Give(type, 1e6f);
        BaseItemModel& item = *evolve.GetItemModel(upgrade);
        if (item.CanUp()) {
            item.PayConsume();
            return item.AddLV();
        }
        // Here the wanted item itself may stay where it was. The caller repeats the step, and the
        // item can rise once the others or the new rank allow it.
        RaiseAll(evolve.ItemModels());                   // this one waits for others, or for the next rank
        RaiseAll(evolve.AdvancedItemModels());
        evolve.Evolve();
    }

    static void RiseALevel() { RiseTo(DataContral::EXP().Rank() + 2); }

    static void CarryBoxHome() {
        SceneBoxModel& boxes = DataContral::SceneBox();
        if (!boxes.IsSpawnEnabled()) Build(int(UnlockBuildType::BoxShop));
        EvtDispatcher::Trigger(Events::OnOfflineBack, 20000.f);              // until the spot has one, and the last one is cool
        SceneBoxRefreshModel& spot = boxes.GetRefreshModel(1);
        // The kind of box is read while it still lies at the spot, before OnCollected tells the
        // spot that it is gone.
        const auto box = boxes.CreateSceneItem(spot.GetCurrentBoxDataID());
        spot.OnCollected();
        int slot;
        // With no free slot the box is dropped and no event goes out, so a caller who needs it
        // stored has to make room first.
        if (boxes.TryStoreItem(box, slot)) EvtDispatcher::Trigger(Events::OnSceneBoxStored, box->BoxDataID());
    }

    static void OpenBoxes() {
        SceneBoxModel::Displays rewards;
        // Goes through all slots and ignores refusals, so empty, locked or unready slots do no
        // harm.
        for (int slot = 0; slot < SceneBoxModel::SlotCount; slot++) DataContral::SceneBox().TryClaimSlot(slot, rewards);
    }

    static void Draw(ShopBoxModel& box) {
        ShopBoxModel::Displays rewards;
        // Exactly the price of one draw is added, so the draw must succeed however little the
        // player had before.
        Give(CurrencyType::Diamond, float(box.SingleConsume()));
        EXPECT_TRUE(box.TryDrawSingle(rewards));
    }

    // A task may only ask for a building whose pad the player can already use. A building that is
    // not in the map, such as the Tower, makes at() throw, which fails the test.
    static void ExpectPadIsOpen(UnlockBuildType house) {
        static const std::map<UnlockBuildType, FeatureId> pads{
            {UnlockBuildType::HomeArea, FeatureId::HomeBuilding},
            {UnlockBuildType::WeaponShop, FeatureId::WeaponBuilding},
            {UnlockBuildType::BoxShop, FeatureId::BoxBuilding}};
        EXPECT_TRUE(DataContral::Player->Features->IsOpen(pads.at(house)));
    }

    // One step towards what the task asks for.
    static void Work(const TaskData& task) {
        const auto& foes = Tables().m_AIData;
        const ShopModel& shop = DataContral::Shop();
        int area = 0;
        // The steps do not report whether they helped; the main line test asks the task itself and
        // calls again until it is finished.
        switch (task.TaskType) {
        case TaskKind::Build:
            ExpectPadIsOpen(UnlockBuildType(task.CustomValue));
            return Build(task.CustomValue);
        case TaskKind::KillAny: return Kill(1001);
        case TaskKind::KillOne: return Kill(task.CustomValue);
        case TaskKind::PickUpCoins: return EvtDispatcher::Trigger(Events::OnGetMeat, 50);
        case TaskKind::StoreBox:
            // Makes room first, since CarryBoxHome stores nothing when the slots are full. A box
            // that is not ready yet gets more time from the wait inside CarryBoxHome and can be
            // opened in the next step.
            OpenBoxes();
            return CarryBoxHome();
        case TaskKind::ChangeWeapon:
            // Seat 0 is cleared first, and the new weapon then goes into that same seat.
            DataContral::Weapon().UnEquip(0);
            return DataContral::Weapon().Equip(0, AddWeapon(101)->ID());
        case TaskKind::OpenBox:
            CarryBoxHome();
            // A second wait, because the one in CarryBoxHome passes before the box is stored and
            // does not help it to open.
            EvtDispatcher::Trigger(Events::OnOfflineBack, 20000.f);
            return OpenBoxes();
        case TaskKind::Forge: return Forge(1);
        case TaskKind::ForgeRank: return Forge(20);
        // Seats are opened by rising in level, so both kinds of task take the same step.
        case TaskKind::PlayerLevel: case TaskKind::OpenSeats: return RiseALevel();
        case TaskKind::BodyLevel: case TaskKind::PointLevel: return Raise(task.CustomValue);
        case TaskKind::OpenArea:
            DataContral::CurrentWorld().TryCompleteAreaBoss(DataContral::CurrentWorld().CurrentAreaIndex(), area);
            return;
        case TaskKind::DrawSilver: return Draw(*shop.WeaponBoxes()[0]);
        case TaskKind::DrawGold: return Draw(*shop.WeaponBoxes()[1]);
        case TaskKind::DrawSkin: return Draw(*shop.SkinBoxes()[0]);
        case TaskKind::WatchAdvert: return EvtDispatcher::Trigger(Events::OnFinishRewardVideo);
        case TaskKind::Merge:
            // Forges a stock of weapons first, so that there is something to merge.
            Forge(20);
            return MergeAndEquip();
        case TaskKind::Strengthen:
            // Gold and tickets come before the levelling that spends them, and merging comes
            // before it too, so the levels go to the weapons that remain equipped.
            Give(CurrencyType::Gold, 1e6f);
            Give(CurrencyType::WeaponUpgradeTicket, 1000);
            MergeAndEquip();
            return LevelWeapons();
        case TaskKind::PickUpWeapon:
            AddWeapon(101);
            return;
        // The first boss in the table serves, as the task does not name one.
        case TaskKind::KillKings: return Kill(FindRow(foes, &AIData::EnemyType, BaseEnemyType::Boss)->ID);
        case TaskKind::RaiseAny: return Raise(1001);
        // FAIL leaves the function at once, which gtest allows only where the return type is void.
        // A new kind of task therefore shows up here by its number.
        default: FAIL() << "nobody knows how to do a task of type " << task.TaskType;
        }
    }

    // ---- what a day offers

    static void Shop() {
        ShopModel& shop = DataContral::Shop();
        ItemDisplayInfo reward;
        ShopBoxModel::Displays rewards;
        EXPECT_TRUE(shop.TryClaimFreeDiamond(reward));
        // Runs until the model refuses, so it ends only because these advertisements have a limit.
        while (shop.TryClaimFreeDiamondAfterAdvertisement(reward)) {}
        for (const auto& item : shop.DayReward->Items())
            EXPECT_TRUE(item->TryClaimFree(reward) || item->TryClaimAfterAdvertisement(reward) || item->TryBuy(reward));
        for (const auto& box : shop.WeaponBoxes()) while (box->TryDrawAfterAdvertisement(rewards) || box->TryDrawWithKey(1, rewards)) {}
    }

    static void ClimbTower() {
        TowerModel& tower = DataContral::Tower();
        EXPECT_GE(tower.TicketCount(), 5);
        TowerModel::Displays rewards;
        // The floor is asked anew for each run, so the climb goes on as wins move the selection
        // upwards. The loop ends when a run is refused, and the check below makes sure that
        // missing tickets were the reason.
        while (tower.TryBeginTicketRun(tower.SelectedFloor(), {})) {
            // The order is fixed: a victory allows a reward to be created, and only a created
            // reward can be consumed.
            EXPECT_TRUE(tower.TryRecordActiveRunVictory() && tower.TryCreateActiveRunReward(1) && tower.TryConsumePendingReward(rewards));
            tower.TryClaimTowerBoxReward(rewards);
        }
        EXPECT_EQ(tower.TicketCount(), 0);
    }

    static void ClaimAll(RewardTrack& track) {
        ItemDisplayInfo reward;
        for (const RewardTrack::Step& step : track.Rewards()) {
            // Both sides of each step are tried, and refusals for steps not reached or already
            // claimed are ignored.
            track.TryClaimNormal(step.LV, reward);
            track.TryClaimAdvertisement(step.LV, reward);
        }
    }

    void DoDailyTasks() const {
        DayTaskModel& days = *DataContral::CurrentWorld().DayTask;
        // Points come in by claiming, so even after a busy day they are still 0 here, unless the
        // day before was not cleared away.
        EXPECT_EQ(days.Points(), 0);
        ItemDisplayInfo reward;
        // Another foe each day, from row 1 on day 1 to row 7 on day 7. These kills also give the
        // enemy collection something to pay out afterwards.
        for (int i = 0; i < 100; i++) Kill(Tables().m_AIData[size_t(day)].ID);
        for (int i = 0; i < 2; i++) EvtDispatcher::Trigger(Events::OnKillBoss);
        EvtDispatcher::Trigger(Events::OnFinishRewardVideo);
        // Deeds not done above, such as forging or opening boxes, must have been done earlier in
        // the day. Points are claimed before the chests, which are opened with them.
        for (const DayTaskData& task : days.Items()) EXPECT_TRUE(days.TryClaimTaskPoints(task.Id)) << task.Info;
        for (const DayTaskRewardData* chest : days.Rewards()) EXPECT_TRUE(days.TryClaimReward(chest->Id, reward));
    }
};

TEST_F(GoalStoryTest, TheMainLineToItsEnd) {
    // A fixed seed makes draws and forgings come out the same on each run, so a failure can be
    // repeated.
    Random().Seed(5);
    while (!DataContral::Task().IsTaskAllFinish() && !HasFailure()) {
        // Held as a shared pointer of its own, because the ID is still read after GetReward, when
        // the list may have moved on.
        const std::shared_ptr<BaseTask> task = DataContral::Task().Tasks()[0];
        SCOPED_TRACE(task->ID());
        // The limit of 1000 steps turns a task that cannot be finished into a failure with its
        // text and progress, instead of an endless loop.
        for (int step = 0; step < 1000 && !task->IsFinish(); step++) Work(task->Data());
        ASSERT_TRUE(task->IsFinish()) << task->GetInfoTxt() << " " << task->GetPercentage();
        EXPECT_TRUE(DataContral::Task().GetReward({}, task));
        // The action is empty: only what Chapter itself does is wanted, after the tasks with IDs
        // 10, 20, 30 and so on.
        if (task->ID() % 10 == 0) Chapter("ten more tasks", [] {});
    }
    // The test opens none of these directly, so they must have come open through the tasks.
    for (const FeatureId opened :
        {FeatureId::WeaponBuilding, FeatureId::BoxBuilding, FeatureId::ADBox, FeatureId::AutoAttack, FeatureId::BackHome})
        EXPECT_TRUE(DataContral::Player->Features->IsOpen(opened)) << EnumName(opened);
}

TEST_F(GoalStoryTest, AWeekOfDays) {
    Random().Seed(6);
    Chapter("all that a day offers is open", [&] {
        Build(int(UnlockBuildType::BoxShop));
        Build(int(UnlockBuildType::Tower));
        DataContral::CurrentWorld().DayTask->Unlock();
    });
    // Counts in the fixture's own day, because DoDailyTasks reads it to choose its foe.
    for (day = 1; day <= 7; day++)
        Chapter("a day", [&] {
            Give(CurrencyType::Diamond, 1000);
            Shop();
            // Two rounds of carry, wait and open; the opening at the end of the first makes room
            // for the second box.
            for (int i = 0; i < 2; i++) {
                CarryBoxHome();
                EvtDispatcher::Trigger(Events::OnOfflineBack, 20000.f);
                OpenBoxes();
            }
            ClimbTower();
            Forge(10);
            // Takes turns: 1001 gets four calls, 1002 and 1003 three each.
            for (int i = 0; i < 10; i++) Raise(1001 + i % 3);
            for (int i = 0; i < 5; i++) RiseALevel();
            // Stands after the deeds above, since its claims count on them, and before the
            // collection's claim, which needs its kills.
            DoDailyTasks();
            ClaimAll(DataContral::BattlePass());
            ClaimAll(*DataContral::Tower().BattlePass);
            ItemDisplayInfo reward;
            EXPECT_TRUE(DataContral::EnemyCollection().TryClaimAll(reward));
            // Goes through the buffs as 1, 2, 0, 1, 2, 0, 1.
            DataContral::CurrentWorld().Buff->Activate(day % 3);
        });
    // At least 5 tickets a day for 7 days make 35 runs, all won, so with one new floor per win the
    // tower must be cleared up to floor 35 or higher.
    EXPECT_GE(DataContral::Tower().HighestClearedFloor(), 35);
}
