// The forge: whoever steps into its ring stands at the anvil until he walks away or closes the screen.
#pragma once

#include "game/world/Base3DUI.h"

class MainPlayer;

class SceneWeaponShop : public Base3DUI {
    COMPONENT(SceneWeaponShop, Base3DUI)
public:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void EndInteraction();
    bool isInteracting = false;
    Ref<MainPlayer> interactingPlayer;
};
