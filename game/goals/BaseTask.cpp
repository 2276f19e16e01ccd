/*
 * Follows one task from Start to its end. It listens to the event of its kind, lets the kind judge
 * what an event is worth, and calls OnFinish once the value reaches the target. The value comes
 * either from the kind's own current function or from the saved progress that AddProgress raises.
 * The data, type and kind are held by reference and must outlive the task.
 */
#include "game/goals/BaseTask.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "game/core/tables/WorldRows.h"
#include "game/goals/TaskInfo.h"
#include "game/goals/TaskKinds.h"
#include "game/world/FreeControl.h"

#include <climits>

static void Replace(std::string& text, std::string_view what, const std::string& with) {
    // Goes on behind the inserted text, so a replacement that contains the searched text can't
    // loop forever.
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size()) text.replace(at, what.size(), with);
}

BaseTask::BaseTask(const TaskData& data, const TaskTypeData& type, const TaskKind& kind) : data(data), type(type), kind(kind) {}

int BaseTask::ID() const { return data.Id; }
int BaseTask::GroupID() const { return data.TaskGroup; }
int BaseTask::TaskTypeID() const { return type.Id; }
bool BaseTask::IsSelect() const { return type.IsSelect; }

std::string BaseTask::GetTargetName() const { return kind.name(data); }
int BaseTask::GetTargetValue() const { return data.TargetValue; }

int BaseTask::GetCurrentValue() const {
    // Such kinds read their value elsewhere and the saved counter isn't used; for the others a
    // task not yet started counts 0.
    if (kind.current) return kind.current(data);
    return progress ? progress->progress : 0;
}

std::string BaseTask::GetInfoTxt() const {
    std::string text = type.Info;
    // Has to come before the other replacements, as it searches for the raw placeholders.
    if (GetTargetValue() == 1) Replace(text, "{target}个{name}", "{name}");   // who is the only one isn't counted
    Replace(text, "{name}", GetTargetName());
    Replace(text, "{target}", fmt::format("<color=#ffbe0f>{0}</color>", GetTargetValue()));
    return text;
}

std::string BaseTask::GetPercentage() const { return fmt::format("{0} / {1}", GetCurrentValue(), GetTargetValue()); }
// A value beyond the target, such as 7 of 5, still gives 1.
float BaseTask::GetProgress() const { return std::clamp(float(GetCurrentValue()) / float(GetTargetValue()), 0.f, 1.f); }

void BaseTask::Start(std::shared_ptr<TaskProgress> saved) {
    if (!saved) throw ArgumentMissing("progress");
    progress = std::move(saved);
    Log::Info(fmt::format("[任务] 当前任务：ID={0}，进度={1}/{2}", ID(), GetCurrentValue(), GetTargetValue()));
    // Saved progress may already be enough: then it finishes here and never begins to listen.
    if (IsFinish()) return OnFinish();
    EvtDispatcher::AddListener(kind.event, Bind<&BaseTask::OnValueChange>(this));
    RefreshEnemyArrow();
}

void BaseTask::Stop() { EvtDispatcher::RemoveListener(kind.event, Bind<&BaseTask::OnValueChange>(this)); }

void BaseTask::OnValueChange(const EvtArgs& args) {
    const std::optional<int> increment = kind.hear(data, args);
    // No value means the event doesn't concern this task. For a kind with its own current
    // function, a value merely says that it is time to look again.
    if (!increment) return;
    if (!kind.current) AddProgress(*increment);
    if (IsFinish()) OnFinish();
    EvtDispatcher::Trigger(Events::OnRefreshTaskUI, ID());
}

void BaseTask::AddProgress(int increment) {
    if (increment <= 0) throw InvalidOperation(fmt::format("任务进度增量必须大于0，任务ID：{0}，增量：{1}", ID(), increment));
    // Compares by subtraction, since the sum itself would overflow: at INT_MAX - 1 an increment of
    // 2 throws.
    if (progress->progress > INT_MAX - increment) throw OverflowError(fmt::format("任务进度超出范围，任务ID：{0}，增量：{1}", ID(), increment));
    progress->progress += increment;
}

void BaseTask::OnFinish() {
    // Set before the events go out, so that their listeners find the progress finished.
    progress->SetFinish();
    Log::Info(fmt::format("[任务] 完成：任务ID={0}，分组={1}，进度={2}/{3}，已领奖={4}", ID(), GroupID(), GetCurrentValue(), GetTargetValue(),
        progress->HasGotReward() ? "True" : "False"));
    // A task loaded with its reward already taken isn't announced again, but still stops listening
    // and hides its arrow.
    if (!progress->HasGotReward()) {
        EvtDispatcher::Trigger(Events::OnFinishTask, ID());
        if (GroupID() != 1) EvtDispatcher::Trigger(Events::OnFinishNPCTask, ID());
    }
    Stop();
    if (kind.type == TaskKind::KillOne && FreeControl::Inst()) FreeControl::Inst()->HideEnemyArrow(data.CustomValue);
}

void BaseTask::RefreshEnemyArrow() const {
    if (kind.type == TaskKind::KillOne && !IsFinish() && FreeControl::Inst()) FreeControl::Inst()->ShowEnemyArrow(data.CustomValue);
}
