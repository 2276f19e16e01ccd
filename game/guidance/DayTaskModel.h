// The daily tasks.
#pragma once

#include "engine/object/Ref.h"

class WorldModel;
struct DayTaskModelInfo;

class DayTaskModel : public Object {
public:
    void Init(DayTaskModelInfo& info, WorldModel& world);

private:
    // Both pointers are null until Init, and the model doesn't own what they point to.
    DayTaskModelInfo* info = nullptr;
    WorldModel* world = nullptr;
};
