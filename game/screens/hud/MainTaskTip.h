// A running task in the HUD. When it is done it becomes the button that takes its reward.
#pragma once

#include "engine/object/Component.h"
#include "game/core/EvtDispatcher.h"

class BaseTask;
class Button;

class MainTaskTip : public Component {
    COMPONENT(MainTaskTip, Component)
public:
    void Init(std::shared_ptr<BaseTask> task);
    const std::shared_ptr<BaseTask>& Task() const { return task; }
    Button& TaskFinishBtn() const;
    void OnDestroy() override;

private:
    void RefreshTask();
    void OnRefreshTaskUI(const EvtArgs& args);
    void TaskClickBtnCB();
    void TaskFinishBtnCB();
    std::shared_ptr<BaseTask> task;
};
