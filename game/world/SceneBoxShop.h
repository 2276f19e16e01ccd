// The treasure house: who steps in sets the box that he carries on a shelf, and sees what lies there.
#pragma once

#include "game/shop/SceneBoxModel.h"
#include "game/world/Base3DUI.h"

class MainPlayer;
class SceneBoxObject;

class SceneBoxShop : public Base3DUI {
    COMPONENT(SceneBoxShop, Base3DUI)
public:
    void OnMade() override;
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void RefreshSlotViews();
    void SwitchFieldGroup(int count);
    void PlaceSlotView(int slot);
    void EndInteraction();

    struct Shelf { Ref<SceneBoxItemModel> box; Ref<SceneBoxObject> view; };
    std::array<Shelf, SceneBoxModel::SlotCount> shelves;
    Ref<Node> fieldRoot, activeFieldGroup, sceneBoxViewRoot;
    int activeSlotCount = -1;                            // the shelves that are set up
    bool isInteracting = false;
    Ref<MainPlayer> interactingPlayer;
};
