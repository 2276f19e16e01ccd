// What a draw has brought, which the player has already: a casket that he opens himself. One thing after the other springs
// out of it, the best one last. Then the same draw is offered again.
#pragma once

#include "engine/time/Tween.h"
#include "game/screens/shop/DrawButtons.h"
#include "game/ui/BasePanel.h"

class AnimHelper;
class Button;

class ShopExtractCardsPanel : public BasePanel {
    COMPONENT(ShopExtractCardsPanel, BasePanel, rewardRevealDelay)
public:
    using Displays = ShopBoxModel::Displays;
    float rewardRevealDelay = 0.5f;                      // seconds from the tap to the first thing

    void Init(ShopBoxModel& boxModel, Displays rewards, ShopDrawType resultDrawType);
    void ShowAgain(Displays rewards);                    // of the same kind of draw; opens by itself
    bool HasStartedChestOpen() const { return hasStartedChestOpen; }
    Ref<Button> StartBtn, BackBtn;

    void Init() override;
    void CloseBtnCB() override;
    void OnFrame() override;

private:
    void StartBtnCB();
    void PrepareRewards(Displays rewards);
    void OpenChest();
    void AddReward(Node& cell, float& at);
    void ShakeScreen();
    void ShowGlow(WeaponGradeType best);
    bool IsReady() const { return hasStartedChestOpen && !reveal.IsActive(); }               // for the next draw
    void RefreshButtonState();

    Ref<ShopBoxModel> model;
    ShopDrawType drawType = ShopDrawType::Single;
    DrawButtons draws;
    Ref<AnimHelper> chestAnimation;
    std::vector<Ref<Node>> cells;                        // of this draw, in the order in which they come
    Sequence reveal;                                     // from the tap until everything stands still
    Tween screenShake;
    bool hasStartedChestOpen = false, wasRevealing = false;
};
