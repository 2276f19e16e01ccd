// The tower: whoever stands in its ring for a second is asked in, once a visit.
#pragma once

#include "game/world/village/Base3DUI.h"

class MainPlayer;

class SceneTower : public Base3DUI {
    COMPONENT(SceneTower, Base3DUI, entryDuration)
public:
    float entryDuration = 1;                             // seconds

    void OnMade() override;
    void OnEnable() override {}
    void OnStart() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider&) override {}
    void OnTriggerExit(Collider&) override {}

private:
    MainPlayer* HeroInside() const;
    void EndVisit();
    void ResetCountdown();
    void Count(MainPlayer& hero);
    void EndInteraction();

    Ref<Collider> entryRange;
    Ref<Image> progress;
    Ref<MainPlayer> interactingPlayer;                   // in the ring
    Ref<class TowerEnterPanel> ownedPanel;               // the entry screen that opened here
    float elapsedSeconds = 0;
    bool isCounting = false, openedThisVisit = false;
};
