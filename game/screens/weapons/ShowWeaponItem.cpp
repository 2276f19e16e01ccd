/*
 * Shows one seat as locked, empty or filled, and hands a tap during a search to the EquipRoot
 * above it. The seat's number is the node's place among its siblings, so moving the nodes changes
 * which seat they stand for.
 */
#include "game/screens/weapons/ShowWeaponItem.h"

#include "engine/ui/Controls.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/weapons/BaseWeaponItem.h"
#include "game/screens/weapons/EquipRoot.h"

COMPONENT_TYPE(ShowWeaponItem)

using EngineExtension::SetActiveBetter;

void ShowWeaponItem::OnMade() {
    const Node& node = GetNode();
    weaponItem = node.Get("BaseWeaponItem").Need<BaseWeaponItem>();
    Lock = node.Get("Lock");
    Empty = node.Get("Empty");
    LockInfo = node.Get("Lock/LockInfo").Need<Label>();
    selectBtn = node.Get("Select").Need<Button>();
    selectBtn->onClick.Add(Bind<&ShowWeaponItem::SelectBtnCB>(this));
}

bool ShowWeaponItem::IsUnlcok() const { return Index() < DataContral::Weapon().UnlockFightIndex(); }

void ShowWeaponItem::Refresh() {
    const bool isOpen = IsUnlcok();
    // A locked seat isn't asked for a weapon, so exactly one of the three nodes below is active.
    WeaponItemModel* const weapon = isOpen ? DataContral::Weapon().GetCurrentWeapon(Index()) : nullptr;
    SetActiveBetter(Lock, !isOpen);
    SetActiveBetter(Empty, isOpen && !weapon);
    SetActiveBetter(&weaponItem->GetNode(), weapon);
    // The table counts levels from 0, the player from 1: an entry of 9 reads as 10.
    if (!isOpen) LockInfo->SetText(std::to_string(Const::WeaponUnlockLV.at(size_t(Index())) + 1) + "级解锁");
    else if (weapon) weaponItem->Init(*weapon);
}

void ShowWeaponItem::ShowSelect() {
    selectBtn->GetNode().SetActive(true);
    // A shake that still runs is kept, so a second call doesn't lay another on top.
    if (!shake.IsActive()) shake = Tweens::PunchRotation(GetNode(), {0, 0, 5}, 0.5f, 10, 1).SetLoops(-1, Loop::BackAndForth).SetRealTime();
}

void ShowWeaponItem::HideSelect() {
    selectBtn->GetNode().SetActive(false);
    shake.Stop();
    // Stopped in mid-swing, the seat would stay tilted, so it is set straight after the tween has
    // ended.
    GetNode().SetLocalDegrees({});
}

void ShowWeaponItem::SelectBtnCB() { if (EquipRoot* page = GetNode().GetInParents<EquipRoot>()) page->Select(Index()); }
