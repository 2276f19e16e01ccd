// The first page of the weapon screen: the hero with his six seats, below them all his weapons, or the materials for them.
//
// A weapon gets into a seat in two steps: its popup calls ShowSelect, then the player taps one of the shaking seats.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/screens/weapons/WeaponCells.h"
#include "game/ui/Pages.h"

class BaseWeaponItem;
class ShowWeaponItem;

enum class WeaponSortType : int { Grade, WeaponType };

class EquipRoot : public Component {
    COMPONENT(EquipRoot, Component)
public:
    void Init();
    void ShowSelect(WeaponItemModel& weapon);
    void Select(int seatIndex);

    // ---- for the tutorial: a weapon's cell comes into sight
    WeaponItemModel* SelectedWeapon() const { return CurrentSelectItemModel.Get(); }         // while it looks for a seat
    Button* GetWeaponButton(int weaponID) const;         // none when there is no such weapon
    Button* GetSeatButton(int seatIndex) const;          // none for a locked seat

    void OnMade() override;
    void OnFrameEnd() override { if (hasChanged) Refresh(); }

private:
    void OnWeaponsChange();
    void OnAttributeRefresh(const EvtArgs& args);
    void MarkChanged() { hasChanged = true; }
    void Refresh();
    void RefreshWeapons();
    void RefreshItems();
    void HideSelect();

    void SortBtnCB();
    void EquipBastBtnCB();
    void FastMergeBtnCB();

    Ref<Node> SelectShow;                                // lies over the list while a weapon looks for its seat
    Ref<BaseWeaponItem> SelectWeaponItem;
    Ref<Button> EquipBastBtn, FastMergeBtn;
    Ref<Label> PowerValue, SortType;
    std::vector<Ref<ShowWeaponItem>> ShowWeaponItems;    // by seat
    WeaponCells WeaponItems;
    Pages pages;
    WeaponSortType CurrentSortType = WeaponSortType::Grade;
    Ref<WeaponItemModel> CurrentSelectItemModel;
    bool hasChanged = false;                             // one action tells of many changes: all are drawn at the end of the frame
};
