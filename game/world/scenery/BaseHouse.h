// A house that fades while the hero is inside. The boxes around its rooms are triggers on its own node.
#pragma once

#include "engine/object/Component.h"
#include "game/world/scenery/BuildingFade.h"

#include <set>

class Collider;

class BaseHouse : public Component {
    COMPONENT(BaseHouse, Component, BindingKey, FadeDuration)
public:
    std::string BindingKey;                              // of the marker on what fades
    Ref<Node> Target;

    bool ContainsBossPosition(Vec3 position) const;      // heights don't count
    // While a boss is shown that stands inside. False: there is nothing to hide.
    bool TryBeginEncounterHide();
    void EndEncounterHide();

    void OnCreate() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void LeaveHouse();
    void RefreshFade(float seconds);
    float FadeDuration = 0.3f;
    BuildingFade fade;
    int touchedBoxes = 0;                                // by the hero; he is inside while there are any
    bool isPlayerInside = false, isEncounterHidden = false;
};
