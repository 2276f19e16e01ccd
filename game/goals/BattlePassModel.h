// The battle pass: rewards for the player's levels.
#pragma once

#include "game/goals/RewardTrack.h"

struct BattlePassInfo;

class BattlePassModel : public RewardTrack {
public:
    BattlePassModel(BattlePassInfo& info, WorldModel& world);
};
