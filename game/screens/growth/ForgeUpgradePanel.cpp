/*
 * A popup around an UpgradeRoot, which gets the weapon model's Forge during Init. The backdrop
 * closes it, and GetUpgradeButton lets other code reach the buy button nested inside.
 */
#include "game/screens/growth/ForgeUpgradePanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/progression/WeaponForgeModel.h"
#include "game/progression/WeaponModel.h"
#include "game/screens/growth/UpgradeRoot.h"

COMPONENT_TYPE(ForgeUpgradePanel)

void ForgeUpgradePanel::Init() {
    PopUpPanel::Init();
    ExitBtn = At<Button>("Root/Exit");
    At<Button>("BackGround").onClick.Add(Bind<&ForgeUpgradePanel::CloseBtnCB>(this));
    At<UpgradeRoot>("Root/UpgradeRoot").Init(*DataContral::Weapon().Forge);
}

Button* ForgeUpgradePanel::GetUpgradeButton() const { return &At<Button>("Root/UpgradeRoot/BaseBuyButton"); }
