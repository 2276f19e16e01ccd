/*
 * Runs the treasure boxes from the spots where they appear to the rewards they give. Init ties the
 * saved data to live models and listens for time, offline return and building events. A box made
 * for the world starts with no countdown; storing it puts its record into the save and starts the
 * cooling, and AdvanceTime moves slots and spots forward together. Claiming rolls the rewards
 * first, then grants them and empties the slot in one save batch. The slots array and the saved
 * SlotItems must change together.
 */
#include "game/shop/SceneBoxModel.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/GameKey.h"
#include "game/core/ToolManager.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/RewardBundle.h"
#include "game/shop/SceneBoxInfo.h"
#include "game/shop/SceneBoxRefreshModel.h"
#include "game/shop/SceneBoxTables.h"

#include <climits>

static const GameConfigurations& Tables() { return DataContral::ExcleData(); }
static const SceneBoxData* BoxRow(int id) { return FindRow(Tables().m_SceneBoxData, &SceneBoxData::ID, id); }

SceneBoxModel::SceneBoxModel() = default;
SceneBoxModel::~SceneBoxModel() = default;

void SceneBoxModel::Init(SceneBoxInfo& saved, WorldModel& owner) {
    // Both are kept as plain pointers, so the save and the world have to outlive this model.
    info = &saved;
    world = &owner;
    // Comes before the loaders, which build on the tables: LoadRefreshPoints, for one, divides by
    // the length of BoxLoopList, so that list may not be empty.
    CheckSceneBoxTables(Tables());
    LoadRefreshPoints();
    LoadSlots();
    EvtDispatcher::AddListener(Events::OnTimeChange, Bind<&SceneBoxModel::OnTimeChange>(this));
    EvtDispatcher::AddListener(Events::OnOfflineBack, Bind<&SceneBoxModel::OnOfflineBack>(this));
    EvtDispatcher::AddListener(Events::OnBuildUnlock, Bind<&SceneBoxModel::OnBuildUnlock>(this));
}

// Spots that are known keep their state, new ones begin, and those that are gone are forgotten.
void SceneBoxModel::LoadRefreshPoints() {
    std::vector<SceneBoxRefreshInfo> points;
    for (const SceneBoxRefreshData& row : Tables().m_SceneBoxRefreshData) {
        const auto known = std::ranges::find(info->RefreshItems, row.ID, &SceneBoxRefreshInfo::RefreshDataID);
        points.push_back(known == info->RefreshItems.end() ? SceneBoxRefreshInfo{row.ID, 0, 0} : *known);
        // Brings a saved place back into a list that may have become shorter: place 5 in a list of
        // 3 becomes 2, and a negative one becomes 0.
        points.back().LoopIndex = std::max(points.back().LoopIndex, 0) % int(row.BoxLoopList.size());
        points.back().RemainingRefreshSeconds = std::clamp(points.back().RemainingRefreshSeconds, 0, row.RefreshTime);
    }
    // Stored before the models are made, because they are handed the entries of the saved list
    // itself. The new list follows the table's order, so one index serves both below.
    info->RefreshItems = std::move(points);
    for (size_t i = 0; i < info->RefreshItems.size(); i++)
        refreshModels.push_back(std::make_unique<SceneBoxRefreshModel>(*this, Tables().m_SceneBoxRefreshData[i], info->RefreshItems[i]));
}

void SceneBoxModel::LoadSlots() {
    // A save with fewer entries gets empty ones, so each slot has its place in the list.
    info->SlotItems.resize(SlotCount);
    info->UnlockedSlotCount = std::clamp(info->UnlockedSlotCount, 1, SlotCount);
    for (int i = 0; i < SlotCount; i++) {
        std::shared_ptr<SceneBoxItemInfo>& saved = info->SlotItems[size_t(i)];
        if (!saved) continue;
        if (const SceneBoxData* row = BoxRow(saved->BoxDataID)) {
            saved->RemainingOpenSeconds = std::max(saved->RemainingOpenSeconds, 0);
            // A slot that holds a box must not be locked: a box at index 3 raises the count to at
            // least 4.
            info->UnlockedSlotCount = std::max(info->UnlockedSlotCount, i + 1);
            slots[size_t(i)] = std::make_shared<SceneBoxItemModel>(*row, saved, i);
        } else {
            Log::Warning(fmt::format("场景宝箱已不在配置中，移除槽位中的宝箱，BoxDataID:{0}", saved->BoxDataID));
            // This is a reference into the saved list, so the slot is emptied in the save too.
            saved = nullptr;
        }
    }
}

