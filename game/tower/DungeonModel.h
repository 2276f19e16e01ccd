// A place entered with a ticket.
#pragma once

#include "engine/object/Ref.h"
#include "game/core/GameTypes.h"
#include "game/core/ItemDisplayInfo.h"

#include <string>
#include <vector>

class WorldModel;
struct DungeonData;
struct DungeonInfo;

class DungeonModel : public Object {
public:
    DungeonModel(DungeonInfo& info, WorldModel& world, const DungeonData& data);             // begins a new day where there is one
    virtual std::string ProgressText() const;
    virtual bool IsOpen() const { return true; }
    virtual std::vector<ItemDisplayInfo> ShowRewards() const;                // what it pays, for its entry
    virtual std::string EntryPanel() const { return {}; }                    // the screen that leads in

    const DungeonData& Data() const { return data; }
    CurrencyType Currency() const;                       // the ticket
    int CurrentCurrencyNum() const;                      // whole tickets

protected:
    WorldModel& World() const { return world; }

private:
    WorldModel& world;
    const DungeonData& data;
};
