#include "game/world/SceneWeaponShop.h"

#include "engine/physics/Physics.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/models/FeatureUnlockModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/guidance/TutorialManager.h"
#include "game/screens/MainPanel.h"
#include "game/screens/growth/WeaponForgePanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(SceneWeaponShop)

static constexpr float FocusTime = 0.5f;

static bool IsOpen() {
    const TutorialManager* const tutorial = TutorialManager::Instance();
    return DataContral::Player->Features->IsOpen(FeatureId::Forge) && !(tutorial && tutorial->IsOpeningFeature(FeatureId::Forge));
}

void SceneWeaponShop::OnTriggerEnter(Collider& other) {
    if (!IsHero(other) || isInteracting || !IsOpen()) return;
    isInteracting = true;
    interactingPlayer = other.GetNode().GetInParents<MainPlayer>();
    Base3DUI::OnTriggerEnter(other);
    WeaponForgePanel& forge = UIRoot::Add<WeaponForgePanel>();
    forge.onClose = Bind<&SceneWeaponShop::EndInteraction>(this);
    forge.ShowForgeRoot();
    if (FreeControl* const scene = FreeControl::Inst()) scene->BeginPlayerFocus(FreeCameraType::ForgeFocus, MainPanelHideType::Middle, FocusTime);
}

void SceneWeaponShop::OnTriggerExit(Collider& other) {
    if (!IsHero(other)) return;
    SetPlayerBuildingState(other, false);
    EndInteraction();
}

void SceneWeaponShop::EndInteraction() {
    if (!std::exchange(isInteracting, false)) return;
    if (interactingPlayer) interactingPlayer->IsInBuilding = false;
    interactingPlayer = nullptr;
    HideInteractionUI(false);
    UIRoot::Close<WeaponForgePanel>();
    if (FreeControl* const scene = FreeControl::Inst()) scene->EndPlayerFocus(FocusTime);
}
