/*
 * Answers from the TaskInfo it is given whether a main task was claimed or has started, keeping no
 * copy of the lists.
 */
#include "game/guidance/TaskModel.h"

#include "game/guidance/TaskInfo.h"

TaskModel::TaskModel(TaskInfo& info) : info(info) {}
void TaskModel::InitializeRedPoints() {}

bool TaskModel::HasMainTaskReward(int id) const { return std::ranges::count(info.ClaimedMainTaskIds, id) > 0; }

bool TaskModel::HasMainTaskStarted(int id) const {
    return HasMainTaskReward(id) || std::ranges::any_of(info.currentTasks, [&](const auto& task) { return task->ID == id; });
}
