/*
 * Binds two pages to one shared forge model and pairs each with a toggle. Page numbers follow the
 * order of adding, 0 to forge and 1 to upgrade, and the Show calls in the header rely on it.
 */
#include "game/screens/weapons/WeaponForgePanel.h"

#include "game/core/DataContral.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/weapons/ForgeRoot.h"
#include "game/screens/weapons/UpgradeRoot.h"

COMPONENT_TYPE(WeaponForgePanel)

void WeaponForgePanel::Init() {
    BasePanel::Init();
    ExitBtn = At<Button>("Root/Exit");
    WeaponForgeModel& forge = *DataContral::Weapon().Forge;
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
    // Emptied before it runs, so a second Close cannot call the same callback again.
    std::exchange(onClose, {})();
}
