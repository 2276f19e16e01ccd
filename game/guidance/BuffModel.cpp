/*
 * Binds the model to its record; LaterInit does nothing.
 */
#include "game/guidance/BuffModel.h"

BuffModel::BuffModel(BuffInfo& info) : info(info) {}
void BuffModel::LaterInit() {}
