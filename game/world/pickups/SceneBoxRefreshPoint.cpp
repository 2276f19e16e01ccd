/*
 * Shows either a box or the time until the next one, as refreshModel says. Init fetches that model
 * by RefreshDataID and listens for changes, and RefreshView then runs for each change of this id
 * and after a collection. TryCollect passes the box's model to the player and reports the success
 * to refreshModel.
 */
#include "game/world/pickups/SceneBoxRefreshPoint.h"

#include "engine/ui/Graphics.h"
#include "game/actors/BasePlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/WorldModel.h"
#include "game/shop/SceneBoxModel.h"
#include "game/shop/SceneBoxRefreshModel.h"
#include "game/world/pickups/SceneBoxObject.h"

COMPONENT_TYPE(SceneBoxRefreshPoint)

void SceneBoxRefreshPoint::OnMade() {
    refreshTimeText = EngineExtension::Find<Label>(GetNode(), "SleepTime");
    if (!refreshTimeText) throw MissingReference("场景宝箱刷新点缺少 SleepTime 文本节点：" + GetNode().name);
    refreshTimeText->GetNode().SetActive(false);
}

void SceneBoxRefreshPoint::Init() {
    if (RefreshDataID <= 0) throw InvalidOperation("场景宝箱刷新点未配置 RefreshDataID：" + GetNode().name);
    refreshModel = DataContral::SceneBox().GetRefreshModel(RefreshDataID);
    DataContral::SceneBox().RefreshPointChanged.Add(Bind<&SceneBoxRefreshPoint::OnRefreshPointChanged>(this));
    RefreshView();
}

void SceneBoxRefreshPoint::RefreshView() {
    SceneBoxModel& boxes = DataContral::SceneBox();
    // Makes a box only while none stands here, so RefreshView can run as often as needed without
    // doubling it.
    if (!currentObject && refreshModel->CanSpawn()) {
        currentObject = SceneBoxObject::Make(boxes.CreateSceneItem(refreshModel->GetCurrentBoxDataID()), GetNode());
        currentObject->GetNode().SetLocalPosition({0, 0.4f, 0});
    }
    const int seconds = refreshModel->RemainingSeconds();
    refreshTimeText->SetText(EngineExtension::ToTimeStr(seconds));
    EngineExtension::SetActiveBetter(&refreshTimeText->GetNode(), boxes.IsSpawnEnabled() && !currentObject && seconds > 0);
}

bool SceneBoxRefreshPoint::TryCollect(SceneBoxObject& box, BasePlayer& player) {
    // AreaID counts from 1 and the area index from 0: for an AreaID of 3, index 1 is refused and
    // index 2 is enough.
    if (currentObject != &box || DataContral::CurrentWorld().CurrentAreaIndex() + 1 < AreaID || !refreshModel->CanSpawn()) return false;
    // Comes after the other checks because it changes the player; a refusal leaves the spot as it
    // was.
    if (!player.TryCarrySceneBox(box.Model())) return false;
    AudioControl::ShowSFX("Treasure_Found");
    // Let go before the model is told, so that a RefreshView from here on finds the spot empty.
    currentObject = nullptr;
    refreshModel->OnCollected();
    RefreshView();
    return true;
}
