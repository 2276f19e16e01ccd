/*
 * Plays the weapon screens: taking and leaving seats, merging, levelling and resetting, and the
 * page for characters. Weapons are put straight into the model, the screen is opened over them,
 * and fingers do the rest. Each result is then checked twice where it can be, in the model and on
 * the screen. A weapon is added by the ID of its table row but found again by the ID of its own
 * that it gets then, so the two must not be mixed up.
 */
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponMergeResult.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/goals/TutorialPanel.h"
#include "game/screens/growth/SkinRoot.h"
#include "game/screens/weapons/EquipRoot.h"
#include "game/screens/weapons/MergeRoot.h"
#include "game/screens/weapons/WeaponInfoDisplayPanel.h"
#include "game/screens/weapons/WeaponPanel.h"
#include "game/ui/UIRoot.h"
#include "tests/ui/ScreenTest.h"

class WeaponScreenTest : public ScreenTest {
protected:
    // The errors already there are noted as the last step. Later tests compare with this text, so
    // just what their own screens add can fail them.
    WeaponScreenTest() {
        Unlock({FeatureId::Equipment, FeatureId::Merge});
        LoadIcons();
        errors = player.Read({"errors"});                // there is no font for them to find
    }

    static void Unlock(std::initializer_list<FeatureId> features) {
        for (const FeatureId feature : features) DataContral::Player->Features->Unlock(feature);
    }
    static WeaponModel& Weapons() { return DataContral::Weapon(); }
    // Gives the weapons' own IDs in the order of the rows asked for. The same row may come several
    // times, and each gets its own weapon.
    static std::vector<int> AddWeapons(const std::vector<int>& dataIDs) {
        std::vector<int> ids;
        for (const int dataID : dataIDs) ids.push_back(AddWeapon(dataID)->ID());
        return ids;
    }

    WeaponPanel& Open() {
        WeaponPanel& screen = UIRoot::Add<WeaponPanel>();
        Wait(0.1);
        return screen;
    }
    // For buttons that the pages hand out as pointers, with no fixed path. The place on the screen
    // is divided by the unit scale, because the tap command counts in the units of the layout. A
    // null button ends this method but not the test that called it.
    void Press(const Button* button) {                   // a finger in the middle of it
        ASSERT_TRUE(button);
        const Vec2 at = Screen::FromWorld(button->GetNode()) / Screen::UnitScale();
        player.Do(fmt::format("tap ({}, {})", at.x, at.y));
        Wait(0.7);
    }
    std::string errors;
    const std::string equip = "WeaponPanel/Root/EquipRoot/", merge = "WeaponPanel/Root/MergeRoot/";
    const std::string tabs = "WeaponPanel/Root/Bottom/RootToggleList/";
};

TEST_F(WeaponScreenTest, AWeaponTakesASeatAndLeavesIt) {
    const std::vector<int> ids = AddWeapons({101, 302});
    EquipRoot& page = *Open().Equip;
    EXPECT_FALSE(page.GetSeatButton(1));                 // of six seats one is open
    EXPECT_EQ(Text(equip + "Top/ShowList/ShowWeaponItem (1)/Lock/LockInfo"), "6级解锁");
    // Equip on the card does not seat the weapon yet. It closes the card and keeps the weapon as
    // the selected one until a seat is pressed.
    Press(page.GetWeaponButton(ids[1]));
    Tap("WeaponInfoPanel/Root/Bottom/Equip");
    Wait(0.5);
    EXPECT_EQ(page.SelectedWeapon(), &Weapons().GetItem(ids[1]));
    Press(page.GetSeatButton(0));
    // The seat holds the very object that was selected. With that the choice is over, and the page
    // drops both the selection and its display.
    EXPECT_EQ(Weapons().GetCurrentWeapon(0), &Weapons().GetItem(ids[1]));
    EXPECT_FALSE(page.SelectedWeapon());
    EXPECT_FALSE(IsShown(equip + "SelectShow"));
    EXPECT_TRUE(IsShown(equip + "Top/ShowList/ShowWeaponItem/BaseWeaponItem"));

    Press(page.GetWeaponButton(ids[1]));
    Tap("WeaponInfoPanel/Root/Bottom/UnEquip");
    Wait(0.5);
    EXPECT_EQ(Weapons().GetCurrentWeapon(0), nullptr);
    EXPECT_TRUE(IsShown(equip + "Top/ShowList/ShowWeaponItem/Empty"));
}

