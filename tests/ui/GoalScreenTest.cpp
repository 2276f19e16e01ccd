// The screens of the daily tasks, both passes, the blessings and the book of foes.
#include "engine/time/Time.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/WorldInfo.h"
#include "game/goals/BattlePassModel.h"
#include "game/goals/BuffModel.h"
#include "game/goals/DayTaskModel.h"
#include "game/screens/RewardPanel.h"
#include "game/screens/goals/BuffPanel.h"
#include "game/screens/goals/DayTaskPanel.h"
#include "game/screens/goals/EnemyCollectionPanel.h"
#include "game/screens/goals/PassPanel.h"
#include "game/tower/TowerBattlePassModel.h"
#include "game/tower/TowerModel.h"
#include "game/ui/UIRoot.h"
#include "tests/online/SlowAdvert.h"
#include "tests/ui/ScreenTest.h"

namespace {
// Drives the goal panels by taps and checks both the screen and the save behind it. Progress is
// set through the save or through game events; Wait then lets animations and refreshes run before
// the next check.
class GoalScreenTest : public ScreenTest {
protected:
    GoalScreenTest() { LoadIcons(); }
    // A reference into the live save, so a write takes effect at once. A model that keeps derived
    // progress still has to be told, as climb does with RefreshProgress.
    static WorldInfo& Saved() { return DataContral::CurrentWorld().Info(); }
    static float Diamonds() { return Money(CurrencyType::Diamond); }
    // A failed ASSERT leaves only this helper, not the test that called it. The wait gives the
    // panel time to go before the next tap.
    void TakeReward() {
        ASSERT_TRUE(IsShown("RewardPanel"));
        UIRoot::Close<RewardPanel>();
        Wait(0.4);
    }
    // Set up after the base fixture and before the constructor body. An advert stays open until a
    // test calls Answer, which leaves room to close a panel in between.
    SlowAdvert& adverts = Node::Create("SDK").Add<SlowAdvert>();
};
}

TEST_F(GoalScreenTest, MidnightPassesOverTheTasksOfTheDay) {
    const std::string top = "DayTaskPanel/Root/Top/", first = "DayTaskPanel/Root/Scroll View/Viewport/Content/DayTaskItem#1";
    const auto chest = [&](int place) { return top + "ProgressBG/RewardList/RewardBoxItem#" + std::to_string(place); };
    DayTaskModel& days = *DataContral::CurrentWorld().DayTask;
    days.Unlock();
    // Ten points beforehand and ten from the login task make the 20 read below, enough for the
    // first chest but not for the second.
    Saved().NewDayTaskModelInfo.Points = 10;
    // Two kills complete the task for two bosses, which must move to the top once the login task
    // is claimed.
    EvtDispatcher::Trigger(Events::OnKillBoss, 1108);
    EvtDispatcher::Trigger(Events::OnKillBoss, 1108);
    UIRoot::Add<DayTaskPanel>();
    Wait(0.7);
    EXPECT_EQ(Text(first + "/Info"), "每日登录");
    Tap(first + "/Get");
    EXPECT_EQ(Text(top + "Num"), "20");
    EXPECT_EQ(Text(first + "/Info"), "击败2位妖王") << "what can be claimed comes first";

    Tap(chest(2));                                       // still locked: it shows what it holds
    EXPECT_TRUE(IsShown(top + "BoxRewardList"));
    Tap(chest(2));
    EXPECT_FALSE(IsShown(top + "BoxRewardList"));
    Tap(chest(1));
    EXPECT_EQ(Diamonds(), 20);
    TakeReward();
    EXPECT_TRUE(IsShown(chest(1) + "/Finish"));
    EXPECT_FALSE(IsLit(chest(1)));

    // 86400 seconds are one day. The panel stays open across midnight and has to start the new day
    // by itself within about a second.
    Time::SetCalendar(Noon + 86400);
    Wait(1.1);
    EXPECT_EQ(Text(top + "Num"), "0");
    EXPECT_TRUE(IsShown(chest(1) + "/Hide"));
    EXPECT_EQ(Text(first + "/Info"), "每日登录");
    EXPECT_EQ(Text("DayTaskPanel/Root/Scroll View/Viewport/Content/DayTaskItem#2/Progress/ProgressScale"), "0 / 1");
    // The chest claimed yesterday is locked again at 0 points, so a tap shows its contents and the
    // balance stays at 20.
    Tap(chest(1));
    EXPECT_TRUE(IsShown(top + "BoxRewardList"));
    EXPECT_EQ(Diamonds(), 20);
}

