/*
 * Gathers rewards into sums of currencies, sums of cards and a list of weapons, then pays them to
 * the world together. Add sorts a reward by its type and refuses what it cannot count; TryGrant
 * puts the steps that can refuse before the currencies, which are paid last. The static functions
 * check, show or draw rewards from the tables and touch no bundle.
 */
#include "game/growth/RewardBundle.h"

#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/SkinModel.h"
#include "game/growth/WeaponModel.h"

#include <climits>

static bool AddTo(int& sum, int amount) {
    // Amount is positive by the second test, so INT_MAX - amount cannot overflow itself. With a
    // sum of 2147483600 and an amount of 100 the limit is 2147483547, so the sum stays as it was.
    if (amount <= 0 || sum > INT_MAX - amount) return false;
    sum += amount;
    return true;
}

bool RewardBundle::Add(const ItemRewardInfo& reward) {
    // The character is not looked up here; an unknown ID is only refused by CanAddCards in
    // TryGrant.
    if (reward.ItemType == BaseItemType::SkinShard) return AddTo(cards[reward.ItemID], reward.Amount);
    if (reward.ItemType == BaseItemType::Weapon) {
        const WeaponItemData* row = FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, reward.ItemID);
        // One entry for each piece: an amount of 3 puts the same row in three times.
        if (row && reward.Amount > 0) weapons.insert(weapons.end(), size_t(reward.Amount), row);
        return row && reward.Amount > 0;
    }
    // Whatever is neither card nor weapon is taken as a currency, with the item ID as its enum
    // value.
    const CurrencyType type{reward.ItemID};
    if (EnumName(type).empty()) return false;
    auto found = std::ranges::find(currencies, type, &std::pair<CurrencyType, int>::first);
    if (found == currencies.end()) found = currencies.insert(found, {type, 0});
    return AddTo(found->second, reward.Amount);
}

bool RewardBundle::TryGrant(WorldModel& world) const {
    // Cards are checked before weapons are handed out, because nothing here takes weapons back.
    for (const auto& [skin, count] : cards) if (!world.Skin->CanAddCards(skin, count)) return false;
    if (!weapons.empty() && !world.Weapon->TryAddWeapons(weapons, true)) return false;
    // The weapons are already in by now, so a failure can no longer be answered with false.
    if (!cards.empty() && !world.Skin->TryAddCards(cards)) throw InvalidOperation("碎片奖励预检后提交失败。");
    // SetCurrency takes the change, not the new balance.
    for (const auto& [type, amount] : currencies) world.SetCurrency(type, float(amount));
    return true;
}

std::string RewardBundle::Problem(const ItemRewardInfo& reward, const GameConfigurations& tables) {
    if (reward.Amount <= 0 || EnumName(reward.ItemType).empty()) return "奖励类型或数量无效。";
    if (reward.ItemType == BaseItemType::Weapon) {
        // Stricter than Add: a weapon in a table must have an amount of exactly 1.
        const bool isFine = reward.Amount == 1 && FindRow(tables.m_WeaponItemData, &WeaponItemData::ID, reward.ItemID);
        return isFine ? "" : fmt::format("武器ID不存在或数量不为1，ID:{0}", reward.ItemID);
    }
    if (reward.ItemType == BaseItemType::SkinShard)
        return FindRow(tables.m_SkinItemData, &SkinItemData::ID, reward.ItemID) ? "" : fmt::format("角色ID不存在:{0}", reward.ItemID);
    return !EnumName(CurrencyType(reward.ItemID)).empty() ? "" : fmt::format("货币ID不存在:{0}", reward.ItemID);
}

ItemDisplayInfo RewardBundle::Display(const ItemRewardInfo& reward) {
    return {reward.ItemType, reward.ItemID, EngineExtension::ToNumString(reward.Amount, 0)};
}

std::vector<ItemDisplayInfo> RewardBundle::Displays(const std::vector<ItemRewardInfo>& rewards) {
    std::vector<ItemDisplayInfo> displays;
    for (const ItemRewardInfo& reward : rewards) displays.push_back(Display(reward));
    return displays;
}

template <class Row>
static const Row* AnyOf(const std::vector<Row>& rows, WeaponGradeType Row::*gradeOf, WeaponGradeType grade) {
    int left = int(std::ranges::count(rows, grade, gradeOf));
    if (left == 0) return nullptr;
    left = Random().Int(0, left);
    // Only rows of the grade count down. With three matches and a draw of 1, the first match
    // lowers it to 0 and the second is returned.
    for (const Row& row : rows) if (row.*gradeOf == grade && left-- == 0) return &row;
    return nullptr;
}

const WeaponItemData* RewardBundle::AnyWeapon(WeaponGradeType grade) {
    return AnyOf(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::WeaponGrade, grade);
}

const SkinItemData* RewardBundle::AnySkin(WeaponGradeType grade) {
    return AnyOf(DataContral::ExcleData().m_SkinItemData, &SkinItemData::SkinGrade, grade);
}
