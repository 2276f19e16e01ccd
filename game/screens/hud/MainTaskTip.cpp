#include "game/screens/hud/MainTaskTip.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/RedPointNames.h"
#include "game/goals/BaseTask.h"
#include "game/goals/TaskModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/RedPoint.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(MainTaskTip)

Button& MainTaskTip::TaskFinishBtn() const { return GetNode().Get("TaskFinish").Need<Button>(); }

void MainTaskTip::Init(std::shared_ptr<BaseTask> shown) {
    task = std::move(shown);
    const Node& node = GetNode();
    node.Get("TaskFinish/RedPoint").Need<RedPoint>().InitRedPoint(RedPointNames::Task(task->ID()));
    node.Get("TaskClick").Need<Button>().onClick.Add(Bind<&MainTaskTip::TaskClickBtnCB>(this));
    TaskFinishBtn().onClick.Add(Bind<&MainTaskTip::TaskFinishBtnCB>(this));
    EvtDispatcher::AddListener(Events::OnRefreshTaskUI, Bind<&MainTaskTip::OnRefreshTaskUI>(this));
    node.Get("TaskClick/TaskInfo").Need<Label>().SetText(task->GetInfoTxt());
    node.Get("TaskClick/Select").SetActive(task->IsSelect());
    node.Get("TaskFinish/TaskReward").SetActive(false);
    RefreshTask();
}

void MainTaskTip::OnDestroy() { EvtDispatcher::RemoveListener(Events::OnRefreshTaskUI, Bind<&MainTaskTip::OnRefreshTaskUI>(this)); }

void MainTaskTip::OnRefreshTaskUI(const EvtArgs& args) { if (args.Get<int>(0) == task->ID()) RefreshTask(); }

void MainTaskTip::RefreshTask() {
    const Node& node = GetNode();
    const bool isFinished = task->IsFinish();
    node.Get("TaskClick").SetActive(!isFinished);
    node.Get("TaskFinish").SetActive(isFinished);
    node.Get("TaskClick/TaskScale").Need<Label>().SetText(task->GetPercentage());
    node.Get("TaskClick/Progress/ProgressValue").Need<Image>().SetFillAmount(task->GetProgress());
}

// The camera shows where it is done.
void MainTaskTip::TaskClickBtnCB() {
    FreeControl* const scene = FreeControl::Inst();
    if (scene && task->IsSelect())
        scene->TryStartSceneFocus(&scene->GetTaskFocusTarget(task->Data()), MainPanelHideType::Middle, 2, {}, {}, {}, 1);
}

void MainTaskTip::TaskFinishBtnCB() {
    const std::shared_ptr<BaseTask> finished = task;
    if (!DataContral::Task().GetReward(TaskFinishBtn().GetNode().Position(), finished)) return;
    GetNode().SetParent(nullptr);
    ::Destroy(GetNode());
    UIRoot::MainPanel->RefreshTaskNum();
    AudioControl::ShowSFX("回城换钱时");
}
