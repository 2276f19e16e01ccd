/*
 * Turns one table row and a saved rank and level into an upgrade that can be shown, bought and
 * advanced. The constructor spreads the few written rows over a value and a cost for each level,
 * and the getters for these then just look up by level. Levels count on through all ranks, while
 * the rank picks the cap out of MaxLv. AddLV and Advanced write straight into the saved info and
 * trigger their event after the change.
 */
#include "game/growth/BaseItemModel.h"

#include "engine/base/Log.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/NumberTexts.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/BaseItemInfo.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/PASystem.h"
#include "game/online/SDKManager.h"

BaseItemModel::BaseItemModel(const EvolveModel& evolve, const UpgradeItemData& data, BaseItemInfo& info)
    : evolve(evolve), data(data), info(info) {
    if (!IsUnlockConditionsValid())
        Log::Warning(fmt::format("UpgradeItemData {0} UnlockConditions 配置异常：默认解锁填 0，条件解锁填 前置升级项ID,目标等级。", ID()));
    if (data.IsMath)
        Log::Warning(fmt::format("UpgradeItemData {0} is configured as math mode, but math upgrade data is not ready. "
            "Falling back to BaseUpgradeData DataID {1}.", ID(), data.DataID));
    BuildLevels();
    // Writes into the save: with caps {10, 20}, a saved level 15 at rank 0 becomes 10. The inner
    // max keeps the upper bound from falling below the lower one, which std::clamp doesn't allow.
    info.Lv = std::clamp(info.Lv, 0, std::max(MaxLv(), 0));
}

// ---- levels, worked out from the few rows that are written

void BaseItemModel::BuildLevels() {
    // Sized by the last rank's cap, so a rise in rank needs no rebuilding: caps {10, 30} give 31
    // entries, for levels 0 to 30.
    const int count = data.MaxLv.empty() ? 0 : std::max(data.MaxLv.back(), 0) + 1;
    values.assign(size_t(count), 0);
    costs.assign(size_t(count), {});
    std::vector<const BaseUpgradeData*> anchors;
    // Rows outside the table are dropped here, which is what makes the unchecked indexing below
    // valid.
    for (const BaseUpgradeData& row : DataContral::ExcleData().m_BaseUpgradeData)
        if (row.ID == data.DataID && row.LV >= 0 && row.LV < count) anchors.push_back(&row);
    // Neighbours in this order bound the gaps to fill. Being stable, the sort leaves rows of the
    // same level in table order, so the later one wins below.
    std::ranges::stable_sort(anchors, {}, &BaseUpgradeData::LV);
    for (size_t i = 1; i < anchors.size(); i++) FillBetween(*anchors[i - 1], *anchors[i]);
    for (const BaseUpgradeData* row : anchors) {
        values[size_t(row->LV)] = row->Value;
        // Emptied first, or a second row for the same level would add its cost to that of the
        // first.
        CurrencyCost& cost = costs[size_t(row->LV)] = {};
        cost.Add(row->MainConsumeType, row->MainConsume);
        cost.Add(row->ConsumeType1, row->Consume1);
        cost.Add(row->ConsumeType2, row->Consume2);
    }
}

// Fills only the levels strictly between two anchors, in a straight line. The value and the main
// cost are worked out; the two additional costs exist at the anchors alone.
void BaseItemModel::FillBetween(const BaseUpgradeData& left, const BaseUpgradeData& right) {
    if (left.LV == right.LV) return Log::Warning(fmt::format("BaseUpgradeData {0} 存在重复等级 {1}，无法作为相邻插值锚点。", data.DataID, left.LV));
    const bool hasCost = left.MainConsumeType == right.MainConsumeType;
    if (!hasCost)
        Log::Warning(fmt::format("BaseUpgradeData {0} 的 {1}-{2} 级主要货币类型不一致，区间内主要消耗不会插值。", data.DataID, left.LV, right.LV));
    // Two whole anchors give whole values between them, otherwise four places are kept.
    const int places = left.Value == std::trunc(left.Value) && right.Value == std::trunc(right.Value) ? 0 : 4;
    for (int level = left.LV + 1; level < right.LV; level++) {
        // From 100 at level 10 to 200 at level 20, level 13 has t = 0.3 and the value 130.
        const float t = float(level - left.LV) / float(right.LV - left.LV);
        const float value = left.Value + (right.Value - left.Value) * t;
        values[size_t(level)] = places == 0 ? std::nearbyint(value) : EngineExtension::NumRound(value, places);
        if (hasCost)
            costs[size_t(level)].Add(left.MainConsumeType, std::nearbyint(left.MainConsume + t * (right.MainConsume - left.MainConsume)));
    }
}

float BaseItemModel::ValueAt(int level) const { return values.empty() ? 0 : values[size_t(std::clamp(level, 0, int(values.size()) - 1))]; }

const CurrencyCost& BaseItemModel::NextCost() const {
    // Static because the result is a reference and has to outlive the call.
    static const CurrencyCost none;
    // The entry of the current level pays for the step to the next: costs[0] leads from 0 to 1. At
    // the end of the table the last entry is returned.
    return costs.empty() ? none : costs[size_t(std::min(LV(), int(costs.size()) - 1))];
}

// ---- what it is

