// Rewards along something that rises: each step has one for free and one for an advert that was watched. Both can be had once.
// The battle pass follows the player's level, the tower's pass the floors he has cleared.
#pragma once

#include "engine/object/Ref.h"
#include "game/core/Events.h"
#include "game/core/ItemDisplayInfo.h"
#include "game/core/ItemRewardInfo.h"

#include <functional>
#include <vector>

class WorldModel;

class RewardTrack : public Object {
public:
    struct Step {
        int LV = 0;
        ItemRewardInfo Normal, Advertisement;
    };

    const std::vector<Step>& Rewards() const { return steps; }               // the lowest first
    int CurrentLevel() const { return kind.current(); }
    int MaxLevel() const { return steps.back().LV; }
    int GetFocusLevel() const;                           // where a list should be scrolled to

    bool IsUnlocked(int level) const { return CurrentLevel() >= level; }
    bool IsNormalClaimed(int level) const { return Has(normal, level); }
    bool IsAdvertisementClaimed(int level) const { return Has(adverts, level); }
    bool CanClaimNormal(int level) const { return CanClaim(normal, level); }
    bool CanClaimAdvertisement(int level) const { return CanClaim(adverts, level); }

    // Each saves, or returns false and changes nothing.
    bool TryClaimNormal(int level, ItemDisplayInfo& reward) { return TryClaim(normal, &Step::Normal, level, reward); }
    bool TryClaimAdvertisement(int level, ItemDisplayInfo& reward) { return TryClaim(adverts, &Step::Advertisement, level, reward); }

    void RefreshProgress();                              // CurrentLevel has changed
    Events Changed() const { return kind.changed; }

protected:
    struct Kind {
        std::string name, step, table;                   // for messages
        const char* redPoint;
        Events changed;                                  // with the level that was claimed, or nothing
        std::function<int()> current;
    };

    // Raises InvalidOperation when a row is broken.
    template <class Row>
    RewardTrack(Kind kind, const std::vector<Row>& rows, std::vector<int>& normal, std::vector<int>& adverts, WorldModel& world)
        : kind(std::move(kind)), normal(normal), adverts(adverts), world(world) {
        for (const Row& row : rows) {
            const ItemRewardInfo free{row.NormalRewardType, row.NormalCustomValue, row.NormalRewardNum};
            steps.push_back({row.LV, free, {row.ADRewardType, row.ADCustomValue, row.ADRewardNum}});
        }
        Init();
    }

private:
    using Claimed = std::vector<int>;
    static bool Has(const Claimed& claimed, int level);
    void Init();
    const Step* Find(int level) const;
    bool CanClaim(const Claimed& claimed, int level) const;
    bool CanClaimAny(const Step& step) const { return CanClaimNormal(step.LV) || CanClaimAdvertisement(step.LV); }
    bool TryClaim(Claimed& claimed, ItemRewardInfo Step::*rewardOf, int level, ItemDisplayInfo& reward);
    void RefreshRedPoint() const;

    const Kind kind;
    std::vector<Step> steps;
    Claimed& normal;
    Claimed& adverts;
    WorldModel& world;
};
