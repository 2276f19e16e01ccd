// The upgrades, and evolution: when all advanced ones are as high as the rank allows, the player pays and rises to the next.
#pragma once

#include "engine/object/Ref.h"
#include "game/growth/CurrencyCost.h"

#include <array>
#include <memory>

class BaseItemModel;
struct AdvancedData;
struct EvolveInfo;

struct AdvancedReward {
    int AttributeID = 0;
    float Value = 0;
    bool operator==(const AdvancedReward&) const = default;
};

class EvolveModel : public Object {
public:
    using Items = std::vector<std::unique_ptr<BaseItemModel>>;
    static constexpr std::array AdvancedStageNames{"闭脉", "开脉", "熟练", "化明", "玄冥"};

    explicit EvolveModel(EvolveInfo& info);
    ~EvolveModel() override;
    void LaterInit();

    const Items& ItemModels() const { return basic; }    // by id
    const Items& AdvancedItemModels() const { return advanced; }
    BaseItemModel* GetItemModel(int id) const;           // of both kinds; or none
    bool HasUpMainItem() const;                          // one can be raised now
    bool HasUpAdvancedItem() const;

    // ---- evolution. The last rank is final.
    int Rank() const;
    int MaxRank() const;                                 // number of ranks
    bool IsMaxRank() const { return Rank() >= MaxRank() - 1; }
    static const char* GetAdvancedStageName(int rank) {
        return AdvancedStageNames[size_t(std::clamp(rank, 0, int(AdvancedStageNames.size()) - 1))];
    }
    float EvolutionProgress() const;
    const AdvancedData* CurrentAdvancedData() const;
    std::vector<int> AdvancedConsumeTypes() const { return Cost().Types; }
    std::vector<float> AdvancedConsumeNums() const { return Cost().Nums; }
    bool CanAdvanced() const;
    bool CanPayAdvanced() const { return Cost().CanPay(); }
    void Evolve();                                       // pays; nothing unless it can

    std::vector<AdvancedReward> AdvancedRewards() const;                     // for leaving this rank
    std::vector<AdvancedReward> CumulativeAdvancedRewards() const;           // of all ranks left behind
    const std::vector<AdvancedReward>& LastEvolutionRewards() const { return lastRewards; }  // in this run

    void RefreshRedPoint();

private:
    CurrencyCost Cost() const;
    EvolveInfo& info;
    Items basic, advanced;
    std::vector<AdvancedReward> lastRewards;
};
