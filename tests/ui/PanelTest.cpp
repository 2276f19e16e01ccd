/*
 * Plays the HUD, its tips, the reward panels and the small controls as a player would, and checks
 * what is on show and what the purse holds. A test puts a screen up with UIRoot::Add, lets time
 * run with Wait, taps by node path or sends raw touches, and reads texts back. Game data and
 * screens are reached through static calls, so a test can change the data under a screen and see
 * it follow. The waits matter: too short, and a panel is still moving; too long, and a tip has
 * already gone.
 */
#include "engine/object/Template.h"
#include "engine/render/Render.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Touches.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/GameSupport.h"
#include "game/core/effects/VFX.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/BaseTask.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TaskModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/PASystem.h"
#include "game/screens/ItemInfoPanel.h"
#include "game/screens/RewardPanel.h"
#include "game/screens/StartPanels.h"
#include "game/screens/growth/AttributePanel.h"
#include "game/screens/growth/LevelUpRewardPanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/CurrencyFlyEffect.h"
#include "game/ui/CustomButton.h"
#include "game/ui/CustomToggle.h"
#include "game/ui/InputExtension.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"
#include "tests/online/SlowAdvert.h"
#include "tests/ui/ScreenTest.h"

namespace {
struct Counter : Object {
    int calls = 0;
    void Call() { calls++; }
};
}

TEST_F(ScreenTest, ATaskIsClaimedAndTheNextOneComes) {
    UIRoot::Add<MainPanel>();
    Wait(0.2);
    const std::string list = "MainPanel/Root/Top/TaskList/";
    EXPECT_TRUE(IsShown(list + "Task 1/TaskClick"));
    EXPECT_FALSE(UIRoot::MainPanel->GetMainTaskRewardButton(2));
    // The event alone finishes Task 1. Its entry turns from TaskClick to TaskFinish with a red
    // point, and no equipment has to be made for it.
    EvtDispatcher::Trigger(Events::OnGetOneEquip);
    Wait(0.1);
    EXPECT_TRUE(IsShown(list + "Task 1/TaskFinish/RedPoint/Icon"));
    const float before = Money(CurrencyType::Gold);
    Tap(list + "Task 1/TaskFinish");
    EXPECT_GT(Money(CurrencyType::Gold), before);        // before any coin has landed
    // By now the coins have landed and Task 2 has moved in, so the bar's number can be compared
    // with the purse, and the icons under Effect must be switched off again.
    Wait(2);
    EXPECT_FALSE(IsShown(list + "Task 1"));
    EXPECT_TRUE(IsShown(list + "Task 2/TaskClick"));
    EXPECT_EQ(Text("MainPanel/CurrencyBar/PinnedCurrencyList/PinnedCurrencySlot_0/Num"), std::to_string(int(Money(CurrencyType::Gold))));
    for (int i = 0; i < UIRoot::Inst()->Effect()->ChildCount(); i++) EXPECT_FALSE(UIRoot::Inst()->Effect()->Child(i).IsActive());
}

TEST_F(ScreenTest, TheMainLineNeverFoldsAwayBehindWishes) {
    UIRoot::Add<MainPanel>();
    // Tasks of groups 2 and 3 lengthen the list until it folds and TaskChange shows. The next main
    // task must still lie in the part that can be tapped.
    DataContral::Task().CreatGroupTask(2);
    DataContral::Task().CreatGroupTask(3);
    Wait(0.2);
    EvtDispatcher::Trigger(Events::OnGetOneEquip);
    Tap("MainPanel/Root/Top/TaskList/Task 1/TaskFinish");
    Wait(0.5);
    EXPECT_TRUE(IsShown("MainPanel/Root/Top/TaskList/TaskChange"));
    Tap("MainPanel/Root/Top/TaskList/Task 2/TaskClick"); // it would miss what is folded
}

