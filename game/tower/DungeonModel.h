// A place entered with a ticket.
#pragma once

#include "engine/object/Ref.h"

struct DungeonData;
struct DungeonInfo;

class DungeonModel : public Object {
public:
    virtual void Init(DungeonInfo& info, int index);

protected:
    int Index = 0;
    DungeonInfo* Info = nullptr;
    const DungeonData* Data = nullptr;
};
