/*
 * Stores pointers to the saved record and the world, copying neither.
 */
#include "game/guidance/DayTaskModel.h"

void DayTaskModel::Init(DayTaskModelInfo& saved, WorldModel& owner) {
    info = &saved;
    world = &owner;
}
