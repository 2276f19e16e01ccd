/*
 * Pairs the forge page and the upgrade page over one shared WeaponForgeModel, and runs onClose
 * once the panel has closed.
 */
#include "game/screens/growth/WeaponForgePanel.h"

#include "game/core/DataContral.h"
#include "game/progression/WeaponForgeModel.h"
#include "game/progression/WeaponModel.h"
#include "game/screens/growth/ForgeRoot.h"
#include "game/screens/growth/UpgradeRoot.h"

COMPONENT_TYPE(WeaponForgePanel)

void WeaponForgePanel::Init() {
    BasePanel::Init();
    ExitBtn = At<Button>("Root/Exit");
    WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    // The member bears the type's own name, so the type needs its leading ::.
    ForgeRoot = At<::ForgeRoot>("Root/ForgeRoot");
    ForgeRoot->Init(forge);
    UpgradeRoot& upgrade = At<UpgradeRoot>("Root/UpgradeRoot");
    upgrade.Init(forge);
    pages.Add(At<Toggle>("Root/RootToggleList/Forge"), ForgeRoot->GetNode());
    pages.Add(At<Toggle>("Root/RootToggleList/Upgrade"), upgrade.GetNode());
    pages.Show(0);
}

bool WeaponForgePanel::IsForgeAnimationPlaying() const { return ForgeRoot && ForgeRoot->IsForgeAnimationPlaying(); }

void WeaponForgePanel::Close() {
    BasePanel::Close();
    // onClose is emptied before the old callback runs, so that callback can set a new one without
    // losing it.
    std::exchange(onClose, {})();
}
