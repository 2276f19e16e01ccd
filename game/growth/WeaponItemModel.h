// One weapon: its power, its levels and what they cost, and what it adds to the attributes.
//
//     if (!weapon.CanUp()) return;
//     weapon.PayConsume();
//     weapon.AddLV();
#pragma once

#include "engine/object/Ref.h"
#include "game/core/KnockbackData.h"
#include "game/growth/CurrencyCost.h"
#include "game/growth/WeaponInfo.h"

class Template;
struct WeaponAffixPoolData;
struct WeaponEffectData;
struct WeaponGradeData;
struct WeaponItemData;
struct WeaponTypeData;

class WeaponItemModel : public Object {
public:
    void Init(std::shared_ptr<WeaponItemInfo> info);     // raises InvalidOperation when a table or the record is broken
    // One to look at, that belongs to nobody.
    static std::shared_ptr<WeaponItemModel> Preview(const WeaponItemData& data, int internalLevel);

    // ---- what it is
    const WeaponItemInfo& Info() const { return *info; }
    const std::shared_ptr<WeaponItemInfo>& SharedInfo() const { return info; }
    const WeaponItemData& Data() const { return *data; }
    int ID() const { return info->ID; }
    int DataID() const { return info->DataID; }
    const std::string& Name() const;
    const std::string& ModelName() const;
    std::shared_ptr<const Template> ModelTra() const;    // to be shown by itself
    const std::string& Icon() const { return ModelName(); }                  // a picture
    WeaponGradeType GradeType() const;
    WeaponGradeType Grade() const { return GradeType(); }
    BaseWeaponType WeaponType() const;
    const std::string& SkillId() const;

    // ---- how it strikes
    float AttRange() const;
    float AttAnimationTime() const;
    float AttWaitTime() const;
    float BasicAttackCycle() const { return AttAnimationTime() + AttWaitTime(); }
    float DamageMultiplier() const;
    int MaxComboNum() const;
    KnockbackData NormalAttackKnockback() const;
    float GetMainHandNormalAttackMultiplier(int comboIndex) const;           // the last blow of a combo is the hardest

    // ---- level, from 0; shown from 1
    int LV() const { return info->Lv; }
    void SetLV(int level);                               // unchecked
    int DisplayLevel() const { return info->Lv + 1; }
    int MaxLv() const { return MaxDisplayLevel() - 1; }
    int MaxDisplayLevel() const;
    int RemainLvNum() const { return MaxLv() - info->Lv; }
    int Rank() const { return info->Rank; }
    int LocalLV() const { return info->Lv; }             // there is one stretch of levels only
    int LocalMaxLV() const { return MaxLv(); }
    bool IsEnd() const { return IsMax(); }
    bool IsFull() const { return IsMax(); }
    bool IsMax() const { return info->Lv >= MaxLv(); }
    float Progress() const { return MaxLv() <= 0 ? 1 : float(info->Lv) / float(MaxLv()); }

    float Value() const { return CalculateDps(info->Lv); }                   // its power, a second
    float NextValue() const { return CalculateDps(std::min(MaxLv(), info->Lv + 1)); }
    float CalculateDps(int internalLevel) const;

    const std::vector<int>& ConsumeTypes() const { return nextCost.Types; }  // of the next level; empty at the last
    const std::vector<float>& ConsumeNums() const { return nextCost.Nums; }
    float Consume() const { return nextCost.Nums.empty() ? 0 : nextCost.Nums[0]; }
    bool CanUp() const { return !IsMax() && nextCost.CanPay(); }
    void PayConsume() const { nextCost.Pay(); }
    void AddLV();                                        // neither checks nor pays
    CurrencyCost GetResetRefunds() const;                // all that its level has cost
    CurrencyCost ResetLevelAndRefund(bool triggerValueChange);

    // ---- attributes
    const std::vector<const WeaponEffectData*>& Effects() const { return effects; }          // each counts from its TargetLV on
    int AffixCount() const { return int(std::min(info->AffixAttributeList.size(), info->AffixValueList.size())); }
    int GetAffixAttribute(int index) const { return info->AffixAttributeList.at(size_t(index)); }
    float GetAffixValue(int index) const { return info->AffixValueList.at(size_t(index)); }
    const WeaponAffixPoolData* GetAffixPoolData(int index) const;            // its range; none when it is no longer rolled
    float GetAttributeValue(int type) const;

    // ---- its seat, -1 = none. Only the list of weapons moves it.
    int SeatIndex() const { return seatIndex; }
    void EnterSeat(int index) { seatIndex = index; }
    void ExitSeat() { seatIndex = -1; }

    bool IsNew = false;                                  // for the screens

private:
    CurrencyCost CostOf(int internalLevel) const;
    std::shared_ptr<WeaponItemInfo> info;
    const WeaponItemData* data = nullptr;
    const WeaponTypeData* typeData = nullptr;
    const WeaponGradeData* gradeData = nullptr;
    std::vector<const WeaponEffectData*> effects;
    CurrencyCost nextCost;
    int seatIndex = -1;
};
