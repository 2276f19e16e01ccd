/*
 * Checks the configured steps of a reward track, answers which rewards can be claimed, and pays
 * them out. A claim goes from the check through a RewardBundle into a save batch, which grants the
 * items, records the level and then updates the red point and listeners. The claimed lists are
 * references handed in by the owner, so they must outlive the track.
 */
#include "game/goals/RewardTrack.h"

#include "engine/base/Errors.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/RedPointTree.h"
#include "game/growth/RewardBundle.h"

#include <set>

void RewardTrack::Init() {
    if (steps.empty()) throw InvalidOperation(fmt::format("{0}初始化失败：{1} 不能为空。", kind.name, kind.table));
    std::set<int> levels;
    for (size_t i = 0; i < steps.size(); i++) {
        const Step& step = steps[i];
        if (step.LV <= 0 || !levels.insert(step.LV).second)
            throw InvalidOperation(fmt::format("{0}初始化失败：存在空行、非法{1}或重复{1}，索引:{2}", kind.name, kind.step, i));
        for (const auto& [track, reward] : {std::pair("普通", step.Normal), std::pair("广告", step.Advertisement)})
            if (const std::string problem = RewardBundle::Problem(reward, DataContral::ExcleData()); !problem.empty())
                throw InvalidOperation(fmt::format("{0}初始化失败：{1} {2} 的{3}奖励配置无效。{4}", kind.name, kind.step, step.LV, track, problem));
    }
    // GetFocusLevel and MaxLevel rely on this order. The red point after it already calls
    // kind.current, which must therefore work during construction.
    std::ranges::sort(steps, {}, &Step::LV);
    RefreshRedPoint();
}

bool RewardTrack::Has(const Claimed& claimed, int level) { return std::ranges::count(claimed, level) > 0; }

const RewardTrack::Step* RewardTrack::Find(int level) const {
    const auto found = std::ranges::find(steps, level, &Step::LV);
    return found == steps.end() ? nullptr : &*found;
}

bool RewardTrack::CanClaim(const Claimed& claimed, int level) const { return Find(level) && IsUnlocked(level) && !Has(claimed, level); }

// The lowest step with something to claim wins; otherwise the highest one reached, or the first
// when none is. At level 5 with steps 2, 4 and 6 and nothing left to claim, that is 4.
int RewardTrack::GetFocusLevel() const {
    int reached = steps.front().LV;
    for (const Step& step : steps) {
        if (CanClaimAny(step)) return step.LV;
        if (IsUnlocked(step.LV)) reached = step.LV;
    }
    return reached;
}

bool RewardTrack::TryClaim(Claimed& claimed, ItemRewardInfo Step::*rewardOf, int level, ItemDisplayInfo& reward) {
    reward = {};
    if (!CanClaim(claimed, level)) return false;
    const ItemRewardInfo& offer = Find(level)->*rewardOf;
    RewardBundle bundle;
    return bundle.Add(offer) && DataContral::CommitSaveBatch([&] {
        if (!bundle.TryGrant(world)) return false;
        // Recorded before the red point is refreshed, which would otherwise still count this
        // reward as claimable.
        claimed.push_back(level);
        reward = RewardBundle::Display(offer);
        RefreshRedPoint();
        EvtDispatcher::Trigger(kind.changed, level);
        return true;
    });
}

void RewardTrack::RefreshRedPoint() const {
    RedPointTree::Inst().SetRedPointCnt(kind.redPoint, std::ranges::any_of(steps, [this](const Step& step) { return CanClaimAny(step); }));
}

void RewardTrack::RefreshProgress() {
    RefreshRedPoint();
    EvtDispatcher::Trigger(kind.changed);
}
