#include "engine/ui/Controls.h"
#include "game/core/save/PlayerInfo.h"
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
    std::string Toast() {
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
    for (const double wrong : {0.0, -1.0, double(INFINITY), double(NAN)}) EXPECT_THROW(UIRoot::Get<WaitPanel>()->ShowWaiting("", wrong, {}), ArgumentOutOfRange);
    const int second = UIRoot::Add<WaitPanel>().ShowWaiting("二", 15, [&] { late++; EXPECT_FALSE(UIRoot::Get<WaitPanel>()); });
    WaitPanel::EndWaiting(first);                        // its answer has come; somebody else waits now
    Wait(14);
    EXPECT_EQ(Text("WaitPanel/Root/Node/Text (Label)"), "二");
    EXPECT_EQ(late, 0);
    Wait(3);
    EXPECT_EQ(late, 1);
    WaitPanel::EndWaiting(second);

    UIRoot::Add<WaitPanel>().ShowRestartRequired("重启");
    UIRoot::Add<WaitPanel>().ShowWaiting("三", 1, [&] { late++; });
    UIRoot::Get<WaitPanel>()->CloseBtnCB();
    Wait(20);
    EXPECT_EQ(Text("WaitPanel/Root/Node/Text (Label)"), "重启");
    EXPECT_EQ(late, 1);
}

TEST_F(OnlineScreenTest, OnlyAYesIsTold) {
    int yes = 0;
    const auto ask = [&] {
        UIRoot::Add<ConfirmPanel>().ShowConfirmation("？", [&] { yes++; EXPECT_FALSE(UIRoot::Get<ConfirmPanel>()); });
        Wait(0.7);
    };
    for (const char* const no : {"ConfirmPanel/Root/Close", "(540, 100)"}) {
        ask();
        if (no[0] == '(') player.Do(std::string("tap ") + no);
        else Tap(no);
        Wait(0.5);
        EXPECT_FALSE(UIRoot::Get<ConfirmPanel>()) << no;
    }
    EXPECT_EQ(yes, 0);
    ask();
    ConfirmPanel& panel = *UIRoot::Get<ConfirmPanel>();
    Tap("ConfirmPanel/Root/OK");
    panel.OKBtnCB();                                     // again, while it goes
    EXPECT_EQ(yes, 1);
    Wait(0.5);
    UIRoot::Add<ConfirmPanel>().ShowConfirmation("？", {});
    EXPECT_FALSE(Playtest::Find("ConfirmPanel/Root/OK")->Need<Button>().IsInteractable());
}

TEST_F(OnlineScreenTest, SettingsAreKeptAndAResetAsksForARestart) {
    UIRoot::Add<SettingPanel>();
    Wait(0.7);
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

TEST_F(OnlineScreenTest, FiveTapsBeginAnew) {
    for (const int taps : {4, 5}) {
        EXPECT_FALSE(UIRoot::Get<WaitPanel>());
        UIRoot::Add<SettingPanel>();
        Wait(0.7);
        for (int i = 0; i < taps; i++) Tap("SettingPanel/Root/Debug1");
        if (taps == 4) Tap("SettingPanel/Root/Close");
        Wait(0.5);
    }
    EXPECT_EQ(Text("WaitPanel/Root/Node/Text (Label)"), "数据重置成功！请重启游戏！");
}

TEST_F(OnlineScreenTest, ACodeWaitsForItsListAndIsDroppedWithThePanel) {
    const auto publisher = std::make_shared<Publisher>("https://play.test");
    publisher->TellGame();
    publisher->codes = R"({"codes": [{"code": "GIFT", "rewards": [{"itemType": 0, "itemId": 1, "amount": 5}]}]})";
    Http::SetTransport(publisher);
    Publisher::IsReachable = false;
    const auto open = [&] {
        UIRoot::Add<SettingPanel>();
        Wait(0.7);
        player.Do(R"-(type "SettingPanel/Root/InputField (Legacy)" " gift")-");
    };
    const auto canRedeem = [] { return Playtest::Find("SettingPanel/Root/GetReward")->Need<Button>().IsInteractable(); };
    open();
    Tap("SettingPanel/Root/GetReward");
    EXPECT_EQ(Toast(), "配置获取失败，请稍后重试");
    RemoteConfigHandler::Init();
    Tap("SettingPanel/Root/GetReward");
    EXPECT_EQ(Toast(), "兑换码配置加载中，请稍后重试");
    Tap("SettingPanel/Root/GetReward");
    EXPECT_FALSE(canRedeem());
    Wait(0.6);
    EXPECT_EQ(Toast(), "配置获取失败，请稍后重试");
    EXPECT_TRUE(canRedeem());

    Publisher::IsReachable = true;
    Tap("SettingPanel/Root/GetReward");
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