TEST_F(ScreenTest, EveryTaskFitsItsEntry) {
    constexpr float smallest = 26;                       // letters never get smaller
    UIRoot::Add<MainPanel>();
    Wait(0.2);
    Label& text = Playtest::Find("MainPanel/Root/Top/TaskList/Task 1/TaskClick/TaskInfo")->Need<Label>();
    const float room = text.GetNode().GetRect()->Size().x;
    for (const TaskData& row : DataContral::ExcleData().m_TaskData) {
        text.SetText(DataContral::Task().CreateNewTaskById(row.Id)->GetInfoTxt());
        // Width grows with letter size, so the measured width is scaled down to size 26. A text
        // 400 wide at size 40 would need 400 x 26 / 40 = 260.
        EXPECT_LE(text.PreferredSize().x * smallest / text.LetterSize(), room) << row.Id << ": " << text.Text();
    }
}

TEST_F(ScreenTest, ALockedButtonTellsWhenItOpens) {
    UIRoot::Add<MainPanel>();
    Wait(0.2);
    // The first entry names std::pair and the others take their type from it. Its deduction also
    // turns the literals into plain pointers, so texts of different lengths fit one list.
    for (const auto& [button, answer] :
        {std::pair{"Shop", "跟随教程开放"}, {"Challenge", "建造封魔塔后开放"}, {"Forge/ForgeBuy", "跟随教程开放"}}) {
        Tap("MainPanel/Root/Middle/BottomBtns/" + std::string(button));
        Wait(0.5);
        EXPECT_EQ(Text("TipPanel/TipList/NormalTip/Text (Label)"), answer) << button;
        // With the half second before, 2.6 seconds have passed. The tip has to be gone by then, or
        // the next round could read this button's answer again.
        Wait(2.1);
        EXPECT_FALSE(IsShown("TipPanel"));
    }
}

TEST_F(ScreenTest, TheForgeTakesOneBlowAtATime) {
    const std::string forge = "MainPanel/Root/Middle/BottomBtns/Forge/";
    UIRoot::Add<MainPanel>();
    Wait(0.2);
    EXPECT_FALSE(IsShown(forge + "ForgeProgress"));
    DataContral::Player->Features->Unlock(FeatureId::Forge);
    EXPECT_TRUE(IsShown(forge + "ForgeProgress"));
    Tap(forge + "ForgeBuy");
    EXPECT_FALSE(UIRoot::MainPanel->IsForgeAnimationPlaying()) << "there are no stones";
    Give(CurrencyType::WeaponStone, 1000);
    const auto stonesAfterTap = [&] {
        Tap(forge + "ForgeBuy");
        return Money(CurrencyType::WeaponStone);
    };
    const float left = stonesAfterTap();
    EXPECT_LT(left, 1000);
    // 0.8 seconds into the blow a tap costs nothing. After 2.5 more it is over, and the next tap
    // is paid for again.
    Wait(0.8);
    EXPECT_TRUE(UIRoot::MainPanel->IsForgeAnimationPlaying());
    EXPECT_EQ(stonesAfterTap(), left);
    Wait(2.5);
    EXPECT_FALSE(UIRoot::MainPanel->IsForgeAnimationPlaying());
    EXPECT_LT(stonesAfterTap(), left);
}

TEST_F(ScreenTest, PowerThatRisesAgainCountsOn) {
    TipPanel& tips = UIRoot::Add<TipPanel>();
    tips.ShowPowerChange(100, 110);
    Wait(0.3);
    // This change starts where the first one ended, so the tip that is up is carried on and no
    // second one is added: 100 to 110 to 125 makes 25, not 15.
    tips.ShowPowerChange(110, 125);
    EXPECT_EQ(player.Read({"children", "TipPanel/TipList"}), "1");
    EXPECT_EQ(Text("TipPanel/TipList/PowerUpTip/Power/ChangePower"), "25");
    // Start and end are now both 100. No change is left to tell, and the panel goes at once
    // instead of waiting out its time.
    tips.ShowPowerChange(125, 100);                      // as it was
    EXPECT_FALSE(IsShown("TipPanel"));
}