TEST_F(WeaponScreenTest, TheTutorialReachesAWeaponFarDownTheList) {
    // 15 x 6 = 90 better weapons come in front of the 101, which puts its cell far below the edge.
    for (int i = 0; i < 15; i++) AddWeapons({103, 203, 303, 403, 503, 603});
    const int last = AddWeapons({101})[0];
    EquipRoot& page = *Open().Equip;
    Node& cell = page.GetWeaponButton(last)->GetNode();
    EXPECT_LT(Screen::FromWorld(cell).y, 0);             // below the screen
    // Scrolls the list until the cell can be touched. The press after it proves that: it goes to a
    // place on the screen, and the card must carry this weapon's name.
    EXPECT_TRUE(UIRoot::Add<TutorialPanel>().BringToFinger(cell));
    Press(page.GetWeaponButton(last));
    EXPECT_EQ(Text("WeaponInfoPanel/Root/Top/Name"), Weapons().GetItem(last).Name());
}

// Equipping all of the best, or merging, may take away what was just looking for a seat.
TEST_F(WeaponScreenTest, OneWeaponNeverTakesTwoSeats) {
    Unlock({FeatureId::Merge});
    for (const bool merges : {false, true}) {
        const std::vector<int> ids = AddWeapons({104, 301, 301, 301});
        EquipRoot& page = *Open().Equip;
        // The first round selects the 104, which equipping the best then seats. The second selects
        // one of the 301s, which the quick merge then uses up.
        page.ShowSelect(Weapons().GetItem(ids[merges ? 1 : 0]));
        std::vector<WeaponMergeResult> results;
        if (merges) EXPECT_TRUE(Weapons().TryQuickMergeWeapons(results));
        else EXPECT_TRUE(Weapons().TryEquipBestWeapons());
        Wait(0.1);
        EXPECT_FALSE(page.SelectedWeapon());
        EXPECT_FALSE(IsShown(equip + "SelectShow"));
        const std::vector<int> seats = Weapons().CurrentWeaponList();
        // Nothing is selected any more, so choosing a seat must change nothing. The seats were
        // copied before, to have something to compare with.
        page.Select(1);                                  // a finger that was already on its way
        EXPECT_EQ(Weapons().CurrentWeaponList(), seats);
        UIRoot::Close<WeaponPanel>();
        Wait(0.1);
    }
}

TEST_F(WeaponScreenTest, ARefusedTabLeadsBackToTheFirstPage) {
    Open();
    Tap(tabs + "Merge");
    Wait(0.2);
    EXPECT_TRUE(IsShown("WeaponPanel/Root/MergeRoot"));
    // Coming from Merge, the refused tab does not leave the player where he was: the first page is
    // shown, its tab is lit, and the reason is told once.
    Tap(tabs + "Skin");
    Wait(0.2);
    EXPECT_TRUE(IsShown("WeaponPanel/Root/EquipRoot"));
    EXPECT_FALSE(IsShown("WeaponPanel/Root/SkinRoot"));
    EXPECT_TRUE(IsShown(tabs + "Equip/On"));
    EXPECT_EQ(Text("TipPanel/TipList/NormalTip/Text (Label)"), "暂未开放");
    EXPECT_EQ(player.Read({"children", "TipPanel/TipList"}), "1");
}

