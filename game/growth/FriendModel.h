// The followers: five seats, of which adverts open all but the first.
#pragma once

#include "engine/object/Ref.h"

#include <memory>
#include <vector>

class FriendItemModel;
struct FriendInfo;

class FriendModel : public Object {
public:
    using Items = std::vector<std::unique_ptr<FriendItemModel>>;

    FriendModel();
    ~FriendModel() override;
    void Init(FriendInfo& info);
    void LaterInit();

    const Items& ItemList() const { return items; }      // in the order of the table
    FriendItemModel& GetItem(int id) const;              // raises MissingReference
    const std::vector<int>& CurrentFriendList() const;   // the follower in each seat, -1 = none
    int UnlockFightIndex() const;                        // number of open seats
    void AddUnlockFightIndex();
    bool HasFreeAttackSeat() const;
    bool IsFriendEquip(int id) const;
    void Equip(int id);                                  // into the first free seat; nothing when there is none
    void Replace(int seat, int id);
    void UnEquip(int seat);

    float GetAttributeValue(int attribute) const;        // of all that sit
    bool HasCanAdvancedItem() const;
    void AdvancedAllItem();                              // one level each, for free

    // One of a grade that is drawn by its weight; grades without followers are skipped, and lose their weight. Or none.
    FriendItemModel* GetRandomSkinShard(std::vector<int>& weights, int preferredGrade = -1);
    FriendItemModel* GetRandomSkinShard(const std::vector<float>& probabilities);

    void RefreshRedPoint();

private:
    FriendItemModel* Find(int id) const;
    std::vector<FriendItemModel*> ItemPool(int grade) const;
    void Seat(int seat, int id);                         // -1 empties it
    FriendInfo* info = nullptr;
    Items items;
};
