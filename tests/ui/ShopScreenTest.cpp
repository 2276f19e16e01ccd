// What the shop sells is paid once, seen, and never holds the player.
#include "engine/animation/Animation.h"
#include "engine/ui/Controls.h"
#include "game/core/Const.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/WorldInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/goals/SignPanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/screens/shop/ShopExtractCardsPanel.h"
#include "game/screens/shop/ShopPanel.h"
#include "game/screens/shop/ShopProbabilityPanel.h"
#include "game/shop/ShopDayRewardModel.h"
#include "game/shop/ShopItemModel.h"
#include "game/shop/ShopModel.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/UIRoot.h"
#include "tests/online/SlowAdvert.h"
#include "tests/ui/ScreenTest.h"

// Adds three things to the screen fixture: icons, adverts that wait for the test to answer them,
// and a count of the draws the shop reports. The money spent can then be held against the draws
// that were really made.
class ShopScreenTest : public ScreenTest {
protected:
    ShopScreenTest() : adverts(Node::Create("SDK").Add<SlowAdvert>()) {
        LoadIcons();
        // The listener is bound to a member, and members are built before this body runs, so draws
        // is ready to count from the first event.
        EvtDispatcher::AddListener(Events::OnShopBoxDrawCompleted, Bind<&Counter::Add>(&draws));
    }

    struct Counter : Object {
        int events = 0, things = 0;
        // Argument 2 of the event is the number of things drawn: a single draw adds 1 to both
        // fields, a draw of ten adds 1 to events and 10 to things.
        void Add(const EvtArgs& args) {
            events++;
            things += args.Get<int>(2);
        }
    };
    static ShopBoxModel& Silver() { return *DataContral::Shop().WeaponBoxes()[0]; }
    static Button& ButtonAt(const std::string& place) { return Playtest::Find(place)->Need<Button>(); }
    ShopPanel& Open() {
        ShopPanel& shop = UIRoot::Add<ShopPanel>();
        Wait(0.1);
        return shop;
    }

    Counter draws;
    SlowAdvert& adverts;
    // silver is built from content, and members are built in the order they are declared, so
    // content has to stay in front.
    const std::string content = "ShopPanel/Root/Scroll View/Viewport/Content/", silver = content + "ShopWeaponSection/SilverBox/";
    const std::string result = "ShopExtractCardsPanel/Root/";
};

TEST_F(ShopScreenTest, QuickFingersPayForWhatTheySee) {
    Give(CurrencyType::Diamond, 5000);
    Open();
    // The first click begins a draw, and the second must find the shop busy: one event, not two.
    // Calling onClick directly leaves no frame between them.
    ButtonAt(silver + "Once").onClick();                 // two fingers in one frame
    ButtonAt(silver + "Ten").onClick();
    EXPECT_EQ(draws.events, 1);
    // Three places with 40 taps each make 120 taps. Purse and draws are compared after each one,
    // so a payment without its draw, or a draw without its payment, shows at the tap that caused
    // it.
    for (const char* finger : {"tap (540, 500)", "tap (700, 100)", "tap (540, 500)"})         // the casket, and the draw after it
        for (int i = 0; i < 40; i++) {
            player.Do(finger);
            ASSERT_EQ(Money(CurrencyType::Diamond), float(5000 - Silver().SingleConsume() * draws.things));
            ASSERT_EQ(draws.events, draws.things);       // one at a time, as it was begun
        }
    // At least 3 and at most 11 draws for 120 taps: the fingers do start new draws, but cannot
    // skip through the one on show.
    EXPECT_GT(draws.events, 2);
    EXPECT_LT(draws.events, 12);                         // each was shown to its end
    Wait(3);
    Tap(result + "Back");
    Wait(0.3);                                           // it lies where the other one lay
    Tap("ShopPanel/Root/Bottom/Exit");
    Wait(0.1);
    EXPECT_TRUE(UIRoot::Inst()->Panels().empty());
}

