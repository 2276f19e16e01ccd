/*
 * Switches weapon models under a hand's root by using the numbers of type and grade as child
 * indices, so the children must stand in the order of those enums.
 */
#include "game/actors/PlayerWeaponModelUtility.h"

#include "game/growth/WeaponItemModel.h"

namespace {
void ShowOnly(Node& parent, int child) {
    for (int i = 0; i < parent.ChildCount(); i++) parent.Child(i).SetActive(i == child);
}
}

void PlayerWeaponModelUtility::Refresh(
    Node* mainHandRoot, Node* offHandRoot, const WeaponItemModel* weapon, const PlayerWeaponAnimSet* weaponConfig) {
    const BaseWeaponType type = weapon ? weapon->WeaponType() : BaseWeaponType::Empty;
    RefreshSingleRoot(mainHandRoot, type, weapon);
    if (weapon && weaponConfig && weaponConfig->HasWeapon && weaponConfig->IsDualWield) RefreshSingleRoot(offHandRoot, type, weapon);
    else HideAll(offHandRoot);
}

void PlayerWeaponModelUtility::RefreshSingleRoot(Node* root, BaseWeaponType type, const WeaponItemModel* weapon) {
    if (!root) return;
    ShowOnly(*root, int(type));
    // A type without its own child leaves the whole root hidden, and its number must not reach
    // Child().
    if (weapon && int(type) >= 0 && int(type) < root->ChildCount()) ShowOnly(root->Child(int(type)), int(weapon->GradeType()));
}

void PlayerWeaponModelUtility::HideAll(Node* root) {
    if (root) ShowOnly(*root, -1);
}
