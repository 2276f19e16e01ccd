/*
 * Keeps the player's weapons and seats, with live objects in `items` and their saved records in
 * `info`. A weapon is entered in both, and a seat is noted both in the saved list of ids and on
 * the weapon itself, so the two sides have to change together. Ids grow from WeaponCreatNum, which
 * lets new weapons be appended while `items` stays sorted for the binary search in Find. Init must
 * run first, then LaterInit, which needs the Forge that Init creates. Changes go out through
 * EvtDispatcher, and the red points are refreshed from those events.
 */
#include "game/growth/WeaponModel.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/ToolManager.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/AttributeTypes.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/online/SDKManager.h"

#include <climits>

// Constructor and destructor are defined here because the header only declares WeaponForgeModel,
// and the unique_ptr needs the full type to destroy it.
WeaponModel::WeaponModel() = default;
WeaponModel::~WeaponModel() = default;

void WeaponModel::Init(WeaponInfo& saved) {
    info = &saved;
    // Null records are dropped first, since the loop below dereferences each one.
    std::erase_if(info->ItemDictionary, [](const auto& entry) { return !entry.second; });
    // Weapons are appended in dictionary order, which has to be ascending by id for Find to work.
    for (const auto& [id, record] : info->ItemDictionary) {
        record->ID = id;
        // Done before the table lookup, so the id of a record without a row isn't handed out again
        // and its save entry isn't overwritten.
        info->WeaponCreatNum = std::max(info->WeaponCreatNum, id);
        const WeaponItemData* row = FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, record->DataID);
        if (!row) {                                      // an update removed it: it stays in the save, and another may bring it back
            Log::Warning(fmt::format("武器已不在配置中，DataID:{0}", record->DataID));
            continue;
        }
        // Written as a negation so that NaN is redrawn as well as zero and negative values.
        if (!(record->RandomK > 0)) InitRandomK(*record, row->WeaponGrade);
        items.push_back(std::make_shared<WeaponItemModel>());
        items.back()->Init(record);
    }
    // Seats are resolved through Find, so the list has to be filled by now.
    LoadSeats();
    Forge = std::make_unique<WeaponForgeModel>(info->ForgeInfo, *this);
}

// A seat whose weapon is gone, or sits elsewhere too, is empty.
void WeaponModel::LoadSeats() {
    // A shorter saved list is padded with empty seats, a longer one is cut.
    info->CurrentWeaponList.resize(Const::AllWeaponNum, -1);
    for (int seat = 0; seat < Const::AllWeaponNum; seat++) {
        int& id = info->CurrentWeaponList[size_t(seat)];
        const std::shared_ptr<WeaponItemModel> weapon = Find(id);
        // If id 5 is saved in seats 0 and 2, seat 0 keeps it. By seat 2 the weapon already has a
        // seat, so that entry becomes -1 in the save itself, as `id` is a reference.
        if (weapon && weapon->SeatIndex() < 0) weapon->EnterSeat(seat);
        else id = -1;
    }
}

void WeaponModel::LaterInit() {
    Forge->LaterInit();
    RefreshWeaponUnlock();
    RefreshRedPoint();
    EvtDispatcher::AddListener(Events::OnPlayerExpUP, Bind<&WeaponModel::OnPlayerExpUP>(this));
    // Currency affects only the upgrade point; the changes listed below refresh all three.
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&WeaponModel::RefreshUpgradeRedPoint>(this));
    const Events changes[]{Events::OnWeaponItemListChange, Events::OnWeaponValueChange,
        Events::OnCurrentWeaponChange, Events::OnWeaponUnlockChange};
    for (const Events evt : changes) EvtDispatcher::AddListener(evt, Bind<&WeaponModel::RefreshRedPoint>(this));
}

// ---- weapons

std::shared_ptr<WeaponItemModel> WeaponModel::Find(int id) const {
    // Lands on the first weapon whose id isn't smaller, so the id must still be compared. With ids
    // 3, 7 and 9, a search for 8 lands on 9 and gives null.
    const auto found = std::ranges::lower_bound(items, id, {}, [](const auto& weapon) { return weapon->ID(); });
    return found != items.end() && (*found)->ID() == id ? *found : nullptr;
}

WeaponItemModel& WeaponModel::GetItem(int id) const {
    const std::shared_ptr<WeaponItemModel> weapon = Find(id);
    if (!weapon) throw MissingReference(fmt::format("没有此武器，ID:{0}", id));
    // The reference stays valid only as long as something, normally `items`, still holds the
    // weapon.
    return *weapon;
}

