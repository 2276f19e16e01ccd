/*
 * Keeps only a pointer, so the given info must outlive the model.
 */
#include "game/progression/FriendModel.h"

void FriendModel::Init(FriendInfo& saved) { info = &saved; }
void FriendModel::LaterInit() {}
