// All weapons of the player, and the seats they fight from: 0 is the hand, the others float beside him.
//
// New weapons come in through TryAddWeapons, all of them or none. Nothing here saves: who gives a reward does.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/core/GameTypes.h"

#include <memory>
#include <vector>

class WeaponForgeModel;
class WeaponItemModel;
struct WeaponAffixPoolData;
struct WeaponGradeData;
struct WeaponInfo;
struct WeaponItemData;
struct WeaponItemInfo;
struct WeaponMergeResult;

class WeaponModel : public Object {
public:
    using Items = std::vector<std::shared_ptr<WeaponItemModel>>;
    using Rows = std::vector<const WeaponItemData*>;

    WeaponModel();
    ~WeaponModel() override;
    void Init(WeaponInfo& info);
    void LaterInit();

    WeaponInfo& Info() const { return *info; }
    std::unique_ptr<WeaponForgeModel> Forge;

    // ---- weapons
    const Items& ItemList() const { return items; }      // the oldest first
    WeaponItemModel& GetItem(int id) const;              // raises MissingReference
    bool TryAddWeapons(const Rows& datas, bool notifyAcquisition, Items* created = nullptr);
    bool CanAddWeapons(const Rows& datas) const;
    WeaponItemModel& AddWeapon(const WeaponItemData& data, bool triggerListChange);          // unchecked: raises for a broken table
    void RemoveWeapon(int id, bool triggerListChange);   // empty its seat first
    // One of any type. The weights are for a shard, which gives nothing, and for each grade. What was drawn, -1 when nothing could be.
    int GetRandomWeapon(const std::vector<int>& weights);
    bool CanAllocateWeaponInstances(const Rows& datas) const;
    bool HasCanAdvancedItem() const;                     // some weapon can level up now

    // ---- seats
    const std::vector<int>& CurrentWeaponList() const;   // the weapon in each seat, -1 = none
    int UnlockFightIndex() const;                        // number of open seats
    void RefreshWeaponUnlock();                          // opens what the player's level allows
    void AddUnlockFightIndex();                          // opens one more, until the player's level next counts
    WeaponItemModel* GetCurrentWeapon(int seat) const;   // or none
    bool IsWeaponEquip(int id) const;
    bool HasFreeAttackSeat() const;
    void Equip(int seat, int id);
    void UnEquip(int seat);
    std::vector<int> BuildBestWeaponLoadout() const;     // for the open seats
    bool HasBetterWeaponLoadout() const;
    bool TryEquipBestWeapons();                          // false when nothing changed
    bool HasNewWeaponSlotTip() const;                    // a seat opened that the player hasn't looked at
    void AcknowledgeNewWeaponSlotTip();
    float GetAttributeValue(int attribute) const;        // of all that sit

    // ---- merging: three of one type and grade become one of the next grade
    static const WeaponItemData* GetNextMergeData(const WeaponItemModel* weapon);            // none: it can't be merged
    static bool CanMerge(const WeaponItemModel* weapon) { return GetNextMergeData(weapon); }
    static bool IsSameMergeGroup(const WeaponItemModel* a, const WeaponItemModel* b);
    bool TryMergeWeapons(const Items& materials, WeaponMergeResult& result);
    std::vector<Items> GetQuickMergeMaterialGroups() const;
    bool HasQuickMergeWeapons() const;
    bool TryQuickMergeWeapons(std::vector<WeaponMergeResult>& results);                      // all that can be merged, or nothing

    void RefreshRedPoint();

    // ---- how new ones are made. Broken tables raise InvalidOperation.
    static const WeaponGradeData* FindGradeData(WeaponGradeType grade);
    static const WeaponGradeData& GetGradeDataOrThrow(WeaponGradeType grade);
    static bool IsValidRandomKRange(const std::vector<float>& range);
    static float GetPreviewRandomK(WeaponGradeType grade);
    static int GetInternalMaxLevel(WeaponGradeType grade);
    static void InitRandomK(WeaponItemInfo& info, WeaponGradeType grade);
    static void InitRandomAffixes(WeaponItemInfo& info, WeaponGradeType grade);
    static float GetRandomAffixValue(const WeaponAffixPoolData& row);
    static bool CanCreateWeapon(const WeaponItemData& data, int sourceIndex);                // logs why not

private:
    std::shared_ptr<WeaponItemModel> Find(int id) const;
    std::shared_ptr<WeaponItemModel> Make(const WeaponItemData& data, int id) const;         // not yet the player's
    void Take(std::shared_ptr<WeaponItemModel> weapon);
    BaseWeaponType TypeOf(int id) const;
    void LoadSeats();
    void Seat(int seat, WeaponItemModel* weapon);        // none empties it
    void TellSeatChange(int oldID, int newID, int seat) const;

    const WeaponItemData* CheckMaterials(const Items& materials) const;      // none and a log line when they can't be merged
    WeaponMergeResult Merge(const Items& materials, const WeaponItemData& target);

    void OnPlayerExpUP();
    void RefreshUpgradeRedPoint();

    WeaponInfo* info = nullptr;
    Items items;                                         // by id
};
