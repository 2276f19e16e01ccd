/*
 * Pairs saved upgrade records with their table rows as item models, in a basic and an advanced
 * list, and lets the player climb evolution ranks. When each open advanced item is at its maximum
 * and the cost can be paid, Evolve pays, raises the rank and has PASystem take over the rewards.
 * Cost and rewards are looked up through info.Rank at each call, so it matters when the rank
 * changes. LaterInit starts the red points and their listeners.
 */
#include "game/growth/EvolveModel.h"

#include "engine/base/Log.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveInfo.h"
#include "game/growth/PASystem.h"
#include "game/online/SDKManager.h"

namespace {
// The records belong to the rows in the order of their ids. Surplus ones wait for a row to come.
EvolveModel::Items BuildItems(const EvolveModel& evolve, std::vector<BaseItemInfo>& records, bool (*belongs)(int), int startRank) {
    std::vector<const UpgradeItemData*> rows;
    for (const UpgradeItemData& row : DataContral::ExcleData().m_UpgradeItemData) if (belongs(row.ID)) rows.push_back(&row);
    std::ranges::stable_sort(rows, {}, &UpgradeItemData::ID);
    while (records.size() < rows.size()) records.push_back({{}, startRank, 0});
    // The records reach their full number before the loop passes out references to them; a
    // push_back afterwards could move them.
    EvolveModel::Items items;
    for (size_t i = 0; i < rows.size(); i++) {
        // An advanced record takes its Rank from the evolution rank, whatever was saved, held to
        // the last entry of MaxLv: rank 3 with two entries gives 1, and an empty MaxLv gives 0.
        if (Const::IsAdvancedUpgradeItemID(rows[i]->ID)) records[i].Rank = std::max(std::min(startRank, int(rows[i]->MaxLv.size()) - 1), 0);
        items.push_back(std::make_unique<BaseItemModel>(evolve, *rows[i], records[i]));
    }
    return items;
}

void AddRewards(const AdvancedData& row, std::vector<AdvancedReward>& rewards) {
    for (const std::vector<float>* reward : {&row.Value1, &row.Value2, &row.Value3})
        if (reward->size() >= 2 && (*reward)[0] > 0 && (*reward)[1] != 0) rewards.push_back({int((*reward)[0]), (*reward)[1]});
}
}

EvolveModel::EvolveModel(EvolveInfo& info) : info(info) {
    // With ranks 0 to 4 in the table, the saved rank is held within 0 to 4. This comes before the
    // advanced items, which are built from it.
    info.Rank = std::clamp(info.Rank, 0, std::max(MaxRank() - 1, 0));
    basic = BuildItems(*this, info.MainItems, Const::IsBasicUpgradeItemID, 0);
    advanced = BuildItems(*this, info.AdvancedItems, Const::IsAdvancedUpgradeItemID, info.Rank);
    if (!GetItemModel(1001) || !GetItemModel(1002) || !GetItemModel(1003))
        Log::Warning("UpgradeItemData 主线成长配置异常：EvolveModel 需要 1001、1002、1003 作为进化基础升级项。");
}

EvolveModel::~EvolveModel() = default;

void EvolveModel::LaterInit() {
    RefreshRedPoint();
    for (const Events evt : {Events::OnCurrencyChange, Events::OnMainItemUp, Events::OnMainItemAdvanced})
        EvtDispatcher::AddListener(evt, Bind<&EvolveModel::RefreshRedPoint>(this));
}

void EvolveModel::RefreshRedPoint() {
    RedPointTree& tree = RedPointTree::Inst();
    tree.SetRedPointCnt(RedPointNames::Evo_LevelUP, HasUpMainItem());
    tree.SetRedPointCnt(RedPointNames::Evo_AdvancedUpgrade, HasUpAdvancedItem());
    tree.SetRedPointCnt(RedPointNames::Evo_Breakthrough, CanAdvanced() && CanPayAdvanced());
}

