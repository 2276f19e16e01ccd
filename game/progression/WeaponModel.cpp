/*
 * Ties the weapons to their saved info and builds the forge on part of it.
 */
#include "game/progression/WeaponModel.h"

#include "game/progression/WeaponForgeModel.h"
#include "game/progression/WeaponInfo.h"

// Defined here, where WeaponForgeModel is a complete type: the unique_ptr needs that to delete it.
WeaponModel::WeaponModel() = default;
WeaponModel::~WeaponModel() = default;

void WeaponModel::Init(WeaponInfo& saved) {
    info = &saved;
    // A second Init replaces the forge, and pointers to the old one go stale.
    Forge = std::make_unique<WeaponForgeModel>(saved.ForgeInfo, *this);
}

void WeaponModel::LaterInit() {}
void WeaponModel::RefreshWeaponUnlock() {}
bool WeaponModel::HasQuickMergeWeapons() const { return false; }
bool WeaponModel::CanAllocateWeaponInstances(const std::vector<const WeaponItemData*>&) const { return false; }
bool WeaponModel::TryAddWeapons(const std::vector<const WeaponItemData*>&, bool) { return false; }
