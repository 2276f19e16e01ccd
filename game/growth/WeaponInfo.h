// Saved: the weapons, their seats and the forge.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

struct WeaponItemInfo : BaseSaveInfo {
    int ID = 0;                                          // of this one weapon; never given twice
    int DataID = 0;                                      // its row in WeaponItemData
    int Rank = 0;
    int Lv = 0;                                          // from 0
    float RandomK = 0;                                   // rolled once, when it was made
    std::vector<int> AffixAttributeList;
    std::vector<float> AffixValueList;

    void InitDefault() {
        Rank = Lv = 0;
        RandomK = 0;
        AffixAttributeList.clear();
        AffixValueList.clear();
    }
    void InitID(int id, int dataID) {
        ID = id;
        DataID = dataID;
    }
};
DESCRIBE(WeaponItemInfo, (BaseSaveInfo), (ID, DataID, Rank, Lv, RandomK, AffixAttributeList, AffixValueList))

struct WeaponForgeInfo : BaseSaveInfo {
    int Rank = 0;                                        // from 0
    int ForgeExp = 0;                                    // forged at this rank
    int AdvertisementUsedCount = 0;

    void InitDefault() { *this = {}; }
};
DESCRIBE(WeaponForgeInfo, (BaseSaveInfo), (Rank, ForgeExp, AdvertisementUsedCount))

struct WeaponInfo : BaseSaveInfo {
    int GainTime = 0, SleepTime = 0;
    std::vector<int> CurrentWeaponList;                  // the weapon in each seat, -1 = none
    std::map<int, std::shared_ptr<WeaponItemInfo>> ItemDictionary;           // shared with the models of the weapons
    int UnlockFightIndex = 0;                            // number of open seats
    bool HasNewWeaponSlotTip = false;
    int WeaponCreatNum = 0;                              // the newest weapon's ID
    WeaponForgeInfo ForgeInfo;

    void InitDefault();
};
DESCRIBE(WeaponInfo, (BaseSaveInfo), (GainTime, SleepTime, CurrentWeaponList, ItemDictionary, UnlockFightIndex, HasNewWeaponSlotTip,
    WeaponCreatNum, ForgeInfo))
