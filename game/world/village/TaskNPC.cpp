/*
 * Offers the requests of one task group in the order of the table. ChackState reads the task model
 * and decides whether he is there and whether his arrow shows; it runs at Init and whenever his
 * group changes. A touch leads to TriggerTask, which opens the request.
 */
#include "game/world/village/TaskNPC.h"

#include "engine/animation/Animation.h"
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/BaseTask.h"
#include "game/goals/TaskModel.h"
#include "game/screens/goals/NPCTaskPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(TaskNPC)

void TaskNPC::OnMade() { ArrowTra = GetNode().Get("Arrow"); }

void TaskNPC::Init() {
    ChackState();
    EvtDispatcher::AddListener(Events::OnGroupTaskChange, Bind<&TaskNPC::OnGroupTaskChange>(this));
}

void TaskNPC::ChackState() {
    TaskModel& model = DataContral::Task();
    const auto running = model.GroupTasks().find(TaskGroupID);
    const bool isFinished = model.IsGroupAllFinish(TaskGroupID);
    // A finished group hides him, a running task leaves him without an arrow, and otherwise the
    // arrow invites.
    CurrentTask = isFinished || running == model.GroupTasks().end() ? nullptr : running->second;
    EngineExtension::SetActiveBetter(&GetNode(), !isFinished);
    EngineExtension::SetActiveBetter(ArrowTra, !isFinished && !CurrentTask);
}

void TaskNPC::OnGroupTaskChange(const EvtArgs& args) { if (args.Get<int>(0) == TaskGroupID) ChackState(); }

// He is touched anew whenever a screen closes.
bool TaskNPC::OnTouched(MainPlayer& player) {
    if (!asked) {
        asked = player;
        TriggerTask();
    }
    return true;
}

void TaskNPC::OnFrame() {
    constexpr float earshot = 3;
    // Forgetting the hero beyond this distance is what lets him be asked again.
    if (asked && Distance(asked->Pos(), GetNode().Position()) > earshot) asked = nullptr;
}

void TaskNPC::TriggerTask() {
    if (CurrentTask) return;
    int place = DataContral::Task().GetGroupIndex(TaskGroupID);
    for (const TaskData& row : DataContral::ExcleData().m_TaskData) {
        // The place counts down on rows of this group only: at index 2 two of them are passed over
        // and the third is offered.
        if (row.TaskGroup != TaskGroupID || place-- > 0) continue;
        if (auto* const body = GetNode().GetInChildren<ParameterAnimator>()) body->SetTrigger("Ask");
        AudioControl::ShowTalk();
        UIRoot::Add<NPCTaskPanel>().Init(row);
        return EvtDispatcher::Trigger(Events::OnArriveTaskNPC);
    }
}
