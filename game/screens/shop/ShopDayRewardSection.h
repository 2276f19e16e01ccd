// The daily shop: six offers, and an advert that draws them anew.
#pragma once

#include "engine/object/Node.h"

class ShopDayRewardModel;

class ShopDayRewardSection : public Component {
    COMPONENT(ShopDayRewardSection, Component)
public:
    void Init(ShopDayRewardModel& dayRewardModel);
    void OnFrame() override;

private:
    void RefreshState();
    void RefreshCountdown();
    void ADButtonBtnCB();

    Ref<ShopDayRewardModel> model;
    double nextCountdownRefreshTime = 0;                 // real time
};
