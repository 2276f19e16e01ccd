/*
 * Holds the followers, puts them in seats and draws them by chance. The seating is kept twice, as
 * ids in the saved list and as a seat index in each item; Init rebuilds the second from the first,
 * and Seat changes both, so equipping, replacing and removing go through it. Init has to run
 * before the other methods, which read the save it binds.
 */
#include "game/growth/FriendModel.h"

#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/FriendInfo.h"
#include "game/growth/FriendItemModel.h"

FriendModel::FriendModel() = default;
FriendModel::~FriendModel() = default;

void FriendModel::Init(FriendInfo& saved) {
    info = &saved;
    items.clear();
    const auto& rows = DataContral::ExcleData().m_FriendItemData;
    // Grown before the loop because each item keeps a reference into this vector. Records beyond
    // the table are left alone.
    if (info->FriendItems.size() < rows.size()) info->FriendItems.resize(rows.size());
    for (size_t i = 0; i < rows.size(); i++) items.push_back(std::make_unique<FriendItemModel>(int(i), rows[i], info->FriendItems[i]));

    info->UnlockFightIndex = std::clamp(info->UnlockFightIndex, 1, Const::AllFriendNum);
    info->CurrentFriendList.resize(Const::AllFriendNum, -1);
    // Saved seats of 7, 7, 99 become 7, -1, -1 when 99 is unknown: an id keeps its first seat, and
    // repeated or unknown ones are cleared.
    for (int seat = 0; seat < Const::AllFriendNum; seat++) {
        int& id = info->CurrentFriendList[size_t(seat)];
        FriendItemModel* item = Find(id);
        if (item && item->SeatIndex() < 0) item->EnterSeat(seat);
        else id = -1;
    }
}

void FriendModel::LaterInit() {
    RefreshRedPoint();
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&FriendModel::RefreshRedPoint>(this));
}

void FriendModel::RefreshRedPoint() { for (const auto& item : items) item->RefreshRedPointState(); }

FriendItemModel* FriendModel::Find(int id) const {
    for (const auto& item : items) if (item->ID() == id) return item.get();
    return nullptr;
}

FriendItemModel& FriendModel::GetItem(int id) const {
    if (FriendItemModel* item = Find(id)) return *item;
    throw MissingReference(fmt::format("没有此随从，ID:{0}", id));
}

static bool CanRise(const std::unique_ptr<FriendItemModel>& item) { return item->LV() > 0 && item->CanAdvanced(); }
bool FriendModel::HasCanAdvancedItem() const { return std::ranges::any_of(items, CanRise); }
void FriendModel::AdvancedAllItem() { for (const auto& item : items) if (CanRise(item)) item->Advanced(); }

float FriendModel::GetAttributeValue(int attribute) const {
    float sum = 0;
    for (const auto& item : items) if (item->SeatIndex() >= 0) sum += item->GetAttributeValue(attribute);
    return sum;
}

// ---- by chance

std::vector<FriendItemModel*> FriendModel::ItemPool(int grade) const {
    std::vector<FriendItemModel*> pool;
    for (const auto& item : items) if (int(item->GradeType()) == grade) pool.push_back(item.get());
    return pool;
}

FriendItemModel* FriendModel::GetRandomSkinShard(std::vector<int>& weights, int preferredGrade) {
    info->GainTime++;
    std::vector<FriendItemModel*> pool = ItemPool(preferredGrade);
    if (pool.empty()) {
        // Reached when the preferred grade has no followers. Grades with nobody to draw are set to
        // 0 in the caller's own weights: 50, 30, 20 with no follower of grade 1 becomes 50, 0, 20.
        for (size_t grade = 0; grade < weights.size(); grade++) if (ItemPool(int(grade)).empty()) weights[grade] = 0;
        pool = ItemPool(ToolManager::GetIndexByWeight(weights));
    }
    return pool.empty() ? nullptr : EngineExtension::RandomValue(pool);
}

FriendItemModel* FriendModel::GetRandomSkinShard(const std::vector<float>& probabilities) {
    std::vector<int> weights;
    // Scaled to whole numbers: 0.25 becomes 2500, while a chance below 0.0001 is cut to 0.
    for (const float probability : probabilities) weights.push_back(int(probability * 10000));
    return GetRandomSkinShard(weights);
}

// ---- seats

const std::vector<int>& FriendModel::CurrentFriendList() const { return info->CurrentFriendList; }
int FriendModel::UnlockFightIndex() const { return info->UnlockFightIndex; }
void FriendModel::AddUnlockFightIndex() { info->UnlockFightIndex = std::min(info->UnlockFightIndex + 1, Const::AllFriendNum); }
bool FriendModel::IsFriendEquip(int id) const { return std::ranges::count(info->CurrentFriendList, id) > 0; }

static int FreeSeat(const FriendInfo& info) {
    // Looks at open seats only, so a result of -1 means that each of them is taken.
    for (int seat = 0; seat < info.UnlockFightIndex; seat++) if (info.CurrentFriendList[size_t(seat)] == -1) return seat;
    return -1;
}

bool FriendModel::HasFreeAttackSeat() const { return FreeSeat(*info) >= 0; }

void FriendModel::Seat(int seat, int id) {
    // at() throws on a seat outside the list. Setting the id that is already there ends at the
    // next line, without an event.
    const int before = std::exchange(info->CurrentFriendList.at(size_t(seat)), id);
    if (before == id) return;
    if (FriendItemModel* left = Find(before)) left->ExitSeat();
    if (id != -1) GetItem(id).EnterSeat(seat);
    EvtDispatcher::Trigger(Events::OnCurrentFriendChange, before, id);
}

// An id already seated is refused here and in Replace, as an item has room for one seat index.
void FriendModel::Equip(int id) { if (const int seat = FreeSeat(*info); seat >= 0 && !IsFriendEquip(id)) Seat(seat, id); }
void FriendModel::Replace(int seat, int id) { if (!IsFriendEquip(id)) Seat(seat, id); }
void FriendModel::UnEquip(int seat) { Seat(seat, -1); }
