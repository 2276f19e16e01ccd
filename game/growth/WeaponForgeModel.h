// The forge: weapon stones become scrolls and weapons. A rank is full after a number of forges, and the next one has to be paid.
#pragma once

#include "engine/object/Callback.h"
#include "game/core/ItemDisplayInfo.h"
#include "game/growth/CurrencyCost.h"

#include <array>

class WeaponModel;
struct WeaponForgeData;
struct WeaponForgeInfo;

class WeaponForgeModel : public Object {
public:
    static constexpr std::array ProbabilityItemNames{"强化卷轴", "白", "绿", "蓝", "紫"};
    using Probabilities = std::array<float, ProbabilityItemNames.size()>;

    WeaponForgeModel(WeaponForgeInfo& info, WeaponModel& weapon);
    void LaterInit();

    Listeners<> StateChanged{"WeaponForge.StateChanged"};

    // ---- rank, from 0; shown from 1
    int MaxRank() const;
    int Rank() const;
    int ShowRank() const { return Rank() + 1; }
    bool IsMaxRank() const { return Rank() >= MaxRank() - 1; }
    int ForgeExp() const;                                // forged at this rank
    int MaxForgeExp() const;
    float Progress() const;
    int ForgeConsume() const;                            // stones for one
    const WeaponForgeData* GetData(int rank) const;      // or none
    const WeaponForgeData* CurrentData() const { return GetData(Rank()); }
    const WeaponForgeData* NextData() const { return GetData(std::max(std::min(Rank() + 1, MaxRank() - 1), 0)); }
    static Probabilities GetProbabilityValues(const WeaponForgeData* row);
    Probabilities CurrentProbabilityValues() const { return GetProbabilityValues(CurrentData()); }
    Probabilities NextProbabilityValues() const { return GetProbabilityValues(NextData()); }
    std::vector<int> UpgradeConsumeTypes() const { return UpgradeCost().Types; }
    std::vector<float> UpgradeConsumeNums() const { return UpgradeCost().Nums; }
    bool CanPayUpgrade() const { return UpgradeCost().CanPay(); }
    bool CanUpgrade() const;
    void Upgrade();                                      // pays; nothing unless it can

    // ---- forging. False changes nothing; true is paid and saved.
    bool CanCompleteForge() const;                       // the rank isn't full
    bool CanForge() const;
    bool TryForge(ItemDisplayInfo& reward) { return TryCompleteForge(false, reward); }
    int GetForgeBatchCount() const;
    bool TryForgeBatch(std::vector<ItemDisplayInfo>& rewards);

    // ---- for an advert, a few times an hour, when there aren't enough stones
    int AdvertisementRemainingCount() const;
    bool CanForgeAdvertisement() const;
    bool TryForgeAfterAdvertisement(ItemDisplayInfo& reward) { return TryCompleteForge(true, reward); }
    void ResetAdvertisementQuota();

private:
    CurrencyCost UpgradeCost() const;
    void ClampInfo();
    bool TryCompleteForge(bool afterAdvertisement, ItemDisplayInfo& reward);
    bool TryAddForgeReward(int completed, ItemDisplayInfo& reward);
    bool TryAddWeaponUpgradeTicket(ItemDisplayInfo& reward);
    bool TryAddRandomWeapon(WeaponGradeType grade, ItemDisplayInfo& reward);

    WeaponForgeInfo& info;
    WeaponModel& weapon;
};