// Who closes a pass while his advert runs gets his gift all the same.
TEST_F(GoalScreenTest, APassPaysForFreeAndThenForAnAdvert) {
    const auto climb = [](int floor) {
        Saved().NewTowerInfo.HighestClearedFloor = floor;
        DataContral::Tower().BattlePass->RefreshProgress();
    };
    // What differs between the two passes; the loop below runs the same steps on either.
    struct Pass {
        RewardTrack& track;
        const char *panel, *row;
        std::function<void(int)> reach;
        std::function<void()> close;
    };
    const Pass passes[]{
        {DataContral::BattlePass(), "BattlePassPanel", "BattlePassItem", RiseTo, UIRoot::Close<BattlePassPanel>},
        {*DataContral::Tower().BattlePass, "TowerBattlePassPanel", "TowerBattlePassItem", climb, UIRoot::Close<TowerBattlePassPanel>}};
    for (const auto& pass : passes) {
        const std::string row = fmt::format("{0}/Root/Scroll View/Viewport/Content/{1}#1/", pass.panel, pass.row);
        const int step = pass.track.Rewards()[0].LV;
        UIRoot::Add(pass.panel);
        Wait(0.1);
        EXPECT_TRUE(IsShown(row + "Lock"));
        pass.reach(step);                                // while it is open
        // There is no Wait before this check: the open panel must drop the lock within the call
        // that raises the progress.
        EXPECT_FALSE(IsShown(row + "Lock"));
        EXPECT_FALSE(IsShown(row + "ADReward/ADGet"));
        Tap(row + "NormalReward/NormalGet");
        TakeReward();
        EXPECT_TRUE(IsShown(row + "NormalReward/NormalFinish"));

        // Measured after the free gift, so that the difference below is the advert gift alone. A
        // refused advert must leave it unchanged and the button usable.
        const float before = Diamonds();
        Tap(row + "ADReward/ADGet");
        adverts.Answer(false);
        EXPECT_EQ(Diamonds(), before);
        Wait(0.1);
        Tap(row + "ADReward/ADGet");
        pass.close();
        Wait(0.1);
        adverts.Answer(true);
        EXPECT_EQ(Diamonds(), before + float(pass.track.Rewards()[0].Advertisement.Amount));
        TakeReward();
        UIRoot::Add(pass.panel);
        EXPECT_TRUE(IsShown(row + "Finish"));
        pass.close();
    }
}

TEST_F(GoalScreenTest, APassOpensWhereThereIsSomethingToTake) {
    for (const RewardTrack::Step& step : DataContral::Tower().BattlePass->Rewards()) {
        // Relies on the steps being sorted by floor. Those below 60 count as claimed both ways, so
        // with floor 70 cleared the step at 60 is the first with something to take.
        if (step.LV >= 60) break;
        Saved().NewTowerInfo.BattlePassClaimedNormalFloors.push_back(step.LV);
        Saved().NewTowerInfo.BattlePassClaimedAdvertisementFloors.push_back(step.LV);
    }
    Saved().NewTowerInfo.HighestClearedFloor = 70;
    UIRoot::Add<TowerBattlePassPanel>();
    Wait(0.1);
    // Nothing scrolls the list before this tap, so the panel itself has to bring row 12, the step
    // of floor 60, into place.
    Tap("TowerBattlePassPanel/Root/Scroll View/Viewport/Content/TowerBattlePassItem#12/NormalReward/NormalGet");
    EXPECT_TRUE(DataContral::Tower().BattlePass->IsNormalClaimed(60));
}

