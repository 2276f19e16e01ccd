/*
 * Runs the main line and the chains of the followers: it picks up saved records, starts tasks,
 * pays rewards and moves on to the next row. Each running task works on a record that TaskInfo
 * also holds, so the lists here and those in the save have to change together. GetReward drives
 * the cycle: it stops the task, pays, starts the next one and then raises the events. Places in a
 * chain follow the rows of a group sorted by Id, not their order in the table.
 */
#include "game/goals/TaskModel.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/BaseTask.h"
#include "game/goals/TaskInfo.h"
#include "game/goals/TaskKinds.h"
#include "game/goals/TaskTables.h"
#include "game/growth/ExpItemModel.h"
#include "game/online/SDKManager.h"

#include <climits>

static constexpr int MainGroup = 1;

static std::shared_ptr<TaskProgress> NewRecord(int id) {
    auto record = std::make_shared<TaskProgress>();
    record->ID = id;
    return record;
}

TaskModel::TaskModel(TaskInfo& info) : info(info) {
    CheckTaskTables(DataContral::ExcleData());
    ResumeMainLine();
    for (const auto& record : info.currentTasks) StartTask(record);
    for (auto& [group, record] : info.GroupTasks) {
        if (record) ResumeGroup(group, record);
        // ResumeGroup takes the record by reference and may have set it to null when the chain has
        // no rows left.
        if (!record) continue;
        (groupTasks[group] = CreateNewTaskById(record->ID))->Start(record);
    }
}

// Screens may still hold tasks of a game that was loaded anew.
TaskModel::~TaskModel() {
    // Stopped here because the shared pointers may keep a task alive beyond this model.
    for (const auto& task : tasks) task->Stop();
    for (const auto& [group, task] : groupTasks) if (task) task->Stop();
    for (const int id : redPointTaskIDs) RedPointTree::Inst().SetRedPointCnt(RedPointNames::Task(id), 0);
}

// ---- going on after a load, also when rows came or went since

void TaskModel::ResumeMainLine() {
    // The highest id known to be done or dropped; INT_MIN stands for none, and makes MainTaskAfter
    // return the first row.
    int last = info.ClaimedMainTaskIds.empty() ? INT_MIN : std::ranges::max(info.ClaimedMainTaskIds);
    std::erase_if(info.currentTasks, [&](const auto& record) {
        const TaskData* row = record ? GetDataById(record->ID) : nullptr;
        if (row && row->TaskGroup == MainGroup) return false;
        // A dropped record still marks how far the player got. With 5 claimed and a lost record of
        // 6, the line goes on after 6.
        if (record) last = std::max(last, record->ID);
        Log::Warning(fmt::format("[任务] 存档中的主线任务已不在配置中，继续后面的任务：{0}", record ? record->ID : 0));
        return true;
    });
    if (!info.currentTasks.empty()) return;
    // Without a claimed id the search would begin at the first row and hand out the whole line
    // again.
    if (info.IsTaskAllFinish && last == INT_MIN)
        return Log::Warning("[任务] 主线已全部完成，但缺少领奖记录，无法确定新增任务的续接位置。");
    const TaskData* next = MainTaskAfter(last);
    // The flag is worked out anew, so a finished line goes on when a row with a higher Id exists.
    // Only that change is saved here.
    const bool wasFinished = std::exchange(info.IsTaskAllFinish, !next);
    if (next) AddMainTask(next->Id);
    if (next && wasFinished) DataContral::SaveData();
}

void TaskModel::ResumeGroup(int groupID, std::shared_ptr<TaskProgress>& record) {
    const Rows rows = RowsOf(groupID);
    if (const auto row = std::ranges::find(rows, record->ID, &TaskData::Id); row != rows.end()) {
        // With rows 101, 102 and 103 the record 103 has place 2; once 101 is gone it has place 1.
        // A stale place would make the next step skip a row.
        info.GroupTaskIndexs[groupID] = int(row - rows.begin());             // rows may have come or gone before it
        return;
    }
    Log::Warning(fmt::format("[任务] 存档中的伙伴任务已不在配置中，继续后面的任务：{0}", record->ID));
    // The place is kept, so the row that moved up into it comes next: if 102 at place 1 is gone,
    // 103 now stands there. A place past the end leaves the group without a record.
    record = IsGroupAllFinish(groupID) ? nullptr : NewRecord(rows[size_t(GetGroupIndex(groupID))]->Id);
}

// ---- starting

