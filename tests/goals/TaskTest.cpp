// Tasks count what they name, pay once, and go on wherever the save or the tables left them.
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/goals/BaseTask.h"
#include "game/goals/TaskInfo.h"
#include "game/goals/TaskKinds.h"
#include "game/goals/TaskModel.h"
#include "game/goals/TaskTables.h"
#include "tests/growth/GrowthTest.h"

#include <gmock/gmock.h>

// Running() is the first task of the main line, or null when there is none, and then RunningID()
// gives -1. The helpers ask the model afresh on each call, so they hold across a Restart().
class TaskTest : public GrowthTest {
protected:
    static TaskModel& Tasks() { return DataContral::Task(); }
    static TaskInfo& Saved() { return DataContral::PlayerData().taskInfo; }
    static std::shared_ptr<BaseTask> Running() { return Tasks().Tasks().empty() ? nullptr : Tasks().Tasks()[0]; }
    static int RunningID() { return Running() ? Running()->ID() : -1; }
    static bool Claim() { return Tasks().GetReward({}, Running()); }

    // A task of this type beside those that run.
    static std::shared_ptr<BaseTask> Start(int type, int target, int custom = 0) {
        // The row is static so that it outlives the call for a task that refers to it. Each
        // Start() overwrites it, so one such task at a time should be in use.
        static TaskData row;
        row = {7, 9000, type, target, custom};
        auto task = std::make_shared<BaseTask>(row, *Tasks().GetTaskTypeDataById(type), *TaskKind::Find(type));
        task->Start(std::make_shared<TaskProgress>());
        return task;
    }
};

TEST_F(TaskTest, EachKindCountsItsOwn) {
    const auto tell = [](Events evt, auto... args) { return [=] { EvtDispatcher::Trigger(evt, args...); }; };
    const auto draw = [&](ShopBoxType type, int box, int times) { return tell(Events::OnShopBoxDrawCompleted, type, box, times); };
    const int king = FindRow(Tables().m_AIData, &AIData::EnemyType, BaseEnemyType::Boss)->ID;
    // The unlock event alone counts nothing, as the first action of case 1 shows: the player's
    // stored event number has to be set before the event is raised.
    const auto build = [] {
        DataContral::Player->SetEventNum("Unlcok_TelFactory1", -1);
        EvtDispatcher::Trigger(Events::OnBuildUnlock, 5);
    };
    const auto openArea = [] {
        int opened;
        DataContral::CurrentWorld().TryCompleteAreaBoss(0, opened);
    };
    // In each row other is a near miss that must count nothing, and own is the action that must
    // bring the value to counted. Type 14, for example, passes over ten draws from box 1002 and
    // counts ten from box 1001; its target of 50 leaves room, so reaching the target does not hide
    // a wrong count.
    const struct { int type, target, custom; std::function<void()> other, own; int counted; } cases[]{
        {2, 5, 0, tell(Events::OnGetOneEquip), tell(Events::OnKillEnemy, 1001), 1},
        {3, 5, 1001, tell(Events::OnKillEnemy, 1002), tell(Events::OnKillEnemy, 1001), 1},
        {4, 50, 0, tell(Events::OnGetMeat, 0), tell(Events::OnGetMeat, 7), 7},
        {14, 50, 0, draw(ShopBoxType::Weapon, 1002, 10), draw(ShopBoxType::Weapon, 1001, 10), 10},
        {16, 50, 0, draw(ShopBoxType::Weapon, 1001, 1), draw(ShopBoxType::Skin, 1001, 3), 3},
        {21, 5, 0, tell(Events::OnKillEnemy, 1001), tell(Events::OnKillEnemy, king), 1},
        {10, 3, 0, tell(Events::OnGetMeat, 1), [] { RiseTo(2); }, 2},
        {1, 1, 5, tell(Events::OnBuildUnlock, 5), build, 1},
        {13, 1, 1, tell(Events::OnNewAreaUnlock, 0), openArea, 1}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.type);
        const auto task = Start(each.type, each.target, each.custom);
        // Type 10 follows the player's level, which need not be 0 at the start, so the value is
        // compared with its own earlier reading.
        const int before = task->GetCurrentValue();
        each.other();
        EXPECT_EQ(task->GetCurrentValue(), before);
        each.own();
        EXPECT_EQ(task->GetCurrentValue(), each.counted);
        // A task left running would go on hearing the events of the later cases.
        task->Stop();
    }
}

