/*
 * Counts game events towards the day's tasks, turns finished tasks into points and lets points
 * open chests. Init checks the tables, settles the day and hooks up the events, each of which
 * reaches AddProgress through Count. AddProgress and both claims call EnsureCurrentDay before they
 * look at the record, so progress of a past day is wiped and can't be claimed. Changes end in
 * Refresh, which sets the red point and tells the UI.
 */
#include "game/goals/DayTaskModel.h"

#include "engine/base/Errors.h"
#include "engine/time/Time.h"
#include "game/core/DataContral.h"
#include "game/core/GameSupport.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/DayTaskModelInfo.h"
#include "game/growth/RewardBundle.h"

#include <climits>
#include <set>

// Type 1 has no listener, as FinishLogin completes it; types 2 to 8 are counted by the listeners
// in Init.
static constexpr int LoginType = 1, LastType = 8;

static bool Has(const std::vector<int>& ids, int id) { return std::ranges::count(ids, id) > 0; }
static ItemRewardInfo RewardOf(const DayTaskRewardData& chest) { return {chest.RewardType, chest.CustomValue, chest.RewardNum}; }

void DayTaskModel::Init(DayTaskModelInfo& saved, WorldModel& owner) {
    info = &saved;
    world = &owner;
    // Must come before EnsureCurrentDay, which may call Refresh, and that walks the rewards.
    LoadRewards();
    EnsureCurrentDay();
    EvtDispatcher::AddListener(Events::OnSceneBoxClaimed, Bind<&DayTaskModel::Count<2>>(this));
    EvtDispatcher::AddListener(Events::OnKillEnemy, Bind<&DayTaskModel::Count<3>>(this));
    EvtDispatcher::AddListener(Events::OnTowerTicketConsumed, Bind<&DayTaskModel::Count<4>>(this));
    EvtDispatcher::AddListener(Events::OnFinishRewardVideo, Bind<&DayTaskModel::Count<5>>(this));
    EvtDispatcher::AddListener(Events::OnWeaponAcquired, Bind<&DayTaskModel::Count<6>>(this));
    EvtDispatcher::AddListener(Events::OnMainItemUp, Bind<&DayTaskModel::Count<7>>(this));
    EvtDispatcher::AddListener(Events::OnKillBoss, Bind<&DayTaskModel::Count<8>>(this));
    EvtDispatcher::AddListener(Events::OnOfflineBack, Bind<&DayTaskModel::OnOfflineBack>(this));
    GameSupport::OnUpdate.Add(Bind<&DayTaskModel::OnFrame>(this));
    // The presentation may already be behind the player when the game starts; Unlock does nothing
    // if the tasks are open.
    if (DataContral::PlayerData().HasCompletedTowerBuildingPresentation) Unlock();
    Refresh();
}

void DayTaskModel::CheckTables(const GameConfigurations& tables) {
    const auto& chests = tables.m_DayTaskRewardData;
    if (tables.m_DayTaskData.empty() || chests.empty()) throw InvalidOperation("每日任务或积分宝箱表为空，请重新读取表格。");
    std::set<int> tasks, known;
    // 64 bits wide, so that a sum above INT_MAX is caught below and doesn't wrap.
    int64_t total = 0;
    CheckEach(tables.m_DayTaskData, [&](const DayTaskData& row) {
        const bool isNew = row.Id >= 0 && tasks.insert(row.Id).second, hasType = row.TaskType >= LoginType && row.TaskType <= LastType;
        if (!isNew || !hasType || row.Info.empty() || row.TargetValue <= 0 || row.RewardPoints <= 0)
            throw InvalidOperation(fmt::format("每日任务配置无效，任务ID：{0}", row.Id));
        total += row.RewardPoints;
    });
    if (total > INT_MAX) throw InvalidOperation("每日任务总积分超过整型范围。");
    CheckEach(chests, [&](const DayTaskRewardData& row) {
        // A chest must be within reach of all tasks together: if they pay 100 in total, one that
        // needs 120 is refused.
        const bool isNew = row.Id >= 0 && known.insert(row.Id).second, canBeReached = row.RequiredPoints > 0 && row.RequiredPoints <= total;
        if (!isNew || !canBeReached || row.RewardNum <= 0) throw InvalidOperation(fmt::format("每日积分宝箱配置无效，宝箱ID：{0}", row.Id));
        ItemRewardInfo one = RewardOf(row);              // a chest may hold several of one weapon
        one.Amount = 1;
        if (!RewardBundle::Problem(one, tables).empty()) throw InvalidOperation(fmt::format("每日积分宝箱奖励无效，宝箱ID：{0}", row.Id));
    });
}

