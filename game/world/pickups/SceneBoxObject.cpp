/*
 * Builds the visible box for a model and ties the two together through the model's View. Init
 * shows the one child of Visual that is named after the configured Image and notes its glowing
 * materials, which SetReadyState later dims or lights. OnTouched only decides whether the hero may
 * try to take the box; the refresh point above it does the handing over.
 */
#include "game/world/pickups/SceneBoxObject.h"

#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/WorldRows.h"
#include "game/shop/SceneBoxModel.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/pickups/SceneBoxRefreshPoint.h"

COMPONENT_TYPE(SceneBoxObject)

SceneBoxObject& SceneBoxObject::Make(std::shared_ptr<SceneBoxItemModel> model, Node& parent) {
    SceneBoxObject& box = Instantiate(*Template::Load("world/SceneBoxObject"), &parent).Need<SceneBoxObject>();
    box.Init(std::move(model));
    return box;
}

void SceneBoxObject::Init(std::shared_ptr<SceneBoxItemModel> shown) {
    static const PropertyId flow = Property("_FlowIntensity");
    model = std::move(shown);
    Node& visuals = GetNode().Get("Visual");
    const std::string& image = model->Data().Image;
    Node* const visual = visuals.Find(image);
    if (!visual) throw MissingReference(fmt::format("SceneBoxObject 缺少配置对应的表现节点，BoxDataID：{0} Image：{1}", model->BoxDataID(), image));
    // Set only after the visual was found, so a box that fails above doesn't become the model's
    // View.
    model->View = this;
    EngineExtension::ShowOnlyChild(visuals, visual->SiblingIndex());
    readyAnimation = visual->GetInChildren<AnimHelper>();
    for (Renderer* renderer : visual->GetAllInChildren<Renderer>())
        for (int slot = 0; slot < int(renderer->Materials().size()); slot++)
            if (const auto& material = renderer->Materials()[size_t(slot)]; material && material->HasProperty(flow))
                flowMaterialTargets.push_back({renderer, slot, renderer->PropertyValue(flow, slot).x});
}

// Another object may show the same model by now, and its link must stay.
void SceneBoxObject::OnDestroy() { if (model && model->View == this) model->View = nullptr; }

void SceneBoxObject::SetReadyState(bool ready) {
    for (const FlowMaterialTarget& each : flowMaterialTargets) {
        if (!each.renderer) continue;
        // Starts from the slot's present overrides, so that other overridden properties survive.
        Properties changed = each.renderer->Overrides(each.slot);
        changed.Set(Property("_FlowIntensity"), ready ? each.readyIntensity : 0);
        each.renderer->SetOverrides(changed, each.slot);
    }
    // Leaves a running animation alone instead of starting it over at each call.
    if (ready == readyAnimation->IsPlaying()) return;
    ready ? void(readyAnimation->PlayFirst()) : readyAnimation->StopAtStart();
}

bool SceneBoxObject::OnTouched(MainPlayer& player) {
    if (!DataContral::SceneBox().HasEmptyUnlockedSlot()) {
        UIRoot::Add<TipPanel>().ShowNormalTip("鉴宝栏位已满");
        return false;
    }
    // A box without a refresh point among its parents can't be collected by touch.
    auto* const spot = GetNode().GetInParents<SceneBoxRefreshPoint>();
    return spot && !player.HasSceneBox() && spot->TryCollect(*this, player);
}
