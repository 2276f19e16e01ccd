/*
 * WeaponFace finds and draws what different weapon cells share: grade colour, icon and level.
 * BaseWeaponItem adds a tap that opens the weapon's info. Init ties the cell to a weapon that
 * Refresh reads again; InitPicture only shows one, without a tie.
 */
#include "game/screens/weapons/BaseWeaponItem.h"

#include "engine/ui/Controls.h"
#include "game/core/EngineExtension.h"
#include "game/growth/WeaponItemModel.h"
#include "game/screens/weapons/WeaponInfoPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(BaseWeaponItem)

using EngineExtension::SetActiveBetter;

void WeaponFace::Find(const Node& cell) {
    TypeColorList = cell.Get("TypeColorList");
    ItemIcon = cell.Get("ItemIcon").Need<Image>();
    WeaponLv = cell.Get("WeaponLv").Need<Label>();
    Equip = cell.Get("Equip");
}

void WeaponFace::Show(const WeaponItemModel& weapon) {
    EngineExtension::ShowOnlyChild(*TypeColorList, int(weapon.GradeType()));
    ItemIcon->SetPicture(weapon.Icon());
    SetLevel(weapon.DisplayLevel());
}

void WeaponFace::SetLevel(int displayLevel) { WeaponLv->SetText(std::to_string(displayLevel) + "级"); }

void BaseWeaponItem::OnMade() {
    face.Find(GetNode());
    CanUp = GetNode().Get("CanUp");
    btn = GetNode().Need<Button>();
    btn->onClick.Add(Bind<&BaseWeaponItem::BtnCB>(this));
}

void BaseWeaponItem::Init(WeaponItemModel& weapon) {
    model = weapon;
    face.Show(weapon);
    Refresh();
}

void BaseWeaponItem::InitPicture(const WeaponItemModel& weapon, int displayLevel) {
    // Without a model, Refresh and a tap do nothing, so the given level stays.
    model = nullptr;
    face.Show(weapon);
    // Overwrites the weapon's own level, which Show has just written.
    face.SetLevel(displayLevel);
    SetActiveBetter(face.Equip, false);
    SetActiveBetter(CanUp, false);
    btn->SetInteractable(false);
}

// Only the level and the marks are read again; a new icon or grade needs Init.
void BaseWeaponItem::Refresh() {
    if (!model) return;
    face.SetLevel(model->DisplayLevel());
    SetActiveBetter(face.Equip, model->SeatIndex() >= 0);
    SetActiveBetter(CanUp, model->CanUp());
}

void BaseWeaponItem::BtnCB() { if (model) UIRoot::Add<WeaponInfoPanel>().Init(*model); }
