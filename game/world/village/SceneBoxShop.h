// The treasure house: who steps in sets the box that he carries on a shelf, and sees what lies there.
#pragma once

#include "game/shop/SceneBoxModel.h"
#include "game/world/village/ScenePanelPlace.h"

class SceneBoxObject;

class SceneBoxShop : public ScenePanelPlace {
    COMPONENT(SceneBoxShop, ScenePanelPlace)
public:
    void OnMade() override;
    void OnStart() override;

protected:
    void OpenPanel(MainPlayer& visitor, Callback<> closed) override;
    void ClosePanel() override;

private:
    void RefreshSlotViews();
    void SwitchFieldGroup(int count);
    void PlaceSlotView(int slot);

    struct Shelf { Ref<SceneBoxItemModel> box; Ref<SceneBoxObject> view; };
    std::array<Shelf, SceneBoxModel::SlotCount> shelves;
    Ref<Node> fieldRoot, activeFieldGroup, sceneBoxViewRoot;
    int activeSlotCount = -1;                            // the shelves that are set up
};
