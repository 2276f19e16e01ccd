/*
 * Binds the popup to the player's forge; UpgradeRoot does the drawing and upgrading, and
 * GetUpgradeButton looks up its button anew on each call, so no reference to it is kept here.
 */
#include "game/screens/weapons/ForgeUpgradePanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/weapons/UpgradeRoot.h"

COMPONENT_TYPE(ForgeUpgradePanel)

void ForgeUpgradePanel::Init() {
    PopUpPanel::Init();
    ExitBtn = At<Button>("Root/Exit");
    At<Button>("BackGround").onClick.Add(Bind<&ForgeUpgradePanel::CloseBtnCB>(this));
    At<UpgradeRoot>("Root/UpgradeRoot").Init(*DataContral::Weapon().Forge);
}

Button* ForgeUpgradePanel::GetUpgradeButton() const { return &At<Button>("Root/UpgradeRoot/BaseBuyButton"); }
