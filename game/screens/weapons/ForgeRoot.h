// One blow for a few stones, and what springs from it.
#pragma once

#include "engine/object/Node.h"

class AnimHelper;
class BaseBuyButton;
class BaseItemUI;
class WeaponForgeModel;

class ForgeRoot : public Component {
    COMPONENT(ForgeRoot, Component)
public:
    void Init(WeaponForgeModel& model);
    void RefreshUI();
    bool IsForgeAnimationPlaying() const;

    void OnMade() override;
    void OnDisable() override;

private:
    void BaseBuyButtonBtnCB();

    Ref<WeaponForgeModel> Model;
    Ref<BaseBuyButton> BuyButton;
    Ref<AnimHelper> ForgeShowAnimation;
    Ref<BaseItemUI> ForgeRewardItem;
};
