// The forge's rank: how full it is, what the next one brings, and what it costs. Two panels show it.
#pragma once

#include "engine/object/Node.h"

class BaseBuyButton;
class WeaponForgeModel;

class UpgradeRoot : public Component {
    COMPONENT(UpgradeRoot, Component)
public:
    void Init(WeaponForgeModel& model);
    void RefreshUI();

    void OnMade() override;

private:
    void RefreshOdds();
    void BaseBuyButtonBtnCB();

    Ref<WeaponForgeModel> Model;
    Ref<BaseBuyButton> BuyButton;
};
