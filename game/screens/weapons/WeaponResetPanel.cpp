/*
 * Previews a weapon's reset and carries it out. RefreshUI sets the present level beside level 1
 * and lists the refunds; the button resets, redraws, tells the opener through its callback and
 * closes.
 */
#include "game/screens/weapons/WeaponResetPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/EngineExtension.h"
#include "game/growth/WeaponItemModel.h"
#include "game/screens/weapons/BaseWeaponItem.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(WeaponResetPanel)

void WeaponResetPanel::Init() {
    PopUpPanel::Init();
    At<Button>("Root/Reset").onClick.Add(Bind<&WeaponResetPanel::ResetBtnCB>(this));
}

void WeaponResetPanel::Init(WeaponItemModel& weapon, Callback<> resetFinishCB) {
    Model = weapon;
    ResetFinishCB = std::move(resetFinishCB);
    RefreshUI();
}

void WeaponResetPanel::RefreshUI() {
    At<BaseWeaponItem>("Root/CurrentItem").InitPicture(*Model, Model->DisplayLevel());
    At<BaseWeaponItem>("Root/BaseItem").InitPicture(*Model, 1);
    const CurrencyCost refunds = Model->GetResetRefunds();
    std::map<int, float> sorted;                         // coins first
    // The map sorts by currency number, and its size gives the number of cells to clone.
    for (size_t i = 0; i < refunds.Types.size(); i++) sorted[refunds.Types[i]] = refunds.Nums[i];
    const std::vector<Node*> cells = EngineExtension::CloneRows(GetNode().Get("Root/BackItemList/BaseItemUI_Mini"), int(sorted.size()));
    size_t next = 0;
    for (const auto& [type, amount] : sorted)
        cells[next++]->Need<BaseItemUI>().Init({BaseItemType::Currency, type, EngineExtension::ToNumString(amount)}, true);
}

void WeaponResetPanel::ResetBtnCB() {
    // At level 0 nothing is reset, and the panel stays open under the tip.
    if (Model->LV() <= 0) return UIRoot::Add<TipPanel>().ShowNormalTip("无需重置");
    Model->ResetLevelAndRefund(true);
    // Redrawn after the reset, so the preview and refunds are read from the changed model.
    RefreshUI();
    ResetFinishCB();
    CloseBtnCB();
}
