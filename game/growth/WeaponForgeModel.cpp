/*
 * Turns weapon stones or adverts into rewards, and counts each forge towards filling the rank. A
 * full rank stops forging until Upgrade pays for the next one and sets the count back to 0.
 * Single, batch and advert forges all pass through TryCompleteForge, which grants the reward
 * before it charges, so a failed reward costs nothing. Rank, progress and used adverts live in
 * WeaponForgeInfo, while the total of forges and the advert countdown are kept by the player. The
 * constructor already reads the tables, so they have to be loaded by then.
 */
#include "game/growth/WeaponForgeModel.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/GameKey.h"
#include "game/core/NumberTexts.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/ToolManager.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TutorialManager.h"
#include "game/growth/RewardBundle.h"
#include "game/growth/WeaponModel.h"
#include "game/online/SDKManager.h"

#include <climits>

namespace {
float Stones() { return DataContral::CurrentWorld().GetCurrency(CurrencyType::WeaponStone); }
int CompletedForges() { return DataContral::Player->GetEventNum(GameKey::ForgeRewardCountKey, 0); }

bool Fail(const std::string& why) {
    Log::Error(why);
    return false;
}
}

WeaponForgeModel::WeaponForgeModel(WeaponForgeInfo& info, WeaponModel& weapon) : info(info), weapon(weapon) { ClampInfo(); }

// Used up without a countdown, as after the limit was lowered, the adverts would never come back.
void WeaponForgeModel::LaterInit() {
    const bool isWaiting = DataContral::Player->GetEventTime(Const::Key_ForgeADRefreshTime, 0) > 0;
    if (AdvertisementRemainingCount() <= 0 && !isWaiting)
        DataContral::Player->SetEventTime(Const::Key_ForgeADRefreshTime, Const::ForgeADRefreshTime);
}

void WeaponForgeModel::ClampInfo() {
    // The rank goes first, because MaxForgeExp below reads the row of the current rank. The inner
    // max keeps the upper bound at 0 when the table is empty, as std::clamp needs ordered bounds.
    info.Rank = std::clamp(info.Rank, 0, std::max(MaxRank() - 1, 0));
    info.ForgeExp = std::max(info.ForgeExp, 0);
    // A maximum of 0 means that there is no row or no limit to hold to, and the saved progress is
    // left as it is.
    if (MaxForgeExp() > 0) info.ForgeExp = std::min(info.ForgeExp, MaxForgeExp());
}

// ---- rank

int WeaponForgeModel::MaxRank() const { return int(DataContral::ExcleData().m_WeaponForgeData.size()); }
int WeaponForgeModel::Rank() const { return info.Rank; }
int WeaponForgeModel::ForgeExp() const { return info.ForgeExp; }

const WeaponForgeData* WeaponForgeModel::GetData(int rank) const {
    // Ranks count from 0 here and from 1 in the table, so rank 0 reads the row with Rank 1.
    return FindRow(DataContral::ExcleData().m_WeaponForgeData, &WeaponForgeData::Rank, rank + 1);
}

int WeaponForgeModel::MaxForgeExp() const {
    const WeaponForgeData* row = CurrentData();
    return row ? row->NeedLV : 0;
}

int WeaponForgeModel::ForgeConsume() const {
    const WeaponForgeData* row = CurrentData();
    return row ? row->NeedStoneNum : 0;
}

float WeaponForgeModel::Progress() const {
    return MaxForgeExp() <= 0 ? 0 : std::clamp(float(ForgeExp()) / float(MaxForgeExp()), 0.f, 1.f);
}

// The order is a contract: TryAddForgeReward turns the position into a reward, scroll first and
// then the grades from 0 up, and ProbabilityItemNames is listed the same way.
WeaponForgeModel::Probabilities WeaponForgeModel::GetProbabilityValues(const WeaponForgeData* row) {
    if (!row) return {};
    return {row->TicketProbability, row->WeaponProbability0, row->WeaponProbability1, row->WeaponProbability2, row->WeaponProbability3};
}

CurrencyCost WeaponForgeModel::UpgradeCost() const {
    CurrencyCost cost;
    if (const WeaponForgeData* row = CurrentData())
        for (size_t i = 0; i < std::min(row->ConsumeTypes.size(), row->ConsumeNums.size()); i++)
            cost.Add(row->ConsumeTypes[i], float(row->ConsumeNums[i]));
    return cost;
}

