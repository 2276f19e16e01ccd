// The forge: whoever steps into its ring stands at the anvil.
#pragma once

#include "game/world/village/ScenePanelPlace.h"

class SceneWeaponShop : public ScenePanelPlace {
    COMPONENT(SceneWeaponShop, ScenePanelPlace)
protected:
    bool MayOpen() const override;
    void OpenPanel(MainPlayer& visitor, Callback<> closed) override;
    void ClosePanel() override;
};