TEST_F(ScreenTest, ADiskThatStaysFullIsToldEachMinute) {
    UIRoot::Inst()->GetNode().Add<StartPanels>();
    // A directory cannot be opened as a file, so a save that is first written under this name
    // fails.
    std::filesystem::create_directory(folder / "save.json.new");             // stands for a full disk
    // Two and a half minutes go by before there is a HUD, yet one tip must greet the player there,
    // not one for each minute missed.
    Wait(150);                                           // on a screen before the HUD
    UIRoot::Add<MainPanel>();
    for (int minute = 0; minute < 3; minute++) {
        Wait(0.5);
        EXPECT_EQ(player.Read({"children", "TipPanel/TipList"}), "1");
        EXPECT_EQ(Text("TipPanel/TipList/NormalTip/Text (Label)"), "进度无法保存，请检查磁盘空间");
        Wait(4);
        EXPECT_FALSE(IsShown("TipPanel"));
        player.Do("wait for TipPanel up to 62");
    }
}

TEST_F(ScreenTest, AttributesAreShownAsTheyAre) {
    UIRoot::Add<AttributePanel>();
    Wait(0.7);
    const std::string rows = "AttributePanel/Root/Scroll View/Viewport/HighInfo/";
    EXPECT_EQ(Text(rows + "AttributeUI (2)"), "暴击率");
    EXPECT_EQ(Text(rows + "AttributeUI (2)/Value"), "5%");
    // 0.05 + 0.125 = 0.175, shown as 17.5% with its half kept. There is no Wait before the check,
    // so the row has to follow the modifier at once.
    PASystem::Inst().RefreshModifier(20010, 0.125f, ModifierSource::Temporary, "Test");
    EXPECT_EQ(Text(rows + "AttributeUI (2)/Value"), "17.5%");
    Tap("AttributePanel/Root/Close");
    Wait(0.5);
    EXPECT_FALSE(IsShown("AttributePanel"));
}

TEST_F(ScreenTest, AWordOverAPlaceGoesByItself) {
    Instantiate(*Template::Load("Pool/VFX"));
    VFX::ShowTip("到了", {});
    Wait(0.1);
    EXPECT_EQ(Text("UITip/Tip/Text"), "到了");
    Wait(1.4);
    EXPECT_FALSE(IsShown("UITip"));
    VFX::RemoveResources(VFX::GetTentacle(nullptr));
}

TEST_F(ScreenTest, MoneyListClosesWithATapElsewhere) {
    UIRoot::Add<MainPanel>();
    Wait(0.2);
    const std::string bar = "MainPanel/CurrencyBar/";
    // Elixir has no place of its own while the list is folded, so the HUD answers with the expand
    // button. Once the list is open it answers with Elixir's row.
    const auto isTarget = [&](const char* path) {
        return UIRoot::MainPanel->GetCurrencyBarTra(CurrencyType::Elixir) == Playtest::Find(bar + path);
    };
    EXPECT_TRUE(isTarget("CurrencyExpandButton"));
    Tap(bar + "CurrencyExpandButton");
    Wait(0.1);
    EXPECT_TRUE(isTarget("ExpandedCurrencyList/Elixir"));
    // A tap inside the list leaves it open; one on Exp, outside it, folds it.
    Tap(bar + "ExpandedCurrencyList");
    EXPECT_TRUE(IsShown(bar + "ExpandedCurrencyList"));
    Tap(bar + "Exp");
    EXPECT_FALSE(IsShown(bar + "ExpandedCurrencyList"));
    Tap(bar + "CurrencyExpandButton");
    Tap(bar + "CurrencyExpandButton");
    EXPECT_FALSE(IsShown(bar + "ExpandedCurrencyList"));
}

