/*
 * Keeps references to its record and world, which must outlive it.
 */
#include "game/guidance/BattlePassModel.h"

BattlePassModel::BattlePassModel(BattlePassInfo& info, WorldModel& world) : info(info), owner(world) {}
