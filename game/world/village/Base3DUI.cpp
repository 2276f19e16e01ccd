/*
 * Reacts to the hero's body entering and leaving a trigger: it marks him as inside a building,
 * grows or shrinks a bubble and recolours the ring on the ground. OnMade must run before the rest,
 * as it finds the nodes and remembers the bubble's full scale and the ring's transparency.
 */
#include "game/world/village/Base3DUI.h"

#include "engine/physics/Physics.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/EvtDispatcher.h"
#include "game/ui/UIRoot.h"
#include "game/world/HeroBody.h"
#include "game/world/village/Bubble.h"

COMPONENT_TYPE(Base3DUI)

void Base3DUI::OnMade() {
    const Node& node = GetNode();
    ShowTra = node.Get("UI/Root/Show");
    Model = node.Find("Model");
    ClickBtn = node.Get("UI/Root/Show/Click").Need<Button>();
    RangeImg = node.Get("UI/Base/Range").Need<Image>();
    ClickBtn->onClick.Add(Bind<&Base3DUI::ClickBtnCB>(this));
    InitRootScale = ShowTra->LocalScale();
    RangImg_a = RangeImg->colour.a;
}

// Starts the bubble from nothing; its full size was saved in OnMade, before this could overwrite
// it.
void Base3DUI::OnEnable() { ShowTra->SetLocalScale({}); }

void Base3DUI::SetPlayerBuildingState(Collider& other, bool isInBuilding) {
    // The collider may sit on a child node, so the hero is looked for among its parents.
    if (MainPlayer* const hero = other.GetNode().GetInParents<MainPlayer>()) hero->IsInBuilding = isInBuilding;
}

void Base3DUI::OnTriggerEnter(Collider& other) {
    if (!IsHero(other)) return;
    SetPlayerBuildingState(other, true);
    ShowInteractionUI();
}

void Base3DUI::OnTriggerExit(Collider& other) {
    if (!IsHero(other)) return;
    SetPlayerBuildingState(other, false);
    HideInteractionUI(false);
}

void Base3DUI::ShowInteractionUI() {
    Bubble::Open(*ShowTra, InitRootScale, {this, [] { EvtDispatcher::Trigger(Events::OnOpen3DUI); }});
    LightRange(true);
}

void Base3DUI::HideInteractionUI(bool immediately) {
    Bubble::Close(*ShowTra, immediately);
    LightRange(false);
}

// Only the hue changes; the ring keeps the transparency it was built with.
void Base3DUI::LightRange(bool isInside) { RangeImg->colour = isInside ? Colour{0, 1, 0, RangImg_a} : Colour{1, 1, 1, RangImg_a}; }

void Base3DUI::ClickBtnCB() { if (UIType == UI3DType::Tower) UIRoot::Add("TowerEnterPanel"); }
