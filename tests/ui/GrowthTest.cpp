/*
 * Plays the weapon forge from its own panel and from the HUD, with the balance written out in
 * fixed numbers: a strike costs 10 stones, the first rank is full after 5 strikes, and the rise
 * costs 30. The fixture opens the HUD, and the tests read the forge model next to the labels to
 * see that they agree.
 */
#include "engine/ui/Controls.h"
#include "game/core/models/FeatureUnlockModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/progression/WeaponForgeModel.h"
#include "game/progression/WeaponModel.h"
#include "game/screens/MainPanel.h"
#include "game/screens/growth/ForgeUpgradePanel.h"
#include "game/screens/growth/WeaponForgePanel.h"
#include "game/ui/UIRoot.h"
#include "tests/ui/ScreenTest.h"

namespace {
class GrowthTest : public ScreenTest {
protected:
    // Features are unlocked by number before MainPanel is built, so the HUD starts with them open.
    GrowthTest() {
        for (int id = int(FeatureId::Upgrade); id <= int(FeatureId::CurrencyAD); id++) DataContral::Player->Features->Unlock(FeatureId(id));
        UIRoot::Add<MainPanel>();
        Wait(0.2);
    }
    // Hides the inherited Restart. The UI tree is destroyed first, so that no panel outlives the
    // world it was showing.
    void Restart() {
        DestroyNow(UIRoot::Inst()->GetNode());
        CoreTest::Restart();
    }
    static float Owned(CurrencyType type) { return DataContral::CurrentWorld().GetCurrency(type); }
    static void Give(CurrencyType type, float amount) { DataContral::CurrentWorld().SetCurrency(type, amount); }
    // The path must name a node that exists, because the result of Find is used at once.
    static bool IsLit(const std::string& button) { return Playtest::Find(button)->Need<Selectable>().IsInteractable(); }
};
}

TEST_F(GrowthTest, TheForgeStrikesOnceATapAndRisesWhenItIsFull) {
    const WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    const std::string page = "WeaponForgePanel/Root/ForgeRoot/", rank = "WeaponForgePanel/Root/UpgradeRoot/";
    Give(CurrencyType::WeaponStone, 1000);
    int closed = 0;
    WeaponForgePanel& panel = UIRoot::Add<WeaponForgePanel>();
    panel.onClose = [&closed] { closed++; };
    for (int i = 1; i <= 5; i++) {
        EXPECT_TRUE(IsLit(page + "BaseBuyButton"));
        Tap(page + "BaseBuyButton");
        if (i < 5) Tap(page + "BaseBuyButton");          // the hammer is still up
        EXPECT_TRUE(panel.IsForgeAnimationPlaying());
        EXPECT_EQ(forge.ForgeExp(), i);
        Wait(1.3);
        EXPECT_FALSE(panel.IsForgeAnimationPlaying());
    }
    // 1000 - 5 * 10: the taps made while the hammer was up cost nothing.
    EXPECT_EQ(Owned(CurrencyType::WeaponStone), 950);
    EXPECT_FALSE(IsLit(page + "BaseBuyButton"));
    EXPECT_TRUE(IsShown(page + "Full"));

    Tap("WeaponForgePanel/Root/RootToggleList/Upgrade");
    EXPECT_EQ(Text(rank + "ProgressBG/ProgressScale"), "制造：<color=#516e26>5</color>/5");
    EXPECT_EQ(Text(rank + "ProbabilityItemList/ProbabilityItem_2/NextValue"), "40%");
    Tap(rank + "BaseBuyButton");
    // 950 - 30. The strikes then start again at 0, and the second rank needs 15.
    EXPECT_EQ(Owned(CurrencyType::WeaponStone), 920);
    EXPECT_EQ(Text(rank + "Rank"), "等级2");
    EXPECT_TRUE(IsShown(rank + "Lock"));
    EXPECT_FALSE(IsLit(rank + "BaseBuyButton"));
    EXPECT_EQ(Text("MainPanel/Root/Middle/BottomBtns/Forge/ForgeProgress/ForgeScale"), "0/15");

    // Closed twice in one moment, the panel must call onClose once.
    Tap("WeaponForgePanel/Root/Exit");
    UIRoot::Close<WeaponForgePanel>();                   // he walks away at the same moment
    EXPECT_EQ(closed, 1);
}

TEST_F(GrowthTest, AFullForgeIsRaisedFromTheHud) {
    const std::string hud = "MainPanel/Root/Middle/BottomBtns/Forge/", rank = "ForgeUpgradePanel/Root/UpgradeRoot/";
    // Five strikes at 10 each, so the loop ends with a full forge and an empty purse.
    Give(CurrencyType::WeaponStone, 50);
    ItemDisplayInfo reward;
    while (DataContral::Weapon().Forge->TryForge(reward));
    Tap(hud + "ForgeFull");
    Wait(0.7);
    EXPECT_FALSE(IsLit(rank + "BaseBuyButton")) << "thirty stones are missing";
    Give(CurrencyType::WeaponStone, 30);
    EXPECT_EQ(UIRoot::Get<ForgeUpgradePanel>()->GetUpgradeButton(), Playtest::Find(rank + "BaseBuyButton")->Get<Button>());
    Tap(rank + "BaseBuyButton");
    Tap("ForgeUpgradePanel/Root/Exit");
    Wait(0.5);
    EXPECT_FALSE(IsShown(hud + "ForgeFull"));
    EXPECT_TRUE(IsShown(hud + "ForgeNum"));
    Restart();
    // Read from the restarted game, so the rise and its price must both have been saved.
    EXPECT_EQ(DataContral::Weapon().Forge->ShowRank(), 2);
    EXPECT_EQ(Owned(CurrencyType::WeaponStone), 0);
}