TEST_F(GoalScreenTest, ABlessingIsPaidWithAnAdvertAndEnds) {
    const std::string charm = "BuffPanel/Root/ItemList/BuffItem (1)/";
    BuffModel& blessings = *DataContral::CurrentWorld().Buff;
    UIRoot::Add<BuffPanel>();
    Wait(0.7);
    EXPECT_EQ(Text(charm + "Value"), "20%");
    Tap(charm + "Icon");                                 // only a tap beside the charms closes them
    Tap(charm + "ADButton");
    // The panel is gone before the advert ends; the blessing must reach the model all the same,
    // and not spill over to its neighbour at index 0.
    UIRoot::Close<BuffPanel>();
    Wait(0.4);
    adverts.Answer(true);
    EXPECT_TRUE(blessings.Items()[1].IsActive());
    EXPECT_FALSE(blessings.Items()[0].IsActive());
    // Together with the advert this makes three activations, after which the level is 2 and the
    // value has gone from 20% to 24%.
    blessings.Activate(1);
    blessings.Activate(1);
    UIRoot::Add<BuffPanel>();
    Wait(0.7);
    EXPECT_EQ(Text(charm + "Value"), "24%");
    EXPECT_EQ(Text(charm + "Progress/Lv"), "2");
    EXPECT_TRUE(IsShown(charm + "TimeBG"));
    // A long absence uses up the remaining time: the charm must end, hide its timer and offer the
    // advert again.
    EvtDispatcher::Trigger(Events::OnOfflineBack, 1e6f);
    Wait(0.2);
    EXPECT_TRUE(IsShown(charm + "ADButton"));
    EXPECT_FALSE(IsShown(charm + "TimeBG"));
}

TEST_F(GoalScreenTest, TheBookOfFoesKnowsWhoWasBeaten) {
    const std::string book = "EnemyCollectionPanel/Root/";
    const std::string village = book + "Scroll View/Viewport/Content/MapEnemyList#2/EnemyCollectionItem";
    for (int i = 0; i < 30; i++) EvtDispatcher::Trigger(Events::OnKillEnemy, 1001);
    EvtDispatcher::Trigger(Events::OnKillEnemy, 1006);
    UIRoot::Add<EnemyCollectionPanel>();
    Wait(0.7);
    EXPECT_EQ(Text(book + "Get/RewardNum"), "20");
    EXPECT_TRUE(IsShown(village + "#6/BGList/BG2"));
    EXPECT_FALSE(IsLit(village + "#2"));
    EXPECT_TRUE(IsShown(village + "#2/GrayIcon"));

    Tap(village + "#1");
    Wait(0.7);
    const std::string page = "EnemyCollectionInfoPanel/Root/";
    EXPECT_EQ(Text(page + "Name"), "灰团");
    // A claim does not spend the kills. After the first one the goal is 30 and already met; after
    // the second it is 150, so the button goes dark at 30/150.
    for (const char* progress : {"30/30", "30/150"}) {
        Tap(page + "RewardBG/Get");
        TakeReward();
        EXPECT_EQ(Text(page + "RewardBG/ProgressScale"), progress);
    }
    EXPECT_FALSE(IsLit(page + "RewardBG/Get"));
    EXPECT_EQ(Text(village + "#1/ProgressBG/ProgressScle"), "30/150");
    player.Do("tap (540, 100)");
    Wait(0.4);
    Tap(book + "Get");
    EXPECT_EQ(Diamonds(), 20);
    TakeReward();
    EXPECT_FALSE(IsLit(book + "Get"));
}
