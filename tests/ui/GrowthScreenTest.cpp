/*
 * Plays the growth screens: forge, upgrades, scrolls, companions and the automatic attack, with
 * the HUD open behind them. A test gives measured sums of money, taps the buttons a player would
 * tap, and compares the labels, the balance and the model. Prices are read from the model before
 * the tap that spends them, because the tap may already change them. Where a test restarts the
 * game, it fetches the models anew and checks that level and balance came back.
 */
#include "engine/ui/Controls.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TempAbilityModel.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/FriendItemModel.h"
#include "game/growth/FriendModel.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/growth/FriendInfoPanel.h"
#include "game/screens/growth/FriendPanel.h"
#include "game/screens/growth/StudyFinishPanel.h"
#include "game/screens/growth/StudyPanel.h"
#include "game/screens/growth/UpGradePanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/screens/weapons/ForgeUpgradePanel.h"
#include "game/screens/weapons/WeaponForgePanel.h"
#include "game/ui/UIRoot.h"
#include "tests/online/SlowAdvert.h"
#include "tests/ui/ScreenTest.h"

namespace {
class GrowthScreenTest : public ScreenTest {
protected:
    // Unlocks the features by number from Upgrade to CurrencyAD, so a feature outside that range
    // is not touched. This comes before MainPanel is added, so that the HUD is built with them
    // open.
    GrowthScreenTest() {
        for (int id = int(FeatureId::Upgrade); id <= int(FeatureId::CurrencyAD); id++) DataContral::Player->Features->Unlock(FeatureId(id));
        UIRoot::Add<MainPanel>();
        Wait(0.2);
    }
};
}

TEST_F(GrowthScreenTest, TheForgeStrikesOnceATapAndRisesWhenItIsFull) {
    const WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    const std::string page = "WeaponForgePanel/Root/ForgeRoot/", rank = "WeaponForgePanel/Root/UpgradeRoot/";
    const std::vector<WeaponForgeData>& ranks = DataContral::ExcleData().m_WeaponForgeData;
    const int full = ranks[0].NeedLV;
    float stones = 1000;
    Give(CurrencyType::WeaponStone, stones);
    int closed = 0;
    WeaponForgePanel& panel = UIRoot::Add<WeaponForgePanel>();
    panel.onClose = [&closed] { closed++; };
    for (int i = 1; i <= full; i++) {
        EXPECT_TRUE(IsLit(page + "BaseBuyButton"));
        // The price of this strike, read before the tap. The second tap falls into the animation
        // and must neither cost stones nor add experience, or the sums below would be off.
        stones -= float(forge.ForgeConsume());
        Tap(page + "BaseBuyButton");
        if (i < full) Tap(page + "BaseBuyButton");       // the hammer is still up
        EXPECT_TRUE(panel.IsForgeAnimationPlaying());
        EXPECT_EQ(forge.ForgeExp(), i);
        Wait(1.3);
        EXPECT_FALSE(panel.IsForgeAnimationPlaying());
    }
    EXPECT_EQ(Money(CurrencyType::WeaponStone), stones);
    EXPECT_FALSE(IsLit(page + "BaseBuyButton"));
    EXPECT_TRUE(IsShown(page + "Full"));

    Tap("WeaponForgePanel/Root/RootToggleList/Upgrade");
    EXPECT_EQ(Text(rank + "ProgressBG/ProgressScale"), fmt::format("制造：<color=#516e26>{0}</color>/{0}", full));
    // The table holds a fraction and the label a whole percentage: 0.4 is shown as 40%.
    EXPECT_EQ(Text(rank + "ProbabilityItemList/ProbabilityItem_2/NextValue"), fmt::format("{0:.0f}%", ranks[1].WeaponProbability0 * 100));
    stones -= forge.UpgradeConsumeNums()[0];
    Tap(rank + "BaseBuyButton");
    EXPECT_EQ(Money(CurrencyType::WeaponStone), stones);
    EXPECT_EQ(Text(rank + "Rank"), "等级2");
    // The new rank starts at 0 strikes, so the next rise is locked again until its own NeedLV is
    // reached.
    EXPECT_TRUE(IsShown(rank + "Lock"));
    EXPECT_FALSE(IsLit(rank + "BaseBuyButton"));
    EXPECT_EQ(Text("MainPanel/Root/Middle/BottomBtns/Forge/ForgeProgress/ForgeScale"), fmt::format("0/{0}", ranks[1].NeedLV));

    // Two ways of closing meet here, and onClose must still run just once.
    Tap("WeaponForgePanel/Root/Exit");
    UIRoot::Close<WeaponForgePanel>();                   // he walks away at the same moment
    EXPECT_EQ(closed, 1);
}

