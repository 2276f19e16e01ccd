#include "game/tower/DungeonModel.h"

#include "game/core/DataContral.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/WorldRows.h"
#include "game/tower/TowerInfo.h"

DungeonModel::DungeonModel(DungeonInfo& info, WorldModel& world, const DungeonData& data) : world(world), data(data) {
    if (DataContral::Game->IsNewDay()) info.FreeUseTime = info.ADUseTime = 0;
}

std::string DungeonModel::ProgressText() const { return data.Info; }
CurrencyType DungeonModel::Currency() const { return data.Currency; }
int DungeonModel::CurrentCurrencyNum() const { return int(world.GetCurrency(Currency())); }