TEST_F(TaskTest, AFinishedTaskTellsOnceAndCountsNoMore) {
    EventLog events;
    events.On<Events::OnFinishTask>("done").On<Events::OnRefreshTaskUI>("shown");
    const auto task = Start(3, 2, 1003);
    EXPECT_EQ(task->GetPercentage(), "0 / 2");
    EXPECT_NE(task->GetInfoTxt().find("<color=#ffbe0f>2</color>"), std::string::npos);
    for (int i = 0; i < 4; i++) EvtDispatcher::Trigger(Events::OnKillEnemy, 1003);
    // Four kills against a target of 2: the first refreshes the display, the second reports the
    // finish and refreshes again, the third and fourth do nothing.
    EXPECT_EQ(events.Take(), "shown(9000) done(9000) shown(9000) ");
    EXPECT_EQ(task->GetCurrentValue(), 2);
}

TEST_F(TaskTest, AClaimPaysOnceAndStartsTheNext) {
    EventLog events;
    events.On<Events::OnTaskCreat>("new").On<Events::OnTaskGetReward>("claimed");
    ASSERT_EQ(RunningID(), 1);
    const auto first = Running();
    EvtDispatcher::Trigger(Events::OnGetOneEquip);
    EXPECT_EQ(RedPointTree::Inst().GetRedPointCnt(RedPointNames::Task(1)), 1);
    const float gold = Money(CurrencyType::Gold);
    EXPECT_TRUE(Claim());
    EXPECT_EQ(Money(CurrencyType::Gold), gold + 30);
    EXPECT_FALSE(Tasks().GetReward({}, first));          // a second tap
    EXPECT_EQ(Money(CurrencyType::Gold), gold + 30);
    EXPECT_EQ(RedPointTree::Inst().GetRedPointCnt(RedPointNames::Task(1)), 0);
    // The next task is announced before the claim is, so whoever hears of the claim has already
    // heard of its follower.
    EXPECT_EQ(events.Take(), "new(1) claimed(1) ");
    Restart();                                           // the claim has saved itself
    EXPECT_EQ(RunningID(), 2);
    EXPECT_TRUE(Tasks().HasMainTaskReward(1) && Tasks().HasMainTaskStarted(2) && !Tasks().HasMainTaskFinished(2));
    EXPECT_EQ(Money(CurrencyType::Gold), gold + 30);
}

TEST_F(TaskTest, AnotherSaveDoesntShowThePointsOfThisOne) {
    EvtDispatcher::Trigger(Events::OnGetOneEquip);
    EXPECT_TRUE(Claim());
    while (!Running()->IsFinish()) EvtDispatcher::Trigger(Events::OnKillEnemy, Running()->Data().CustomValue);
    EXPECT_EQ(RedPointTree::Inst().GetRedPointCnt(RedPointNames::Task(2)), 1);
    // RedPointTree is one shared tree that outlives the restart. Unless loading clears it, the
    // point of task 2 would stay lit over a save that stands at task 1.
    WriteSave("{}");
    Restart();
    EXPECT_EQ(RunningID(), 1);
    EXPECT_EQ(RedPointTree::Inst().GetRedPointCnt(RedPointNames::Task(2)), 0);
}