// Touches neither the list nor the counter, so a weapon that fails or is dropped costs no id. The
// record gets its random values before the model's Init, which raises when the record is broken.
std::shared_ptr<WeaponItemModel> WeaponModel::Make(const WeaponItemData& data, int id) const {
    auto record = std::make_shared<WeaponItemInfo>();
    record->InitID(id, data.ID);
    InitRandomK(*record, data.WeaponGrade);
    InitRandomAffixes(*record, data.WeaponGrade);
    auto weapon = std::make_shared<WeaponItemModel>();
    weapon->Init(std::move(record));
    return weapon;
}

void WeaponModel::Take(std::shared_ptr<WeaponItemModel> weapon) {
    // The counter is set, not raised, so several weapons must be taken in ascending id order. That
    // also keeps `items` sorted.
    info->WeaponCreatNum = weapon->ID();
    // Save and model share one record, so a level gained on the model is in the save at once.
    info->ItemDictionary[weapon->ID()] = weapon->SharedInfo();
    SDKManager::SendEvent("WeaponAcquire", {{"WeaponGrade", std::to_string(int(weapon->GradeType()))}});
    items.push_back(std::move(weapon));
}

WeaponItemModel& WeaponModel::AddWeapon(const WeaponItemData& data, bool triggerListChange) {
    const std::shared_ptr<WeaponItemModel> weapon = Make(data, info->WeaponCreatNum + 1);
    Take(weapon);
    if (triggerListChange) EvtDispatcher::Trigger(Events::OnWeaponItemListChange);
    return *weapon;
}

void WeaponModel::RemoveWeapon(int id, bool triggerListChange) {
    // The saved dictionary decides whether the weapon exists. The seat list isn't touched, so a
    // seated weapon would leave its id behind there.
    if (info->ItemDictionary.erase(id) == 0) return Log::Error(fmt::format("RemoveWeapon failed, missing weapon id:{0}", id));
    std::erase_if(items, [id](const auto& weapon) { return weapon->ID() == id; });
    if (triggerListChange) EvtDispatcher::Trigger(Events::OnWeaponItemListChange);
}

int WeaponModel::GetRandomWeapon(const std::vector<int>& weights) {
    const int index = ToolManager::GetIndexByWeight(weights);
    if (index == 0) Log::Info("获得武器碎片！");
    // A shard (0) and a failed draw (negative) are returned as they are, with no weapon added.
    if (index <= 0) return index;
    const BaseWeaponType type{Random().Int(int(BaseWeaponType::Sword), int(BaseWeaponType::Long) + 1)};
    for (const WeaponItemData& row : DataContral::ExcleData().m_WeaponItemData) {
        // Index 0 is the shard, so grades are shifted by one: index 1 means grade number 0, index
        // 3 means grade number 2.
        if (row.WeaponType != type || int(row.WeaponGrade) != index - 1) continue;
        if (!TryAddWeapons({&row}, true)) return -1;
        Log::Info("获得武器:" + row.Name);
        return index;
    }
    return -1;
}

bool WeaponModel::CanAllocateWeaponInstances(const Rows& datas) const {
    // Subtracting from INT_MAX can't overflow once the counter is known not to be negative, while
    // adding the size to the counter could. With two ids left, three rows are refused.
    const bool canAllocate = info && info->WeaponCreatNum >= 0 && datas.size() <= size_t(INT_MAX - info->WeaponCreatNum);
    if (!canAllocate) Log::Error("批量创建武器失败：模型未初始化或实例ID已达到上限。");
    return canAllocate;
}

bool WeaponModel::CanAddWeapons(const Rows& datas) const {
    if (!CanAllocateWeaponInstances(datas)) return false;
    for (size_t i = 0; i < datas.size(); i++) {
        // The row's id must be in the table, and a null row is caught before it is read. An empty
        // list passes.
        const bool isKnown = datas[i] && FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, datas[i]->ID);
        if (isKnown && CanCreateWeapon(*datas[i], int(i))) continue;
        Log::Error(fmt::format("批量创建武器失败：存在无效的武器配置，索引:{0}", i));
        return false;
    }
    return true;
}

bool WeaponModel::TryAddWeapons(const Rows& datas, bool notifyAcquisition, Items* created) {
    if (created) created->clear();
    if (!CanAddWeapons(datas)) return false;
    // Nothing to add counts as success, but sends no events.
    if (datas.empty()) return true;
    Items fresh;
    try {
        // All weapons are made before any is taken, so an exception leaves the list, save and
        // counter unchanged. Make doesn't move the counter, hence the offset: from a counter of
        // 10, three rows get 11, 12 and 13.
        for (const WeaponItemData* data : datas) fresh.push_back(Make(*data, info->WeaponCreatNum + 1 + int(fresh.size())));
    } catch (const InvalidOperation& error) {
        Log::Error(std::string("批量创建武器失败：") + error.what());
        return false;
    }
    for (const auto& weapon : fresh) Take(weapon);
    if (created) *created = fresh;
    // Listeners are told after the whole batch is in. The first two events go out once,
    // OnWeaponAcquired once for each weapon.
    EvtDispatcher::Trigger(Events::OnWeaponItemListChange);
    EvtDispatcher::Trigger(Events::OnGetOneEquip);
    if (notifyAcquisition) for (size_t i = 0; i < fresh.size(); i++) EvtDispatcher::Trigger(Events::OnWeaponAcquired);
    return true;
}