void DayTaskModel::LoadRewards() {
    CheckTables(DataContral::ExcleData());
    for (const DayTaskRewardData& row : DataContral::ExcleData().m_DayTaskRewardData) rewards.push_back(&row);
    // The id settles ties, so chests with equal points keep a fixed order. MaxPoints relies on the
    // dearest being last.
    std::ranges::sort(rewards, {}, [](const DayTaskRewardData* row) { return std::pair(row->RequiredPoints, row->Id); });
}

// ---- days

void DayTaskModel::OnFrame() {
    // Called every frame, but the date is looked at only about once a second.
    if (Time::RealNow() < nextDateCheck) return;
    nextDateCheck = Time::RealNow() + 1;
    EnsureCurrentDay();
}

void DayTaskModel::EnsureCurrentDay() {
    const DateTime now = Time::Local();
    // One number per date: month 3 and day 7 make the last four digits 0307.
    const int today = now.year * 10000 + now.month * 100 + now.day;
    // Any other date starts a new day, even an earlier one after the clock was set back. During a
    // claim the change waits; TryClaimReward calls this again afterwards.
    if (isClaiming || info->ResetDate == today) return;
    // InitDefault clears the whole record, so the unlock is kept here and put back.
    const bool wasUnlocked = IsUnlocked();
    info->InitDefault();
    info->ResetDate = today;
    info->IsUnlocked = wasUnlocked;
    if (wasUnlocked) FinishLogin();
    DataContral::SaveData();
    Refresh();
}

// Being there is enough for a login task, so it is set straight to its target, both on a new day
// and on unlocking.
void DayTaskModel::FinishLogin() {
    for (const DayTaskData& task : Items()) {
        if (task.TaskType != LoginType) continue;
        info->TaskProgress[task.Id] = task.TargetValue;
        EvtDispatcher::Trigger(Events::OnFinishDayTask);
    }
}

bool DayTaskModel::IsUnlocked() const { return info->IsUnlocked; }

void DayTaskModel::Unlock() {
    if (IsUnlocked()) return;
    // Settled while still locked. After the flag is set, a change of day would run FinishLogin
    // itself, and its events would be raised twice.
    EnsureCurrentDay();
    info->IsUnlocked = true;
    FinishLogin();
    DataContral::SaveData();
    Refresh();
}

// ---- tasks

const std::vector<DayTaskData>& DayTaskModel::Items() const { return DataContral::ExcleData().m_DayTaskData; }
bool DayTaskModel::IsFinish(const DayTaskData& task) const { return GetTaskProgress(task.Id) >= task.TargetValue; }
bool DayTaskModel::IsTaskClaimed(int id) const { return Has(info->ClaimedTaskIds, id); }

int DayTaskModel::GetTaskProgress(int id) const {
    const auto found = info->TaskProgress.find(id);
    return found == info->TaskProgress.end() ? 0 : found->second;
}

// Each * in the text becomes the target: "Open * boxes" with target 5 reads "Open 5 boxes".
std::string DayTaskModel::GetInfoTxt(const DayTaskData& task) {
    std::string text;
    for (const char c : task.Info) text += c == '*' ? std::to_string(task.TargetValue) : std::string(1, c);
    return text;
}

std::string DayTaskModel::GetPercentage(const DayTaskData& task) const {
    return fmt::format("{0} / {1}", GetTaskProgress(task.Id), task.TargetValue);
}

float DayTaskModel::GetProgress(const DayTaskData& task) const {
    // CheckTables has refused targets of 0 or less, so this never divides by zero.
    return std::min(1.f, float(GetTaskProgress(task.Id)) / float(task.TargetValue));
}

