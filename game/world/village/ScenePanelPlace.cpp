/*
 * Opens a subclass's panel as soon as the hero enters and puts the camera and the HUD into focus
 * mode. Walking out and closing the panel both end in EndInteraction, which undoes all of it once.
 */
#include "game/world/village/ScenePanelPlace.h"

#include "engine/physics/Physics.h"
#include "game/actors/MainPlayer.h"
#include "game/screens/hud/MainPanel.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/FreeControl.h"
#include "game/world/HeroBody.h"

COMPONENT_TYPE(ScenePanelPlace)

static constexpr float FocusTime = 0.5f;

void ScenePanelPlace::OnTriggerEnter(Collider& other) {
    MainPlayer* const visitor = HeroOf(other);
    if (!visitor || isInteracting || !MayOpen()) return;
    // Set before OpenPanel, so that a panel which closes early finds an interaction to end.
    isInteracting = true;
    interactingPlayer = visitor;
    Base3DUI::OnTriggerEnter(other);
    OpenPanel(*visitor, Bind<&ScenePanelPlace::EndInteraction>(this));
    if (FreeControl* const scene = FreeControl::Inst())
        scene->BeginPlayerFocus(FreeCameraType::ForgeFocus, MainPanelHideType::Middle, FocusTime);
}

void ScenePanelPlace::OnTriggerExit(Collider& other) {
    if (!IsHero(other)) return;
    // Done even if no interaction is running, as EndInteraction would then return without clearing
    // the mark.
    SetPlayerBuildingState(other, false);
    EndInteraction();
}

void ScenePanelPlace::EndInteraction() {
    // Clearing the flag first lets ClosePanel call back into this method without the ending
    // running twice.
    if (!std::exchange(isInteracting, false)) return;
    if (interactingPlayer) interactingPlayer->IsInBuilding = false;
    interactingPlayer = nullptr;
    HideInteractionUI(false);
    ClosePanel();
    if (FreeControl* const scene = FreeControl::Inst()) scene->EndPlayerFocus(FocusTime);
}
