// Gift codes as the publisher announces them: all of them are right, or none counts.
#include "game/core/models/PlayerModel.h"
#include "game/online/RemoteConfigHandler.h"
#include "tests/core/CoreTest.h"
#include "tools/playtest/Publisher.h"

// Checks how a JSON list of gift codes is read, and how the handler fetches it. The helpers Code
// and Reward build JSON text, and Read turns the outcome into one string, either the number of
// codes or the refusal. The later tests put a Publisher behind Http and follow the requests that
// RemoteConfigHandler sends while Play lets time pass.
class RedeemConfigTest : public CoreTest {
protected:
    RedeemConfigTest() { DataContral::LoadData(); }
    // Success and refusal both come back as text, so one table can hold either. An exception of
    // another type isn't caught and fails the test.
    static std::string Read(const std::string& json) {
        try {
            return std::to_string(RedeemCodeConfig::Read(json).codes.size());
        } catch (const InvalidOperation& error) { return error.what(); }
    }
    static std::string Code(const std::string& code, const std::string& rewards) {
        return R"({"code": ")" + code + R"(", "rewards": [)" + rewards + "]}";
    }
    // Doubled braces are how fmt writes a single one: Reward(0, 1, 5) gives {"itemType": 0,
    // "itemId": 1, "amount": 5}.
    static std::string Reward(int type, int id, int amount) {
        return fmt::format(R"({{"itemType": {}, "itemId": {}, "amount": {}}})", type, id, amount);
    }
};

TEST_F(RedeemConfigTest, OneBrokenRuleRefusesAll) {
    const std::string good = Code("GOOD", Reward(0, 1, 5)), weapon = Reward(2, 301, 1);
    // The left side is what stands between the brackets of the list. 4294967297 is 2^32 + 1 and
    // would pass as 1 if it were cut to 32 bits; 2147483647 + 1 no longer fits an int, though both
    // amounts do.
    const std::pair<std::string, std::string> entries[] = {
        {good, "1"},
        {"null", "兑换码为空。"},
        {Code(" ", ""), "兑换码为空。"},
        {Code("small", Reward(0, 1, 5)), "兑换码必须大写、无首尾空格且不重复：small"},
        {Code("　WIDE", Reward(0, 1, 5)), "兑换码必须大写、无首尾空格且不重复：　WIDE"},
        {good + "," + good, "兑换码必须大写、无首尾空格且不重复：GOOD"},
        {good + "," + Code("NONE", ""), "兑换码缺少奖励：NONE"},
        {Code("A", Reward(0, 1, 5) + R"(, {"itemType": 0, "itemId": 1})"), "兑换码 A 奖励[1] 缺少字段或类型、ID、数量非法。"},
        {Code("A", Reward(3, 1, 5)), "兑换码 A 奖励[0] 缺少字段或类型、ID、数量非法。"},
        {Code("A", R"({"itemType": 0, "itemId": 1, "amount": 4294967297})"), "兑换码 A 奖励[0] 缺少字段或类型、ID、数量非法。"},
        {Code("A", Reward(0, 77, 5)), "兑换码 A 奖励 Currency/77 货币ID不存在。"},
        {Code("A", Reward(1, 77, 5)), "兑换码 A 奖励 SkinShard/77 角色ID不存在。"},
        {Code("A", Reward(2, 77, 1)), "兑换码 A 奖励 Weapon/77 武器ID或静态创建配置无效。"},
        {Code("A", weapon + "," + weapon), "兑换码 A 奖励[1] Weapon/301 每个兑换码最多奖励1把武器，数量必须为1。"},
        {Code("A", Reward(0, 1, 2147483647) + "," + Reward(0, 1, 1)), "兑换码 A 奖励[1] Currency/1 合计数量溢出。"},
    };
    for (const auto& [list, answer] : entries) EXPECT_EQ(Read("{\"codes\": [" + list + "]}"), answer) << list;
    for (const char* const none : {"", "[]", "null", "{}", R"({"codes": 5})"}) EXPECT_EQ(Read(none), "缺少 codes 列表。") << none;
    EXPECT_EQ(Read("{\"codes\": [}"), "不是有效的 JSON 文档。");

    // Rewards of the same type and ID are added up in the place of the first one: 5 + 6 = 11,
    // while the 7 of ID 0 stays apart, which leaves two rewards.
    const RedeemCodeConfig merged = RedeemCodeConfig::Read(
        "{\"codes\": [" + Code("A", Reward(0, 1, 5) + "," + Reward(0, 0, 7) + "," + Reward(0, 1, 6)) + "]}");
    ASSERT_EQ(merged.codes[0].Rewards.size(), 2u);
    EXPECT_EQ(merged.codes[0].Rewards[0].Amount, 11);
}

TEST_F(RedeemConfigTest, IsAskedForOnceThatItIsThere) {
    const auto publisher = std::make_shared<Publisher>("https://play.test");
    publisher->TellGame();
    publisher->codes = "{\"codes\": [" + Code("GOOD", Reward(0, 1, 5)) + "]}";
    Http::SetTransport(publisher);
    // It is static, so it has to be set back below, or it would outlast this publisher.
    Publisher::IsReachable = false;
    RemoteConfigHandler::Init();
    RemoteConfigHandler::Init();
    std::string answers;
    const auto ask = [&] { RemoteConfigHandler::Inst()->LoadRedeemConfig([&](bool isThere) { answers += isThere ? "yes " : "no "; }); };
    ask();                                               // while the first request runs
    Play(1);
    EXPECT_TRUE(Logged("远程配置获取失败（KVT_RedeemCode，HTTP 0）："));
    // The log names the config and the status, but not the address that was asked.
    EXPECT_FALSE(Logged("play.test"));
    Publisher::IsReachable = true;
    ask();
    Play(1);
    // No Play follows, so this answer has to come at once from what was already loaded.
    ask();
    EXPECT_EQ(answers, "no yes yes ");
    EXPECT_EQ(publisher->asked.size(), 1u);
}

TEST_F(RedeemConfigTest, WithoutAPublisherNothingIsAsked) {
    RemoteConfigHandler::Init();
    // TellGame wasn't called, so Init starts no request, and that is no error either.
    EXPECT_FALSE(RemoteConfigHandler::Inst()->IsRedeemConfigLoading());
    EXPECT_FALSE(Logged("[Error]"));
}
