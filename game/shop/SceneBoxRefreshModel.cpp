/*
 * Walks one spot through its list of boxes: a box can be had while the wait is 0 and the owner
 * allows spawning, and collecting it moves on to the next entry and restarts the wait.
 */
#include "game/shop/SceneBoxRefreshModel.h"

#include "engine/base/Errors.h"
#include "game/core/DataContral.h"
#include "game/core/tables/WorldRows.h"
#include "game/shop/SceneBoxInfo.h"
#include "game/shop/SceneBoxModel.h"

int SceneBoxRefreshModel::RefreshDataID() const { return data.ID; }
int SceneBoxRefreshModel::RemainingSeconds() const { return info.RemainingRefreshSeconds; }
bool SceneBoxRefreshModel::CanSpawn() const { return RemainingSeconds() == 0 && owner.IsSpawnEnabled(); }
int SceneBoxRefreshModel::GetCurrentBoxDataID() const { return CanSpawn() ? data.BoxLoopList[size_t(info.LoopIndex)] : 0; }

void SceneBoxRefreshModel::OnCollected() {
    if (!CanSpawn()) throw InvalidOperation(fmt::format("场景宝箱刷新点状态非法：商店未建成或冷却期间不能提交拾取，RefreshDataID:{0}", data.ID));
    // The list starts over after its last entry: with three boxes, index 2 becomes (2 + 1) % 3 =
    // 0.
    info.LoopIndex = (info.LoopIndex + 1) % int(data.BoxLoopList.size());
    info.RemainingRefreshSeconds = data.RefreshTime;
    owner.RefreshPointChanged(data.ID);
    DataContral::SaveData();
}

bool SceneBoxRefreshModel::AdvanceTime(int seconds) {
    if (RemainingSeconds() <= 0) return false;
    // Surplus time is dropped: 5 seconds left and 60 passed give 0.
    info.RemainingRefreshSeconds = std::max(0, RemainingSeconds() - seconds);
    return true;
}