TEST_F(ShopScreenTest, TheBestComesLast) {
    auto& panel = UIRoot::Add<ShopExtractCardsPanel>();
    const auto weapon = [](int id) { return ItemDisplayInfo{BaseItemType::Weapon, id, "1"}; };
    // 104 is handed in first and must end up in the last cell. The draw type, not the number of
    // rewards, decides the buttons at the end: three rewards, and still Ten is offered.
    panel.Init(Silver(), {weapon(104), weapon(101), weapon(103)}, ShopDrawType::Ten);
    Wait(0.7);
    // Before the casket is opened the player can already go back.
    EXPECT_TRUE(IsShown(result + "Back") && IsShown(result + "Start") && !panel.HasStartedChestOpen());
    Tap(result + "Start");
    EXPECT_TRUE(panel.HasStartedChestOpen());
    const auto size = [&](int cell) { return Playtest::Find(result + "RewardList")->Child(cell).LocalScale().x; };
    Wait(0.4);
    EXPECT_EQ(size(0), 0);
    // 0.65 seconds after the tap. The second cell began at 0.5 + 0.1 = 0.6 and is growing, while
    // at 0.4 even the first still had size 0.
    Wait(0.25);
    EXPECT_GT(size(1), 0.5f);
    // 0.4 + 0.25 + 0.7 = 1.35, just the sum given here, so the buttons must still be hidden; the
    // next 0.1 brings them.
    Wait(0.7);                                           // 0.5 + 2 x 0.1 + 0.15 + 0.5 seconds in all
    EXPECT_FALSE(IsShown(result + "Back") || IsShown(result + "Start"));
    EXPECT_EQ(Playtest::Find(result + "RewardList")->Child(2).Need<BaseItemUI>().Grade(), WeaponGradeType::Epic);
    Wait(0.1);
    EXPECT_TRUE(IsShown(result + "Back") && IsShown(result + "Ten"));
    EXPECT_FALSE(IsShown(result + "Once") || IsShown(result + "KeyTen") || IsShown(result + "AD"));
    for (int i = 0; i < 3; i++) EXPECT_EQ(size(i), 1);
}

// The casket without its clips: nothing tells when it has opened.
TEST_F(ShopScreenTest, TheWayBackNeedsNoClip) {
    auto& panel = UIRoot::Add<ShopExtractCardsPanel>();
    // The new name is what parts the panel from its clips, and the paths below start with it. The
    // way back must then open by time alone.
    panel.GetNode().name = "Result";
    panel.Init(Silver(), {{BaseItemType::Weapon, 101, "1"}}, ShopDrawType::Single);
    Tap("Result/Root/Start");
    Wait(0.8);
    Tap("Result/Root/Back");
    Wait(0.1);
    EXPECT_FALSE(UIRoot::Get<ShopExtractCardsPanel>());
}

TEST_F(ShopScreenTest, KeysTakeThePlaceOfJade) {
    ShopPanel& shop = Open();
    const auto shown = [&] {
        std::string all;
        for (const char* button : {"Once", "KeyOnce", "Ten", "KeyTen"}) if (IsShown(silver + button)) all += std::string(button) + " ";
        return all;
    };
    EXPECT_EQ(shown(), "Once Ten ");
    Give(CurrencyType::SilverKey, 11);
    // There is no Wait after the keys are given: the open shop has to change its buttons at once.
    EXPECT_EQ(shown(), "KeyOnce KeyTen ");
    Wait(0.1);
    Tap(silver + "KeyTen");
    Wait(0.1);
    Tap(result + "Start");
    Wait(6);
    // 11 - 10 = 1 key is left. That pays for one draw but not for ten, so the key button stays for
    // the single draw and Ten goes back to jade.
    EXPECT_EQ(Money(CurrencyType::SilverKey), 1);
    EXPECT_EQ(shown(), "KeyOnce Ten ");
    EXPECT_TRUE(IsShown(result + "Ten"));
    // The shop names its jade button even while the key button is shown in its place. For a box it
    // does not have, such as 1003, it gives nothing.
    EXPECT_EQ(shop.GetBoxBuyButton(ShopBoxType::Weapon, Const::SilverWeaponBoxID), &ButtonAt(silver + "Once"));
    EXPECT_TRUE(shop.GetBoxBuyButton(ShopBoxType::Skin, Const::SkinBoxID));
    EXPECT_FALSE(shop.GetBoxBuyButton(ShopBoxType::Weapon, 1003));
}

TEST_F(ShopScreenTest, AdvertsDrawUntilTheyAreUsedUp) {
    Open();
    EXPECT_EQ(Text(silver + "ADScale"), "免费 2/2");
    Tap(silver + "AD");
    Tap("ShopPanel/Root/Bottom/Exit");                   // nobody leaves before the answer
    adverts.Answer(false);
    EXPECT_EQ(draws.events, 0);
    Tap(silver + "AD");
    adverts.Answer(true);
    Wait(0.1);
    Tap(result + "Start");
    Wait(3);
    // The advert that was left early took none of the two free draws, so after one that was
    // watched the count is 1/2.
    EXPECT_EQ(Text(result + "AD/ADScale"), "免费 1/2");
    Tap(result + "AD/AD");
    // Back has to be ignored while the advert runs. The draw it pays for is still made, which
    // brings the events to 2.
    Tap(result + "Back");
    adverts.Answer(true);
    Wait(3);
    EXPECT_EQ(draws.events, 2);
    EXPECT_FALSE(IsLit(result + "AD/AD") || IsLit(silver + "AD"));
    for (const std::string& place : {result + "AD/", silver}) EXPECT_EQ(Text(place + "RefreshBG/RefreshTime"), "60分钟后刷新");
    // 3600 seconds away are the 60 minutes the label asked for, so the free draws are back and the
    // countdown goes.
    EvtDispatcher::Trigger(Events::OnOfflineBack, 3600.f);
    EXPECT_TRUE(IsLit(silver + "AD"));
    EXPECT_FALSE(IsShown(silver + "RefreshBG"));
}