TEST_F(ScreenTest, WhatWaitsForTheHudRunsOnceAReturn) {
    Counter first, second;
    UIRoot& screens = *UIRoot::Inst();
    UIRoot::Add<MainPanel>();
    screens.AddBackEvts(Bind<&Counter::Call>(&first));
    EXPECT_EQ(first.calls, 1);                           // nothing lies over the HUD
    UIRoot::Add<RewardPanel>();
    {
        // This counter dies at the end of the block with its callback still waiting. The callback
        // was added before the other two, yet it must not use up the return that belongs to first.
        Counter gone;
        screens.AddBackEvts(Bind<&Counter::Call>(&gone));
    }
    screens.AddBackEvts(Bind<&Counter::Call>(&first));
    screens.AddBackEvts(Bind<&Counter::Call>(&second));
    Wait(0.1);
    EXPECT_EQ(first.calls, 1);
    // One return to the HUD runs one waiting callback: first has its turn, and second stays for
    // later.
    UIRoot::Close<RewardPanel>();
    Wait(0.1);
    EXPECT_EQ(first.calls, 2);
    EXPECT_EQ(second.calls, 0);
    // While panels are not allowed, coming back to the HUD runs nothing. The callback must be
    // kept, and run once they are allowed again, with no further panel to close.
    UIRoot::SetCanShowPanel(false);
    UIRoot::Add<RewardPanel>();
    UIRoot::Close<RewardPanel>();
    Wait(0.1);
    EXPECT_EQ(second.calls, 0);
    UIRoot::SetCanShowPanel(true);
    Wait(0.1);
    EXPECT_EQ(second.calls, 1);
}

TEST_F(ScreenTest, LayersNeverReachTheFixedOnes) {
    UIRoot::Add<MainPanel>();
    // Layers have to be given back. If each opening used up two of them, 700 rounds would take
    // 1400 and the popup would end far above 990.
    for (int i = 0; i < 700; i++) {
        UIRoot::Add<TipPanel>();
        UIRoot::Close<TipPanel>();
    }
    RewardPanel& popup = UIRoot::Add<RewardPanel>();
    EXPECT_LT(popup.GetCurrentSortLayer(), 990);
    EXPECT_GT(popup.GetCurrentSortLayer(), UIRoot::MainPanel->GetCurrentSortLayer());
}

TEST_F(ScreenTest, RewardsAppearOneByOneWhileTimeStandsStill) {
    // Game time stands still, so the panel's steps have to run on time that is not scaled.
    Time::SetScale(0);
    const ItemDisplayInfo gold{BaseItemType::Currency, int(CurrencyType::Gold), "1.2K"}, nothing{BaseItemType::Currency, 99, "?"};
    UIRoot::Add<RewardPanel>().ShowRewards({gold, nothing, gold});
    const auto shown = [] {
        int count = 0;
        Node& list = *Playtest::Find("RewardPanel/Root/RewardList");
        for (int i = 0; i < list.ChildCount(); i++) count += list.Child(i).IsActive();
        return count;
    };
    Wait(0.05);
    EXPECT_EQ(shown(), 1);
    // By 0.85 seconds three cells are up, although currency 99 cannot be resolved. That entry is
    // logged and does not hold up the reward after it.
    Wait(0.8);
    EXPECT_EQ(shown(), 3);
    EXPECT_TRUE(Logged("无法解析物品，类型:Currency ID:99"));
    Playtest::Find("RewardPanel/Root/RewardList")->Child(1).Need<Button>().onClick();
    EXPECT_EQ(Text("ItemInfoPanel/Root/Name"), "铜钱");
    Wait(0.7);
    player.Do("tap (540, 60)");                          // beside it
    Wait(0.5);
    EXPECT_FALSE(IsShown("ItemInfoPanel"));
    Tap("RewardPanel/Root/Close");
    Wait(0.1);
    EXPECT_THROW(Tap("RewardPanel/Root/Close"), std::exception);             // it shrinks, and answers no more
    Wait(0.5);
    EXPECT_FALSE(IsShown("RewardPanel"));
    // The scale is set by a static call, so it is put back for whatever runs next in this process.
    Time::SetScale(1);
}

