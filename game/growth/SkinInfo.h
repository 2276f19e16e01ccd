// Saved: the characters.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

// Holds the progress of the characters by ID, and which one is worn. A new save has no records
// yet; SkinModel adds one for each table row when it is built.
struct SkinItemInfo {
    int Level = 0;                                       // from 0
    int Star = 0;                                        // 0 = locked
    int CardCount = 0;

    void InitDefault(bool isDefaultSkin) { *this = {0, isDefaultSkin ? 1 : 0, 0}; }
};
DESCRIBE(SkinItemInfo, (), (Level, Star, CardCount))

struct SkinInfo : BaseSaveInfo {
    int CurrentSkinID = 0;
    std::map<int, SkinItemInfo> ItemDictionary;

    void InitDefault() {
        *this = {};
        // Must stay equal to SkinModel::DefaultSkinID, which repeats the number.
        CurrentSkinID = 1001;
    }
};
DESCRIBE(SkinInfo, (BaseSaveInfo), (CurrentSkinID, ItemDictionary))
