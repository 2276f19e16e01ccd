// Saved: the treasure boxes that were carried home, and the spots where new ones appear.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct SceneBoxItemInfo {
    int BoxDataID = 0;
    int RemainingOpenSeconds = 0;                        // 0 = ready
};
DESCRIBE(SceneBoxItemInfo, (), (BoxDataID, RemainingOpenSeconds))

struct SceneBoxRefreshInfo {
    int RefreshDataID = 0;
    int LoopIndex = 0;                                   // place in BoxLoopList
    int RemainingRefreshSeconds = 0;                     // 0 = a box may lie there
};
DESCRIBE(SceneBoxRefreshInfo, (), (RefreshDataID, LoopIndex, RemainingRefreshSeconds))

struct SceneBoxInfo : BaseSaveInfo {
    int UnlockedSlotCount = 0;
    std::vector<std::shared_ptr<SceneBoxItemInfo>> SlotItems;                // 6, none = an empty slot; shared with the boxes' models
    std::vector<SceneBoxRefreshInfo> RefreshItems;

    void InitDefault();
};
DESCRIBE(SceneBoxInfo, (BaseSaveInfo), (UnlockedSlotCount, SlotItems, RefreshItems))
