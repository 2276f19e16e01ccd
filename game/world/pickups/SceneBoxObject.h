// A treasure box as it stands in the world: the same one lies at its spot, is carried over the hero's head, and cools on a shelf.
#pragma once

#include "game/actors/PlayerInteractionOBJ.h"

class AnimHelper;
class Renderer;
class SceneBoxItemModel;

class SceneBoxObject : public PlayerInteractionOBJ {
    COMPONENT(SceneBoxObject, PlayerInteractionOBJ)
public:
    static SceneBoxObject& Make(std::shared_ptr<SceneBoxItemModel> model, Node& parent);

    void SetReadyState(bool ready);                      // glows and can hardly wait
    const std::shared_ptr<SceneBoxItemModel>& Model() const { return model; }

    PlayerInteractionType InteractionType() const override { return PlayerInteractionType::SceneBox; }
    bool OnTouched(MainPlayer& player) override;
    void OnDestroy() override;

private:
    void Init(std::shared_ptr<SceneBoxItemModel> model);
    struct FlowMaterialTarget { Ref<Renderer> renderer; int slot; float readyIntensity; };
    std::vector<FlowMaterialTarget> flowMaterialTargets;
    Ref<AnimHelper> readyAnimation;
    std::shared_ptr<SceneBoxItemModel> model;            // nobody else keeps it until it is stored
};