void TaskModel::AddMainTask(int id) { info.currentTasks.push_back(NewRecord(id)); }

// The record must already be in info.currentTasks, since listeners of OnTaskCreat ask
// HasMainTaskStarted, which looks there.
void TaskModel::StartTask(const std::shared_ptr<TaskProgress>& record) {
    const std::shared_ptr<BaseTask> task = CreateNewTaskById(record->ID);
    task->Start(record);
    tasks.push_back(task);
    EvtDispatcher::Trigger(Events::OnTaskCreat, MainGroup);
}

std::shared_ptr<BaseTask> TaskModel::CreateNewTaskById(int id) const {
    const TaskData* row = GetDataById(id);
    if (!row) throw InvalidOperation(fmt::format("找不到任务配置，任务ID：{0}", id));
    const TaskTypeData* type = GetTaskTypeDataById(row->TaskType);
    const TaskKind* kind = TaskKind::Find(row->TaskType);
    if (!type || !kind) throw InvalidOperation(fmt::format("找不到任务类型配置，类型ID：{0}", row->TaskType));
    return std::make_shared<BaseTask>(*row, *type, *kind);
}

void TaskModel::CreatGroupTask(int groupID) {
    const Rows rows = RowsOf(groupID);
    if (rows.empty()) throw InvalidOperation(fmt::format("找不到任务分组配置，分组ID：{0}", groupID));
    std::shared_ptr<TaskProgress>& record = info.GroupTasks[groupID];
    // A group that is finished or already has a task is left alone, so repeated calls do no harm
    // to its progress.
    if (IsGroupAllFinish(groupID) || record) return;
    record = NewRecord(rows[size_t(GetGroupIndex(groupID))]->Id);
    (groupTasks[groupID] = CreateNewTaskById(record->ID))->Start(record);
    EvtDispatcher::Trigger(Events::OnGroupTaskChange, groupID);
    EvtDispatcher::Trigger(Events::OnTaskCreat, groupID);
}

// ---- claiming

bool TaskModel::GetReward(Vec3 position, const std::shared_ptr<BaseTask>& task) {
    if (!task) throw ArgumentMissing("currentTask");
    const int id = task->ID(), group = task->GroupID();
    const auto chain = groupTasks.find(group);
    const bool isOfChain = chain != groupTasks.end() && chain->second == task;
    // Must be the very task that is running, not one with the same id. A second claim from a
    // screen that still holds the old task ends here unpaid.
    const bool isRunning = group == MainGroup ? std::ranges::count(tasks, task) > 0 : isOfChain;
    if (!isRunning) {
        Log::Warning(fmt::format("[任务] 任务已不在进行中，不再发放奖励：{0}", id));
        return false;
    }
    DataContral::CommitSaveBatch([&] {
        if (group == MainGroup) info.SetMainTaskGotReward(id);
        // Stopped before paying, because currency and experience can raise events of the sort that
        // tasks count.
        task->Stop();
        Pay(task->Data(), position);
        if (group == MainGroup) FinishMainTask(*task);
        else FinishGroupTask(group);
        return true;
    });
    if (group == MainGroup) SDKManager::SendEvent("MainTaskReward", {{"TaskID", std::to_string(id)}});
    // Raised after the id was added to the claimed ones, so listeners that ask HasMainTaskReward
    // get true.
    EvtDispatcher::Trigger(Events::OnTaskGetReward, id);
    EvtDispatcher::Trigger(Events::OnRefreshTaskUI, id);
    return true;
}

void TaskModel::Pay(const TaskData& row, Vec3 position) {
    DataContral::CurrentWorld().SetCurrency(row.RewardType, float(row.RewardNum));
    if (row.EXPReward > 0) DataContral::EXP().AddExp(row.EXPReward);
    RewardPaid(row, position);
}

// The next one starts before this one counts as claimed: what opens with either goes by that order.
void TaskModel::FinishMainTask(const BaseTask& task) {
    const int id = task.ID();
    std::erase_if(tasks, [&](const auto& each) { return each.get() == &task; });
    if (const TaskData* next = MainTaskAfter(id)) {
        AddMainTask(next->Id);
        // The record just added is the last one. Its OnTaskCreat goes out while the old id is
        // still unclaimed.
        StartTask(info.currentTasks.back());
    } else {
        info.IsTaskAllFinish = true;
        Log::Info(fmt::format("[任务] 主线全部完成：最后任务ID={0}", id));
    }
    if (!HasMainTaskReward(id)) info.ClaimedMainTaskIds.push_back(id);
}

