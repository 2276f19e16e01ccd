/*
 * Plays the waiting, confirming and settings panels against a publisher that answers HTTP requests
 * inside the test. Publish installs it as the transport, Connect binds a user for the cloud save,
 * and Open shows the settings; the tests then tap and let time pass with Wait. Much depends on
 * what happens between a request and its answer: panels close, other waits begin, or the list of
 * codes arrives late.
 */
#include "engine/ui/Controls.h"
#include "game/core/save/GameInfo.h"
#include "game/core/save/PlayerInfo.h"
#include "game/online/CloudSaveManager.h"
#include "game/online/RemoteConfigHandler.h"
#include "game/screens/online/ConfirmPanel.h"
#include "game/screens/online/SettingPanel.h"
#include "game/screens/online/WaitPanel.h"
#include "game/ui/UIRoot.h"
#include "tests/ui/ScreenTest.h"
#include "tools/playtest/Publisher.h"

#include <cmath>

class OnlineScreenTest : public ScreenTest {
protected:
    // The publisher's services, and what this player has played.
    std::shared_ptr<Publisher> Publish(int gameTime = 0) {
        // Shared with Http, so a test can go on changing codes, copies and meddle after it has
        // become the transport. Call it before Connect, whose requests go through it.
        const auto publisher = std::make_shared<Publisher>("https://play.test");
        publisher->TellGame();
        Http::SetTransport(publisher);
        DataContral::GameData().GameTime = gameTime;
        return publisher;
    }
    void Connect() {
        CloudSaveManager& cloud = Node::Create("Cloud").Add<CloudSaveManager>();
        cloud.Initialize();
        cloud.BindUserId("device:1", {});
        Wait(2);
    }
    void Open() {
        UIRoot::Add<SettingPanel>();
        Wait(0.7);
    }
    void Confirm(const char* button) {
        Tap(button);
        Wait(0.7);
        Tap("ConfirmPanel/Root/OK");
    }
    std::string WaitText() const { return Text("WaitPanel/Root/Node/Text (Label)"); }

    std::string Toast() {
        // The tip needs a moment to appear, and the 3 seconds after reading let it go before the
        // next one is read. A call thus costs 3.3 seconds of game time.
        Wait(0.3);
        const std::string text = Text("TipPanel/TipList/NormalTip/Text (Label)");
        Wait(3);
        return text;
    }
};

TEST_F(OnlineScreenTest, AWaitEndsByItselfAndNeverASecondOne) {
    int late = 0;
    UIRoot::Add<WaitPanel>();
    Wait(9.5);
    EXPECT_TRUE(UIRoot::Get<WaitPanel>());
    Wait(1);
    EXPECT_FALSE(UIRoot::Get<WaitPanel>());

    const int first = UIRoot::Add<WaitPanel>().ShowWaiting("一", 5, [&] { late++; });
    // A wait has to end, so zero, negative, infinite and NaN times are refused, and the wait
    // already running is left as it is.
    for (const double wrong : {0.0, -1.0, double(INFINITY), double(NAN)})
        EXPECT_THROW(UIRoot::Get<WaitPanel>()->ShowWaiting("", wrong, {}), ArgumentOutOfRange);
    // The second wait takes the panel over, so the callback of the first never runs although its 5
    // seconds pass. Its own comes at 15, between the checks at 14 and 17, with the panel already
    // gone.
    const int second = UIRoot::Add<WaitPanel>().ShowWaiting("二", 15, [&] {
        late++;
        EXPECT_FALSE(UIRoot::Get<WaitPanel>());
    });
    WaitPanel::EndWaiting(first);                        // its answer has come; somebody else waits now
    Wait(14);
    EXPECT_EQ(WaitText(), "二");
    EXPECT_EQ(late, 0);
    Wait(3);
    EXPECT_EQ(late, 1);
    WaitPanel::EndWaiting(second);

    UIRoot::Add<WaitPanel>().ShowRestartRequired("重启");
    // The demand for a restart can be neither replaced by a later wait nor closed, and the
    // callback of this wait is never called.
    UIRoot::Add<WaitPanel>().ShowWaiting("三", 1, [&] { late++; });
    UIRoot::Get<WaitPanel>()->CloseBtnCB();
    Wait(20);
    EXPECT_EQ(WaitText(), "重启");
    EXPECT_EQ(late, 1);
}

