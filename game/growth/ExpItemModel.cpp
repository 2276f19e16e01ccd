/*
 * Measures the player's experience against running totals from LVData. Init must come first, as it
 * binds the save and builds the thresholds that the other methods read. AddExp only gathers; the
 * rank rises by one for each call of Advanced, so the experience may already cover further levels
 * while the current one still shows as full.
 */
#include "game/growth/ExpItemModel.h"

#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/NumberTexts.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/ExpItemInfo.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/online/SDKManager.h"

void ExpItemModel::Init(ExpItemInfo& saved) {
    info = &saved;
    thresholds.clear();
    int64_t sum = 0;
    for (const LVData& row : DataContral::ExcleData().m_LVData) {
        // Rows asking for 100 and 200 give thresholds of 100 and 300, the total experience that
        // completes each level.
        if (__builtin_add_overflow(sum, row.MaxExp, &sum)) throw OverflowError(fmt::format("LVData.MaxExp 累计溢出，等级:{0}", row.LV));
        thresholds.push_back(sum);
    }
    if (thresholds.empty()) throw InvalidOperation("LVData 表为空");
    info->Rank = std::clamp(info->Rank, 0, int(thresholds.size()) - 1);
    // The lower bound is what the earlier levels took, which keeps Index() from going negative.
    info->TotalExp = std::clamp(info->TotalExp, Threshold(Rank() - 1), thresholds.back());       // an update may ask for more
}

int ExpItemModel::Rank() const { return info->Rank; }
int64_t ExpItemModel::LV() const { return info->TotalExp; }

void ExpItemModel::AddExp(int64_t amount) {
    if (amount <= 0) return;
    // Comparing with the room left avoids first adding a huge amount, which could overflow.
    const int64_t left = thresholds.back() - info->TotalExp;
    info->TotalExp += std::max<int64_t>(std::min(amount, left), 0);
}

bool ExpItemModel::CanAdvanced() const { return IsMax() && Rank() + 1 < int(thresholds.size()); }

void ExpItemModel::Advanced() {
    info->Rank++;
    PASystem::Inst().RefreshExpLevelModifiers();
    const WeaponItemModel* main = DataContral::Weapon().GetCurrentWeapon(0);
    SDKManager::SendEvent("CharacterLevelUp", {
        {"CharacterLevel", std::to_string(Rank() + 1)},
        {"MainWeaponType", std::to_string(main ? int(main->WeaponType()) : 0)},
    });
    EvtDispatcher::Trigger(Events::OnPlayerExpUP);
}

// Needs at least one reward, since the level to note is read from the first.
void ExpItemModel::PayRewards(const std::vector<LVRewardData>& rewards, int times) {
    std::vector<std::pair<CurrencyType, float>> gifts;
    for (const LVRewardData& reward : rewards) gifts.emplace_back(reward.RewardType, float(times) * float(reward.RewardNum));
    DataContral::Player->SetEventNum(RewardedLevel, rewards.front().LV);
    DataContral::CurrentWorld().Earn(gifts);
}

float ExpItemModel::Progress() const {
    // With thresholds of 100 and 300, rank 1 and 150 gathered give 50 / 200 = 0.25.
    const int64_t base = Threshold(Rank() - 1), needed = MaxLv() - base;
    return needed <= 0 ? 1 : float(double(std::min(LV(), MaxLv()) - base) / double(needed));
}

std::string ExpItemModel::ScaleStr() const {
    const int64_t base = Threshold(Rank() - 1);
    return EngineExtension::ToNumString(std::min(LV(), MaxLv()) - base, 0) + "/" + EngineExtension::ToNumString(MaxLv() - base, 0);
}
