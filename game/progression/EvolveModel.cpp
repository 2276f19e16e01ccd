/*
 * Binds the model to the info and world it is given.
 */
#include "game/progression/EvolveModel.h"

EvolveModel::EvolveModel(EvolveInfo& info, WorldModel& world) : info(info), world(world) {}
void EvolveModel::LaterInit() {}
