// A pass: a row for every step, with the free gift on one side and the one for an advert on the other.
#pragma once

#include "game/goals/RewardTrack.h"
#include "game/ui/BasePanel.h"

class PassPanel : public BasePanel {
    COMPONENT(PassPanel, BasePanel)
protected:
    // `place` names it to who counts the adverts. Returns the first row.
    Node& ShowTrack(RewardTrack& track, const char* place);

private:
    void Refresh();
};

// Lanterns on a cord, for the player's levels.
class BattlePassPanel : public PassPanel {
    COMPONENT(BattlePassPanel, PassPanel)
public:
    void Init() override;
};

// The storeys of the tower, for the floors he has cleared.
class TowerBattlePassPanel : public PassPanel {
    COMPONENT(TowerBattlePassPanel, PassPanel)
public:
    void Init() override;
};
