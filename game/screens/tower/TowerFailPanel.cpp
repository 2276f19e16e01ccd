/*
 * Plays the defeat sound and gives the way back to the tower to one button, the way home to three
 * upgrade buttons.
 */
#include "game/screens/tower/TowerFailPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"

COMPONENT_TYPE(TowerFailPanel)

void TowerFailPanel::Bind(Callback<> onReturnToTower, Callback<> onReturnToMain) {
    AudioControl::ShowSFX("Floor_Lost");
    At<Button>("Root/Get").onClick.Add(std::move(onReturnToTower));
    for (const char* button : {"Root/LevelUp", "Root/WeaponUp", "Root/SkinUp"}) At<Button>(button).onClick.Add(onReturnToMain);
}