bool WeaponModel::HasCanAdvancedItem() const { return std::ranges::any_of(items, [](const auto& weapon) { return weapon->CanUp(); }); }

// ---- open seats

const std::vector<int>& WeaponModel::CurrentWeaponList() const { return info->CurrentWeaponList; }
int WeaponModel::UnlockFightIndex() const { return info->UnlockFightIndex; }
bool WeaponModel::HasNewWeaponSlotTip() const { return info->HasNewWeaponSlotTip; }
void WeaponModel::AcknowledgeNewWeaponSlotTip() { info->HasNewWeaponSlotTip = false; }

void WeaponModel::RefreshWeaponUnlock() {
    const int level = DataContral::EXP().Rank();
    // Counts the thresholds already reached: if they were 1, 5 and 10, level 7 would open two
    // seats. The result replaces any seat added by AddUnlockFightIndex, and no event is sent.
    info->UnlockFightIndex = int(std::ranges::count_if(Const::WeaponUnlockLV, [level](int from) { return from <= level; }));
}

void WeaponModel::AddUnlockFightIndex() {
    if (info->UnlockFightIndex >= Const::AllWeaponNum) return;
    info->UnlockFightIndex++;
    EvtDispatcher::Trigger(Events::OnWeaponUnlockChange, info->UnlockFightIndex - 1, info->UnlockFightIndex);
}

void WeaponModel::OnPlayerExpUP() {
    const int before = info->UnlockFightIndex;
    RefreshWeaponUnlock();
    // The count can also fall, when an extra seat from AddUnlockFightIndex is recounted away. That
    // sends the event but shows no tip.
    if (info->UnlockFightIndex > before) info->HasNewWeaponSlotTip = true;
    if (info->UnlockFightIndex != before) EvtDispatcher::Trigger(Events::OnWeaponUnlockChange, before, info->UnlockFightIndex);
}

// ---- who sits where

WeaponItemModel* WeaponModel::GetCurrentWeapon(int seat) const { return Find(info->CurrentWeaponList.at(size_t(seat))).get(); }
bool WeaponModel::IsWeaponEquip(int id) const { return std::ranges::count(info->CurrentWeaponList, id) > 0; }

bool WeaponModel::HasFreeAttackSeat() const {
    // Looks at the open seats only, so UnlockFightIndex must not exceed the length of the list.
    return std::ranges::count(info->CurrentWeaponList.begin(), info->CurrentWeaponList.begin() + info->UnlockFightIndex, -1) > 0;
}

BaseWeaponType WeaponModel::TypeOf(int id) const {
    const std::shared_ptr<WeaponItemModel> weapon = Find(id);
    // An empty seat's -1 and a removed weapon both give Empty, so TellSeatChange can compare types
    // without special cases.
    return weapon ? weapon->WeaponType() : BaseWeaponType::Empty;
}

// Sends no event and doesn't clear a seat the weapon held before; callers do both. The old
// occupant leaves first, so seating the same weapon again still ends with its index set.
void WeaponModel::Seat(int seat, WeaponItemModel* weapon) {
    if (WeaponItemModel* old = GetCurrentWeapon(seat)) old->ExitSeat();
    info->CurrentWeaponList[size_t(seat)] = weapon ? weapon->ID() : -1;
    if (weapon) weapon->EnterSeat(seat);
}

void WeaponModel::TellSeatChange(int oldID, int newID, int seat) const {
    // Worked out before the first event, whose listeners may change the weapons. Only the hand
    // matters, and swapping one sword for another there doesn't count.
    const bool isOtherType = seat == 0 && TypeOf(oldID) != TypeOf(newID);
    EvtDispatcher::Trigger(Events::OnCurrentWeaponChange, oldID, newID, seat);
    if (isOtherType) EvtDispatcher::Trigger(Events::OnAttributeConditionChanged, AttributeConditionType::MainHandWeaponTypeMatch);
}

