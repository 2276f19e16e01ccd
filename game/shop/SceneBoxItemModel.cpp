/*
 * Counts a box's time down directly in the record it shares with the save, so nothing has to be
 * copied back.
 */
#include "game/shop/SceneBoxItemModel.h"

#include "engine/base/Errors.h"
#include "game/core/tables/WorldRows.h"
#include "game/shop/SceneBoxInfo.h"

SceneBoxItemModel::SceneBoxItemModel(const SceneBoxData& data, std::shared_ptr<SceneBoxItemInfo> info, int slot)
    : data(data), info(std::move(info)), slot(slot) {}

int SceneBoxItemModel::BoxDataID() const { return data.ID; }
int SceneBoxItemModel::RemainingSeconds() const { return info->RemainingOpenSeconds; }

void SceneBoxItemModel::EnterSlot(int index) {
    // A second entry would start the countdown afresh.
    if (IsInSlot()) throw InvalidOperation(fmt::format("场景宝箱重复进入槽位，BoxDataID:{0}", data.ID));
    slot = index;
    info->RemainingOpenSeconds = data.OpenTime;
}

bool SceneBoxItemModel::AdvanceTime(int seconds) {
    if (RemainingSeconds() <= 0) return false;
    // Stops at zero: 30 seconds left and 50 passed give 0, and the result is still true.
    info->RemainingOpenSeconds = std::max(0, RemainingSeconds() - seconds);
    return true;
}