// The panel's odds against 100,000 draws in all; the certain grade comes on top of them, once in so many draws.
TEST_F(ShopScreenTest, TheOddsAreThoseOfTheDraws) {
    // Places 0 to 5 are weapon grades and 6 is what is no weapon. The shares of a box add up to
    // the whole: 52 + 30 + 7 + 1 + 10 = 100. A row is shown where its text has a first character.
    struct { ShopBoxModel& box; std::array<const char*, 7> odds; } cases[]{
        {Silver(), {"52%", "30%", "7%", "1%", "", "", "10%"}},
        {*DataContral::Shop().WeaponBoxes()[1], {"", "46%", "40%", "7%", "0.5%", "0.05%", "6.45%"}}};
    for (auto& [box, odds] : cases) {
        UIRoot::Add<ShopProbabilityPanel>().Init(box);
        const auto row = [](size_t i) {
            return "ShopProbabilityPanel/Root/ProbabilityList/" + (i < 6 ? "Item" + std::to_string(i) : "Custom");
        };
        for (size_t i = 0; i < odds.size(); i++) {
            EXPECT_EQ(IsShown(row(i)), *odds[i] != 0);
            if (*odds[i]) { EXPECT_EQ(Text(row(i) + "/Probability"), odds[i]); }
        }
        EXPECT_EQ(Text(row(3) + "/Name"), "史诗品质武器");
        UIRoot::Close<ShopProbabilityPanel>();
        Wait(0.1);

        constexpr int count = 50'000;
        std::array<int, 7> drawn{};                      // by grade, and last what is no weapon
        const auto place = [](const ItemDisplayInfo& each) {
            if (each.ItemType != BaseItemType::Weapon) return size_t(6);
            return size_t(FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, each.ItemID)->WeaponGrade);
        };
        // box is a structured binding, which not every compiler lets a lambda capture by [&], so
        // it is captured by name.
        DataContral::CommitSaveBatch([&, &box = box] {
            // One vector serves for all rounds, so each draw must replace what it holds; otherwise
            // earlier weapons would be counted again.
            ShopBoxModel::Displays rewards;
            WeaponModel& weapons = DataContral::Weapon();
            // 5,000 rounds of ten for each box. The keys are given anew each time, and the weapons
            // are removed again so that the list does not grow through the whole run.
            for (int i = 0; i < count; i += 10) {
                Give(*box.KeyCurrency(), 10);
                EXPECT_TRUE(box.TryDrawWithKey(10, rewards));
                while (!weapons.ItemList().empty()) weapons.RemoveWeapon(weapons.ItemList().back()->ID(), false);
                for (const ItemDisplayInfo& each : rewards) drawn[place(each)]++;
            }
            return false;
        });
        const double certain = 1. / box.PityLimit();
        for (size_t i = 0; i < odds.size(); i++) {
            // One draw in PityLimit is certain to give PityGrade, and the others follow the table.
            // With a limit of 100 and a share of 0.07, that grade would come to 0.99 x 0.07 + 0.01
            // = 0.0793.
            const double expected = (1 - certain) * box.Probabilities()[i] + (i == size_t(box.PityGrade()) ? certain : 0);
            // Four standard errors, taken a little wide by leaving out the factor 1 - p. For a
            // share of 0.5 that is 4 x sqrt(0.5 / 50000), about 0.0126, so chance alone hardly
            // ever fails the test.
            const double luck = 4 * std::sqrt(expected / count) + 2e-4;      // the first draws are written
            EXPECT_NEAR(drawn[i] / double(count), expected, luck) << box.Name() << " " << i;
        }
    }
}

