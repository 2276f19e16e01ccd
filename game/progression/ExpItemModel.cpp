/*
 * Rank reads through the bound info, so Init has to come first.
 */
#include "game/progression/ExpItemModel.h"

#include "game/progression/ExpItemInfo.h"

void ExpItemModel::Init(int itemId, ExpItemInfo& saved) {
    id = itemId;
    info = &saved;
}

int ExpItemModel::Rank() const { return info->Rank; }