// The row is tested first because without one MaxForgeExp is 0 and any progress would count as
// full.
bool WeaponForgeModel::CanUpgrade() const { return CurrentData() && !IsMaxRank() && ForgeExp() >= MaxForgeExp() && CanPayUpgrade(); }

void WeaponForgeModel::Upgrade() {
    if (!CanUpgrade()) return;
    // Has to be taken before the rank goes up, since UpgradeCost reads the row of the current
    // rank.
    const CurrencyCost cost = UpgradeCost();
    info.Rank++;
    info.ForgeExp = 0;
    ClampInfo();
    cost.Pay();
    SDKManager::SendEvent("ForgeLevelUp", {{"ForgeLevel", std::to_string(ShowRank())}});
    StateChanged();
    EvtDispatcher::Trigger(Events::OnWeaponForgeLevelUp, ShowRank());
}

// ---- forging

bool WeaponForgeModel::CanCompleteForge() const { return CurrentData() && ForgeExp() < MaxForgeExp(); }
bool WeaponForgeModel::CanForge() const { return CanCompleteForge() && Stones() >= float(ForgeConsume()); }

bool WeaponForgeModel::TryCompleteForge(bool afterAdvertisement, ItemDisplayInfo& reward) {
    // An advert replaces the stones but not the room in the rank. The further conditions in
    // CanForgeAdvertisement aren't tested again here.
    if (afterAdvertisement ? !CanCompleteForge() || AdvertisementRemainingCount() <= 0 : !CanForge()) return false;
    const int completed = CompletedForges();
    // From here on nothing returns false, as the reward has been given. The INT_MAX test keeps
    // completed + 1 and the stored count from overflowing.
    if (completed == INT_MAX || !TryAddForgeReward(completed, reward)) return false;

    // The advert branch counts the use within its condition, and the one that reaches the limit
    // starts the countdown.
    if (!afterAdvertisement) DataContral::CurrentWorld().SetCurrency(CurrencyType::WeaponStone, -float(ForgeConsume()));
    else if (++info.AdvertisementUsedCount >= Const::ForgeADLimit)
        DataContral::Player->SetEventTime(Const::Key_ForgeADRefreshTime, Const::ForgeADRefreshTime);
    info.ForgeExp++;
    ClampInfo();
    // Raised only after the reward, because the count so far picks the written-down reward: the
    // very first forge asks for number 0.
    DataContral::Player->AddEventNum(GameKey::ForgeRewardCountKey, 1);
    SDKManager::SendEvent("ForgeAction", {{"ForgeCount", std::to_string(completed + 1)}, {"ForgeLevel", std::to_string(ShowRank())}});
    StateChanged();
    EvtDispatcher::Trigger(Events::OnWeaponForged);
    DataContral::SaveData();                             // with what has counted it
    return true;
}

int WeaponForgeModel::GetForgeBatchCount() const {
    if (!DataContral::PlayerData().HasMultipleForge || !CanCompleteForge()) return 1;
    // The larger batch is tried first, and both room and stones have to suffice. With 7 forges to
    // go, 12 stones and a price of 2, ten don't fit but five cost 10, so it returns 5.
    for (const int count : {10, 5}) if (MaxForgeExp() - ForgeExp() >= count && Stones() >= float(count * ForgeConsume())) return count;
    return 1;
}

bool WeaponForgeModel::TryForgeBatch(std::vector<ItemDisplayInfo>& rewards) {
    rewards.clear();
    return DataContral::CommitSaveBatch([&] {
        const int rank = Rank();
        ItemDisplayInfo reward;
        // TryForge checks again each time, so a count of 1 from above is no promise that a forge
        // is possible. The first failure or a changed rank ends the loop; what was forged until
        // then is kept and counts as success.
        for (int left = GetForgeBatchCount(); left > 0 && Rank() == rank && TryForge(reward); left--) rewards.push_back(reward);
        return !rewards.empty();
    });
}

// ---- rewards. The first ones are written down, then chance decides.

