/*
 * Ties a hidden HUD part and its owner's flag to the lifetime of one object.
 */
#include "game/world/Presentation.h"

#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/FreeControl.h"

void ShowHud(MainPanelHideType part, bool isShown) { if (UIRoot::MainPanel) UIRoot::MainPanel->SetVisible(part, isShown); }

Presentation::Presentation(bool& isPlaying, MainPanelHideType hideType) : isPlaying(isPlaying), hidden(hideType) {
    isPlaying = true;
    ShowHud(hidden, false);
}

// Members are destroyed after this body, so the pause hold outlasts the return of camera, HUD and
// flag.
Presentation::~Presentation() {
    if (FreeCameraControl* const camera = FreeCameraControl::Inst()) camera->RestorePlayerTarget(0);
    FreeControl::ShowHudAgain(hidden);
    isPlaying = false;
}
