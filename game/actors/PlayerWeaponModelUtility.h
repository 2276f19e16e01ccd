// Shows the right weapon in a hand: below its root one child for each type, and below that one for each grade.
#pragma once

#include "game/actors/PlayerWeaponAnimSet.h"

class WeaponItemModel;

namespace PlayerWeaponModelUtility {
void Refresh(Node* mainHandRoot, Node* offHandRoot, const WeaponItemModel* weapon, const PlayerWeaponAnimSet* weaponConfig);
void RefreshSingleRoot(Node* root, BaseWeaponType type, const WeaponItemModel* weapon);
void HideAll(Node* root);
}
