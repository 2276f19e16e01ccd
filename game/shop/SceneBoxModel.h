// Treasure boxes: where they lie, and those that were carried home.
#pragma once

#include "engine/object/Ref.h"

class WorldModel;
struct SceneBoxInfo;

class SceneBoxModel : public Object {
public:
    void Init(SceneBoxInfo& info, WorldModel& world);

private:
    SceneBoxInfo* info = nullptr;
    WorldModel* world = nullptr;
};
