/*
 * Checks the player's progress in the world: currencies, areas opened by their bosses, features
 * and advert rewards, and after them the number and text helpers of ToolManager. The world tests
 * load the data first and then work on the models behind DataContral, while Ear listens to
 * EvtDispatcher and writes down what is announced and in which order. The ToolManager test needs
 * no loaded data and stands outside the fixture.
 */
#include "game/core/models/WorldModel.h"

#include "engine/base/Random.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/ToolManager.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/FeatureUnlockModel.h"
#include "tests/core/CoreTest.h"

namespace {
// Writes each event as a letter with its numbers, so that one string comparison checks kind,
// values and order together. Take empties it, and the next check sees only what came after.
struct Ear : Object {
    std::string heard;
    void Currency(const EvtArgs& args) { heard += "c" + std::to_string(int(args.Get<CurrencyType>(0))); }
    void Boss(const EvtArgs& args) { heard += "b" + std::to_string(args.Get<int>(0)) + "," + std::to_string(args.Get<int>(1)); }
    void Area(const EvtArgs& args) { heard += "a" + std::to_string(args.Get<int>(0)); }
    std::string Take() { return std::exchange(heard, {}); }
};
class WorldModelTest : public CoreTest { void SetUp() override { DataContral::LoadData(); } };
}

TEST_F(WorldModelTest, CurrenciesStayInTheirBounds) {
    WorldModel& world = DataContral::CurrentWorld();
    Ear ear;
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&Ear::Currency>(&ear));
    EXPECT_EQ(world.GetCurrency(CurrencyType::SilverKey), 0);
    world.SetCurrency(CurrencyType::Gold, 30);
    // SetCurrency adds its amount to what is there: -50 stops at 0, and 2000 on top of the maximum
    // changes nothing. Each of the four calls is still announced.
    world.SetCurrency(CurrencyType::Gold, -50);
    EXPECT_EQ(world.GetCurrency(CurrencyType::Gold), 0);
    world.SetCurrency(CurrencyType::Gold, WorldModel::MaxCurrencyAmount);
    world.SetCurrency(CurrencyType::Gold, 2000);
    EXPECT_EQ(world.GetCurrency(CurrencyType::Gold), WorldModel::MaxCurrencyAmount);
    EXPECT_EQ(ear.Take(), "c0c0c0c0");
    // NaN compares false with both bounds, so clamping alone wouldn't stop it. The amount must be
    // the old one afterwards.
    EXPECT_THROW(world.SetCurrency(CurrencyType::Gold, NAN), ArgumentOutOfRange);
    EXPECT_EQ(world.GetCurrency(CurrencyType::Gold), WorldModel::MaxCurrencyAmount);
    EXPECT_EQ(world.GetCurrencyBaseValue(CurrencyType::WeaponStone), 21);
    EXPECT_THROW(world.GetCurrencyBaseValue(CurrencyType::GoldKey), ArgumentOutOfRange);
}

TEST_F(WorldModelTest, KingsOpenTheWay) {
    WorldModel& world = DataContral::CurrentWorld();
    Ear ear;
    EvtDispatcher::AddListener(Events::OnAreaBossFirstDefeated, Bind<&Ear::Boss>(&ear));
    EvtDispatcher::AddListener(Events::OnNewAreaUnlock, Bind<&Ear::Area>(&ear));
    int opened = 0;
    EXPECT_TRUE(world.TryCompleteAreaBoss(0, opened));
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(ear.Take(), "b0,1a1");
    EXPECT_FALSE(world.TryCompleteAreaBoss(0, opened));
    EXPECT_EQ(ear.Take(), "");
    for (int area = 1; area < 6; area++) EXPECT_TRUE(world.TryCompleteAreaBoss(area, opened));
    // Area 5 is the last one, so its boss opens nothing and gives -1. The current area stays at 5.
    EXPECT_EQ(opened, -1);
    EXPECT_EQ(world.CurrentAreaIndex(), 5);
    EXPECT_TRUE(ear.Take().ends_with("a5b5,-1"));
    EXPECT_THROW(world.TryCompleteAreaBoss(6, opened), ArgumentOutOfRange);
}