int BaseItemModel::ID() const { return data.ID; }
int BaseItemModel::AttributeID() const { return data.Attribute; }
const std::string& BaseItemModel::Name() const { return data.Name; }
const std::string& BaseItemModel::InfoText() const { return data.Info; }
const std::string& BaseItemModel::Icon() const { return data.ImageName; }
bool BaseItemModel::CanADUP() const { return data.CanADUP == 1; }
bool BaseItemModel::IsAdvancedItem() const { return Const::IsAdvancedUpgradeItemID(data.ID); }

// ---- level and rank

int BaseItemModel::LV() const { return info.Lv; }
int BaseItemModel::Rank() const { return info.Rank; }
const std::vector<int>& BaseItemModel::MaxList() const { return data.MaxLv; }
int BaseItemModel::MaxRank() const { return int(data.MaxLv.size()); }
int BaseItemModel::MaxLv() const { return data.MaxLv.empty() ? 0 : data.MaxLv[size_t(std::clamp(info.Rank, 0, MaxRank() - 1))]; }

// Turns the running level into one within the rank. With caps {10, 30, 60}, rank 1 and level 15,
// this is 10, so LocalLV is 5, LocalMaxLV 20 and Progress 0.25.
int BaseItemModel::MaxLvBefore() const {
    return info.Rank <= 0 || data.MaxLv.empty() ? 0 : data.MaxLv[size_t(std::min(info.Rank, MaxRank()) - 1)];
}

int BaseItemModel::LocalLV() const { return std::max(info.Lv - MaxLvBefore(), 0); }
int BaseItemModel::LocalMaxLV() const { return std::max(MaxLv() - MaxLvBefore(), 0); }
// Compares caps, not ranks: with {10, 20, 20}, rank 1 already counts as the highest.
bool BaseItemModel::IsMaxRank() const { return !data.MaxLv.empty() && MaxLv() == data.MaxLv.back(); }
float BaseItemModel::Progress() const { return LocalMaxLV() <= 0 ? 0 : float(info.Lv - MaxLvBefore()) / float(LocalMaxLV()); }

// The first rank from the current one on whose cap is above 0: at rank 0, {0, 0, 50} gives 2. If
// there is none, the last rank is named.
int BaseItemModel::UnlockRank() const {
    for (int rank = std::max(info.Rank, 0); rank < MaxRank(); rank++) if (data.MaxLv[size_t(rank)] > 0) return rank;
    return std::max(MaxRank() - 1, 0);
}

// The cap is tested on its own because IsMax is false for a cap of 0.
bool BaseItemModel::CanUp() const { return MaxLv() > 0 && !IsMax() && IsUnlocked() && NextCost().CanPay(); }

void BaseItemModel::AddLV() {
    if (info.Lv >= MaxLv()) return;
    info.Lv++;
    // These four rise all the time.
    const bool isFrequent = ID() >= 1001 && ID() <= 1004;
    // For the frequent four, only every tenth level is reported; the game's own event below goes
    // out for each.
    if (!isFrequent || info.Lv % 10 == 0)
        SDKManager::SendEvent("UpgradeItem", {{"UpgradeItemID", std::to_string(ID())}, {"UpgradeLevel", std::to_string(info.Lv)}});
    EvtDispatcher::Trigger(Events::OnMainItemUp, ID());
}

// Doesn't ask whether the level has reached its cap; that is CanAdvanced's part. The level stays
// as it is.
void BaseItemModel::Advanced() {
    if (info.Rank + 1 >= MaxRank()) return;
    info.Rank++;
    EvtDispatcher::Trigger(Events::OnMainItemAdvanced, ID());
}

// ---- unlocking

bool BaseItemModel::IsDefaultUnlock() const { return data.UnlockConditions.empty() || data.UnlockConditions == std::vector{0}; }
bool BaseItemModel::IsUnlockConditionsValid() const { return IsDefaultUnlock() || data.UnlockConditions.size() == 2; }
int BaseItemModel::UnlockConditionItemID() const { return data.UnlockConditions.size() < 2 ? 0 : data.UnlockConditions[0]; }
int BaseItemModel::UnlockConditionLv() const { return data.UnlockConditions.size() < 2 ? 0 : data.UnlockConditions[1]; }

// Looked up at each call and not in the constructor, so upgrades don't depend on the order in
// which they are built.
const BaseItemModel* BaseItemModel::GetUnlockConditionModel() const {
    return IsDefaultUnlock() ? nullptr : evolve.GetItemModel(UnlockConditionItemID());
}

// {1001, 5} asks for level 5 of upgrade 1001. A malformed condition or an upgrade that can't be
// found keeps this one locked.
bool BaseItemModel::IsUnlocked() const {
    if (IsDefaultUnlock()) return true;
    const BaseItemModel* before = IsUnlockConditionsValid() ? GetUnlockConditionModel() : nullptr;
    return before && before->LV() >= UnlockConditionLv();
}

std::string BaseItemModel::LockInfo() const {
    if (!IsUnlockConditionsValid()) return "解锁配置错误";
    const BaseItemModel* before = GetUnlockConditionModel();
    return fmt::format("{0}等级{1}解锁", before ? before->Name() : "", UnlockConditionLv());
}

// ---- texts

float BaseItemModel::PlayerLevelBaseValue() const { return DataContral::CurrentWorld().GetAttributeValue(AttributeID()); }

std::string BaseItemModel::GetValueText(float value) const {
    return PASystem::GetAttributeValueStr(AttributeID(), EngineExtension::NumRound(value, 4));
}