TEST_F(OnlineScreenTest, OnlyAYesIsTold) {
    int yes = 0;
    const auto ask = [&] {
        UIRoot::Add<ConfirmPanel>().ShowConfirmation("？", [&] {
            yes++;
            EXPECT_FALSE(UIRoot::Get<ConfirmPanel>());
        });
        Wait(0.7);
    };
    for (const char* const no : {"ConfirmPanel/Root/Close", "(540, 100)"}) {
        ask();
        // A leading bracket marks a point beside the panel rather than a path.
        if (no[0] == '(') player.Do(std::string("tap ") + no);
        else Tap(no);
        Wait(0.5);
        EXPECT_FALSE(UIRoot::Get<ConfirmPanel>()) << no;
    }
    EXPECT_EQ(yes, 0);
    ask();
    ConfirmPanel& panel = *UIRoot::Get<ConfirmPanel>();
    Tap("ConfirmPanel/Root/OK");
    // Called directly while the panel is still closing, so the reference is still valid; the yes
    // must not count twice.
    panel.OKBtnCB();                                     // again, while it goes
    EXPECT_EQ(yes, 1);
    Wait(0.5);
    UIRoot::Add<ConfirmPanel>().ShowConfirmation("？", {});
    EXPECT_FALSE(IsLit("ConfirmPanel/Root/OK"));
}

TEST_F(OnlineScreenTest, SettingsAreKeptAndAResetAsksForARestart) {
    Open();
    Tap("SettingPanel/Root/VibrationBtn/Btn");
    player.Do("drag SettingPanel/Root/Music/SettingSlider/Knob to (640, 1700) 0.2");
    const float music = DataContral::PlayerData().MusicScale;
    EXPECT_LT(music, 0.8f);
    Tap("SettingPanel/Root/Close");
    Wait(0.5);
    Restart();
    EXPECT_EQ(DataContral::PlayerData().MusicScale, music);
    EXPECT_FALSE(DataContral::PlayerData().HasVibrations);
}

// The place is unseen: a finger may find it by itself.
TEST_F(OnlineScreenTest, FiveTapsBeginAnewWhenThePlayerSaysSo) {
    for (const char* const answer : {"SettingPanel/Root/Close", "ConfirmPanel/Root/Close", "ConfirmPanel/Root/OK"}) {
        EXPECT_FALSE(UIRoot::Get<WaitPanel>());
        if (!UIRoot::Get<SettingPanel>()) Open();
        // Four taps must not ask, five do. The rounds are four taps and leave, five and no, five
        // and yes; only the last one resets.
        const int taps = std::string_view(answer).starts_with("Setting") ? 4 : 5;
        for (int i = 0; i < taps; i++) Tap("SettingPanel/Root/Debug1");
        Wait(0.7);
        EXPECT_EQ(bool(UIRoot::Get<ConfirmPanel>()), taps == 5);
        Tap(answer);
        Wait(0.5);
    }
    EXPECT_EQ(WaitText(), "数据重置成功！请重启游戏！");
}

TEST_F(OnlineScreenTest, ACodeWaitsForItsListAndIsDroppedWithThePanel) {
    const auto publisher = Publish();
    publisher->codes = R"({"codes": [{"code": "GIFT", "rewards": [{"itemType": 0, "itemId": 1, "amount": 5}]}]})";
    // Static, so it holds beyond this publisher until it is turned back below.
    Publisher::IsReachable = false;
    const auto open = [&] {
        Open();
        // The text has a bracket followed by a quote after Legacy, which would end a plain raw
        // string, hence the dash in the delimiter. The leading space and small letters must still
        // match GIFT.
        player.Do(R"-(type "SettingPanel/Root/InputField (Legacy)" " gift")-");
    };
    const auto canRedeem = [] { return IsLit("SettingPanel/Root/GetReward"); };
    open();
    Tap("SettingPanel/Root/GetReward");
    EXPECT_EQ(Toast(), "配置获取失败，请稍后重试");
    RemoteConfigHandler::Init();
    Tap("SettingPanel/Root/GetReward");
    EXPECT_EQ(Toast(), "兑换码配置加载中，请稍后重试");
    Tap("SettingPanel/Root/GetReward");
    // Dark while the list is being fetched; the failure has to light the button again.
    EXPECT_FALSE(canRedeem());
    Wait(0.6);
    EXPECT_EQ(Toast(), "配置获取失败，请稍后重试");
    EXPECT_TRUE(canRedeem());

    Publisher::IsReachable = true;
    Tap("SettingPanel/Root/GetReward");
    // The redemption is dropped with the panel, so there are still 0 diamonds. The list has
    // arrived meanwhile, and the next tap pays at once.
    Tap("SettingPanel/Root/Close");
    Wait(1);
    open();
    EXPECT_TRUE(canRedeem());
    EXPECT_EQ(player.Read({"Diamond"}), "0");
    Tap("SettingPanel/Root/GetReward");
    EXPECT_EQ(player.Read({"Diamond"}), "5");
    Wait(0.7);
    EXPECT_TRUE(IsShown("RewardPanel"));
}

