// Upgrades and evolution.
#pragma once

#include "engine/object/Ref.h"

class WorldModel;
struct EvolveInfo;

class EvolveModel : public Object {
public:
    EvolveModel(EvolveInfo& info, WorldModel& world);
    void LaterInit();

private:
    // Both are references to objects owned elsewhere, so they must outlive this model.
    EvolveInfo& info;
    WorldModel& world;
};
