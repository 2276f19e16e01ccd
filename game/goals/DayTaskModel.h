// The daily tasks: each pays points when it is done, and the points of a day open chests. Everything begins anew each morning.
// They open for good once the tower's building has been shown.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/core/ItemDisplayInfo.h"

#include <vector>

class WorldModel;
struct DayTaskData;
struct DayTaskModelInfo;
struct DayTaskRewardData;
struct GameConfigurations;

class DayTaskModel : public Object {
public:
    void Init(DayTaskModelInfo& info, WorldModel& world);
    static void CheckTables(const GameConfigurations& tables);               // raises InvalidOperation when one is broken

    void Unlock();                                       // saves
    bool IsUnlocked() const;

    // ---- tasks, in the order of their table
    const std::vector<DayTaskData>& Items() const;
    int GetTaskProgress(int id) const;
    bool IsFinish(const DayTaskData& task) const;
    bool IsTaskClaimed(int id) const;
    bool TryClaimTaskPoints(int id);                     // saves
    static std::string GetInfoTxt(const DayTaskData& task);
    std::string GetPercentage(const DayTaskData& task) const;                // "3 / 5"
    float GetProgress(const DayTaskData& task) const;    // 0 to 1

    // ---- points and their chests, the cheapest first
    const std::vector<const DayTaskRewardData*>& Rewards() const { return rewards; }
    int Points() const;
    int MaxPoints() const;
    bool IsRewardClaimed(int id) const;
    bool CanClaimReward(int id) const;
    ItemDisplayInfo GetRewardDisplay(int id) const;
    bool TryClaimReward(int id, ItemDisplayInfo& reward);                    // saves

private:
    const DayTaskRewardData* Chest(int id) const;
    void LoadRewards();
    void OnFrame();
    void OnOfflineBack() { EnsureCurrentDay(); }
    template <int TaskType> void Count() { AddProgress(TaskType); }
    void AddProgress(int taskType);
    void EnsureCurrentDay();                             // another date begins a new day, and saves
    void FinishLogin();
    void Refresh();

    DayTaskModelInfo* info = nullptr;
    WorldModel* world = nullptr;
    std::vector<const DayTaskRewardData*> rewards;
    bool isClaiming = false;                             // the day doesn't change under a chest
    double nextDateCheck = 0;
};
