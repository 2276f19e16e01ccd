// The main line and the followers' tasks.
#pragma once

#include "engine/object/Ref.h"

struct TaskInfo;

class TaskModel : public Object {
public:
    explicit TaskModel(TaskInfo& info);
    void InitializeRedPoints();

    bool HasMainTaskReward(int id) const;                // its reward was claimed
    bool HasMainTaskStarted(int id) const;               // it runs, or its reward was claimed

private:
    TaskInfo& info;
};
