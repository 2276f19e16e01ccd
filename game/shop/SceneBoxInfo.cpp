/*
 * Resets a save to one unlocked slot, six empty places and one entry at zero per refresh row.
 */
#include "game/shop/SceneBoxInfo.h"

#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"

void SceneBoxInfo::InitDefault() {
    *this = {};
    UnlockedSlotCount = 1;
    SlotItems.resize(6);
    for (const SceneBoxRefreshData& row : DataContral::ExcleData().m_SceneBoxRefreshData) RefreshItems.push_back({row.ID, 0, 0});
}
