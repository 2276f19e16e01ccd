/*
 * Sets the used adverts back to zero and saves at once.
 */
#include "game/progression/WeaponForgeModel.h"

#include "game/core/DataContral.h"
#include "game/progression/WeaponInfo.h"

void WeaponForgeModel::ResetAdvertisementQuota() {
    info.AdvertisementUsedCount = 0;
    DataContral::SaveData();
}
