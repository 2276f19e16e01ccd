// One character: cards unlock it and raise its stars, the stars say how far its level may go.
#pragma once

#include "engine/object/Ref.h"
#include "game/core/tables/GrowthRows.h"
#include "game/growth/SkinInfo.h"

class SkinModel;

class SkinItemModel : public Object {
public:
    // Raises InvalidOperation when its rows are broken.
    SkinItemModel(const SkinModel& owner, const SkinItemData& data);

    int ID() const { return data.ID; }
    const SkinItemData& Data() const { return data; }
    std::string Icon() const { return "skin_" + data.Key; }                  // a picture, also that of its cards
    BaseWeaponType WeaponName() const { return data.WeaponSpecialization; }
    const std::vector<SkinValueData>& ValueRows() const { return valueRows; }                // one for each level shown
    const std::vector<const SkinEffectData*>& EffectRows() const { return effectRows; }

    int Level() const { return info->Level; }            // from 0
    int DisplayLevel() const { return info->Level + 1; }
    int Star() const { return info->Star; }              // 0 = locked, to 5
    int CardCount() const { return info->CardCount; }
    int NextStarCards() const { return Star() >= MaxStar ? 0 : data.StarNeedCards[size_t(Star())]; }   // to unlock it, or for the next star
    bool IsUnlocked() const { return info->Star > 0; }
    bool IsEquipped() const;
    int CurrentMaxLevel() const { return data.MaxLvList[size_t(info->Star)]; }               // as shown
    bool CanLevelUp() const { return IsUnlocked() && DisplayLevel() < CurrentMaxLevel(); }
    const SkinValueData& CurrentValueData() const { return valueRows[size_t(info->Level)]; }

    static constexpr int MaxStar = 5;

private:
    friend class SkinModel;
    void BindInfo(SkinItemInfo& saved);

    const SkinModel& owner;
    const SkinItemData& data;
    std::vector<SkinValueData> valueRows;
    std::vector<const SkinEffectData*> effectRows;
    SkinItemInfo* info = nullptr;
};
