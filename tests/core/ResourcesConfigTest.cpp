/*
 * Checks that the shipped configuration covers the currencies and areas, and how notice versions
 * are read. The first test uses the real content, the second a bare config that it fills in step
 * by step.
 */
#include "game/core/ResourcesConfig.h"

#include "engine/base/Errors.h"
#include "engine/resources/DataAsset.h"
#include "engine/ui/Graphics.h"
#include "game/online/ServiceSettings.h"
#include "tests/core/CoreTest.h"

class ResourcesConfigTest : public CoreTest {};

TEST_F(ResourcesConfigTest, KnowsEveryCurrencyAndArea) {
    const ResourcesConfig& config = DataContral::Config();
    for (int type = 0; type <= int(CurrencyType::GoldKey); type++) {
        const CurrencyConfig* const currency = config.GetCurrencyConfig(CurrencyType(type));
        ASSERT_TRUE(currency) << type;
        EXPECT_FALSE(currency->Name.empty() || currency->Description.empty());
        EXPECT_TRUE(Sprite::Find(currency->Icon)) << currency->Icon;
    }
    EXPECT_EQ(config.GetCurrencyManyIcon(CurrencyType::Diamond), "jade");
    // An unknown currency shows its number as a name and leaves a line in the log instead of
    // throwing.
    EXPECT_EQ(config.GetCurrencyName(CurrencyType(77)), "77");
    EXPECT_TRUE(Logged("ResourcesConfig 缺少货币配置: 77"));
    for (int area = 0; area < 6; area++) EXPECT_GT(config.GetMainSceneAreaAtmosphereColor(area).OverlayColor.a, 0);
    EXPECT_THROW(config.GetMainSceneAreaAtmosphereColor(6), ArgumentOutOfRange);
    EXPECT_FALSE(ServiceSettings::Get().RewardedVideoID.empty());
}

TEST_F(ResourcesConfigTest, NoticeVersions) {
    using Config = ResourcesConfig;
    // Parts left out count as 0.
    EXPECT_EQ(Config::ParseNoticeVersion("1.0"), Config::ParseNoticeVersion("1.0.0"));
    // Parts are compared as numbers; as text, "1.10" would come before "1.9".
    EXPECT_GT(Config::ParseNoticeVersion("1.10"), Config::ParseNoticeVersion("1.9.9.9"));
    // Two to four whole numbers without a sign are wanted, and 2147483648 is one more than an int
    // holds.
    for (const char* wrong : {"", "1", "1.2.3.4.5", "v1.0", "1.-2", "1.2147483648", "1..2", "1.0."})
        EXPECT_THROW(Config::ParseNoticeVersion(wrong), InvalidOperation) << wrong;
    Config config;
    config.NoticeVersion = "broken";
    // While the notice is off its version isn't even read, so a broken one does no harm.
    EXPECT_FALSE(config.HasNotice());
    config.NoticeEnabled = true;
    EXPECT_THROW(config.HasNotice(), InvalidOperation);
    config.NoticeVersion = "1.0";
    // The version is right now, but a notice that is switched on also needs content.
    EXPECT_THROW(config.HasNotice(), InvalidOperation);
    config.NoticeContent = "x";
    EXPECT_TRUE(config.HasNotice());
}
