// The floor is sealed: what it pays, once, or twice for an advert.
#pragma once

#include "engine/object/Callback.h"
#include "game/ui/BasePanel.h"

class TowerWinPanel : public BasePanel {
    COMPONENT(TowerWinPanel, BasePanel)
public:
    void Bind(Callback<> onRewardReady);                 // told once, when the player has chosen
    void Init() override;
    void CloseBtnCB() override {}

private:
    void GetBtnCB() { CompleteReward(1); }
    void ADButtonBtnCB();
    void OnAdvert(bool hasWatched);
    void CompleteReward(int multiplier);
    void SetButtonsEnabled(bool enabled);
    Callback<> rewardReadyCallback;
};