bool WeaponForgeModel::TryAddForgeReward(int completed, ItemDisplayInfo& reward) {
    const GameConfigurations& tables = DataContral::ExcleData();
    if (const InitialRewardData* first = tables.TryGetInitialReward(Const::InitialRewardSourceForge, 0, completed)) {
        const WeaponItemData* row = nullptr;
        if (!tables.TryResolveInitialReward(*first, row, reward)) return false;
        // A resolved row means a weapon; without one the reward is paid out as currency.
        if (row) return weapon.TryAddWeapons({row}, true);
        DataContral::CurrentWorld().SetCurrency(CurrencyType(first->RewardID), float(first->Amount));
        return true;
    }
    std::vector<int> weights;
    // Chances become whole weights, 0.25 giving 2500. Negative ones count as 0, and anything under
    // 0.00005 rounds away to 0.
    for (const float chance : CurrentProbabilityValues()) weights.push_back(std::max(int(std::nearbyint(chance * 10000)), 0));
    const int index = ToolManager::GetIndexByWeight(weights);
    if (index < 0) {
        Log::Warning("WeaponForgeData 概率配置异常：当前阶段所有概率为0。");
        return false;
    }
    // Index 0 is the scroll, so the grades are shifted by one: index 3 forges grade 2.
    return index == 0 ? TryAddWeaponUpgradeTicket(reward) : TryAddRandomWeapon(WeaponGradeType(index - 1), reward);
}

bool WeaponForgeModel::TryAddWeaponUpgradeTicket(ItemDisplayInfo& reward) {
    // CurrentData can't be null here, as TryCompleteForge has gone through CanCompleteForge.
    const std::vector<int>& range = CurrentData()->WeaponUpgradeTicketNum;
    if (range.empty()) return Fail("锻造奖励生成失败：未配置强化卷轴数量。");
    // A single number serves as both ends, and a reversed pair is put in order: {3} gives 3 to 3,
    // {5, 2} gives 2 to 5.
    const auto [low, high] = std::minmax(range[0], range[range.size() > 1 ? 1 : 0]);
    const int amount = int(Random().Between(low, high));
    if (amount < 1) return Fail("锻造奖励生成失败：强化卷轴数量必须大于0。");
    // All checks come before the currency is added, so a failure leaves nothing behind.
    if (DataContral::Config().GetCurrencyIcon(CurrencyType::WeaponUpgradeTicket).empty()) return Fail("锻造奖励生成失败：未找到强化卷轴图标。");
    DataContral::CurrentWorld().SetCurrency(CurrencyType::WeaponUpgradeTicket, float(amount));
    reward = {BaseItemType::Currency, int(CurrencyType::WeaponUpgradeTicket), EngineExtension::ToNumString(amount, 0)};
    return true;
}

bool WeaponForgeModel::TryAddRandomWeapon(WeaponGradeType grade, ItemDisplayInfo& reward) {
    const WeaponItemData* row = RewardBundle::AnyWeapon(grade);
    if (!row) {
        Log::Warning(fmt::format("WeaponForgeData 找不到可打造武器，品质:{0}", EnumName(grade)));
        return false;
    }
    if (!weapon.TryAddWeapons({row}, true)) return Fail("锻造奖励发放失败，武器:" + row->Name);
    reward = {BaseItemType::Weapon, row->ID, "1"};
    Log::Info("打造获得武器:" + row->Name);
    return true;
}

// ---- adverts

int WeaponForgeModel::AdvertisementRemainingCount() const { return Const::ForgeADLimit - info.AdvertisementUsedCount; }

// Decides whether to offer the advert, which happens only while the stones don't cover a forge.
// The remaining count can be negative after the limit was lowered, hence the comparison with 0.
bool WeaponForgeModel::CanForgeAdvertisement() const {
    return CanCompleteForge() && TutorialManager::IsMainlineCompleted() && DataContral::Player->Features->IsOpen(FeatureId::Forge) &&
        AdvertisementRemainingCount() > 0 && Stones() < float(ForgeConsume());
}

// Leaves the player's countdown as it is and only gives the uses back.
void WeaponForgeModel::ResetAdvertisementQuota() {
    info.AdvertisementUsedCount = 0;
    DataContral::SaveData();
    StateChanged();
}