TEST_F(GrowthScreenTest, AFullForgeIsRaisedFromTheHud) {
    const std::string hud = "MainPanel/Root/Middle/BottomBtns/Forge/", rank = "ForgeUpgradePanel/Root/UpgradeRoot/";
    const WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    // Exactly the price of the strikes that fill the first rank. The loop below spends it all,
    // which leaves a full forge and no stones for the rise.
    Give(CurrencyType::WeaponStone, float(forge.ForgeConsume() * DataContral::ExcleData().m_WeaponForgeData[0].NeedLV));
    ItemDisplayInfo reward;
    while (DataContral::Weapon().Forge->TryForge(reward)) {}
    Tap(hud + "ForgeFull");
    Wait(0.7);
    EXPECT_FALSE(IsLit(rank + "BaseBuyButton")) << "the stones for it are missing";
    Give(CurrencyType::WeaponStone, forge.UpgradeConsumeNums()[0]);
    // The panel must hand out the very button that is on the screen.
    EXPECT_EQ(UIRoot::Get<ForgeUpgradePanel>()->GetUpgradeButton(), Playtest::Find(rank + "BaseBuyButton")->Get<Button>());
    Tap(rank + "BaseBuyButton");
    Tap("ForgeUpgradePanel/Root/Exit");
    Wait(0.5);
    EXPECT_FALSE(IsShown(hud + "ForgeFull"));
    EXPECT_TRUE(IsShown(hud + "ForgeNum"));
    Restart();
    // Rank 2 and the empty purse must both have been saved. The model is fetched again because
    // forge was taken before the restart.
    EXPECT_EQ(DataContral::Weapon().Forge->ShowRank(), 2);
    EXPECT_EQ(Money(CurrencyType::WeaponStone), 0);
}

TEST_F(GrowthScreenTest, ALevelCostsWhatItsButtonSays) {
    const std::string list = "UpGradePanel/Root/BasicUpgradeRoot/Scroll View/Viewport/Content/", row = list + "MainItemCom";
    EvolveModel& evolve = *DataContral::CurrentWorld().EvolveSystem;
    const BaseItemModel& strength = *evolve.GetItemModel(1001);
    float gold = 1000;
    Give(CurrencyType::Gold, gold);
    const UpGradePanel& panel = UIRoot::Add<UpGradePanel>();
    Wait(0.1);
    EXPECT_EQ(panel.GetUpgradeButton(1001), Playtest::Find(row + "/Show")->Get<Button>());
    // 2001 is a point of the advanced page, so there is no button for it here and the result is
    // null.
    EXPECT_FALSE(panel.GetUpgradeButton(2001));
    EXPECT_EQ(Text(row + "/Value"), "0 <color=#516e26> >1");
    for (const char* place : {"/Show", "/Info"}) {       // its button, then the row itself
        EXPECT_EQ(Text(row + "/Show/ConsumeList/ConsumeItem"), fmt::format("{0}", strength.Consume()));
        gold -= strength.Consume();
        Tap(row + place);
        EXPECT_EQ(Money(CurrencyType::Gold), gold);
        EXPECT_EQ(Text(row + "/Lv"), fmt::format("等级{0} / {1}", strength.LV(), strength.MaxLv()));
    }
    EXPECT_EQ(strength.LV(), 2);
    const float tooLittle = strength.Consume() - 1;
    // Give adds, and a negative sum takes away. With 900 left and a price of 50 it would get 49 -
    // 900 = -851, which leaves 49, one short of the price.
    Give(CurrencyType::Gold, tooLittle - gold);
    EXPECT_FALSE(IsLit(row + "/Show"));
    Tap(row + "/Info");
    EXPECT_EQ(strength.LV(), 2) << "there is no money left";
    const std::string value = Text(row + "/Value");
    Tap("UpGradePanel/Root/Bottom/Exit");
    Restart();
    EXPECT_EQ(DataContral::CurrentWorld().EvolveSystem->GetItemModel(1001)->LV(), 2);
    EXPECT_EQ(Money(CurrencyType::Gold), tooLittle);
}

