#include "game/screens/tower/TowerFailPanel.h"

#include "engine/ui/Controls.h"

COMPONENT_TYPE(TowerFailPanel)

void TowerFailPanel::Bind(Callback<> onReturnToTower, Callback<> onReturnToMain) {
    At<Button>("Root/Get").onClick.Add(std::move(onReturnToTower));
    for (const char* button : {"Root/LevelUp", "Root/WeaponUp", "Root/SkinUp"}) At<Button>(button).onClick.Add(onReturnToMain);
}
