// Shows what was just received, one cell after the other. Whoever opens it has given it already.
#pragma once

#include "game/core/ItemDisplayInfo.h"
#include "game/ui/BasePanel.h"

#include <deque>

class RewardPanel : public PopUpPanel {
    COMPONENT(RewardPanel, PopUpPanel)
public:
    void ShowRewards(const std::vector<ItemDisplayInfo>& rewards);
    void ShowReward(const ItemDisplayInfo& reward) { ShowRewards({reward}); }

    void Init() override;

private:
    Routine RevealRewards();
    std::vector<Ref<Node>> CreatedItems;
    std::deque<Ref<Node>> RewardItems;                   // still to be shown
};
