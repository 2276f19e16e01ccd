// A rewarded advert pays whoever watches it to the end, answers once, and gives the game its time back.
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/DayTaskModel.h"
#include "game/online/SDKManager.h"
#include "game/screens/online/ADPanel.h"
#include "game/ui/UIRoot.h"
#include "tests/core/CoreTest.h"

// Each test gets an SDKManager that has been initialised and a screen with a UIRoot. Every answer
// to Ask adds a word to answers, so one string shows how many answers came and in which order.
class AdvertTest : public CoreTest {
protected:
    AdvertTest() : sdk(Node::Create("SDK").Add<SDKManager>()) {
        Instantiate(*Template::Parse("UI | Canvas isScreen | UIRoot\n  Root\n", "UI"));
        sdk->Init();
    }

    void Ask() { sdk->ShowRewardAD("Test", {[this](bool isWatched) { answers += isWatched ? "yes " : "no "; }}); }
    static Node* Shown() {
        for (const auto& root : Scenes::Surviving().roots) if (root->name == "Advert") return root.get();
        return nullptr;
    }
    // A missing advert ends only this helper; the test that called it goes on.
    static void TapClose() {
        ASSERT_TRUE(Shown());
        Shown()->Get("House/Close").Need<Button>().onClick();
    }
    static void Wait(float seconds) { Play(seconds, 0.1f); }

    Ref<SDKManager> sdk;
    std::string answers;
};

TEST_F(AdvertTest, WatchedToTheEndIsPaidAndAnsweredOnce) {
    // Half speed, so that the check after closing can tell a scale that was put back from one that
    // was just set to 1.
    DataContral::SetTime(0.5f);
    EXPECT_TRUE(sdk->IsReadey() && sdk->IsRewardADReady());
    Ask();
    EXPECT_TRUE(sdk->IsRewardADShowing());
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_TRUE(UIRoot::Get<ADPanel>());
    Ask();                                               // while it shows
    EXPECT_EQ(answers, "no ");
    Wait(6);
    TapClose();
    EXPECT_EQ(Time::Scale(), 0.5f);
    // Refused like the one before it. Two refusals and then the watched advert make "no no yes ".
    Ask();                                               // before the answer has come
    Wait(0.5f);
    EXPECT_EQ(answers, "no no yes ");
    EXPECT_FALSE(sdk->IsRewardADShowing() || Shown() || UIRoot::Get<ADPanel>());
    DataContral::SetTime(1);
}

TEST_F(AdvertTest, ItIsCountedInTheSaveOfItsReward) {
    DataContral::LoadData();
    DataContral::CurrentWorld().DayTask->Unlock();
    // The test itself saves nothing after this, yet both the diamonds and the count of the day
    // task must outlive the restart.
    sdk->ShowRewardAD("Test", [](bool) { DataContral::CurrentWorld().Earn({{CurrencyType::Diamond, 5.f}}); });
    Wait(6);
    TapClose();
    Wait(0.5f);
    Restart();                                           // the battery ended
    EXPECT_EQ(Money(CurrencyType::Diamond), 5);
    EXPECT_EQ(DataContral::CurrentWorld().DayTask->GetTaskProgress(5), 1);
}

TEST_F(AdvertTest, LeavingEarlyPaysNothing) {
    Ask();
    // Two seconds are too short for the reward; the tests that are paid wait six.
    Wait(2);
    TapClose();
    Wait(0.5f);
    EXPECT_EQ(answers, "no ");
}

TEST_F(AdvertTest, WithoutAdvertsTheAnswerIsNo) {
    Adverts::SetScript({.isReady = false});
    Ask();
    // An advert whose start has no value, then one whose start is false. Each gets a new
    // SDKManager, initialised after the script has changed; with the first Ask that makes three
    // refusals.
    for (const std::optional<bool> start : {std::optional<bool>(), std::optional<bool>(false)}) {
        Adverts::SetScript({.start = start});
        sdk = Node::Create("SDK").Add<SDKManager>();
        sdk->Init();
        Ask();
    }
    EXPECT_EQ(answers, "no no no ");
    EXPECT_FALSE(Shown());
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(AdvertTest, ALateNoticeAnswersNobodyElse) {
    Ask();
    // A closing notice with another number must neither end the advert that shows nor use up its
    // answer.
    Adverts::Notices()(Adverts::Notice::Closed, 0);      // of some older advert
    EXPECT_TRUE(sdk->IsRewardADShowing());
    Wait(6);
    TapClose();
    Wait(0.5f);
    EXPECT_EQ(answers, "yes ");
}