TEST_F(ShopScreenTest, FreeJadeInFourSteps) {
    Open();
    const std::string get = content + "ShopDiamondSection/Get/";
    Tap(get + "Free");
    EXPECT_EQ(Money(CurrencyType::Diamond), 20);
    // The first 20 are free, and the three adverts bring 180 more. Each payment puts a RewardPanel
    // over the shop, which has to be closed before the next button can be reached.
    for (int i = 0; i < 3; i++) {
        Wait(0.5);
        Tap("RewardPanel/Root/Close");
        Wait(0.5);
        EXPECT_FALSE(IsShown(get + "Free"));
        Tap(get + "ADButton");
        adverts.Answer(true);
    }
    EXPECT_EQ(Money(CurrencyType::Diamond), 200);
    EXPECT_TRUE(IsShown(get + "Completed") && !IsShown(get + "ADButton"));
}

// It stays closed in this version.
TEST_F(ShopScreenTest, OffersOfTheDay) {
    Open();
    const std::string section = content + "ShopDayRewardSection";
    EXPECT_FALSE(IsShown(section) || IsShown(content + "ShopSkinSection"));
    // The section is switched on by hand, so its buttons can be tested while the shop itself keeps
    // it hidden.
    Playtest::Find(section)->SetActive(true);
    Wait(0.1);
    Give(CurrencyType::Diamond, 1000);
    const auto& offers = DataContral::Shop().DayReward->Items();
    // Seats count from 0 and the nodes from 1, so seat 0 is ShopItem#1.
    const auto cell = [&](size_t seat) { return section + "/RewardList/ShopItem#" + std::to_string(seat + 1) + "/"; };
    // The offers are searched by the way they are paid, since the test does not rely on which seat
    // holds which.
    const auto seatOf = [&](ShopBuyType type) {
        return size_t(std::ranges::find(offers, type, [](const auto& each) { return each->BuyType(); }) - offers.begin());
    };
    const size_t paid = seatOf(ShopBuyType::Diamond), watched = seatOf(ShopBuyType::Advertisement);
    const float price = offers[paid]->BuyConsume();
    EXPECT_EQ(Text(cell(paid) + "Buy/ConsumeList/ConsumeItem"), std::to_string(int(price)));
    Tap(cell(paid) + "Buy");
    EXPECT_EQ(Money(CurrencyType::Diamond), 1000 - price);
    EXPECT_TRUE(IsShown(cell(paid) + "Finish") && !IsShown(cell(paid) + "Buy"));
    Wait(0.5);
    Tap("RewardPanel/Root/Close");
    Wait(0.5);
    Tap(cell(watched) + "AD");
    adverts.Answer(true);
    EXPECT_TRUE(IsShown(cell(watched) + "Finish"));
    Wait(0.5);
    Tap("RewardPanel/Root/Close");
    Wait(0.5);
    // Each watched advert uses up one refresh. After both, the sold seat can be bought again and
    // the refresh itself is completed.
    for (const char* left : {"刷新 2/2", "刷新 1/2"}) {
        EXPECT_EQ(Text(section + "/Refresh/ADScale"), left);
        Tap(section + "/Refresh/ADButton");
        adverts.Answer(true);
        Wait(0.1);
    }
    EXPECT_TRUE(IsShown(section + "/Refresh/Completed") && IsShown(cell(paid) + "Buy"));
}

TEST_F(ShopScreenTest, GiftsOfThreeDays) {
    UIRoot::Add<MainPanel>();
    for (int day = 1; day <= 3; day++) {
        const float gold = Money(CurrencyType::Gold), diamonds = Money(CurrencyType::Diamond);
        DataContral::Game->HasSign = false;              // as after a start on the next day
        // Asked twice on purpose of the same day: a single panel may come of it, as the check
        // after the Wait shows.
        UIRoot::MainPanel->RefreshSign();
        UIRoot::MainPanel->RefreshSign();
        Wait(0.7);
        const Node& list = *Playtest::Find("SignPanel/Root/List");
        // On day 2 the three cells read Old, Current, Next.
        for (int i = 0; i < 3; i++) EXPECT_TRUE(list.Child(i).Get(i + 1 < day ? "Old" : i + 1 == day ? "Current" : "Next").IsActive());
        Button& take = ButtonAt("SignPanel/Root/Get");
        take.onClick();
        // The second click must pay nothing: the difference stays at 100, gold on day 1 and
        // diamonds on days 2 and 3.
        take.onClick();
        EXPECT_EQ(Money(CurrencyType::Gold) - gold, day == 1 ? 100 : 0);
        EXPECT_EQ(Money(CurrencyType::Diamond) - diamonds, day == 1 ? 0 : 100);
        Wait(0.5);
        EXPECT_FALSE(UIRoot::Get<SignPanel>());
    }
    // A fourth day has no gift left, so no panel opens although nothing is signed yet.
    DataContral::Game->HasSign = false;
    UIRoot::MainPanel->RefreshSign();
    EXPECT_FALSE(UIRoot::Get<SignPanel>());
}