TEST_F(WeaponScreenTest, ThreeOfAKindBecomeABetterOne) {
    // Four of these are 301s, one worn and one raised. The 506 cannot be merged at all, and the
    // 302 and 102 are there to be shut out by the choice.
    const std::vector<int> ids = AddWeapons({506, 302, 301, 102, 301, 301, 301});
    Weapons().GetItem(ids[4]).SetLV(7);
    Weapons().Equip(0, ids[2]);
    MergeRoot& page = *Open().Merge;
    Tap(tabs + "Merge");
    Wait(0.2);
    // A cell has to be active itself to count, so a mark on a cell that is switched off is left
    // out.
    const auto count = [&](const std::string& mark) {    // cells of the list with this mark
        int marked = 0;
        const Node& list = *Playtest::Find(merge + "WeaponList/Viewport/Content");
        for (int i = 0; i < list.ChildCount(); i++) marked += list.Child(i).IsActive() && list.Child(i).Get(mark).IsActive();
        return marked;
    };
    EXPECT_EQ(count("Lock"), 1);                         // nothing is better than the best
    // The page hands out the next fitting material each time. After three it has none to give,
    // although a fourth 301 lies in the list.
    for (int chosen = 0; chosen < 3; chosen++) {
        EXPECT_EQ(page.SelectedMaterialCount(), chosen);
        Press(page.GetNextMaterialButton());
    }
    EXPECT_FALSE(page.GetNextMaterialButton());
    // The 506, 302 and 102 are locked now, since none of them can join the 301s.
    EXPECT_EQ(count("Lock"), 3);
    EXPECT_EQ(count("Select"), 3);
    // SetLV counts from 0 and the label from 1, so 7 is shown as level 8.
    EXPECT_EQ(Text(merge + "Top/Target/TargetMergeItem/WeaponLv"), "8级");       // the highest of the three

    Tap(merge + "Top/BaseList/BaseItem1");               // the one that decided goes back, the next one takes over
    Wait(0.2);
    EXPECT_EQ(count("Lock"), 3);
    // Two of a kind are not enough. The locks stay, because the two that are left still decide the
    // kind.
    EXPECT_FALSE(page.MergeNowBtn->IsInteractable());
    Press(page.GetNextMaterialButton());
    EXPECT_TRUE(IsShown(merge + "Top/BaseList/BaseItem1"));

    const auto before = page.LastMergeResult;
    Press(page.MergeNowBtn.Get());
    EXPECT_NE(page.LastMergeResult, before);
    // 7 - 3 + 1 = 5. The result also takes over seat 0, where one of the 301s was worn, so merging
    // leaves no empty seat.
    EXPECT_EQ(Weapons().ItemList().size(), 5u);
    EXPECT_EQ(Weapons().GetCurrentWeapon(0), page.LastMergeResult->Target.get());
    EXPECT_EQ(page.SelectedMaterialCount(), 0);
    Wait(2);
    EXPECT_TRUE(IsShown("WeaponMergePanel/Root/RewardShow/RewardList/BaseItemUI"));
    player.Do("tap (540, 200)");
    Wait(0.5);
    EXPECT_FALSE(IsShown("WeaponMergePanel"));
    EXPECT_EQ(player.Read({"errors"}), errors);
}

// Those of its kind lie in front then.
TEST_F(WeaponScreenTest, TheFirstChoiceLeadsToTheTopOfTheList) {
    std::vector<int> rows;
    // 6 types x 3 grades x 3 of each make 54 weapons, more than the page can show at once. The IDs
    // are type x 100 + grade, from 101 to 603.
    for (int type = 1; type <= 6; type++) for (int grade = 1; grade <= 3; grade++) rows.insert(rows.end(), 3, type * 100 + grade);
    AddWeapons(rows);
    Open();
    Tap(tabs + "Merge");
    Wait(0.2);
    Scroll& list = Playtest::Find(merge + "WeaponList")->Need<Scroll>();
    // 0 is the bottom of the list and 1 the top. The last cell can then be pressed, and the choice
    // must bring the list back up to 1.
    list.SetNormalisedPosition({0, 0});
    Wait(0.1);
    EXPECT_LT(list.NormalisedPosition().y, 1);
    const Node& cells = *list.content;
    Press(cells.Child(cells.ChildCount() - 1).Get<Button>());
    Wait(0.1);
    EXPECT_EQ(list.NormalisedPosition().y, 1);
}

TEST_F(WeaponScreenTest, ALevelCostsWhatItsButtonSaysAndComesBackWhole) {
    const std::vector<int> ids = AddWeapons({103});
    const WeaponItemModel& weapon = Weapons().GetItem(ids[0]);
    Give(CurrencyType::Gold, 1000);
    Give(CurrencyType::WeaponUpgradeTicket, 100);
    const auto money = [] { return std::pair(Money(CurrencyType::Gold), Money(CurrencyType::WeaponUpgradeTicket)); };
    const auto full = money();
    Press(Open().Equip->GetWeaponButton(ids[0]));
    for (int level = 1; level < 4; level++) {
        // Read before the tap, since the price belongs to the level the weapon has now: gold
        // first, tickets second.
        const std::vector<float> price = weapon.ConsumeNums();
        ASSERT_EQ(price.size(), 2u);
        const auto before = money();
        Tap("WeaponInfoPanel/Root/Bottom/LevelUp");
        Wait(0.2);
        EXPECT_EQ(money(), std::pair(before.first - price[0], before.second - price[1]));
        EXPECT_EQ(Text("WeaponInfoPanel/Root/Top/LvProgressBG/LvScale"), fmt::format("{} / 20", level + 1));
    }
    Tap("WeaponInfoPanel/Root/Top/Reset");
    Wait(0.7);
    Tap("WeaponResetPanel/Root/Reset");
    Wait(0.7);
    // The three levels cost three different readings of the price, and the reset must give back
    // their whole sum, not just the last one.
    EXPECT_EQ(money(), full);
    EXPECT_EQ(Text("WeaponInfoPanel/Root/Top/LvProgressBG/LvScale"), "1 / 20");
    // At level 1 nothing has been spent, so a tip says so and the panel that asks does not open.
    Tap("WeaponInfoPanel/Root/Top/Reset");
    Wait(0.2);
    EXPECT_EQ(Text("TipPanel/TipList/NormalTip/Text (Label)"), "无需重置");
    EXPECT_FALSE(IsShown("WeaponResetPanel"));

    // Raised and closed at once, with no Wait: the level and its price must both be in the save by
    // the time of the restart.
    Tap("WeaponInfoPanel/Root/Bottom/LevelUp");
    Tap("WeaponInfoPanel/Root/Close");
    const auto left = money();
    EXPECT_LT(left, full);
    Restart();
    // Looked up anew by its own ID, which is the same after the restart; the reference from before
    // is not used again.
    EXPECT_EQ(Weapons().GetItem(ids[0]).DisplayLevel(), 2);
    EXPECT_EQ(money(), left);
}

