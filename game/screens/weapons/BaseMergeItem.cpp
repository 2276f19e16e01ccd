/*
 * Fills one cell: OnMade finds the parts and wires the tap, Init shows a weapon, and SetState sets
 * the marks.
 */
#include "game/screens/weapons/BaseMergeItem.h"

#include "engine/ui/Controls.h"
#include "game/core/EngineExtension.h"
#include "game/growth/WeaponItemModel.h"

COMPONENT_TYPE(BaseMergeItem)

using EngineExtension::SetActiveBetter;

void BaseMergeItem::OnMade() {
    face.Find(GetNode());
    Lock = GetNode().Get("Lock");
    Select = GetNode().Get("Select");
    CanUp = GetNode().Get("CanUp");
    btn = GetNode().Need<Button>();
    btn->onClick.Add(Bind<&BaseMergeItem::BtnCB>(this));
}

void BaseMergeItem::Init(WeaponItemModel& weapon, Callback<BaseMergeItem&> clicked) {
    model = weapon;
    clickCB = std::move(clicked);
    face.Show(weapon);
    // Seat indices start at 0, so 0 already counts as equipped.
    SetActiveBetter(face.Equip, weapon.SeatIndex() >= 0);
    // Clears the marks of the weapon shown before, so SetState has to be called after Init.
    SetState(false, false, false);
}

void BaseMergeItem::SetState(bool isSelected, bool isLocked, bool canMerge) {
    SetActiveBetter(Select, isSelected);
    SetActiveBetter(Lock, isLocked);
    SetActiveBetter(CanUp, canMerge);
    btn->SetInteractable(!isLocked);
}
