// A level higher: there is something to take. It is paid when the panel closes, five times after an advert.
#pragma once

#include "game/core/tables/GrowthRows.h"
#include "game/ui/BasePanel.h"

class LevelUpRewardPanel : public PopUpPanel {
    COMPONENT(LevelUpRewardPanel, PopUpPanel)
public:
    void ShowRewards(const std::vector<LVRewardData>& rewards);              // raises InvalidOperation for none

    void Init() override;
    void CloseBtnCB() override;
    void Close() override;
    void OnPause(bool isPaused) override;                // the game may end there: nothing waits unpaid
    void OnQuit() override { CompleteReward(1); }

private:
    void ShowGain(int level);
    void ADButtonBtnCB();
    void OnAdvert(bool hasWatched);
    void CompleteReward(int multiplier);
    std::vector<LVRewardData> Rewards;
    std::vector<Ref<Node>> RewardItems;                  // the cell of each
    bool IsRewardClaimed = false;
};
