// The second page of the weapon screen: three weapons of one type and grade become a better one. WeaponModel merges them.
//
// The first one chosen decides: what can go with it comes first, everything else is veiled.
#pragma once

#include "game/growth/WeaponModel.h"
#include "game/screens/weapons/WeaponCells.h"

class BaseMergeItem;
class Button;

class MergeRoot : public Component {
    COMPONENT(MergeRoot, Component)
public:
    void Init();
    void ResetMergeState();                              // nothing is chosen

    // ---- for the tutorial
    Ref<Button> MergeNowBtn;
    std::shared_ptr<const WeaponMergeResult> LastMergeResult;                // of this page; a new one each time
    int SelectedMaterialCount() const;
    Button* GetNextMaterialButton() const;               // comes into sight; none when all are chosen, or no weapon has two like it

    void OnMade() override;

private:
    const WeaponItemModel* Base() const;                 // whose like is wanted; none while nothing is chosen
    bool IsSelected(const WeaponItemModel& weapon) const;
    bool IsLocked(const WeaponItemModel& weapon) const;
    bool IsCanFormMergeGroup(const WeaponItemModel& weapon) const;
    bool IsWanted(const WeaponItemModel& weapon) const;  // choosing it brings a merge nearer

    void OnWeaponItemListChange();
    void Refresh();
    void RefreshList();
    void RefreshSlots();
    void Choose(BaseMergeItem& cell);                    // or put it back
    void MergeNowBtnCB();

    std::array<Ref<WeaponItemModel>, 3> selectedSlotItems;
    std::shared_ptr<WeaponItemModel> target;             // what they will become
    std::array<Ref<BaseMergeItem>, 3> showItems;
    Ref<BaseMergeItem> targetItem;
    WeaponCells listItems;
    std::map<std::pair<BaseWeaponType, WeaponGradeType>, int> groups;        // how many the player has of each
};