TEST_F(WeaponScreenTest, EveryKindOfWeaponHasACard) {
    for (const WeaponItemData& row : DataContral::ExcleData().m_WeaponItemData) {
        UIRoot::Add<WeaponInfoDisplayPanel>().Init(row.ID);
        EXPECT_EQ(Text("WeaponInfoDisplayPanel/Root/Top/Name"), row.Name);
        Wait(0.05);
    }
    // Compared before ID 999 is tried, because the refusal of that one is logged.
    EXPECT_EQ(player.Read({"errors"}), errors);
    // An ID without a row makes the panel log the reason and close by itself instead of showing an
    // empty card.
    UIRoot::Add<WeaponInfoDisplayPanel>().Init(999);
    Wait(0.5);
    EXPECT_FALSE(IsShown("WeaponInfoDisplayPanel"));
    EXPECT_TRUE(Logged("武器展示界面初始化失败：不存在武器配置 ID 999。"));
}

// Its tab is closed in this version.
TEST_F(WeaponScreenTest, ACharacterIsUnlockedRaisedAndSentOut) {
    const std::string page = "WeaponPanel/Root/SkinRoot/", growth = "SkinUpgradePanel/Root/Bottom/";
    SkinModel& skins = DataContral::Skin();
    const SkinItemModel& skin = *skins.GetItems()[1];
    WeaponPanel& screen = Open();
    // Does by hand what the tab would do: one page off, the other on, and then Enter.
    screen.Equip->GetNode().SetActive(false);
    screen.Skin->GetNode().SetActive(true);
    screen.Skin->Enter();
    Wait(0.2);
    EXPECT_TRUE(IsShown(page + "Equiped"));
    Node& list = *Playtest::Find(page + "SkinList/Viewport/Content");
    Press(list.Child(1).Get<Button>());
    EXPECT_FALSE(Playtest::Find(page + "UnlockRoot/Unlock")->Get<Button>()->IsInteractable());
    // Enough cards for the unlocking and for the star after it, and not one more, so the count
    // must end at 0.
    skins.TryAddCards(skin.ID(), skin.NextStarCards() + skin.Data().StarNeedCards[1]);
    Tap(page + "UnlockRoot/Unlock");
    Wait(0.7);
    EXPECT_EQ(Text("NewSkinPanel/Root/Name"), skin.Data().Name);
    player.Do("tap (540, 200)");
    Wait(0.5);
    Tap(page + "Equip");
    Wait(0.2);
    EXPECT_EQ(skins.CurrentSkinID(), skin.ID());
    EXPECT_TRUE(IsShown(page + "Equiped"));

    Tap(page + "Upgrade");
    Wait(0.7);
    Give(CurrencyType::Elixir, 1e6f);
    // Taken before the star is raised. At this cap the level button asks for a star first, and the
    // later text sets the old cap, as the level reached, beside the new maximum.
    const int cap = skin.CurrentMaxLevel();
    while (skin.DisplayLevel() < cap) {
        Tap(growth + "LevelUpRoot/LevelUp");
        Wait(0.1);
    }
    EXPECT_EQ(Text(growth + "LevelUpRoot/LevelUp/Info"), "请先升星");
    Tap("SkinUpgradePanel/Root/RootToggleList/StarUp");
    Wait(0.2);
    Tap(growth + "StarUpRoot/StarUp");
    Wait(0.2);
    // Unlocking gave the first star, so one tap on StarUp leads to 2.
    EXPECT_EQ(skin.Star(), 2);
    EXPECT_EQ(skin.CardCount(), 0);
    EXPECT_EQ(Text("SkinUpgradePanel/Root/Top/LevelInfo/LevelValue"), fmt::format("{} / {}", cap, skin.CurrentMaxLevel()));
    EXPECT_EQ(player.Read({"errors"}), errors);
}