TEST_F(GrowthScreenTest, WhenAllPointsAreFullTheFireRisesOneStage) {
    const std::string page = "UpGradePanel/Root/AdvancedUpgradeRoot/", list = page + "Scroll View/Viewport/Content/MainItemCom";
    EvolveModel& evolve = *DataContral::CurrentWorld().EvolveSystem;
    // Fills the points other than 2001. For that one the loop ends before its first step, so its
    // levels are left for the taps below.
    for (const auto& item : evolve.AdvancedItemModels()) while (item->ID() != 2001 && item->LV() < item->MaxLv()) item->AddLV();
    Give(CurrencyType::UpgradeTokenA, 1000);
    UIRoot::Add<UpGradePanel>();
    Wait(0.1);
    Tap("UpGradePanel/Root/Bottom/RootToggleList/Advanced");
    Wait(0.1);
    const auto fire = [&] { return std::stof(player.Read({"fill", page + "Progress/ProgressValue"})); };
    // In this stage the fire fills from 0.094 to 0.235 in step with the levels: 20 of 25 give
    // 0.094 + 0.141 * 0.8 = 0.2068.
    EXPECT_NEAR(fire(), 0.094 + (0.235 - 0.094) * 20 / 25, 0.01);
    EXPECT_EQ(Text(list + "#6/RankLock/RankLockInfo"), "打通<color=#506d24>开脉</color>穴脉解锁");
    for (int i = 0; i < 5; i++) {
        // The button for the rise may not show before the fifth level is there. Then it shows, but
        // stays dark until both prices can be paid.
        EXPECT_FALSE(IsShown(page + "Advanced"));
        Tap(list + "/Show");
    }
    EXPECT_TRUE(IsShown(list + "/Max"));
    EXPECT_NEAR(fire(), 0.235, 0.01);
    Wait(0.1);
    EXPECT_FALSE(IsLit(page + "Advanced"));
    const std::vector<float> price = evolve.AdvancedConsumeNums();
    Give(CurrencyType::Gold, price[0]);
    // One token more than the price: the 1 left over, next to 0 gold, shows that exactly the price
    // was taken.
    Give(CurrencyType::UpgradeTokenB, price[1] + 1);
    // Kept as text before the tap, since the finish panel has to show the same reward after the
    // rise.
    const std::string promised = Text(page + "NextReward/RewardList/RewardItem#2");
    Tap(page + "Advanced");
    Wait(0.3);
    EXPECT_EQ(evolve.Rank(), 1);
    EXPECT_EQ(Money(CurrencyType::Gold), 0);
    EXPECT_EQ(Money(CurrencyType::UpgradeTokenB), 1);
    EXPECT_EQ(Text("EvolutionFinishPanel/Root/Reward/RewardList/RewardItem#2"), promised);
    Tap("EvolutionFinishPanel/Root/Close");
    Wait(0.1);
    EXPECT_FALSE(IsShown(page + "Advanced"));
    EXPECT_TRUE(IsShown(page + "StarList/StarItem (1)/Show"));
    EXPECT_TRUE(IsShown(page + "StarList/StarItem (2)/Next"));
    EXPECT_EQ(Text(list + "/Lv"), "等级0 / 5");
}

