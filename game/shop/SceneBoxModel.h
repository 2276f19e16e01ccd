// Treasure boxes: where they appear, and the six slots at home where they cool and are opened.
//
// The hero takes one from its spot, carries it home, and stores it:
//     const auto box = boxes.CreateSceneItem(spot.GetCurrentBoxDataID());
//     spot.OnCollected();
//     int slot;
//     if (boxes.TryStoreItem(box, slot)) ...
// One that is still carried isn't saved, but goes with him through all scenes.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/core/ItemDisplayInfo.h"
#include "game/shop/SceneBoxItemModel.h"

#include <array>

class RewardBundle;
class SceneBoxRefreshModel;
class WorldModel;
struct SceneBoxInfo;

class SceneBoxModel : public Object {
public:
    static constexpr int SlotCount = 6;
    using Displays = std::vector<ItemDisplayInfo>;

    SceneBoxModel();
    ~SceneBoxModel() override;
    void Init(SceneBoxInfo& info, WorldModel& world);    // raises InvalidOperation when a table is broken

    Listeners<> SlotsChanged{"SceneBox.SlotsChanged"};
    Listeners<int> RefreshPointChanged{"SceneBox.RefreshPointChanged"};      // of which spot

    // ---- spots
    bool IsSpawnEnabled() const;                         // the building for boxes stands
    SceneBoxRefreshModel& GetRefreshModel(int refreshDataID) const;
    std::shared_ptr<SceneBoxItemModel> CreateSceneItem(int boxDataID) const;
    std::shared_ptr<SceneBoxItemModel> Carried;          // over the hero's head, or none

    // ---- slots, from 0
    int UnlockedSlotCount() const;
    std::shared_ptr<SceneBoxItemModel> GetSlotItem(int slot) const;          // or none
    SceneBoxSlotState GetSlotState(int slot) const;
    bool HasEmptyUnlockedSlot() const { return EmptySlot() >= 0; }
    static bool IsValidSlotIndex(int slot) { return slot >= 0 && slot < SlotCount; }

    // ---- each saves, or returns false and changes nothing
    bool TryStoreItem(const std::shared_ptr<SceneBoxItemModel>& item, int& slot);
    bool TryUnlockNextSlot();                            // after an advert
    bool TryClaimSlot(int slot, Displays& rewards);      // a cool one
    bool TryQuickClaimSlot(int slot, Displays& rewards); // one that still cools, after an advert; stays cool if the claim fails

private:
    void OnTimeChange() { AdvanceTime(1); }
    void OnOfflineBack(const EvtArgs& args);
    void OnBuildUnlock(const EvtArgs& args);
    void AdvanceTime(int seconds);

    void LoadRefreshPoints();
    void LoadSlots();
    int EmptySlot() const;                               // -1: none
    bool TryBuildRewards(const SceneBoxItemModel& box, RewardBundle& bundle, Displays& displays) const;

    SceneBoxInfo* info = nullptr;
    WorldModel* world = nullptr;
    std::vector<std::unique_ptr<SceneBoxRefreshModel>> refreshModels;
    std::array<std::shared_ptr<SceneBoxItemModel>, SlotCount> slots;
};
