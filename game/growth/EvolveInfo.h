// Saved: the upgrades and the evolution rank.
#pragma once

#include "game/growth/BaseItemInfo.h"

struct EvolveInfo : BaseSaveInfo {
    std::vector<BaseItemInfo> MainItems, AdvancedItems;  // matched to the upgrades by position, in the order of their ids
    int Rank = 0;

    void InitDefault();
    static std::vector<BaseItemInfo> CreateDefaultItemInfos(bool isAdvanced);
};
DESCRIBE(EvolveInfo, (BaseSaveInfo), (MainItems, AdvancedItems, Rank))
