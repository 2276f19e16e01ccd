// A place whose screen opens at once: the camera stays with the hero and the house until he walks away or closes it.
#pragma once

#include "game/world/village/Base3DUI.h"

class MainPlayer;

class ScenePanelPlace : public Base3DUI {
    COMPONENT(ScenePanelPlace, Base3DUI)
public:
    void OnTriggerEnter(Collider& other) final;
    void OnTriggerExit(Collider& other) final;

protected:
    virtual bool MayOpen() const { return true; }
    virtual void OpenPanel(MainPlayer& visitor, Callback<> closed) = 0;
    virtual void ClosePanel() = 0;                       // if it is still open

private:
    void EndInteraction();
    bool isInteracting = false;
    Ref<MainPlayer> interactingPlayer;
};
