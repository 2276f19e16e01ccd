// The player's level. Experience is gathered at once; each level waits until its rise has been shown.
#pragma once

#include "engine/object/Ref.h"

#include <string>
#include <vector>

struct ExpItemInfo;
struct LVRewardData;

class ExpItemModel : public Object {
public:
    void Init(ExpItemInfo& info);

    int Rank() const;                                    // from 0; the level shown is one more
    int64_t LV() const;                                  // all experience ever gathered, not the level
    int64_t MaxLv() const { return Threshold(Rank()); }  // how much of it completes this level
    void AddExp(int64_t amount);
    bool CanAdvanced() const;
    void Advanced();                                     // ask CanAdvanced first
    bool IsMax() const { return LV() >= MaxLv(); }       // the level is complete
    bool NeedAdvanced() const { return MaxLv() != thresholds.back(); }       // it isn't the last one

    // The last level whose gifts were paid: a game that was closed before that still owes them.
    static constexpr const char* RewardedLevel = "LevelRewardShown";
    void PayRewards(const std::vector<LVRewardData>& rewards, int times);    // of one level

    int64_t Index() const { return LV() - Threshold(Rank() - 1); }           // gathered within this level
    float Progress() const;
    std::string ScaleStr() const;                        // "150/200"

private:
    int64_t Threshold(int rank) const { return rank < 0 ? 0 : thresholds[size_t(rank)]; }
    ExpItemInfo* info = nullptr;
    std::vector<int64_t> thresholds;                     // by rank
};
