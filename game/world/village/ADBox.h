// The pedlar's tray: an advert pays a purse of coins and some jade. ADBoxVisits says when it stands there.
#pragma once

#include "game/world/village/Base3DUI.h"

class ADButton;
class Label;
class MainPlayer;

class ADBox : public Base3DUI {
    COMPONENT(ADBox, Base3DUI)
public:
    static constexpr int DiamondReward = 30;

    void OnMade() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void ClaimReward();
    void OnRewardFinished(bool succeeded);
    void PayReward() const;

    Ref<ADButton> rewardButton;
    Ref<Label> coinText, diamondText;
    Ref<MainPlayer> interactingPlayer;
    int coinReward = 0;                                  // as he was told when he came
    bool isWatchingAD = false, isClaimed = false;
};
