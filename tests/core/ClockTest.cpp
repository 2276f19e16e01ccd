/*
 * Tests the game's clock with frames and a calendar that the tests set by hand. Frame::Run moves
 * time on, GameSupport turns it into events, and Ear counts what arrives. Time away goes out as
 * seconds through OnOfflineBack, which also shortens the countdowns of the player and the world.
 * SetUp loads the data before it creates the clock, and time owed from before a start is paid by
 * Init.
 */
#include "engine/Frame.h"
#include "engine/object/Node.h"
#include "engine/time/Time.h"
#include "game/core/Const.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/GameSupport.h"
#include "game/core/IEnumeratorItem.h"
#include "game/core/ToolManager.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "tests/core/CoreTest.h"
#include "tools/bake/Work.h"

namespace {
class ClockTest : public CoreTest {
protected:
    struct Ear : Object {
        int ticks = 0, frames = 0;
        std::vector<float> away;
        void Tick() { ticks++; }
        void Frame() { frames++; }
        void Away(const EvtArgs& args) { away.push_back(args.Get<float>(0)); }
    } ear;

    void SetUp() override {
        DataContral::LoadData();
        clock = &Node::Create("Clock").Add<GameSupport>();
        EvtDispatcher::AddListener(Events::OnTimeChange, Bind<&Ear::Tick>(&ear));
        EvtDispatcher::AddListener(Events::OnOfflineBack, Bind<&Ear::Away>(&ear));
    }
    void TearDown() override { Time::SetScale(1); }
    GameSupport* clock = nullptr;
};
}

TEST_F(ClockTest, TicksOnceAFrameAndSavesEverySixtyFirst) {
    // A long frame gives one tick, and what is left over is dropped. If the 0.7 were kept, the
    // next 0.5 would already make a second tick; instead it takes two frames of 0.5.
    Frame::Run(1.7f);
    EXPECT_EQ(ear.ticks, 1);
    Frame::Run(0.5f);
    EXPECT_EQ(ear.ticks, 1);
    Frame::Run(0.5f);
    EXPECT_EQ(ear.ticks, 2);
    const std::string before = SaveText();
    // Two ticks have passed, and 58 more make 60 without a save. The next one writes it.
    for (int i = 2; i < 60; i++) Frame::Run(1);
    EXPECT_EQ(SaveText(), before);
    Frame::Run(1);
    EXPECT_NE(SaveText(), before);
    EXPECT_EQ(DataContral::Game->GameTime(), 61);

    GameSupport::OnUpdate.Add(Bind<&Ear::Frame>(&ear));
    // With time stopped the seconds stand still, but OnUpdate is still raised once a frame.
    Time::SetScale(0);
    Frame::Run(5);
    EXPECT_EQ(ear.ticks, 61);
    EXPECT_EQ(ear.frames, 1);
}

TEST_F(ClockTest, ListenersAreSpreadOverFiveFrames) {
    // Sized at once, because the listeners keep the addresses of the elements.
    std::vector<Ear> ears(6);
    for (Ear& each : ears) GameSupport::AddListener_FreeUpdate(Bind<&Ear::Frame>(&each));
    const auto heard = [&] {
        std::string all;
        for (const Ear& each : ears) all += char('0' + each.frames);
        return all;
    };
    Frame::Run(0.011f);
    EXPECT_EQ(heard(), "000000");
    Frame::Run(0.011f);
    EXPECT_EQ(heard(), "100001");                        // the sixth shares the first one's turn
    for (int i = 0; i < 4; i++) Frame::Run(0.03f);
    EXPECT_EQ(heard(), "111111");
    // The sixth shares this turn and must still be called after the first has left it.
    GameSupport::RemoveListener_FreeUpdate(Bind<&Ear::Frame>(&ears[0]));
    Frame::Run(0.03f);
    EXPECT_EQ(heard(), "111112");
}

TEST_F(ClockTest, PaysForTheTimeAway) {
    clock->Init();
    EXPECT_TRUE(ear.away.empty());
    Play(10);
    Frame::Focus(false);                                 // another window: the player may still be watching
    Play(5);
    Frame::Focus(true);
    EXPECT_TRUE(ear.away.empty());

    Frame::Pause(true);
    // Pausing saves at once and leaves the same text in the previous copy, so either file alone is
    // up to date.
    const std::string left = SaveText();
    EXPECT_EQ(ReadAll(folder / "save.json.previous"), left) << "the battery may end now";
    // 15 s were played, so the calendar stands 30 s after the pause. Focus going and coming back
    // around it must not pay a second time.
    Time::SetCalendar(Noon + 15 + 30);
    Frame::Focus(false);
    Frame::Pause(false);
    ASSERT_EQ(ear.away.size(), 1u);
    EXPECT_EQ(ear.away[0], 30);
    EXPECT_NE(SaveText(), left);
}

