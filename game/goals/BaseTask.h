// One task: its text, and how far it has come. Once started it counts by itself until it is finished.
#pragma once

#include "game/core/EvtDispatcher.h"

#include <memory>
#include <string>

struct TaskData;
struct TaskKind;
struct TaskProgress;
struct TaskTypeData;

class BaseTask : public Object {
public:
    BaseTask(const TaskData& data, const TaskTypeData& type, const TaskKind& kind);
    void Start(std::shared_ptr<TaskProgress> progress);
    void Stop();                                         // hears nothing more

    int ID() const;
    int GroupID() const;                                 // 1 is the main line, any other a follower's chain
    int TaskTypeID() const;
    bool IsSelect() const;                               // a tap shows where it is done
    const TaskData& Data() const { return data; }
    const std::shared_ptr<TaskProgress>& Progress() const { return progress; }

    std::string GetInfoTxt() const;
    std::string GetTargetName() const;
    std::string GetPercentage() const;                   // "3 / 5"
    float GetProgress() const;                           // 0 to 1
    int GetCurrentValue() const;
    int GetTargetValue() const;
    bool IsFinish() const { return GetCurrentValue() >= GetTargetValue(); }

    void RefreshEnemyArrow() const;                      // points at the foe that is to be beaten

private:
    void OnValueChange(const EvtArgs& args);
    void AddProgress(int increment);
    void OnFinish();

    const TaskData& data;
    const TaskTypeData& type;
    const TaskKind& kind;
    std::shared_ptr<TaskProgress> progress;              // none before it is started
};
