// The battle pass: rewards for the player's levels.
#pragma once

#include "engine/object/Ref.h"

class WorldModel;
struct BattlePassInfo;

class BattlePassModel : public Object {
public:
    BattlePassModel(BattlePassInfo& info, WorldModel& world);

private:
    BattlePassInfo& info;
    WorldModel& owner;
};