TEST_F(ScreenTest, ALevelPaysOnce) {
    // Holds each advert open until the test calls Answer, which leaves time to tap other things
    // while it runs.
    SlowAdvert& adverts = Node::Create("SDK").Add<SlowAdvert>();
    UIRoot::Add<MainPanel>();
    UIRoot::Add<LevelUpRewardPanel>().ShowRewards({{2, CurrencyType::Gold, 100}});
    Wait(0.7);
    EXPECT_EQ(Text("LevelUpRewardPanel/Root/Title/Text"), "升到2级");
    Tap("LevelUpRewardPanel/Root/ADButton");
    ASSERT_TRUE(adverts.answer);
    adverts.Answer(false);                               // left early: he may try again
    EXPECT_EQ(Money(CurrencyType::Gold), 0);
    Tap("LevelUpRewardPanel/Root/ADButton");
    Tap("LevelUpRewardPanel/Root/Close");                // the advert's answer decides
    EXPECT_EQ(Money(CurrencyType::Gold), 0);
    adverts.Answer(false);
    // The mark goes from 0 to 2 in the same tap that brings the gold from 0 to 100, so a level is
    // not marked as paid while the player has nothing for it.
    const auto paid = [] { return DataContral::Player->GetEventNum(ExpItemModel::RewardedLevel, 0); };
    EXPECT_EQ(paid(), 0);                                // killed now, the game still owes it
    Tap("LevelUpRewardPanel/Root/Close");
    EXPECT_EQ(Money(CurrencyType::Gold), 100);
    EXPECT_EQ(paid(), 2);
    Wait(0.5);
    UIRoot::Add<LevelUpRewardPanel>().ShowRewards({{3, CurrencyType::Gold, 100}});
    Wait(0.7);
    Tap("LevelUpRewardPanel/Root/ADButton");
    adverts.Answer(true);
    // 100 from level 2 and 5 x 100 for level 3: a watched advert pays five times the reward, with
    // no tap on Close.
    EXPECT_EQ(Money(CurrencyType::Gold), 600);
}

TEST_F(ScreenTest, TheSecondTapOnACrossPressesNothingBelow) {
    // Fills the whole root and lies under the panel, so it would catch a tap that the closing
    // panel lets through.
    Instantiate(*Template::Parse("Below | fill | Image | Button", "Below"), UIRoot::Inst()->Root());
    Counter below;
    Playtest::Find("Below")->Need<Button>().onClick.Add(Bind<&Counter::Call>(&below));
    UIRoot::Add<AttributePanel>();
    Wait(0.7);
    // Taken once, before the first tap, because the finger stays on this spot while the panel goes
    // away. Raw touches are used since Tap fails when its target cannot be reached.
    const Vec2 cross = Screen::FromWorld(*Playtest::Find("AttributePanel/Root/Close"));
    for (int tap = 0; tap < 3; tap++) {
        Touches::Press(0, cross);
        Wait(0.04);
        Touches::Release(0, cross);
        Wait(0.04);
    }
    EXPECT_EQ(below.calls, 0);
    Wait(0.5);
    Tap("Below");
    EXPECT_EQ(below.calls, 1);
}

TEST_F(ScreenTest, TwoFingersAndMoneyForOne) {
    static const auto shop = Template::Parse("Shop\n"
                                             "  A | left 0 440, middle 0 132 | use cells/BuyButton\n"
                                             "  B | right 0 440, middle 0 132 | use cells/BuyButton\n", "shop");
    Node& node = Instantiate(*shop, UIRoot::Inst()->Root());
    Counter bought;
    Give(CurrencyType::Gold, 150);
    for (const char* each : {"A", "B"}) {
        BaseBuyButton& button = node.Get(each).Need<BaseBuyButton>();
        // The button takes the price itself here and the callback just counts, so the purse shows
        // what was really paid.
        button.SetAutoPay(true);
        button.SetCB(Bind<&Counter::Call>(&bought));
        button.SetConsume(CurrencyType::Gold, 100);
    }
    Wait(0.1);
    const Vec2 a = Screen::FromWorld(node.Get("A")), b = Screen::FromWorld(node.Get("B"));
    // Both fingers are down before either lifts, and both lift with no Wait between. The first
    // purchase leaves 150 - 100 = 50, too little for the second, so one callback comes.
    Touches::Press(0, a);
    Touches::Press(1, b);
    Wait(0.05);
    Touches::Release(0, a);
    Touches::Release(1, b);
    Wait(0.05);
    EXPECT_EQ(bought.calls, 1);
    EXPECT_EQ(Money(CurrencyType::Gold), 50);
}

