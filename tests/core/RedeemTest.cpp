/*
 * Checks that a redeem code pays its items together and once, and that each refusal has its own
 * message. Redeem returns that message, or "ok", and leaves the items to show in displays.
 */
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponModel.h"
#include "game/online/RedeemCodeConfig.h"
#include "tests/core/CoreTest.h"

class RedeemTest : public CoreTest {
protected:
    void SetUp() override { DataContral::LoadData(); }
    std::string Redeem(const std::string& input, const RedeemCodeConfig* config) {
        std::string message;
        displays.clear();
        return DataContral::Player->TryRedeemCode(input, config, displays, message) ? "ok" : message;
    }
    std::vector<ItemDisplayInfo> displays;
};

TEST_F(RedeemTest, PaysOnceAndSaysWhyNot) {
    constexpr int Jade = int(CurrencyType::Diamond);
    const RedeemCodeConfig config{{
        {"EMBER", {{BaseItemType::Currency, Jade, 50}, {BaseItemType::SkinShard, 1002, 3}, {BaseItemType::Weapon, 301, 1}}},
        {"BROKEN", {{BaseItemType::Currency, Jade, 7}, {BaseItemType::SkinShard, 4242, 1}}},
    }};
    WorldModel& world = DataContral::CurrentWorld();
    EXPECT_EQ(Redeem("  ", &config), "请输入兑换码");
    EXPECT_EQ(Redeem("ember", nullptr), "配置获取失败，请稍后重试");
    EXPECT_EQ(Redeem("EMBERS", &config), "兑换码无效");
    // Its currency is valid and comes first, so paying item by item would leave 7 behind; the
    // balance must still be 0.
    EXPECT_EQ(Redeem("BROKEN", &config), "兑换失败，请检查配置或存档错误");
    EXPECT_TRUE(Logged("兑换失败，兑换码 BROKEN：兑换码 BROKEN 碎片数量超出范围：4242"));
    EXPECT_EQ(world.GetCurrency(CurrencyType::Diamond), 0);
    // Ideographic spaces and line breaks around the code are dropped, and its case doesn't matter.
    EXPECT_EQ(Redeem("\u3000 ember \n\u3000", &config), "ok");
    EXPECT_EQ(displays.size(), 3u);
    // No save is asked for here, so payment and claim must have reached the disk on their own.
    Restart();
    EXPECT_EQ(Money(CurrencyType::Diamond), 50);
    EXPECT_EQ(DataContral::Weapon().ItemList().size(), 1u);
    EXPECT_EQ(Redeem("Ember", &config), "该兑换码已领取");
}
