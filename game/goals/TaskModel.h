// The tasks: the main line, one after the other, and a chain for each follower. What one is and counts stands in BaseTask.
#pragma once

#include "engine/base/Maths.h"
#include "engine/object/Callback.h"

#include <map>
#include <memory>
#include <set>

class BaseTask;
struct TaskData;
struct TaskInfo;
struct TaskProgress;
struct TaskTypeData;

class TaskModel : public Object {
public:
    explicit TaskModel(TaskInfo& info);                  // raises InvalidOperation when a table is broken
    ~TaskModel() override;
    void InitializeRedPoints();

    // ---- what runs. A screen may keep a task after it has left these.
    const std::vector<std::shared_ptr<BaseTask>>& Tasks() const { return tasks; }            // of the main line: one, or none
    const std::map<int, std::shared_ptr<BaseTask>>& GroupTasks() const { return groupTasks; }   // by follower's group; may be none

    // Pays for a task that runs, saves, and starts the next one. False: it was claimed before.
    bool GetReward(Vec3 position, const std::shared_ptr<BaseTask>& task);
    // The reward is the player's by now; the HUD shows how it flies there from `position`.
    Listeners<const TaskData&, Vec3> RewardPaid{"TaskModel.RewardPaid"};

    // ---- main line
    bool IsTaskAllFinish() const;
    bool HasMainTaskReward(int id) const;                // its reward was claimed
    bool HasMainTaskStarted(int id) const;               // it runs, or its reward was claimed
    bool HasMainTaskFinished(int id) const;              // its reward can be or was claimed
    bool HasTaskFinish() const;                          // a reward waits

    // ---- followers
    void CreatGroupTask(int groupID);                    // starts the next one unless one runs; doesn't save
    int GetGroupIndex(int groupID);                      // place of the running or next task in the chain
    bool IsGroupAllFinish(int groupID);

    std::shared_ptr<BaseTask> CreateNewTaskById(int id) const;               // not started: for its text
    const TaskData* GetDataById(int id) const;
    const TaskTypeData* GetTaskTypeDataById(int id) const;
    void RefreshEnemyArrowState() const;

private:
    using Rows = std::vector<const TaskData*>;
    Rows RowsOf(int groupID) const;                      // by id
    const TaskData* MainTaskAfter(int id) const;

    void ResumeMainLine();
    void ResumeGroup(int groupID, std::shared_ptr<TaskProgress>& record);
    void AddMainTask(int id);
    void StartTask(const std::shared_ptr<TaskProgress>& record);
    void Pay(const TaskData& row, Vec3 position);
    void FinishMainTask(const BaseTask& task);
    void FinishGroupTask(int groupID);
    void RefreshRedPoints();

    TaskInfo& info;
    std::vector<std::shared_ptr<BaseTask>> tasks;
    std::map<int, std::shared_ptr<BaseTask>> groupTasks;
    std::set<int> redPointTaskIDs;
};
