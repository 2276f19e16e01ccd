// Takes a weapon back to its first level, and gives back everything that its levels have cost.
#pragma once

#include "engine/object/Callback.h"
#include "game/ui/BasePanel.h"

class WeaponItemModel;

class WeaponResetPanel : public PopUpPanel {
    COMPONENT(WeaponResetPanel, PopUpPanel)
public:
    void Init() override;
    void Init(WeaponItemModel& weapon, Callback<> resetFinishCB);

private:
    void RefreshUI();
    void ResetBtnCB();

    Ref<WeaponItemModel> Model;
    Callback<> ResetFinishCB;
};