TEST_F(GrowthScreenTest, ScrollsAreReadFromBelowUpwards) {
    const std::string list = "StudyPanel/Root/Scroll View/Viewport/Content/StudyItem";
    const StudyModel& study = DataContral::Study();
    const StudyItemModel& scroll = *study.ItemList()[0];
    Give(CurrencyType::Gold, float(scroll.Consume() + 60));
    UIRoot::Add<StudyPanel>();
    Wait(0.1);
    const std::string first = list + "#21";              // behind the template; three are sealed ones
    EXPECT_EQ(Text(first + "/Point/ID"), "1");
    EXPECT_EQ(Text(first + "/Current/Study/Time"), "时间:<color=#feec00>" + EngineExtension::ToTimeStrChinese(scroll.StudyingTime()));
    Tap(first + "/Current/Study");
    EXPECT_EQ(Money(CurrencyType::Gold), 60);
    // Paying starts the clock at the full time of the scroll and closes the panel with the same
    // tap.
    EXPECT_EQ(study.StudyingTime(), scroll.Data().Time);
    EXPECT_FALSE(UIRoot::Get<StudyPanel>());

    for (const auto& item : study.ItemList()) {
        EXPECT_EQ(study.CurrentItem(), item.get());
        // Init on the finish panel is what completes the scroll: the item is unlocked right after
        // it, and the next turn of the loop expects CurrentItem to have moved on.
        UIRoot::Add<StudyFinishPanel>().Init(*item);
        EXPECT_TRUE(item->IsUnlock());
        const std::string shown = std::string("StudyFinishPanel/Root/StudyItem") + (item->Attributes().size() > 1 ? "2" : "");
        // The label must match Info up to its first full-width comma. Without a comma, find
        // returns npos and substr takes the whole text.
        EXPECT_EQ(Text(shown + "/AttributeName") + " +" + Text(shown + "/AttributeValue"),
            item->Data().Info.substr(0, item->Data().Info.find("，")));
        UIRoot::Close<StudyFinishPanel>();
        Wait(0.4);
    }
    UIRoot::Add<StudyPanel>();
    Wait(0.1);
    EXPECT_TRUE(IsShown(first + "/Finish"));
    EXPECT_TRUE(IsShown(list + "2#2/Finish"));
    EXPECT_FALSE(IsShown(first + "/Current"));
}

TEST_F(GrowthScreenTest, EveryCompanionHasOneBed) {
    const std::string hut = "FriendPanel/Root/", beds = hut + "Top/ShowList/ShowFightItem";
    const std::string list = hut + "Scroll View/Viewport/Content/BaseFriendItem";
    FriendModel& model = DataContral::Friend();
    SlowAdvert& adverts = Node::Create("Adverts").Add<SlowAdvert>();
    const auto open = [&](int place) {
        Tap(list + "#" + std::to_string(place));
        Wait(0.7);
    };
    UIRoot::Add<FriendPanel>();
    Wait(0.1);
    EXPECT_TRUE(IsShown(beds + "/Empty"));
    EXPECT_FALSE(IsShown(beds + " (1)/Lock/ADButton")) << "there is nobody who could sleep in it";
    open(1);
    EXPECT_FALSE(IsLit("FriendInfoPanel/Root/Equip"));
    UIRoot::Close<FriendInfoPanel>();
    Wait(0.4);

    // The dark button above showed that a companion without a level cannot be equipped; one level
    // for each makes them ready.
    for (const auto& companion : model.ItemList()) companion->AddLV();
    open(1);
    Tap("FriendInfoPanel/Root/Equip");
    Wait(0.4);
    EXPECT_EQ(Text(beds + " (1)/Lock/ADButton/Text"), "1/1");
    Tap(beds + " (1)/Lock/ADButton");
    Tap(hut + "Exit");                                   // not before the answer is there
    // The answer must find the panel still open, since Exit does nothing while the advert runs.
    // One advert opens the second bed; the label of the third then reads 2/2.
    adverts.Answer(true);
    Wait(0.1);
    EXPECT_TRUE(IsShown(beds + " (1)/Empty"));
    EXPECT_EQ(Text(beds + " (2)/Lock/ADButton/Text"), "2/2");

    open(2);
    Tap("FriendInfoPanel/Root/Equip");
    Wait(0.4);
    open(3);
    Tap("FriendInfoPanel/Root/Equip");                   // both beds are taken
    Wait(0.4);
    EXPECT_TRUE(IsShown(hut + "SelectShow"));
    EXPECT_FALSE(IsShown(beds + " (2)/Select"));
    // Done behind the open choice: {1, 2} becomes {-1, 2} and then {3, 2}. The tap on the second
    // bed must not put 3 there as well; it just ends the choice. -1 marks a place without a
    // companion.
    model.UnEquip(0);
    model.Equip(3);                                      // it has found one meanwhile
    Tap(beds + " (1)/Select");
    EXPECT_EQ(model.CurrentFriendList(), (std::vector{3, 2, -1, -1, -1}));
    EXPECT_FALSE(IsShown(hut + "SelectShow"));
    Tap(hut + "Exit");
    Wait(0.1);
    EXPECT_FALSE(IsShown("FriendPanel"));
}

