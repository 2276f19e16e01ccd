#include "game/shop/SceneBoxModel.h"

void SceneBoxModel::Init(SceneBoxInfo& saved, WorldModel& owner) {
    info = &saved;
    world = &owner;
}