TEST_F(WorldModelTest, FeaturesOpenWithTheirParents) {
    FeatureUnlockModel& features = *DataContral::Player->Features;
    EXPECT_TRUE(features.IsOpen(FeatureId::Settings));
    EXPECT_TRUE(features.IsUnlocked(FeatureId::BasicUpgrade));
    // Being unlocked isn't enough: BasicUpgrade is open only once Upgrade above it is unlocked
    // too.
    EXPECT_FALSE(features.IsOpen(FeatureId::BasicUpgrade));
    features.Unlock(FeatureId::Upgrade);
    EXPECT_TRUE(features.IsOpen(FeatureId::BasicUpgrade));
    features.Unlock(FeatureId::Shop);
    EXPECT_TRUE(features.IsOpen(FeatureId::FreeDiamond));
    features.Unlock(FeatureId::DailyShop);
    EXPECT_FALSE(features.IsOpen(FeatureId::DailyShop));
    EXPECT_FALSE(features.IsOpen(FeatureId::AdvancedUpgrade));
    int opened = 0;
    DataContral::CurrentWorld().TryCompleteAreaBoss(0, opened);
    DataContral::CurrentWorld().TryCompleteAreaBoss(1, opened);
    EXPECT_TRUE(features.IsOpen(FeatureId::AdvancedUpgrade));
    EXPECT_EQ(FeatureUnlockModel::GetConditionText(FeatureId::ADBox), "领取任务15奖励后开放");
    // The unlock has to survive the restart. The model is fetched anew, since the reference above
    // was bound before it.
    Restart();
    EXPECT_TRUE(DataContral::Player->Features->IsOpen(FeatureId::Shop));
}

TEST_F(WorldModelTest, AdvertsPayWhatTheLevelOffers) {
    std::map<CurrencyType, int> seen;
    for (int i = 0; i < 400; i++) {
        CurrencyType type;
        float amount = 0;
        ASSERT_TRUE(DataContral::CurrentWorld().TryCreateADResourceReward(type, amount));
        seen[type]++;
        EXPECT_TRUE(type != CurrencyType::Gold || (amount >= 120 && amount <= 132 && amount == std::floor(amount)));
    }
    EXPECT_EQ(seen.size(), 3u);                          // cinnabar comes later, seals never
    EXPECT_GT(seen[CurrencyType::Gold], seen[CurrencyType::WeaponStone]);
}

TEST(ToolManager, PicksAndOrders) {
    EXPECT_EQ(ToolManager::GetIndexByWeight({0, 0}), -1);
    EXPECT_EQ(ToolManager::GetIndexByWeight({}), -1);
    int hits[3]{};
    for (int i = 0; i < 3000; i++) hits[ToolManager::GetIndexByWeight({1, 0, 2})]++;
    EXPECT_EQ(hits[1], 0);
    // Index 0 has 1 of 3 shares, so 1000 of 3000 draws are expected. The standard deviation is
    // about 26, which leaves 150 far beyond chance.
    EXPECT_NEAR(hits[0], 1000, 150);
    std::vector<int> weights{3, 0, 7};
    // Nothing is drawn twice: a drawn index has its weight set to 0 in the caller's own list.
    // Three are asked for, but only two have a weight.
    EXPECT_EQ(ToolManager::GetIndexsByWeight(3, weights).size(), 2u);
    EXPECT_EQ(weights, (std::vector{0, 0, 0}));
    // Among equal largest values the first one wins, but if all are equal there is no largest and
    // the answer is -1.
    EXPECT_EQ(ToolManager::GetMaxIndex(std::vector{4, 9, 9}), 1);
    EXPECT_EQ(ToolManager::GetMaxIndex(std::vector{7, 7, 7}), -1);
    // A float can't hold 16,777,217 and would round it to its neighbour, so the two must be
    // compared as whole numbers.
    EXPECT_EQ(ToolManager::GetMaxIndex(std::vector{16'777'216, 16'777'217}), 1);
    EXPECT_EQ(ToolManager::GetMinIndex(std::vector<int>{}), -1);
    EXPECT_TRUE(ToolManager::getRandoms(3, 5, 7).empty());
    EXPECT_EQ(ToolManager::ReplaceStarsWithStrings("*-*-*", {"a", "b"}), "a-b-*");
    EXPECT_EQ(ToolManager::RemoveTags("<b>x</b> < y"), "x < y");
    EXPECT_EQ(ToolManager::GetListIntByStr("1,,3", ','), (std::vector{1, 3}));
    EXPECT_FLOAT_EQ(ToolManager::GetAngle2D({}, {1, 0, 0}), 0);
    EXPECT_FLOAT_EQ(ToolManager::GetAngle2D({}, {-1, 0, 0}), -180);
}