// ---- spots

bool SceneBoxModel::IsSpawnEnabled() const { return DataContral::Player->IsBuilt(UnlockBuildType::BoxShop); }

SceneBoxRefreshModel& SceneBoxModel::GetRefreshModel(int refreshDataID) const {
    for (const auto& point : refreshModels) if (point->RefreshDataID() == refreshDataID) return *point;
    throw InvalidOperation(fmt::format("场景宝箱刷新点未配置存档，RefreshDataID:{0}", refreshDataID));
}

std::shared_ptr<SceneBoxItemModel> SceneBoxModel::CreateSceneItem(int boxDataID) const {
    const SceneBoxData* row = BoxRow(boxDataID);
    if (!row) throw InvalidOperation(fmt::format("创建场景宝箱失败：SceneBoxData 不存在，ID:{0}", boxDataID));
    // The remaining time of 0 is only a start value. EnterSlot sets the real one when the box is
    // stored.
    return std::make_shared<SceneBoxItemModel>(*row, std::make_shared<SceneBoxItemInfo>(SceneBoxItemInfo{boxDataID, 0}));
}

void SceneBoxModel::OnBuildUnlock(const EvtArgs& args) {
    if (args.Get<int>(0) != int(UnlockBuildType::BoxShop)) return;
    // IsSpawnEnabled depends on this building, so each spot has to be looked at again although its
    // own state is the same.
    for (const auto& point : refreshModels) RefreshPointChanged(point->RefreshDataID());
}

// ---- time

void SceneBoxModel::OnOfflineBack(const EvtArgs& args) {
    // Just below the largest int, 2147483647, because converting a greater float to int is
    // undefined.
    constexpr float longest = 2e9f;
    AdvanceTime(int(std::clamp(args.Get<float>(0), 0.f, longest)));
}

void SceneBoxModel::AdvanceTime(int seconds) {
    if (seconds <= 0) return;
    bool isCooling = false;
    // The bitwise form does not skip the call once the flag is set, so each box moves on.
    for (const auto& box : slots) if (box) isCooling |= box->AdvanceTime(seconds);
    // One notice for all slots. It also comes when a box has just become ready, since that box was
    // cooling before this step.
    if (isCooling) SlotsChanged();
    for (const auto& point : refreshModels) if (point->AdvanceTime(seconds)) RefreshPointChanged(point->RefreshDataID());
}

// ---- slots

int SceneBoxModel::UnlockedSlotCount() const { return info->UnlockedSlotCount; }

std::shared_ptr<SceneBoxItemModel> SceneBoxModel::GetSlotItem(int slot) const {
    return IsValidSlotIndex(slot) ? slots[size_t(slot)] : nullptr;
}

SceneBoxSlotState SceneBoxModel::GetSlotState(int slot) const {
    // Thrown for a bad index, so callers that only want a refusal test the index first.
    if (!IsValidSlotIndex(slot)) throw ArgumentOutOfRange("slotIndex", "场景宝箱槽位索引越界。");
    if (slot >= UnlockedSlotCount()) return SceneBoxSlotState::Locked;
    return slots[size_t(slot)] ? slots[size_t(slot)]->State() : SceneBoxSlotState::Empty;
}

int SceneBoxModel::EmptySlot() const {
    for (int i = 0; i < UnlockedSlotCount(); i++) if (!slots[size_t(i)]) return i;
    return -1;
}

bool SceneBoxModel::TryStoreItem(const std::shared_ptr<SceneBoxItemModel>& item, int& slot) {
    // Written even when storing fails: -1 means that no unlocked slot is free.
    slot = EmptySlot();
    if (!item || slot < 0 || item->IsInSlot()) return false;
    item->EnterSlot(slot);
    slots[size_t(slot)] = item;
    // The save shares the box's own record, so the later countdown reaches it without another
    // step.
    info->SlotItems[size_t(slot)] = item->Info();
    SlotsChanged();
    DataContral::SaveData();
    return true;
}

bool SceneBoxModel::TryUnlockNextSlot() {
    if (UnlockedSlotCount() >= SlotCount) return false;
    info->UnlockedSlotCount++;
    SlotsChanged();
    DataContral::SaveData();
    return true;
}

// ---- opening

