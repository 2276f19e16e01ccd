// One weapon of the player: what it can do, and everything that can be done with it.
#pragma once

#include "game/ui/BasePanel.h"

class WeaponDetails;
class WeaponItemModel;

class WeaponInfoPanel : public PopUpPanel {
    COMPONENT(WeaponInfoPanel, PopUpPanel)
public:
    void Init() override;
    void Init(WeaponItemModel& weapon);
    void RefreshUI();                                    // after its level has changed

    // ---- for the tutorial
    WeaponItemModel* Weapon() const { return model.Get(); }
    Ref<Button> EquipBtn, CloseBtn;

private:
    void ShowAffixes();
    void ShowSkill();
    void LevelUpBtnCB();
    void ResetBtnCB();
    void EquipBtnCB();
    void UnEquipBtnCB();

    Ref<WeaponItemModel> model;
};
