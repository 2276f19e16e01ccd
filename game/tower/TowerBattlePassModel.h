// The tower's pass: rewards for the floors that were cleared.
#pragma once

#include "game/goals/RewardTrack.h"

struct TowerInfo;

class TowerBattlePassModel : public RewardTrack {
public:
    TowerBattlePassModel(TowerInfo& info, WorldModel& world);
};
