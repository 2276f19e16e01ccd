/*
 * Checks the table of initial rewards and answers from it. ValidateInitialRewards groups the rows
 * by the counter key of their source, makes sure that each group counts 1, 2, 3 and so on, and
 * stores the groups. TryGetInitialReward can then use a counter's value directly as an index, and
 * TryResolveInitialReward turns the row into something to show. Until rows have been validated,
 * the lookup finds nothing.
 */
#include "game/core/tables/GameConfigurations.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/GameKey.h"
#include "game/core/NumberTexts.h"
#include "game/core/ResourcesConfig.h"

GameConfigurations::GameConfigurations() = default;
GameConfigurations::GameConfigurations(const GameConfigurations&) = default;
GameConfigurations::GameConfigurations(GameConfigurations&&) noexcept = default;
// The declared moves leave the class without a copy assignment, so a whole set of tables is
// replaced by moving.
GameConfigurations& GameConfigurations::operator=(GameConfigurations&&) noexcept = default;
GameConfigurations::~GameConfigurations() = default;

// Forge and scene box have a key only for ID 0, shop boxes only for two IDs. Validation rejects a
// row whose key is empty.
std::string GameConfigurations::GetInitialRewardCounterKey(int sourceType, int sourceID) {
    if (sourceType == Const::InitialRewardSourceForge && sourceID == 0) return GameKey::ForgeRewardCountKey;
    if (sourceType == Const::InitialRewardSourceSceneBox && sourceID == 0) return GameKey::SceneBoxRewardCountKey;
    if (sourceType == Const::InitialRewardSourceShopBox && sourceID == Const::SilverWeaponBoxID) return GameKey::SilverBoxRewardCountKey;
    if (sourceType == Const::InitialRewardSourceShopBox && sourceID == Const::GoldWeaponBoxID) return GameKey::GoldBoxRewardCountKey;
    return {};
}

// A ticket returns before the weapon rules, so its amount may exceed 1. A weapon must come singly
// and have exactly one row in m_WeaponItemData.
static void ValidateReward(const GameConfigurations& tables, const InitialRewardData& row) {
    if (row.RewardType == BaseItemType::Currency && row.RewardID == int(CurrencyType::WeaponUpgradeTicket)) return;
    if (row.RewardType != BaseItemType::Weapon) throw InvalidOperation(fmt::format("初始奖励仅支持武器和强化卷轴，ID:{0}", row.RewardID));
    if (row.Amount != 1 || std::ranges::count(tables.m_WeaponItemData, row.RewardID, &WeaponItemData::ID) != 1)
        throw InvalidOperation(fmt::format("初始奖励武器不存在、ID重复或数量不是1，ID:{0}", row.RewardID));
}

void GameConfigurations::ValidateInitialRewards() {
    if (m_InitialRewardData.empty()) throw InvalidOperation("初始奖励表未导出，请执行 Sheetsmith Step 2。");
    std::map<std::string, std::vector<const InitialRewardData*>> sequences;
    CheckEach(m_InitialRewardData, [&](const InitialRewardData& row) {
        const std::string key = GetInitialRewardCounterKey(row.SourceType, row.SourceID);
        if (key.empty() || row.Count < 1 || row.Amount < 1) throw InvalidOperation("初始奖励配置非法：来源、次数或数量不合法。");
        if (row.SourceType == Const::InitialRewardSourceShopBox && !FindRow(m_ShopWeaponBoxData, &ShopWeaponBoxData::Id, row.SourceID))
            throw InvalidOperation(fmt::format("初始奖励引用不存在的商店箱，ID:{0}", row.SourceID));
        ValidateReward(*this, row);
        sequences[key].push_back(&row);
    });
    for (auto& [key, rows] : sequences) {
        // Counts 1, 2, 4 fail at i = 2, where 3 is expected. Stable, so with 1, 1 the error names
        // the row that comes later in the table.
        std::ranges::stable_sort(rows, {}, [](const InitialRewardData* row) { return row->Count; });
        for (size_t i = 0; i < rows.size(); i++)
            if (rows[i]->Count != int(i) + 1)
                throw RowError(fmt::format("初始奖励次数存在重复或缺项，来源:{0} ID:{1}", rows[i]->SourceType, rows[i]->SourceID), rows[i]);
    }
    // Reached only when all checks have passed. The rows are stored as copies, so a copied
    // GameConfigurations doesn't point into the tables of another.
    initialRewardSequences.clear();
    for (const auto& [key, rows] : sequences) for (const InitialRewardData* row : rows) initialRewardSequences[key].push_back(*row);
}

const InitialRewardData* GameConfigurations::TryGetInitialReward(int sourceType, int sourceID, int completedCount) const {
    if (completedCount < 0) throw InvalidOperation("初始奖励累计次数不能小于0。");
    const auto found = initialRewardSequences.find(GetInitialRewardCounterKey(sourceType, sourceID));
    // With three rows, the counts 0 to 2 pick the rows whose Count is 1 to 3, and 3 gives none.
    const bool isWritten = found != initialRewardSequences.end() && size_t(completedCount) < found->second.size();
    return isWritten ? &found->second[size_t(completedCount)] : nullptr;
}

bool GameConfigurations::TryResolveInitialReward(
    const InitialRewardData& reward, const WeaponItemData*& weapon, ItemDisplayInfo& display) const {
    weapon = reward.RewardType == BaseItemType::Weapon ? FindRow(m_WeaponItemData, &WeaponItemData::ID, reward.RewardID) : nullptr;
    // Cleared first, so a false result leaves no earlier item in `display`.
    display = {};
    if (reward.RewardType == BaseItemType::Currency && DataContral::Config().GetCurrencyIcon(CurrencyType(reward.RewardID)).empty()) {
        Log::Error(fmt::format("初始奖励图标不存在，奖励ID:{0}", reward.RewardID));
        return false;
    }
    display = {reward.RewardType, reward.RewardID, EngineExtension::ToNumString(reward.Amount, 0)};
    return true;
}
