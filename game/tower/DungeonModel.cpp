/*
 * The common part of a place entered with a ticket: its text, ticket and shown rewards come from
 * the table row, the tickets held from the world.
 */
#include "game/tower/DungeonModel.h"

#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/WorldRows.h"
#include "game/tower/TowerInfo.h"

DungeonModel::DungeonModel(DungeonInfo& info, WorldModel& world, const DungeonData& data) : world(world), data(data) {
    // Asked only here, so the game must already know whether the day is new when the model is
    // made.
    if (DataContral::Game->IsNewDay()) info.FreeUseTime = info.ADUseTime = 0;
}

std::string DungeonModel::ProgressText() const { return data.Info; }
CurrencyType DungeonModel::Currency() const { return data.Currency; }

std::vector<ItemDisplayInfo> DungeonModel::ShowRewards() const {
    std::vector<ItemDisplayInfo> shown;
    for (const int currency : data.ShowCurrency) {
        if (EnumName(CurrencyType(currency)).empty()) {
            // The size is also the index of the bad value, since each one before it was added. One
            // bad value empties the whole list.
            Log::Error(fmt::format("副本入口 {0} 的 ShowCurrency[{1}]={2} 不是有效的 CurrencyType。", data.Name, shown.size(), currency));
            return {};
        }
        shown.push_back({BaseItemType::Currency, currency, ""});
    }
    return shown;
}

int DungeonModel::CurrentCurrencyNum() const { return int(world.GetCurrency(Currency())); }
