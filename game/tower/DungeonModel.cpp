#include "game/tower/DungeonModel.h"

#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"

void DungeonModel::Init(DungeonInfo& info, int index) {
    Info = &info;
    Index = index;
    Data = &DataContral::ExcleData().m_DungeonData.at(size_t(index));
}
