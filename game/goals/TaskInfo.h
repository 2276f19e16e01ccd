// Saved: the tasks.
#pragma once

#include "game/core/save/BaseSaveInfo.h"

// Holds the saved state of the tasks: one record for each task under way, the place of each group
// in its chain, and the main line's claimed ids. Records are shared pointers, so progress made by
// a running task shows up in what is saved.
struct TaskProgress {
    int ID = 0;
    int progress = 0;
    int targetValue = -1;
    bool isFinish = false, gotReward = false, gotADReward = false;

    int GetProgress() const { return progress; }
    void SetProgress(int num) { progress = num; }
    void SetFinish() { isFinish = true; }
    bool IsFinish() const { return isFinish; }
    void SetGotReward() { gotReward = true; }
    bool HasGotReward() const { return gotReward; }
    bool HasGotADReward() const { return gotADReward; }
};
DESCRIBE(TaskProgress, (), (ID, progress, targetValue, isFinish, gotReward, gotADReward))

struct TaskInfo : BaseSaveInfo {
    std::vector<std::shared_ptr<TaskProgress>> currentTasks;                 // of the main line; shared with the running tasks
    std::map<int, std::shared_ptr<TaskProgress>> GroupTasks;                 // of each follower, none between two tasks
    std::map<int, int> GroupTaskIndexs;                  // place in the chain
    std::vector<int> ClaimedMainTaskIds;
    bool IsTaskAllFinish = false;

    void InitDefault() { *this = {}; }
    // Drops the record instead of setting gotReward, and does nothing for an unknown id. The list
    // must hold no null here, as each record's ID is read.
    void SetMainTaskGotReward(int id) {
        const auto found = std::ranges::find(currentTasks, id, [](const auto& task) { return task->ID; });
        if (found != currentTasks.end()) currentTasks.erase(found);
    }
};
DESCRIBE(TaskInfo, (BaseSaveInfo), (currentTasks, GroupTasks, GroupTaskIndexs, ClaimedMainTaskIds, IsTaskAllFinish))