TEST_F(ScreenTest, WhoWaitsForAFlightIsAlwaysTold) {
    Counter landed;
    const Callback<> told = Bind<&Counter::Call>(&landed);
    // With nullptr for a target nothing flies and the call answers false, but the 30 is still
    // added and the callback comes at once.
    EXPECT_FALSE(CurrencyFlyEffect::AddCurrencyAndPlay(CurrencyType::Gold, {}, 30, nullptr, told, 15));
    EXPECT_EQ(landed.calls, 1);
    EXPECT_EQ(Money(CurrencyType::Gold), 30);
    Node& target = Node::Create("Target", UIRoot::Inst()->Root());
    // No icons: false again, and still told. The five icons after it make one flight and one call,
    // so 1 + 1 + 1 = 3 in the end.
    EXPECT_FALSE(CurrencyFlyEffect::Play(CurrencyType::Gold, {}, &target, told, 0));
    EXPECT_TRUE(CurrencyFlyEffect::Play(CurrencyType::Gold, {}, &target, told, 5));
    Wait(0.7);
    Destroy(target);                                     // the icons land where it was
    Wait(1);
    EXPECT_EQ(landed.calls, 3);
}

TEST_F(ScreenTest, AButtonThatAnswersWhenTouchedAnswersOnce) {
    Instantiate(*Template::Parse("Strike | centre 0 200, middle 0 200 | Image | CustomButton", "Strike"), UIRoot::Inst()->Root());
    CustomButton& strike = UIRoot::Inst()->Root()->Get("Strike").Need<CustomButton>();
    Counter strikes;
    strike.onClick.Add(Bind<&Counter::Call>(&strikes));
    Wait(0.1);
    // A tap is a press and a release. This button answers the press, so the release must not count
    // as a second click.
    Tap("Strike");
    EXPECT_EQ(strikes.calls, 1);
}

TEST_F(ScreenTest, AToggleTellsWhetherItCanBeUsed) {
    CustomToggle& toggle = Node::Create("Toggle", UIRoot::Inst()->Root()).Add<CustomToggle>();
    std::string heard;
    // onInteractableOn carries the state as it is and onInteractableOff its opposite. Both fire at
    // each of the two changes, in this order.
    toggle.onInteractableOn.Add({[&](bool can) { heard += can ? "on " : "off "; }});
    toggle.onInteractableOff.Add({[&](bool cannot) { heard += cannot ? "locked " : "open "; }});
    toggle.SetInteractable(false);
    toggle.SetInteractable(true);
    EXPECT_EQ(heard, "off locked on open ");
}

TEST_F(ScreenTest, AFingerOnAScreenIsToldFromOneOnTheWorld) {
    Instantiate(*Template::Parse("Panel | Canvas\n"
                                 "  Joystick | centre 0 200, middle 0 200 | Image touch\n", "panel"), UIRoot::Inst()->Root());
    Wait(0.1);
    const Vec2 middle = Render::ScreenSize() * 0.5f;
    // Joystick holds "stick" in small letters only, so the filter does not match it and the hit
    // counts.
    EXPECT_TRUE(InputExtension::Raycast(middle, "Stick"));
    EXPECT_FALSE(InputExtension::Raycast(middle, "Joy")) << "what is named like the filter is let through";
    EXPECT_FALSE(InputExtension::Raycast({1, 1}, "Stick"));
}
