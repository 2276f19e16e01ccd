// Daily tasks, the battle pass, blessings, abilities for a while and the book of foes.
#include "engine/time/Time.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/models/OtherModel.h"
#include "game/core/save/WorldInfo.h"
#include "game/goals/BattlePassModel.h"
#include "game/goals/BuffModel.h"
#include "game/goals/DayTaskModel.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/goals/TempAbilityModel.h"
#include "game/growth/PASystem.h"
#include "tests/growth/GrowthTest.h"

// Tests raise events and then ask the models what they counted. The helpers look the world up on
// each call, so they stay usable after a Restart(); a reference or pointer taken before it has to
// be fetched again.
class GoalsTest : public GrowthTest {
protected:
    static WorldModel& World() { return DataContral::CurrentWorld(); }
    static DayTaskModel& Days() { return *World().DayTask; }
    static void Away(float seconds) { EvtDispatcher::Trigger(Events::OnOfflineBack, seconds); }
    // The table is indexed by TaskType, so a type has to lie between 0 and 8: type 3 raises
    // OnKillEnemy, type 6 OnWeaponAcquired. The event is repeated until the model calls the task
    // finished, so a task that its event cannot advance would keep the loop running.
    static void Finish(const DayTaskData& task) {
        constexpr Events counted[]{Events::None, Events::None, Events::OnSceneBoxClaimed, Events::OnKillEnemy,
            Events::OnTowerTicketConsumed, Events::OnFinishRewardVideo, Events::OnWeaponAcquired, Events::OnMainItemUp, Events::OnKillBoss};
        while (!Days().IsFinish(task)) EvtDispatcher::Trigger(counted[task.TaskType], 1001);
    }
    ItemDisplayInfo reward;
};

TEST_F(GoalsTest, ADayOfTasksOpensAllItsChests) {
    EvtDispatcher::Trigger(Events::OnKillEnemy, 1001);
    EXPECT_EQ(Days().GetTaskProgress(3), 0);             // not open yet
    Days().Unlock();
    const auto calls = [] { return RedPointTree::Inst().GetRedPointCnt(RedPointNames::DayTask) > 0; };
    constexpr int RaiseType = 7;                         // one day there is nothing left to raise
    for (const DayTaskData& task : Days().Items()) {
        // The points check below has to hold without this task: the others together must reach
        // MaxPoints().
        if (task.TaskType == RaiseType) continue;
        Finish(task);
        EXPECT_TRUE(calls());
        EXPECT_TRUE(Days().TryClaimTaskPoints(task.Id));
        EXPECT_FALSE(Days().TryClaimTaskPoints(task.Id));
    }
    EXPECT_GE(Days().Points(), Days().MaxPoints());
    for (const DayTaskRewardData* chest : Days().Rewards()) {
        EXPECT_TRUE(Days().TryClaimReward(chest->Id, reward));
        EXPECT_FALSE(Days().TryClaimReward(chest->Id, reward));
    }
    EXPECT_FALSE(calls());
    Restart();
    EXPECT_TRUE(Days().IsRewardClaimed(Days().Rewards()[0]->Id));
    // Noon plus 86400 seconds is noon of the next day. Nothing restarts here, so the next call on
    // the model has to notice the new date itself: task 3 is unfinished again and the points are
    // gone, while task 1 can be claimed at once.
    Time::SetCalendar(Noon + 86400);                     // midnight passes while the game runs
    EXPECT_FALSE(Days().TryClaimTaskPoints(3));
    EXPECT_EQ(Days().Points(), 0);
    EXPECT_TRUE(Days().TryClaimTaskPoints(1));           // being there
}

TEST_F(GoalsTest, AChestThatCannotPayStaysClosed) {
    Days().Unlock();
    World().Info().NewDayTaskModelInfo.Points = 1000;
    DayTaskRewardData& chest = Tables().m_DayTaskRewardData[0];
    chest.RewardType = BaseItemType::Weapon, chest.CustomValue = 301, chest.RewardNum = 3;
    // std::exchange empties the weapon types and keeps the old ones for later. The failed claim
    // must not mark the chest as claimed, or the reward would be lost; with the table back, the
    // same chest pays its 3 weapons.
    const auto types = std::exchange(Tables().m_WeaponTypeData, {});
    EXPECT_FALSE(Days().TryClaimReward(chest.Id, reward));
    EXPECT_TRUE(Days().CanClaimReward(chest.Id));
    Tables().m_WeaponTypeData = types;
    EXPECT_TRUE(Days().TryClaimReward(chest.Id, reward));
    EXPECT_EQ(DataContral::Weapon().ItemList().size(), 3u);
    EXPECT_EQ(Days().GetTaskProgress(6), 3);             // they count themselves
}

TEST_F(GoalsTest, ThePassFollowsTheLevel) {
    BattlePassModel& pass = *World().BattlePass;
    const int first = pass.Rewards()[0].LV;
    EXPECT_FALSE(pass.TryClaimNormal(first, reward));
    RiseTo(first);
    EXPECT_TRUE(pass.TryClaimNormal(first, reward) && pass.TryClaimAdvertisement(first, reward));
    EXPECT_FALSE(pass.TryClaimNormal(first, reward) || pass.CanClaimAdvertisement(first));
    Restart();
    EXPECT_TRUE(World().BattlePass->IsNormalClaimed(first));
}

