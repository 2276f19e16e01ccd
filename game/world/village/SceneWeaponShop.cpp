/*
 * Joins a place in the world to the forge screen: it decides when the forge may open, opens it on
 * its root page and takes it down again.
 */
#include "game/world/village/SceneWeaponShop.h"

#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TutorialManager.h"
#include "game/screens/weapons/WeaponForgePanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(SceneWeaponShop)

bool SceneWeaponShop::MayOpen() const {
    const TutorialManager* const tutorial = TutorialManager::Instance();
    // Without a tutorial manager the unlocked feature alone decides.
    return DataContral::Player->Features->IsOpen(FeatureId::Forge) && !(tutorial && tutorial->IsOpeningFeature(FeatureId::Forge));
}

void SceneWeaponShop::OpenPanel(MainPlayer&, Callback<> closed) {
    WeaponForgePanel& forge = UIRoot::Add<WeaponForgePanel>();
    // Set before the forge is shown.
    forge.onClose = std::move(closed);
    forge.ShowForgeRoot();
}

void SceneWeaponShop::ClosePanel() { UIRoot::Close<WeaponForgePanel>(); }
