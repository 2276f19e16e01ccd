// The tower and its floors.
#pragma once

#include "game/tower/DungeonModel.h"

class WorldModel;
struct TowerInfo;

class TowerModel : public DungeonModel {
public:
    using DungeonModel::Init;
    void Init(TowerInfo& info, WorldModel& world, int dungeonIndex);

    // The save spoke of floors that there no longer are: the game is saved after the load.
    bool DidClampSavedFloors() const { return didClampSavedFloors; }

private:
    ::TowerInfo* towerInfo = nullptr;
    WorldModel* world = nullptr;
    bool didClampSavedFloors = false;
};
