#include "game/tower/TowerModel.h"

#include "game/tower/TowerInfo.h"

void TowerModel::Init(TowerInfo& info, WorldModel& owner, int dungeonIndex) {
    Init(info, dungeonIndex);
    towerInfo = &info;
    world = &owner;
}