TEST_F(GoalsTest, ABlessingLastsGrowsAndEnds) {
    const BuffData row = Tables().m_BuffData[0];
    const float before = PASystem::Inst().GetAttribute(row.AttributeID);
    // Levels are shown from 1, so a full set of OneLevelNum activations shows 2. Each activation
    // also adds its whole duration: with 3 per level and 600 seconds each, three calls leave 1800
    // seconds.
    for (int i = 0; i < row.OneLevelNum; i++) World().Buff->Activate(0);
    const BuffItemModel& blessing = World().Buff->Items()[0];
    EXPECT_EQ(blessing.DisplayLevel(), 2);
    EXPECT_EQ(blessing.RemainingTime(), row.Duration * float(row.OneLevelNum));
    const auto isBlessed = [&] {
        return std::fabs(PASystem::Inst().GetAttribute(row.AttributeID) - before - row.BaseValue - row.UpValue) < 1e-4f;
    };
    EXPECT_TRUE(isBlessed());
    Restart();
    EXPECT_TRUE(isBlessed());
    // An absence longer than the blessing ends it and takes its whole bonus back. The 100
    // activations after that show that the level stops at MaxLV.
    Away(1e6f);
    EXPECT_EQ(PASystem::Inst().GetAttribute(row.AttributeID), before);
    for (int i = 0; i < 100; i++) World().Buff->Activate(0);
    EXPECT_EQ(World().Buff->Items()[0].DisplayLevel(), row.MaxLV);
}

TEST_F(GoalsTest, AutoAttackRunsOnWhileThePlayerIsAwayThePortalEndsWithTheGame) {
    TempAbilityModel* abilities = World().TempAbilities.get();
    EXPECT_TRUE(World().Other->ClaimFreeAutoAttack());
    EXPECT_FALSE(World().Other->ClaimFreeAutoAttack());
    EXPECT_TRUE(abilities->AddAbility(TempAbility::BackHome({1, 2, 3})));
    abilities->Update(50);
    // The key is already held, so the call returns false, yet the stored arrival position moves to
    // the new place.
    EXPECT_FALSE(abilities->AddAbility(TempAbility::BackHome({4, 5, 6})));   // opened again elsewhere
    EXPECT_EQ(TempAbility::ArrivalPosition(*abilities->GetAbility(TempAbility::BackHomeKey)), (Vec3{4, 5, 6}));
    abilities->Update(50);
    EXPECT_TRUE(abilities->HasAbility(TempAbility::BackHomeKey));
    DataContral::SaveData();
    Restart();
    abilities = World().TempAbilities.get();
    EXPECT_FALSE(abilities->HasAbility(TempAbility::BackHomeKey));
    // Two updates of 50 seconds have left 500 of 600. Time away runs down the same clock: 499
    // seconds leave 1, and the last second ends it.
    EXPECT_EQ(abilities->GetAbility(TempAbility::AutoAttackKey)->RemainingTime, 500);
    Away(499);
    EXPECT_TRUE(World().Other->IsAutoAttackActive());
    Away(1);
    EXPECT_FALSE(World().Other->IsAutoAttackActive());
}

TEST_F(GoalsTest, AnAbilityMayHaveNoEndAndAPausedOneWaits) {
    TempAbilityModel& abilities = *World().TempAbilities;
    TempAbilityRecord endless = TempAbility::AutoAttack(), paused = endless;
    // paused was copied before this line, so it keeps the normal auto attack time. A remaining
    // time of -1 means no end, and neither ability may lose time to an absence or an update.
    endless.Key = "endless", endless.RemainingTime = -1;
    paused.Key = "paused", paused.IsPaused = true;
    EXPECT_TRUE(abilities.AddAbility(endless) && abilities.AddAbility(paused));
    Away(1e6f);
    abilities.Update(1e6f);
    EXPECT_TRUE(abilities.GetAbility("endless")->IsUnlimited());
    EXPECT_EQ(abilities.GetAbility("paused")->RemainingTime, paused.RemainingTime);
}

TEST_F(GoalsTest, FoesPayByTheirNumber) {
    EnemyCollectionModel& book = DataContral::EnemyCollection();
    ASSERT_TRUE(book.IsValid()) << log;
    // The second target of the list is used, so the kills complete two stages of foe 1001. One
    // kill of 1002 completes its first stage, which makes 2 + 1 = 3 payments pending.
    const int foe = 1001, targets = Tables().m_CollectionData[0].TargetNumList[1], pays = Tables().m_CollectionData[0].RewardNum;
    EXPECT_FALSE(book.TryClaimNextStage(foe, reward));
    for (int i = 0; i < targets; i++) EvtDispatcher::Trigger(Events::OnKillEnemy, foe);
    EvtDispatcher::Trigger(Events::OnKillEnemy, 1002);
    SceneControl::CurrentScene = SceneType::TowerScene;
    EvtDispatcher::Trigger(Events::OnKillEnemy, foe);
    SceneControl::CurrentScene = SceneType::MainScene;
    EXPECT_EQ(book.GetProgress(foe).KillCount, targets);
    EXPECT_EQ(book.GetTotalPendingDiamond(), 3 * pays);
    EXPECT_TRUE(book.TryClaimNextStage(foe, reward));
    EXPECT_EQ(book.GetProgress(foe).CurrentTarget, targets);
    EXPECT_TRUE(book.TryClaimAll(reward));
    EXPECT_FALSE(book.TryClaimAll(reward) || book.TryClaimNextStage(foe, reward));
    EXPECT_EQ(Money(CurrencyType::Diamond), float(3 * pays));
    // A claimed count beyond the list has to read as fully claimed rather than serve as an index
    // into it.
    World().Info().EnemyCollectionInfo.ProgressItems[0].ClaimedStageCount = 99;              // the targets were cut down since
    EXPECT_FALSE(book.TryClaimNextStage(foe, reward));
    EXPECT_TRUE(book.GetProgress(foe).IsFullyClaimed);
}