TEST_F(GrowthScreenTest, ACompanionRisesForTheGoldThatIsShown) {
    FriendItemModel& wick = *DataContral::Friend().ItemList()[0];
    // The price is read before the levels are added; the 100 left at the end show that they did
    // not change it.
    Give(CurrencyType::Gold, wick.Consume() + 100);
    UIRoot::Add<FriendInfoPanel>().Init(wick);
    Wait(0.7);
    const std::string popup = "FriendInfoPanel/Root/";
    EXPECT_FALSE(IsLit(popup + "LevelUp"));
    while (!wick.CanAdvanced()) wick.AddLV();
    // The levels were added past the panel, so it is set up again to show them.
    UIRoot::Get<FriendInfoPanel>()->Init(wick);
    // The damage promised here must be the current one after the rise.
    EXPECT_EQ(Text(popup + "Info/NextDamage"), "27");
    EXPECT_EQ(Text(popup + "EffectList/EffectItem/Info"), "铜钱加成 +3%");
    Tap(popup + "LevelUp");
    EXPECT_EQ(Money(CurrencyType::Gold), 100);
    EXPECT_EQ(Text(popup + "Info/CurrentDamage"), "27");
    EXPECT_EQ(Text(popup + "LvProgress/LvScale"), "0 / 60");
    EXPECT_FALSE(IsLit(popup + "LevelUp"));
}

TEST_F(GrowthScreenTest, BladesFightByThemselvesOnceForFree) {
    const std::string popup = "AutoAttackPanel/Root/";
    TempAbilityModel& abilities = *DataContral::CurrentWorld().TempAbilities;
    const auto open = [this] {
        Tap("MainPanel/Root/Middle/OtherBtns/AutoAttack");
        Wait(0.7);
    };
    open();
    Tap(popup + "Free");
    Wait(0.4);
    EXPECT_FALSE(IsShown("AutoAttackPanel"));
    EXPECT_TRUE(abilities.HasAbility(TempAbility::AutoAttackKey));
    open();
    EXPECT_TRUE(IsShown(popup + "Atciveing"));
    abilities.RemoveAbility(TempAbility::AutoAttackKey);                     // time is up
    // The free turn does not come back when the ability ends under the open panel; the advert is
    // what remains.
    EXPECT_FALSE(IsShown(popup + "Free"));
    Wait(0.1);
    EXPECT_FALSE(IsLit(popup + "ADButton")) << "there is no advert";

    SlowAdvert& adverts = Node::Create("Adverts").Add<SlowAdvert>();
    // The adverts came into being after the panel was opened, so this event makes it look again.
    EvtDispatcher::Trigger(Events::OnRewardADStateChange);
    Wait(0.1);
    // Refused first, then watched. A refusal leaves the panel open with a button that can be
    // tapped again; a watched advert grants the ability and closes the panel.
    for (const bool hasWatched : {false, true}) {
        Tap(popup + "ADButton");
        // Dark while the advert runs, so that a second one cannot be asked for.
        EXPECT_FALSE(IsLit(popup + "ADButton"));
        adverts.Answer(hasWatched);
        Wait(0.4);
        EXPECT_EQ(abilities.HasAbility(TempAbility::AutoAttackKey), hasWatched);
        EXPECT_EQ(IsShown("AutoAttackPanel"), !hasWatched);
    }
}
