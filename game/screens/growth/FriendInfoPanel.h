// One companion: how hard it hits now and a level later, what it brings along, and whether it walks with the hero.
#pragma once

#include "game/ui/BasePanel.h"

class FriendItemModel;

class FriendInfoPanel : public PopUpPanel {
    COMPONENT(FriendInfoPanel, PopUpPanel)
public:
    void Init() override;
    void Init(FriendItemModel& model);
    void Close() override;

private:
    void RefreshUI();
    void RefreshEffects();
    void EquipBtnCB();
    void UnEquipBtnCB();
    void LevelUpBtnCB();
    Ref<FriendItemModel> Model;
};