TEST_F(TaskTest, TheMainLineGoesOnWhateverTheSaveHolds) {
    const int last = std::ranges::max(Tables().m_TaskData, {}, [](const TaskData& row) { return row.TaskGroup == 1 ? row.Id : 0; }).Id;
    // A running of 0 means the save holds no current task, a next of -1 that the line has ended.
    // The highest claimed id decides where to go on: {1, last - 1} leads to last, not to the gap
    // after 1.
    const struct { const char* what; std::vector<int> claimed; int running; bool isAllFinish; int next; } cases[]{
        {"a lost record doesn't start over", {1, 2, 3}, 0, false, 4},
        {"rows added behind the end", {1, last - 1}, 0, true, last},
        {"nothing new", {last}, 0, true, -1},
        {"a finished line that nobody claimed", {}, 0, true, -1},
        {"its row is gone", {1}, last + 500, false, -1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        Saved().InitDefault();
        Saved().ClaimedMainTaskIds = each.claimed;
        Saved().IsTaskAllFinish = each.isAllFinish;
        if (each.running) Saved().currentTasks = {std::make_shared<TaskProgress>(TaskProgress{.ID = each.running})};
        DataContral::SaveData();
        Restart();
        EXPECT_EQ(RunningID(), each.next);
        // The saved flag is not taken at its word: rows added behind the end turn it from true to
        // false.
        EXPECT_EQ(Tasks().IsTaskAllFinish(), each.next == -1);
    }
}

// An update put a row before the one that runs: nothing is done and paid twice.
TEST_F(TaskTest, AFollowersChainKnowsItsPlaceByItsTask) {
    const int group = 77;
    for (const int id : {9101, 9102, 9103}) Tables().m_TaskData.push_back({group, id, 2, 1, 0, CurrencyType::Gold, 10, 5});
    TaskInfo saved;
    saved.GroupTaskIndexs[group] = 0;
    // The saved index 0 now points at 9101, but the saved task is 9102. Going by the index would
    // start 9102 again after the claim; going by the id gives 9103.
    saved.GroupTasks[group] = std::make_shared<TaskProgress>(TaskProgress{.ID = 9102});
    TaskModel tasks(saved);
    ASSERT_TRUE(tasks.GetReward({}, tasks.GroupTasks().at(group)));
    EXPECT_EQ(tasks.GroupTasks().at(group)->ID(), 9103);
}

TEST_F(TaskTest, AFollowersChainRunsToItsEnd) {
    const auto chain = std::ranges::find_if(Tables().m_TaskData, [](const TaskData& row) { return row.TaskGroup != 1; });
    const int group = chain == Tables().m_TaskData.end() ? 2 : chain->TaskGroup;
    if (chain == Tables().m_TaskData.end())
        for (const int id : {9001, 9002}) Tables().m_TaskData.push_back({group, id, 2, 1, 0, CurrencyType::Gold, 10, 5});
    Tasks().CreatGroupTask(group);
    const auto first = Tasks().GroupTasks().at(group);
    Tasks().CreatGroupTask(group);                       // one at a time
    EXPECT_EQ(Tasks().GroupTasks().at(group), first);
    int count = 0;
    // Each claim puts the next task under the group's key, and a null one after the last row. The
    // key itself has to stay, because at() throws on a missing one.
    for (std::shared_ptr<BaseTask> task = first; task; task = Tasks().GroupTasks().at(group), count++)
        ASSERT_TRUE(Tasks().GetReward({}, task));
    EXPECT_EQ(count, std::ranges::count(Tables().m_TaskData, group, &TaskData::TaskGroup));
    EXPECT_TRUE(Tasks().IsGroupAllFinish(group));
    EXPECT_FALSE(Tasks().GetReward({}, first));
}

TEST_F(TaskTest, BrokenTablesAreNamed) {
    const GameConfigurations& good = Tables();
    const std::pair<const char*, std::function<void(GameConfigurations&)>> cases[]{
        {"TaskTypeData 缺少类型：23", [](auto& t) { std::erase_if(t.m_TaskTypeData, [](const auto& row) { return row.Id == 23; }); }},
        {"该任务类型目标值必须为1，任务ID：1", [](auto& t) { t.m_TaskData[0].TargetValue = 2; }},
        {"指定击杀任务找不到怪物ID，任务ID：2", [](auto& t) { t.m_TaskData[1].CustomValue = 9; }},
        {"TaskData 存在空行或重复任务ID。", [](auto& t) { t.m_TaskData[1].Id = 1; }}};
    for (const auto& [message, breakTable] : cases) {
        // Each case breaks a fresh copy, so the breaks do not add up and the shared tables stay
        // whole.
        GameConfigurations tables = good;
        breakTable(tables);
        EXPECT_THAT([&] { CheckTaskTables(tables); }, testing::ThrowsMessage<InvalidOperation>(testing::StrEq(message)));
    }
}