void TaskModel::FinishGroupTask(int groupID) {
    // The place moves on and the record is cleared before CreatGroupTask, which picks its row by
    // the place and refuses while a record is there.
    info.GroupTaskIndexs[groupID]++;
    info.GroupTasks[groupID] = nullptr;
    groupTasks[groupID] = nullptr;
    if (!IsGroupAllFinish(groupID)) CreatGroupTask(groupID);
    // Also reports the end of a chain, where CreatGroupTask isn't called.
    EvtDispatcher::Trigger(Events::OnGroupTaskChange, groupID);
}

// ---- questions

bool TaskModel::IsTaskAllFinish() const { return info.IsTaskAllFinish; }
bool TaskModel::HasMainTaskReward(int id) const { return std::ranges::count(info.ClaimedMainTaskIds, id) > 0; }

// A claimed task has no record any more, so the claimed ids are asked as well.
bool TaskModel::HasMainTaskStarted(int id) const {
    return HasMainTaskReward(id) || std::ranges::any_of(info.currentTasks, [&](const auto& task) { return task->ID == id; });
}

bool TaskModel::HasMainTaskFinished(int id) const {
    const auto isDone = [&](const auto& task) { return task->ID == id && task->isFinish; };
    return HasMainTaskReward(id) || std::ranges::any_of(info.currentTasks, isDone);
}

bool TaskModel::HasTaskFinish() const { return std::ranges::any_of(tasks, &BaseTask::IsFinish); }
// Reading makes an entry of 0 for a group that has none, which is the start of its chain.
int TaskModel::GetGroupIndex(int groupID) { return info.GroupTaskIndexs[groupID]; }
// A group without rows counts as finished, since 0 >= 0; CreatGroupTask therefore checks for empty
// rows first.
bool TaskModel::IsGroupAllFinish(int groupID) { return size_t(GetGroupIndex(groupID)) >= RowsOf(groupID).size(); }

// The pointers lead into the loaded table, so the result is for use at once and not for keeping.
TaskModel::Rows TaskModel::RowsOf(int groupID) const {
    Rows rows;
    for (const TaskData& row : DataContral::ExcleData().m_TaskData) if (row.TaskGroup == groupID) rows.push_back(&row);
    std::ranges::sort(rows, {}, &TaskData::Id);
    return rows;
}

// Takes the first Id above the given one, which needn't exist itself. With rows 1, 2 and 5, both 2
// and 3 lead to 5, and 5 leads to null.
const TaskData* TaskModel::MainTaskAfter(int id) const {
    const Rows rows = RowsOf(MainGroup);
    const auto next = std::ranges::upper_bound(rows, id, {}, &TaskData::Id);
    return next == rows.end() ? nullptr : *next;
}

const TaskData* TaskModel::GetDataById(int id) const { return FindRow(DataContral::ExcleData().m_TaskData, &TaskData::Id, id); }

const TaskTypeData* TaskModel::GetTaskTypeDataById(int id) const {
    return FindRow(DataContral::ExcleData().m_TaskTypeData, &TaskTypeData::Id, id);
}

void TaskModel::RefreshEnemyArrowState() const { for (const auto& task : tasks) task->RefreshEnemyArrow(); }

// ---- red points

void TaskModel::InitializeRedPoints() {
    for (const Events evt : {Events::OnFinishTask, Events::OnTaskCreat, Events::OnTaskGetReward, Events::OnGroupTaskChange})
        EvtDispatcher::AddListener(evt, Bind<&TaskModel::RefreshRedPoints>(this));
    RefreshRedPoints();
}

void TaskModel::RefreshRedPoints() {
    std::set<int> current;
    const auto show = [&](const BaseTask& task) {
        current.insert(task.ID());
        RedPointTree::Inst().SetRedPointCnt(RedPointNames::Task(task.ID()), task.IsFinish() && !task.Progress()->HasGotReward());
    };
    for (const auto& task : tasks) show(*task);
    for (const auto& [group, task] : groupTasks) if (task) show(*task);
    // Clears the points of tasks that were shown last time but no longer run: after a step from
    // task 3 to 4, the point of 3 goes to 0.
    for (const int id : redPointTaskIDs) if (!current.contains(id)) RedPointTree::Inst().SetRedPointCnt(RedPointNames::Task(id), 0);
    redPointTaskIDs = std::move(current);
}
