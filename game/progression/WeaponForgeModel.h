// The forge: weapon stones become weapons.
#pragma once

#include "engine/object/Ref.h"

class WeaponModel;
struct WeaponForgeInfo;

class WeaponForgeModel : public Object {
public:
    WeaponForgeModel(WeaponForgeInfo& info, WeaponModel& weapon) : info(info), weapon(weapon) {}

    void ResetAdvertisementQuota();

private:
    // Both belong to others: WeaponModel::Init passes its own ForgeInfo and itself, so neither may
    // go before the forge.
    WeaponForgeInfo& info;
    WeaponModel& weapon;
};
