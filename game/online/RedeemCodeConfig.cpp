/*
 * Turns a JSON text into a checked list of redeem codes, or throws at the first broken rule. Read
 * finds the list, ReadCode checks the form of one entry, PrepareCode joins its equal rewards, and
 * Problem looks each joined reward up in the game's tables. The small JSON readers answer null or
 * -1 instead of throwing, and their callers turn that into an error with a readable reason.
 */
#include "game/online/RedeemCodeConfig.h"

#include "engine/ui/Text.h"
#include "game/core/DataContral.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponModel.h"

#include <nlohmann/json.hpp>

#include <climits>
#include <set>

using Json = nlohmann::json;

namespace {
template <class... Args>
[[noreturn]] void Fail(fmt::format_string<Args...> text, Args&&... args) {
    throw InvalidOperation(fmt::format(text, std::forward<Args>(args)...));
}

// None where there is none, or another kind of value.
const Json* Member(const Json& object, const char* name, Json::value_t type) {
    const auto found = object.is_object() ? object.find(name) : object.end();
    return object.is_object() && found != object.end() && found->type() == type ? &*found : nullptr;
}

// Gives -1 for whatever isn't a whole number from 0 to INT_MAX. The range is checked on a double
// before the cast, so 3000000000 gives -1 and doesn't wrap around; 5.0 is a fraction type in JSON
// and gives -1 too.
int Whole(const Json& object, const char* name) {
    const auto found = object.is_object() ? object.find(name) : object.end();
    if (!object.is_object() || found == object.end() || !found->is_number_integer()) return -1;
    const double value = found->get<double>();
    return value >= 0 && value <= INT_MAX ? int(value) : -1;
}

// An empty text means that the reward can be paid. Whatever is neither currency nor skin shard is
// looked up as a weapon.
std::string Problem(const ItemRewardInfo& reward) {
    const GameConfigurations& tables = DataContral::ExcleData();
    if (reward.ItemType == BaseItemType::Currency) {
        const CurrencyType type{reward.ItemID};
        return EnumName(type).empty() || !DataContral::Config().GetCurrencyConfig(type) ? " 货币ID不存在。" : "";
    }
    if (reward.ItemType == BaseItemType::SkinShard)
        return FindRow(tables.m_SkinItemData, &SkinItemData::ID, reward.ItemID) ? "" : " 角色ID不存在。";
    const WeaponItemData* const row = FindRow(tables.m_WeaponItemData, &WeaponItemData::ID, reward.ItemID);
    return row && WeaponModel::CanCreateWeapon(*row, 0) ? "" : " 武器ID或静态创建配置无效。";
}

// The same thing twice becomes one reward.
std::vector<ItemRewardInfo> PrepareCode(const std::string& code, const std::vector<ItemRewardInfo>& rewards) {
    std::vector<ItemRewardInfo> merged;
    int weapons = 0;
    for (size_t i = 0; i < rewards.size(); i++) {
        const ItemRewardInfo& reward = rewards[i];
        const auto fail = [&](const char* why) {
            Fail("兑换码 {0} 奖励[{1}] {2}/{3}{4}", code, i, EnumName(reward.ItemType), reward.ItemID, why);
        };
        // Counts entries, not different weapons: the same weapon listed twice is refused as well,
        // so joining can't raise its amount above 1.
        if (reward.ItemType == BaseItemType::Weapon && (++weapons > 1 || reward.Amount != 1)) fail(" 每个兑换码最多奖励1把武器，数量必须为1。");
        const auto isSame = [&](const ItemRewardInfo& each) { return each.ItemType == reward.ItemType && each.ItemID == reward.ItemID; };
        // Currency 1 with 100 and again with 50 ends as one reward of 150, at the place of the
        // first. The room that is left is compared before adding, because the sum itself could
        // overflow.
        const auto same = std::ranges::find_if(merged, isSame);
        if (same == merged.end()) merged.push_back(reward);
        else if (same->Amount > INT_MAX - reward.Amount) fail(" 合计数量溢出。");
        else same->Amount += reward.Amount;
    }
    for (const ItemRewardInfo& reward : merged)
        if (const std::string problem = Problem(reward); !problem.empty())
            Fail("兑换码 {0} 奖励 {1}/{2}{3}", code, EnumName(reward.ItemType), reward.ItemID, problem);
    return merged;
}

RedeemCodeData ReadCode(const Json& entry, std::set<std::string>& known) {
    const Json* const text = Member(entry, "code", Json::value_t::string);
    const std::string code = text ? text->get<std::string>() : "";
    if (Trimmed(code).empty()) Fail("兑换码为空。");
    // A code such as "abc" is refused and not corrected. The set is only asked once the form is
    // right, and it spans all entries of one document.
    if (code != RedeemCodeData::Normalised(code) || !known.insert(code).second) Fail("兑换码必须大写、无首尾空格且不重复：{0}", code);
    const Json* const rewards = Member(entry, "rewards", Json::value_t::array);
    if (!rewards || rewards->empty()) Fail("兑换码缺少奖励：{0}", code);
    std::vector<ItemRewardInfo> read;
    for (size_t i = 0; i < rewards->size(); i++) {
        const Json& reward = (*rewards)[i];
        const ItemRewardInfo info{BaseItemType(Whole(reward, "itemType")), Whole(reward, "itemId"), Whole(reward, "amount")};
        // A missing or unusable member arrives here as -1. ID 0 is allowed, amount 0 isn't.
        if (EnumName(info.ItemType).empty() || info.ItemID < 0 || info.Amount <= 0) Fail("兑换码 {0} 奖励[{1}] 缺少字段或类型、ID、数量非法。", code, i);
        read.push_back(info);
    }
    return {code, PrepareCode(code, read)};
}
}

// By fixed rules, not by those of the player's language.
std::string RedeemCodeData::Normalised(const std::string& typed) {
    std::string upper(Trimmed(typed));
    for (char& c : upper) if (c >= 'a' && c <= 'z') c = char(c - 'a' + 'A');
    return upper;
}

RedeemCodeConfig RedeemCodeConfig::Read(const std::string& text) {
    // Without exceptions, broken text gives a discarded value. Blank text passes the next check
    // but is no object, so it ends with the message about the missing list.
    const Json document = Json::parse(text, nullptr, false);
    if (document.is_discarded() && !Trimmed(text).empty()) Fail("不是有效的 JSON 文档。");
    const Json* const list = Member(document, "codes", Json::value_t::array);
    if (!list) Fail("缺少 codes 列表。");
    RedeemCodeConfig config;
    std::set<std::string> known;
    // A throw leaves the half-filled local config behind, so no caller sees part of a list. An
    // empty list is accepted.
    for (const Json& entry : *list) config.codes.push_back(ReadCode(entry, known));
    return config;
}