TEST_F(OnlineScreenTest, LessReplacesMoreOnlyAfterASecondQuestion) {
    const auto publisher = Publish(900);
    publisher->copies["device:1"] = {"save-1", DataContral::LocalSaveToJson(), 5000};
    Open();
    EXPECT_EQ(Text("SettingPanel/Root/ID"), "云存档暂不可用");
    Tap("SettingPanel/Root/Close");
    Wait(0.5);
    Connect();
    Open();
    EXPECT_EQ(Text("SettingPanel/Root/ID"), "ID：device:1");
    // Play time is set again right before the tap. 900 seconds are too short for an upload, 1000
    // are enough.
    DataContral::GameData().GameTime = 900;
    Tap("SettingPanel/Root/SaveYunData");
    EXPECT_EQ(Toast(), "游玩时间太短");
    DataContral::GameData().GameTime = 1000;
    Confirm("SettingPanel/Root/SaveYunData");
    EXPECT_EQ(WaitText(), "正在上传云存档，请稍候……");
    EXPECT_FALSE(IsLit("SettingPanel/Root/LoadYunData"));
    Wait(2);
    // The player's own seconds come earlier in this text and move with the test, so only the part
    // after them is compared.
    EXPECT_NE(Text("ConfirmPanel/Root/Info").find("秒，低于云存档的5000秒。"), std::string::npos);
    Tap("ConfirmPanel/Root/Close");
    Wait(0.5);
    EXPECT_EQ(publisher->copies["device:1"].gameTime, 5000);
    Confirm("SettingPanel/Root/SaveYunData");
    Wait(2);
    Tap("ConfirmPanel/Root/OK");
    Wait(2.7);
    EXPECT_EQ(Toast(), "云存档上传成功");
    // The copy went from 5000 down to 1000 plus the seconds that passed in the test.
    EXPECT_LT(publisher->copies["device:1"].gameTime, 1100);
    publisher->meddle = [](const HttpRequest&, HttpAnswer& answer) { answer.status = 500; };
    Confirm("SettingPanel/Root/LoadYunData");
    Wait(1);
    EXPECT_EQ(Toast(), "云存档操作失败，请稍后重试");
}

// The player must start the game again, wherever he is by then.
TEST_F(OnlineScreenTest, ARestoredSaveIsToldAlsoWhenTheSettingsAreClosed) {
    const auto publisher = Publish(1000);
    // The snapshot is taken before GameTime is raised, so the copy holds 1000 and the player 5000.
    publisher->copies["device:1"] = {"save-1", DataContral::ExportCloudSnapshot().Json, 1000};
    DataContral::GameData().GameTime = 5000;
    Connect();
    Open();
    Tap("SettingPanel/Root/LoadYunData");
    Wait(0.7);
    EXPECT_NE(Text("ConfirmPanel/Root/Info").find("秒，高于云存档的1000秒。"), std::string::npos);
    Tap("ConfirmPanel/Root/OK");
    UIRoot::Get<WaitPanel>()->CloseBtnCB();              // as after a minute
    // The restore goes on with both panels gone, and the notice has to open by itself.
    UIRoot::Close<SettingPanel>();
    Wait(4);
    EXPECT_EQ(WaitText(), "云存档已恢复，请完全关闭并重新启动游戏。");
}
