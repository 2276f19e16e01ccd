// The forge in the HUD: one press forges as often as the stones last, and the rewards fly to the weapons.
#pragma once

#include "engine/object/Node.h"
#include "engine/time/Tween.h"
#include "game/core/ItemDisplayInfo.h"

class ADButton;
class AnimHelper;
class BaseBuyButton;
class BaseItemUI;
class UIShaderFloatAnimator;
class WeaponForgeModel;

class ForgeBlock : public Component {
    COMPONENT(ForgeBlock, Component)
public:
    void Refresh();
    bool IsForgeAnimationPlaying() const;                // from the blow to the last reward's flight

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override { if (hasStarted) Refresh(); }
    void OnDisable() override;

private:
    WeaponForgeModel& Model() const;
    bool MayForge() const;
    void ForgeBuyBtnCB();

    // ---- for an advert, when there aren't enough stones
    void ForgeADBtnCB();
    void OnAdvert(bool hasWatched);
    void RefreshForgeAdvertisement();
    void StopAdvertisementEffects();

    // ---- what is seen of it
    void PlayForgeAnimation(std::vector<ItemDisplayInfo> rewards);
    void PlayForgeRewards();
    BaseItemUI& RewardCell(size_t index);
    void StopForgePresentation();

    bool hasStarted = false;
    Ref<BaseBuyButton> ForgeBuyButton;
    Ref<AnimHelper> ForgeShowAnimation;
    Ref<BaseItemUI> ForgeRewardItem;                     // copied for each reward
    Ref<Node> ForgeRewardList;
    std::vector<Ref<BaseItemUI>> ForgeRewardItems;
    std::vector<ItemDisplayInfo> PendingForgeRewards;    // while the hammer falls
    Tween ForgeRewardSequence;                           // none while nothing is shown

    Ref<ADButton> ForgeAdvertisementButton;
    Ref<UIShaderFloatAnimator> ForgeAdvertisementShine;
    Vec2 ForgeAdvertisementBasePosition;
    Tween ForgeAdvertisementFloat;
    bool IsForgeADRequesting = false;
};