BaseItemModel* EvolveModel::GetItemModel(int id) const {
    for (const Items* items : {&basic, &advanced}) for (const auto& item : *items) if (item->ID() == id) return item.get();
    return nullptr;
}

bool EvolveModel::HasUpMainItem() const { return std::ranges::any_of(basic, [](const auto& item) { return item->CanUp(); }); }
bool EvolveModel::HasUpAdvancedItem() const { return std::ranges::any_of(advanced, [](const auto& item) { return item->CanUp(); }); }

// ---- evolution

int EvolveModel::Rank() const { return info.Rank; }

int EvolveModel::MaxRank() const {
    int count = 0;
    for (const AdvancedData& row : DataContral::ExcleData().m_AdvancedData) count = std::max(count, row.Rank + 1);
    return count;
}

const AdvancedData* EvolveModel::CurrentAdvancedData() const {
    return FindRow(DataContral::ExcleData().m_AdvancedData, &AdvancedData::Rank, info.Rank);
}

// Levels are summed before dividing: open items at 3 of 10 and 5 of 30 give 8 / 40 = 0.2. Locked
// items stay out, and with none open the result is 0.
float EvolveModel::EvolutionProgress() const {
    int levels = 0, all = 0;
    for (const auto& item : advanced) {
        if (item->IsRankLocked()) continue;
        levels += item->LocalLV();
        all += item->LocalMaxLV();
    }
    return all <= 0 ? 0 : std::clamp(float(levels) / float(all), 0.f, 1.f);
}

CurrencyCost EvolveModel::Cost() const {
    CurrencyCost cost;
    const AdvancedData* row = CurrentAdvancedData();
    // Without a row the cost stays empty, which counts as free, so CanAdvanced has to check for
    // the row itself.
    if (!row) return cost;
    cost.Add(row->ConsumeType1, row->Consume1);
    cost.Add(row->ConsumeType2, row->Consume2);
    cost.Add(row->ConsumeType3, row->Consume3);
    return cost;
}

bool EvolveModel::CanAdvanced() const {
    if (IsMaxRank() || !CurrentAdvancedData()) return false;
    const auto isOpen = [](const auto& item) { return !item->IsRankLocked(); };
    // The any_of is needed because all_of alone would also hold when every item is locked.
    return std::ranges::any_of(advanced, isOpen)
        && std::ranges::all_of(advanced, [&](const auto& item) { return !isOpen(item) || item->IsMax(); });
}

void EvolveModel::Evolve() {
    if (!CanAdvanced() || !CanPayAdvanced()) return;
    // Cost and rewards belong to the row of the current rank, so both are taken before the rank
    // rises. PASystem sums the rows below the rank and therefore has to run after the rise.
    const CurrencyCost cost = Cost();
    lastRewards = AdvancedRewards();
    cost.Pay();
    info.Rank++;
    PASystem::Inst().RefreshAdvancedReward();
    for (const auto& item : advanced) item->Advanced();
    RefreshRedPoint();
    SDKManager::SendEvent("PlayerAdvance", {{"PlayerStage", std::to_string(info.Rank + 1)}});
}

std::vector<AdvancedReward> EvolveModel::AdvancedRewards() const {
    std::vector<AdvancedReward> rewards;
    if (const AdvancedData* row = CurrentAdvancedData()) AddRewards(*row, rewards);
    return rewards;
}

std::vector<AdvancedReward> EvolveModel::CumulativeAdvancedRewards() const {
    std::vector<AdvancedReward> each, sums;
    // Rows strictly below the rank are those already left, so rank 0 has none. Amounts of one
    // attribute are merged: 10 and 20 become a single 30.
    for (const AdvancedData& row : DataContral::ExcleData().m_AdvancedData) if (row.Rank < info.Rank) AddRewards(row, each);
    for (const AdvancedReward& reward : each) {
        const auto known = std::ranges::find(sums, reward.AttributeID, &AdvancedReward::AttributeID);
        if (known == sums.end()) sums.push_back(reward);
        else known->Value += reward.Value;
    }
    return sums;
}
