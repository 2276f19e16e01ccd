// Saved: foes beaten so far.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct EnemyCollectionProgressInfo {
    int EnemyID = 0;
    int KillCount = 0;
    int ClaimedStageCount = 0;
};
DESCRIBE(EnemyCollectionProgressInfo, (), (EnemyID, KillCount, ClaimedStageCount))

struct EnemyCollectionInfo : BaseSaveInfo {
    std::vector<EnemyCollectionProgressInfo> ProgressItems;                  // in the order of the first kill

    void InitDefault() { *this = {}; }
};
DESCRIBE(EnemyCollectionInfo, (BaseSaveInfo), (ProgressItems))
