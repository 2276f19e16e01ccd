// Starts the game, from the boot scene to the main scene.
#pragma once

#include "engine/object/Component.h"

class S0 : public Component {
    COMPONENT(S0, Component)
public:
    void OnCreate() override;
    void OnStart() override;

private:
    void Load(bool beginsAnew);
    void BeginAnew() { Load(true); }
    Routine EndSoon();
    void AfterLoad();
    void OnPrivacyClosed(bool hasAgreed) { if (hasAgreed) GoOnline(); }
    void GoOnline() { StartRoutine(EnterGame()); }
    Routine EnterGame();
    Routine Initialise();
};