bool SceneBoxModel::TryQuickClaimSlot(int slot, Displays& rewards) {
    rewards.clear();
    // Only a cooling box can be hurried; one that is ready goes through TryClaimSlot.
    if (!IsValidSlotIndex(slot) || GetSlotState(slot) != SceneBoxSlotState::Cooling) return false;
    slots[size_t(slot)]->FinishCooling();                // it stays so, whatever comes of the claim: the advert was watched
    SlotsChanged();
    DataContral::SaveData();
    // Can still fail. The box then stays in its slot, ready, and can be claimed later in the
    // normal way.
    return TryClaimSlot(slot, rewards);
}

bool SceneBoxModel::TryClaimSlot(int slot, Displays& rewards) {
    rewards.clear();
    if (!IsValidSlotIndex(slot) || GetSlotState(slot) != SceneBoxSlotState::Ready) return false;
    RewardBundle bundle;
    Displays displays;
    // Rolled before the batch begins, so a failure here leaves the slot, the count and the
    // player's goods untouched.
    if (!TryBuildRewards(*slots[size_t(slot)], bundle, displays)) return false;
    const bool isDone = DataContral::CommitSaveBatch([&] {
        // Granted first: if that fails, the slot has not been emptied and the box is not lost.
        if (!bundle.TryGrant(*world)) return false;
        // Others may still hold this box, so it is told that it has left before the slot lets go
        // of it.
        slots[size_t(slot)]->LeaveSlot();
        slots[size_t(slot)] = nullptr;
        info->SlotItems[size_t(slot)] = nullptr;
        // Counted after the rewards were chosen, since TryBuildRewards picks the first rewards by
        // the number of boxes opened so far.
        DataContral::Player->AddEventNum(GameKey::SceneBoxRewardCountKey, 1);
        SlotsChanged();
        EvtDispatcher::Trigger(Events::OnSceneBoxClaimed);
        return true;
    });
    // The caller gets the list only when the batch went through; otherwise it stays empty.
    if (isDone) rewards = std::move(displays);
    return isDone;
}

static bool AddPick(const SceneBoxRewardData& row, RewardBundle& bundle, SceneBoxModel::Displays& weapons) {
    const int amount = int(Random().Between(row.MinNum, row.MaxNum));
    if (row.RewardType != SceneBoxWeapons)
        return bundle.AddCurrency(row.RewardType == SceneBoxStones ? CurrencyType::WeaponStone : CurrencyType::WeaponUpgradeTicket, amount);
    // Each weapon is drawn anew, so an amount of 3 may bring three different ones, each with its
    // own entry and a count of 1.
    for (int i = 0; i < amount; i++) {
        const WeaponItemData& weapon = *RewardBundle::AnyWeapon(WeaponGradeType(row.CustomValue));
        bundle.AddWeapon(weapon);
        weapons.push_back({BaseItemType::Weapon, weapon.ID, "1"});
    }
    return true;
}

bool SceneBoxModel::TryBuildRewards(const SceneBoxItemModel& box, RewardBundle& bundle, Displays& displays) const {
    const int opened = DataContral::Player->GetEventNum(GameKey::SceneBoxRewardCountKey, 0);
    // The claim adds 1 to this count, which would overflow here.
    if (opened == INT_MAX) return false;
    // The count starts at 0, so the first box asks for step 0. If a row is found, it replaces the
    // random draw completely.
    if (const InitialRewardData* first = Tables().TryGetInitialReward(Const::InitialRewardSourceSceneBox, 0, opened)) {
        const WeaponItemData* weapon = nullptr;
        return Tables().TryResolveInitialReward(*first, weapon, displays.emplace_back()) &&
            bundle.Add({first->RewardType, first->RewardID, first->Amount});
    }
    std::vector<const SceneBoxRewardData*> pool;
    std::vector<int> weights;
    for (const SceneBoxRewardData& row : Tables().m_SceneBoxRewardData) {
        if (row.ID != box.Data().RewardDataID) continue;
        // Pool and weights grow together, so the index drawn by weight also finds the row.
        pool.push_back(&row);
        weights.push_back(row.Weight);
    }
    Displays weapons;
    // Draws are independent and nothing leaves the pool, so the same row can come up more than
    // once.
    for (int i = 0; i < box.Data().RewardNum; i++)
        if (!AddPick(*pool[size_t(ToolManager::GetIndexByWeight(weights))], bundle, weapons)) return false;
    // Read from the bundle after the last draw, so the list shows what will be granted. Weapons
    // follow the currencies.
    for (const auto& [type, amount] : bundle.Currencies())
        displays.push_back(RewardBundle::Display({BaseItemType::Currency, int(type), amount}));
    displays.insert(displays.end(), weapons.begin(), weapons.end());
    return true;
}