void WeaponModel::Equip(int seat, int id) {
    WeaponItemModel& weapon = GetItem(id);
    if (weapon.SeatIndex() == seat) return;
    // Vacates the old seat so that one weapon never holds two. Moving 7 from seat 2 to seat 0,
    // held by 4, leaves seat 2 empty and 4 without a seat; they aren't swapped.
    if (weapon.SeatIndex() >= 0) UnEquip(weapon.SeatIndex());
    const int before = info->CurrentWeaponList.at(size_t(seat));
    Seat(seat, &weapon);
    TellSeatChange(before, id, seat);
    EvtDispatcher::Trigger(Events::OnEquipChange, id, seat);
}

void WeaponModel::UnEquip(int seat) {
    const int before = info->CurrentWeaponList.at(size_t(seat));
    // An empty seat stays silent: no event is sent.
    if (before == -1) return;
    Seat(seat, nullptr);
    TellSeatChange(before, -1, seat);
}

// The strongest first. Among equals, who already sits on one of their seats stays there.
std::vector<int> WeaponModel::BuildBestWeaponLoadout() const {
    const int open = std::min(info->UnlockFightIndex, Const::AllWeaponNum);
    struct Candidate { float value; int seat, id; };
    std::vector<Candidate> best;
    for (const auto& weapon : items) {
        const int seat = weapon->SeatIndex();
        // A seat that isn't open counts as none, so it gives no preference among equals.
        best.push_back({weapon->Value(), seat >= 0 && seat < open ? seat : INT_MAX, weapon->ID()});
    }
    std::ranges::sort(best, {}, [](const Candidate& each) { return std::tuple(-each.value, each.seat, each.id); });

    std::vector<int> loadout(size_t(open), -1);
    const int filled = std::min(open, int(best.size()));
    // Each pass handles one run of equal power, and places start to end-1 are the seats that run
    // fills. Say weapon 1 has power 50, and weapons 2 and 3 have 30, with 3 in seat 2. Weapon 1
    // gets seat 0, 3 stays in seat 2, and 2 takes seat 1.
    for (int start = 0, end = 0; start < filled; start = end) {
        while (end < filled && best[size_t(end)].value == best[size_t(start)].value) end++;
        const auto stays = [&](const Candidate& each) { return each.seat >= start && each.seat < end; };
        for (int i = start; i < end; i++) if (stays(best[size_t(i)])) loadout[size_t(best[size_t(i)].seat)] = best[size_t(i)].id;
        // The search can't leave the run, because it has as many seats as weapons.
        int free = start;
        for (int i = start; i < end; i++) {
            if (stays(best[size_t(i)])) continue;
            while (loadout[size_t(free)] != -1) free++;
            loadout[size_t(free)] = best[size_t(i)].id;
        }
    }
    return loadout;
}

bool WeaponModel::HasBetterWeaponLoadout() const {
    const std::vector<int> best = BuildBestWeaponLoadout();
    // Only the open seats are compared; the saved list may be longer.
    return !std::equal(best.begin(), best.end(), info->CurrentWeaponList.begin());
}

bool WeaponModel::TryEquipBestWeapons() {
    if (!HasBetterWeaponLoadout()) return false;
    const std::vector<int> best = BuildBestWeaponLoadout(), before = info->CurrentWeaponList;
    // These seats are all emptied before any is filled. Otherwise a weapon moved from seat 1 to 0
    // would be found as the old occupant of seat 1 and lose its new index.
    for (size_t seat = 0; seat < best.size(); seat++) Seat(int(seat), nullptr);
    for (size_t seat = 0; seat < best.size(); seat++) Seat(int(seat), Find(best[seat]).get());
    // Events wait until the seats are settled, so listeners don't see a half-changed loadout.
    for (size_t seat = 0; seat < best.size(); seat++) {
        if (best[seat] == before[seat]) continue;
        TellSeatChange(before[seat], best[seat], int(seat));
        if (best[seat] != -1) EvtDispatcher::Trigger(Events::OnEquipChange, best[seat], int(seat));
    }
    return true;
}

float WeaponModel::GetAttributeValue(int attribute) const {
    float sum = 0;
    for (const auto& weapon : items) if (weapon->SeatIndex() >= 0) sum += weapon->GetAttributeValue(attribute);
    return sum;
}

// ---- red points

void WeaponModel::RefreshRedPoint() {
    RefreshUpgradeRedPoint();
    RedPointTree::Inst().SetRedPointCnt(RedPointNames::Equipment_Best, HasBetterWeaponLoadout());
    RedPointTree::Inst().SetRedPointCnt(RedPointNames::Equipment_Merge, HasQuickMergeWeapons());
}

// All that money decides: it changes coin by coin while a place is being paid for.
void WeaponModel::RefreshUpgradeRedPoint() { RedPointTree::Inst().SetRedPointCnt(RedPointNames::Equipment_Upgrade, HasCanAdvancedItem()); }
