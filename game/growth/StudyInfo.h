// Saved: the chain of studies.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct StudyInfo : BaseSaveInfo {
    std::map<int, int> ItemLevels;                       // 1 = learned
    int CurrentID = 0;                                   // -1 = all done
    float StudyTime = 0;                                 // seconds left; -1 = none runs, 0 = waits to be claimed

    void SetLV(int id, int value) { ItemLevels[id] = value; }
    void InitDefault() {
        *this = {};
        CurrentID = 1;
        StudyTime = -1;
    }
};
DESCRIBE(StudyInfo, (BaseSaveInfo), (ItemLevels, CurrentID, StudyTime))