TEST_F(ClockTest, ClosedOrAsleepItWasAwayToo) {
    clock->Init();
    Play(5);
    // No pause was announced, so the gap shows only when the calendar has run 7200 s ahead of the
    // time played.
    Time::SetCalendar(Noon + 5 + 7200);                  // the machine slept, and nobody was told
    Play(1);
    EXPECT_EQ(ear.away, std::vector{7200.f});
    Frame::Pause(true);
    Time::SetCalendar(Noon + 7206 + 3600);
    Frame::Quit();                                       // closed from the task bar
    ear.away.clear();
    // The 3600 s of the pause were not paid before the game closed, so they are added to the 5 s
    // it was shut.
    Restart(Noon + 7206 + 3605);
    float seconds = 0;
    EXPECT_TRUE(DataContral::Game->TryConsumeInitialOfflineTime(seconds));
    EXPECT_EQ(seconds, 3605);
}

// Closed on the loading screen, the game owes the time still.
TEST_F(ClockTest, TheTimeBeforeTheStartIsOwedUntilItIsPaid) {
    Play(3);
    DataContral::SaveData();
    Restart(Noon + 3 + 600);
    Play(2);
    DataContral::SaveData();
    Restart(Noon + 3 + 1000);
    Play(5);
    clock->Init();
    ASSERT_EQ(ear.away.size(), 1u);
    // Counted from the first save at 3 s. The second was written at 605 s with the debt unpaid,
    // and counting from there would lose most of it. The 5 s played since the start are not part
    // of it.
    EXPECT_EQ(ear.away[0], 1000);
    clock->Init();
    EXPECT_EQ(ear.away.size(), 1u);
}

TEST_F(ClockTest, DaysBeginWithAStart) {
    DataContral::SaveData();
    // A day counts when the game is started on it: from the second day to the fourth the number
    // goes up by one only. A calendar set back changes nothing.
    const struct { int64_t at; int days; bool isNew; } starts[]{
        {Noon + 3600, 1, false}, {Noon + 86400, 2, true}, {Noon + 3 * 86400, 3, true},
        {Noon, 3, false}};                               // the clock was set back
    for (const auto& start : starts) {
        Restart(start.at);
        DataContral::SaveData();
        EXPECT_EQ(DataContral::Game->GameDay(), start.days);
        EXPECT_EQ(DataContral::Game->IsNewDay(), start.isNew);
    }
}

TEST_F(ClockTest, CountdownsEndOnceAndRefill) {
    PlayerModel& player = *DataContral::Player;
    WorldModel& world = DataContral::CurrentWorld();
    for (int i = 0; i < 5; i++) world.UseAD();
    EXPECT_EQ(world.ADNum(), 0);
    EXPECT_EQ(player.GetEventTime(Const::Key_ADRefreshTime, 0), 3600);
    player.SetEventTime("Key_Long", 3620);
    // Whole seconds are taken off, 3599 here. That leaves 1 of 3600, so the next tick refills the
    // adverts, and 21 of 3620, which two ticks bring to 19.
    EvtDispatcher::Trigger(Events::OnOfflineBack, 3599.9f);
    EXPECT_EQ(world.ADNum(), 0);
    Frame::Run(1);
    EXPECT_EQ(world.ADNum(), 5);
    world.UseAD();
    Frame::Run(1);
    EXPECT_EQ(world.ADNum(), 4);
    EXPECT_EQ(player.GetEventTime("Key_Long", 0), 19);
    // A number far beyond any integer must end the countdown at 0 and not overflow.
    EvtDispatcher::Trigger(Events::OnOfflineBack, 1e30f);
    EXPECT_EQ(player.GetEventTime("Key_Long", 0), 0);
    // Asking with a default also stores it, so adding 3 gives 10.
    EXPECT_EQ(player.GetEventNum("X", 7), 7);
    EXPECT_EQ(player.AddEventNum("X", 3), 10);
}

TEST_F(ClockTest, DelayedActionsFollowTheirClock) {
    int game = 0, real = 0;
    // Even without a delay the action waits for the next frame and never runs inside the call.
    ToolManager::DoAction(0, [&] { game++; });
    EXPECT_EQ(game, 0);
    Frame::Run(0.1f);
    EXPECT_EQ(game, 1);
    Time::SetScale(0);
    ToolManager::DoAction(1, [&] { game++; });
    ToolManager::DoActionRealtime(1, [&] { real++; });
    Play(2);
    EXPECT_EQ(game, 1);
    EXPECT_EQ(real, 1);
    Time::SetScale(1);
    Play(2);
    EXPECT_EQ(game, 2);

    const auto count = [](int& steps) -> Routine {
        for (;;) {
            steps++;
            co_await NextFrame();
        }
    };
    int first = 0, second = 0;
    IEnumeratorItem item;
    item.Start(count(first));
    // Start runs the routine up to its first wait, then a second Start replaces it. So first stays
    // at 1 while second goes on counting.
    item.Start(count(second));
    Play(1);
    EXPECT_EQ(first, 1);
    EXPECT_EQ(second, 3);
}
