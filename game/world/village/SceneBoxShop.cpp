/*
 * Shows the stored boxes on shelves whose layout depends on how many slots are unlocked. Each
 * change of the slots runs RefreshSlotViews, which picks the layout if needed and then creates,
 * keeps, moves or removes the view of each slot. A visitor's carried box is stored before the
 * panel opens.
 */
#include "game/world/village/SceneBoxShop.h"

#include "engine/physics/Physics.h"
#include "engine/time/Tween.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/screens/shop/SceneBoxPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/pickups/SceneBoxObject.h"

COMPONENT_TYPE(SceneBoxShop)

void SceneBoxShop::OnMade() {
    Base3DUI::OnMade();
    Model->ForEachBelow([&](Node& node) {
        if (node.name != "Field") return;
        // There must be exactly one such node: a second throws here, a missing one after the
        // search.
        if (fieldRoot) throw InvalidOperation("宝箱商店模型中存在多个 Field 放置组根节点。");
        fieldRoot = node;
    });
    if (!fieldRoot) throw MissingReference("宝箱商店模型缺少 Field 放置组根节点。");
    sceneBoxViewRoot = Node::Create("SceneBoxViews", Model.Get());
}

void SceneBoxShop::OnStart() {
    DataContral::SceneBox().SlotsChanged.Add(Bind<&SceneBoxShop::RefreshSlotViews>(this));
    // The event reports only later changes, so the first filling is done by hand.
    RefreshSlotViews();
}

// Each number of open slots has shelves of its own.
void SceneBoxShop::SwitchFieldGroup(int count) {
    Node* chosen = nullptr;
    for (int i = 0; i < fieldRoot->ChildCount(); i++) {
        // A layout is recognised by its number of children: with 3 open slots the group with three
        // places is chosen. Two such groups or none at all throw, so neither case is settled by
        // chance.
        if (fieldRoot->Child(i).ChildCount() != count) continue;
        if (chosen) throw InvalidOperation(fmt::format("宝箱商店存在多个 {0} 槽位的 Field 布局组。", count));
        chosen = &fieldRoot->Child(i);
    }
    if (!chosen) throw MissingReference(fmt::format("宝箱商店缺少 {0} 槽位的 Field 布局组。", count));
    EngineExtension::ShowOnlyChild(*fieldRoot, chosen->SiblingIndex());
    activeFieldGroup = chosen;
    activeSlotCount = count;
}

void SceneBoxShop::RefreshSlotViews() {
    SceneBoxModel& boxes = DataContral::SceneBox();
    // The count starts at -1, so the first refresh sets up a layout even with no slots open.
    const bool isNewLayout = activeSlotCount != boxes.UnlockedSlotCount();
    if (isNewLayout) SwitchFieldGroup(boxes.UnlockedSlotCount());
    for (int slot = 0; slot < SceneBoxModel::SlotCount; slot++) {
        Shelf& shelf = shelves[size_t(slot)];
        const std::shared_ptr<SceneBoxItemModel> box = boxes.GetSlotItem(slot);
        // The same box with a living view keeps that view, which is moved only if the layout has
        // changed.
        if (box && shelf.box == box.get() && shelf.view) {
            if (isNewLayout) PlaceSlotView(slot);
        } else {
            if (shelf.view) Destroy(shelf.view->GetNode());
            shelf = {};
            if (!box) continue;
            // A box that already has a view, such as one the hero has just carried in, brings it
            // along; otherwise one is made.
            shelf = {box.get(), box->View ? box->View : Ref<SceneBoxObject>(SceneBoxObject::Make(box, *sceneBoxViewRoot))};
            PlaceSlotView(slot);
        }
        shelf.view->SetReadyState(box->State() == SceneBoxSlotState::Ready);
    }
}

void SceneBoxShop::PlaceSlotView(int slot) {
    // Guards the child lookup below: a layout of three places serves slots 0 to 2, and a box in
    // slot 3 throws.
    if (slot >= activeFieldGroup->ChildCount()) throw InvalidOperation(fmt::format("宝箱商店槽位坐标不存在，SlotIndex：{0}", slot));
    Node& view = shelves[size_t(slot)].view->GetNode();
    Tweens::StopAll(view);                               // it may still be on its way up to his head
    view.Need<Collider>().SetEnabled(false);             // what stands here isn't taken away again
    // The views hang under a root of their own and not under the layout, so switching layouts
    // doesn't hide them.
    view.SetParent(sceneBoxViewRoot.Get());
    view.SetPose(activeFieldGroup->Child(slot).Position(), sceneBoxViewRoot->Rotation());
    view.SetLocalScale({1, 1, 1});
}

void SceneBoxShop::OpenPanel(MainPlayer& visitor, Callback<> closed) {
    int slot;
    // Refreshed at once, so that the box is on its shelf before the panel appears. The slot it
    // went to isn't needed here.
    if (visitor.HasSceneBox() && visitor.TryStoreCarriedSceneBox(slot)) RefreshSlotViews();
    UIRoot::Add<SceneBoxPanel>().Init(std::move(closed));
}

void SceneBoxShop::ClosePanel() { UIRoot::Close<SceneBoxPanel>(); }
