// A wall, tree or rock that becomes see-through while it stands between the camera and the hero.
// Its colliders lie on the layer PlayerArea.
#pragma once

#include "engine/object/Component.h"
#include "game/world/scenery/BuildingFade.h"

class OcclusionObstacle : public Component {
    COMPONENT(OcclusionObstacle, Component, BindingKey, Target, OccludedVisibility, FadeDuration)
public:
    std::string BindingKey;                              // of the marker on what fades, unless that is named here
    Ref<Node> Target;

    void SetOccluded(bool occluded);
    void RestoreImmediately();
    bool IsRestored() const { return !isOccluded && !fade.IsRunning() && fade.Value() >= 1; }

    void OnCreate() override { isInitialized = FindRenderers(); }
    void OnDisable() override { RestoreImmediately(); }

private:
    bool FindRenderers();
    float OccludedVisibility = 0.3f, FadeDuration = 0.3f;
    BuildingFade fade;
    bool isOccluded = false, isInitialized = false;
};
