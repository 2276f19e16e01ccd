// While one lives the hero stands still and a part of the HUD is hidden. However it ends, both come back and the camera
// turns to him: keep it in the routine that presents something.
#pragma once

#include "game/actors/PauseControl.h"

enum class MainPanelHideType : int;

class Presentation {
public:
    Presentation(bool& isPlaying, MainPanelHideType hideType);
    ~Presentation();
    Presentation(const Presentation&) = delete;
    Presentation& operator=(const Presentation&) = delete;

private:
    bool& isPlaying;                                     // told its owner
    const MainPanelHideType hidden;
    const PauseHold pause{PlayerPauseSource::Presentation};
};

// The HUD shows or hides a part, if there is one.
void ShowHud(MainPanelHideType part, bool isShown);
