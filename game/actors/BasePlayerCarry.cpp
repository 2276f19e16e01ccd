// The hero with a treasure box over his head: he takes it, keeps his blades away, and hands it in.
#include "game/actors/BasePlayer.h"

#include "engine/time/Tween.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/screens/hud/MainPanel.h"
#include "game/shop/SceneBoxModel.h"
#include "game/ui/UIRoot.h"
#include "game/world/pickups/SceneBoxObject.h"

static constexpr float LiftTime = 0.35f;

// Takes the box to carry, or null for none, and brings everything that depends on it into line.
// The assignment comes first because HasSceneBox() below must read the new value.
void BasePlayer::SetCarrying(std::shared_ptr<SceneBoxItemModel> box) {
    DataContral::SceneBox().Carried = carriedSceneBox = std::move(box);
    if (animAttackController) animAttackController->SetCarryingSceneBox(HasSceneBox());
    for (const Ref<Node>& weapons : {WeaponGroupTra, OffHandWeaponGroupTra}) EngineExtension::SetActiveBetter(weapons, !HasSceneBox());
    if (UIRoot::MainPanel) UIRoot::MainPanel->RefreshInfoTip();
}

bool BasePlayer::TryCarrySceneBox(const std::shared_ptr<SceneBoxItemModel>& item) {
    if (!item || item->IsInSlot() || !item->View || HasSceneBox()) return false;
    if (!sceneBoxCarryPoint) throw MissingReference("MainPlayer 未配置场景宝箱携带点。");
    // The fight ends before the box is taken: target and blow are dropped, and SyncAttackTarget
    // gives him no new target as long as he carries.
    EndAttack(true);
    SetCarrying(item);

    // It rises to its height by itself and follows him over the ground.
    item->View->InteractionCollider->SetEnabled(false);
    Node& box = item->View->GetNode();
    // Without a parent the box moves in world space. One tween owns the height; the one below
    // moves x and z and writes back the y it finds. The carry point is read anew at each step, so
    // with start x 2 and the point now at 6, half the way puts the box at 4.
    box.SetParent(nullptr);
    Tweens::MoveAxis(box, 1, sceneBoxCarryPoint->Position().y, LiftTime).SetEase(Ease::OutQuad);
    Tweens::Scale(box, sceneBoxCarryPoint->Scale(), LiftTime);
    const Vec3 start = box.Position();
    Tweens::Value(0, 1, LiftTime, [&box, start, carryPoint = sceneBoxCarryPoint](float way) {
        const Vec3 end = carryPoint ? carryPoint->Position() : start;
        box.SetPosition({start.x + (end.x - start.x) * way, box.Position().y, start.z + (end.z - start.z) * way});
    }, &box).SetEase(Ease::Linear).OnComplete({&box, [&box, carryPoint = sceneBoxCarryPoint] {
        if (!carryPoint) return;
        box.SetParent(carryPoint.Get());
        box.SetLocalPosition({});
        box.SetLocalRotation({});
    }});
    return true;
}

bool BasePlayer::TryStoreCarriedSceneBox(int& slotIndex) {
    slotIndex = -1;
    // Keeps hold of the box while SetCarrying(nullptr) empties the member, since BoxDataID() is
    // read after that.
    const std::shared_ptr<SceneBoxItemModel> box = carriedSceneBox;
    return box && DataContral::CommitSaveBatch([&] {
        if (!DataContral::SceneBox().TryStoreItem(box, slotIndex)) return false;
        SetCarrying(nullptr);
        // Must follow SetCarrying: as long as he has a box, this would hand the controller no
        // target.
        SyncAttackTarget();
        EvtDispatcher::Trigger(Events::OnSceneBoxStored, box->BoxDataID());
        return true;
    });
}

void BasePlayer::OnDestroy() {
    // During the lift the box has no parent, so it would not go together with his node.
    if (carriedSceneBox && carriedSceneBox->View) Destroy(carriedSceneBox->View->GetNode());
    carriedSceneBox = nullptr;
    Attacked::OnDestroy();
}