void DayTaskModel::AddProgress(int taskType) {
    EnsureCurrentDay();
    if (!IsUnlocked()) return;
    bool hasChanged = false;
    for (const DayTaskData& task : Items()) {
        // Finished tasks stop counting, so progress doesn't pass the target and the event below is
        // raised once, on the step that reaches it.
        if (task.TaskType != taskType || IsFinish(task)) continue;
        info->TaskProgress[task.Id]++;
        hasChanged = true;
        if (IsFinish(task)) EvtDispatcher::Trigger(Events::OnFinishDayTask);
    }
    if (hasChanged) Refresh();
}

bool DayTaskModel::TryClaimTaskPoints(int id) {
    if (isClaiming) return false;
    EnsureCurrentDay();
    const DayTaskData* task = FindRow(Items(), &DayTaskData::Id, id);
    // Tested after the day is settled: a task finished yesterday but not claimed has lost its
    // progress and fails here.
    if (!IsUnlocked() || !task || !IsFinish(*task) || IsTaskClaimed(id)) return false;
    info->ClaimedTaskIds.push_back(id);
    info->Points += task->RewardPoints;
    DataContral::SaveData();
    Refresh();
    return true;
}

// ---- chests

int DayTaskModel::Points() const { return info->Points; }
// CheckTables refuses an empty chest table, so there is a last one once Init has run.
int DayTaskModel::MaxPoints() const { return rewards.back()->RequiredPoints; }
bool DayTaskModel::IsRewardClaimed(int id) const { return Has(info->ClaimedRewardIds, id); }
// The id must be in the chest table, since the row is used without a check for null.
ItemDisplayInfo DayTaskModel::GetRewardDisplay(int id) const { return RewardBundle::Display(RewardOf(*Chest(id))); }

const DayTaskRewardData* DayTaskModel::Chest(int id) const {
    return FindRow(DataContral::ExcleData().m_DayTaskRewardData, &DayTaskRewardData::Id, id);
}

bool DayTaskModel::CanClaimReward(int id) const {
    const DayTaskRewardData* chest = Chest(id);
    return IsUnlocked() && chest && Points() >= chest->RequiredPoints && !IsRewardClaimed(id);
}

bool DayTaskModel::TryClaimReward(int id, ItemDisplayInfo& reward) {
    reward = {};
    if (isClaiming) return false;
    EnsureCurrentDay();
    RewardBundle bundle;
    // The order matters: CanClaimReward shows that the chest exists before its row is used.
    if (!CanClaimReward(id) || !bundle.Add(RewardOf(*Chest(id)))) return false;
    bool isDone = false;
    {
        // Set on construction and cleared by the destructor, so the flag falls even if the batch
        // throws. While it is up, nothing that the grant sets off can reset the day or start a
        // second claim.
        struct Claiming { bool& flag; ~Claiming() { flag = false; } } claiming{isClaiming = true};
        isDone = DataContral::CommitSaveBatch([&] {
            if (!bundle.TryGrant(*world)) return false;
            // Reached only when the grant succeeded, so a failed one leaves the chest open to
            // claim.
            info->ClaimedRewardIds.push_back(id);
            return true;
        });
    }
    if (isDone) reward = GetRewardDisplay(id);
    // Makes up for a change of date that was held back during the claim.
    EnsureCurrentDay();
    Refresh();
    return isDone;
}

void DayTaskModel::Refresh() {
    const auto waits = [this](const DayTaskData& task) { return IsFinish(task) && !IsTaskClaimed(task.Id); };
    const bool hasTask = std::ranges::any_of(Items(), waits);
    const bool hasChest = std::ranges::any_of(rewards, [this](const DayTaskRewardData* chest) { return CanClaimReward(chest->Id); });
    // CanClaimReward tests the unlock itself, but the test for tasks doesn't, so it is added here.
    RedPointTree::Inst().SetRedPointCnt(RedPointNames::DayTask, IsUnlocked() && (hasTask || hasChest));
    EvtDispatcher::Trigger(Events::OnRefreshDayTaskUI);
}
