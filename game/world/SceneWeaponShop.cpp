/*
 * Connects the forge's place in the world with its screen: MayOpen decides whether it is
 * available, OpenPanel shows it and ClosePanel takes it away.
 */
#include "game/world/SceneWeaponShop.h"

#include "game/core/DataContral.h"
#include "game/core/models/FeatureUnlockModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/guidance/TutorialManager.h"
#include "game/screens/growth/WeaponForgePanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(SceneWeaponShop)

bool SceneWeaponShop::MayOpen() const {
    const TutorialManager* const tutorial = TutorialManager::Instance();
    // An unlocked forge still stays shut while the tutorial is in the middle of opening that
    // feature.
    return DataContral::Player->Features->IsOpen(FeatureId::Forge) && !(tutorial && tutorial->IsOpeningFeature(FeatureId::Forge));
}

void SceneWeaponShop::OpenPanel(MainPlayer&, Callback<> closed) {
    WeaponForgePanel& forge = UIRoot::Add<WeaponForgePanel>();
    // Handed over before the forge is shown, so a close can already be reported.
    forge.onClose = std::move(closed);
    forge.ShowForgeRoot();
}

void SceneWeaponShop::ClosePanel() { UIRoot::Close<WeaponForgePanel>(); }
