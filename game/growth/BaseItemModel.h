// One upgrade: a line of the upgrade screen that raises one attribute by levels.
//
//     if (!item.CanUp()) return;
//     item.PayConsume();
//     item.AddLV();
#pragma once

#include "engine/object/Ref.h"
#include "game/growth/CurrencyCost.h"

#include <string>

class EvolveModel;
struct BaseItemInfo;
struct BaseUpgradeData;
struct UpgradeItemData;

class BaseItemModel : public Object {
public:
    BaseItemModel(const EvolveModel& evolve, const UpgradeItemData& data, BaseItemInfo& info);

    // ---- what it is
    int ID() const;
    const UpgradeItemData& Data() const { return data; }
    int AttributeID() const;
    const std::string& Name() const;
    const std::string& InfoText() const;
    const std::string& Icon() const;                     // a picture
    bool CanADUP() const;                                // a level may be had for an advert
    bool IsAdvancedItem() const;

    // ---- level, over all ranks. A rank sets how far it may go.
    int LV() const;
    int Rank() const;
    int MaxLv() const;
    int LocalLV() const;                                 // within the rank
    int LocalMaxLV() const;
    float Progress() const;
    bool IsMax() const { return MaxLv() > 0 && LV() >= MaxLv(); }
    bool IsRankLocked() const { return MaxLv() <= 0; }   // not to be had at this rank
    int UnlockRank() const;                              // the rank from which it is
    int MaxRank() const;                                 // number of ranks
    const std::vector<int>& MaxList() const;             // the highest level of each
    bool IsLastRank() const { return Rank() + 1 == MaxRank(); }
    bool IsMaxRank() const;
    bool CanAdvanced() const { return IsMax() && Rank() + 1 < MaxRank(); }

    // ---- the next level
    const std::vector<int>& ConsumeTypes() const { return NextCost().Types; }
    const std::vector<float>& ConsumeNums() const { return NextCost().Nums; }
    int ConsumeType() const { return ConsumeTypes().empty() ? 0 : ConsumeTypes()[0]; }
    float Consume() const { return ConsumeNums().empty() ? 0 : ConsumeNums()[0]; }
    bool CanUp() const;
    void PayConsume() const { NextCost().Pay(); }
    void AddLV();                                        // doesn't pay; stops at the rank's highest
    void Advanced();                                     // to the next rank

    // ---- unlocked once another upgrade has its level
    bool IsUnlocked() const;
    bool IsDefaultUnlock() const;
    bool IsUnlockConditionsValid() const;
    int UnlockConditionItemID() const;
    int UnlockConditionLv() const;
    const BaseItemModel* GetUnlockConditionModel() const;
    std::string LockInfo() const;

    // ---- what it gives. Combined: with what the player's level gives to the same attribute.
    float Value() const { return ValueAt(LV()); }
    float NextValue() const { return ValueAt(std::min(MaxLv(), LV() + 1)); }
    float PlayerLevelBaseValue() const;
    std::string GetValueText(float value) const;
    std::string ValueText() const { return GetValueText(Value()); }
    std::string NextValueText() const { return GetValueText(NextValue()); }
    std::string CombinedValueText() const { return GetValueText(Value() + PlayerLevelBaseValue()); }
    std::string NextCombinedValueText() const { return GetValueText(NextValue() + PlayerLevelBaseValue()); }

private:
    void BuildLevels();
    void FillBetween(const BaseUpgradeData& left, const BaseUpgradeData& right);
    int MaxLvBefore() const;                             // of the rank before
    float ValueAt(int level) const;
    const CurrencyCost& NextCost() const;

    const EvolveModel& evolve;
    const UpgradeItemData& data;
    BaseItemInfo& info;
    std::vector<float> values;                           // by level
    std::vector<CurrencyCost> costs;                     // of the way to the next level
};
