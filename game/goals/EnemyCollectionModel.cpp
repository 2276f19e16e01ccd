/*
 * Counts kills for each foe and pays diamonds for the targets reached. OnKillEnemy adds to the
 * saved record, GetProgress works out the stages from record and table at each call, and Claim
 * marks stages as claimed and pays for them. Kills and claims end in TellChange, which updates red
 * points and raises the change event. Init must run first; if the tables have problems, isValid
 * stays false, and neither kills nor claims have any effect.
 */
#include "game/goals/EnemyCollectionModel.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/enemies/EnemyAnimController.h"
#include "game/goals/EnemyCollectionInfo.h"
#include "game/goals/EnemyCollectionTables.h"
#include "game/growth/RewardBundle.h"
#include "game/online/SDKManager.h"

#include <climits>
#include <set>

void EnemyCollectionModel::Init(EnemyCollectionInfo& saved, WorldModel& owner) {
    info = &saved;
    world = &owner;
    const std::vector<RowError> problems = FindCollectionProblems(DataContral::ExcleData());
    isValid = problems.empty();
    if (!isValid) {
        std::string all = "怪物图鉴配置校验失败：";
        for (const RowError& problem : problems) all += std::string("\n") + problem.what();
        Log::Error(all);
    }
    RepairSave();
    for (const AIData& row : DataContral::ExcleData().m_AIData) enemies.push_back(&row);
    // Ids alone would mix the areas: foe 2 belongs to area 1, yet would stand before 12 and 101 of
    // area 0.
    std::ranges::sort(enemies, {}, [](const AIData* row) { return std::pair(AreaOf(row->ID), row->ID); });
    EvtDispatcher::AddListener(Events::OnKillEnemy, Bind<&EnemyCollectionModel::OnKillEnemy>(this));
    for (const AIData* row : enemies) RefreshRedPoint(row->ID);
}

void EnemyCollectionModel::RepairSave() {
    std::set<int> known;
    std::erase_if(info->ProgressItems, [&](const EnemyCollectionProgressInfo& item) {
        // Of several records for one foe the first good one stays. The insert comes last, so a
        // record with a negative count is dropped without blocking a later good one with the same
        // id.
        if (item.EnemyID > 0 && item.KillCount >= 0 && item.ClaimedStageCount >= 0 && known.insert(item.EnemyID).second) return false;
        Log::Warning(fmt::format("怪物图鉴存档数据非法，已移除：EnemyID={0}", item.EnemyID));
        return true;
    });
}

// Foe 305 goes to 30, then 3, and so to area 2. An id of 0 or less passes the loop unchanged and
// gives a negative area.
int EnemyCollectionModel::AreaOf(int enemyID) {
    while (enemyID >= 10) enemyID /= 10;
    return enemyID - 1;
}

// ---- where a foe stands

const CollectionData* EnemyCollectionModel::StagesOf(int enemyID) const {
    // Stages hang on the foe's type, so foes of one type share targets and reward but are counted
    // apart. Null if the foe is unknown or its type has no row.
    const GameConfigurations& tables = DataContral::ExcleData();
    const AIData* enemy = FindRow(tables.m_AIData, &AIData::ID, enemyID);
    if (enemy)
        for (const CollectionData& row : tables.m_CollectionData)
            if (row.CollectionType == MonsterCollectionType && row.CustomType == int(enemy->EnemyType)) return &row;
    return nullptr;
}

EnemyCollectionProgressInfo* EnemyCollectionModel::Saved(int enemyID) const {
    const auto found = std::ranges::find(info->ProgressItems, enemyID, &EnemyCollectionProgressInfo::EnemyID);
    // Points into the vector, so it must not be kept while records are added or removed.
    return found == info->ProgressItems.end() ? nullptr : &*found;
}

EnemyCollectionProgress EnemyCollectionModel::GetProgress(int enemyID) const {
    const CollectionData* stages = StagesOf(enemyID);
    if (!stages || stages->TargetNumList.empty()) return {};
    const EnemyCollectionProgressInfo* saved = Saved(enemyID);
    const std::vector<int>& targets = stages->TargetNumList;
    const int last = int(targets.size());
    EnemyCollectionProgress progress{enemyID, saved ? saved->KillCount : 0, saved ? saved->ClaimedStageCount : 0};
    progress.CurrentReward = stages->RewardNum;
    // Counts the targets at or below the kills: with 1, 10, 50 and 10 kills, 2 stages are
    // complete. The search needs rising targets, which the table check demands.
    progress.CompletedStageCount = int(std::ranges::upper_bound(targets, progress.KillCount) - targets.begin());
    progress.IsFullyClaimed = progress.ClaimedStageCount >= last;
    // With targets 1, 10, 50 and one stage claimed this is 10; with all three claimed it stays at
    // 50.
    progress.CurrentTarget = targets[size_t(std::min(progress.ClaimedStageCount, last - 1))];
    // Measured from zero, not from the previous target: 4 kills towards 10 show 0.4.
    progress.Progress = progress.IsFullyClaimed ? 1 : std::min(1.f, float(progress.KillCount) / float(progress.CurrentTarget));
    return progress;
}

void EnemyCollectionModel::OnKillEnemy(const EvtArgs& args) {
    if (!isValid || SceneControl::CurrentScene != SceneType::MainScene) return;
    const int id = args.Get<int>(0);
    if (!StagesOf(id)) return Log::Error(fmt::format("怪物图鉴击杀统计失败：AIData 中不存在怪物 {0}。", id));
    EnemyCollectionProgressInfo* saved = Saved(id);
    // A foe gets its record with its first kill.
    if (!saved) saved = &info->ProgressItems.emplace_back(EnemyCollectionProgressInfo{id, 0, 0});
    // Stops at the highest int, as one more would overflow.
    if (saved->KillCount < INT_MAX) saved->KillCount++;
    TellChange(id);
}

// ---- claiming

int EnemyCollectionModel::GetTotalPendingDiamond() const {
    // Sum and products are 64 bits wide, so that too large a total is noticed below.
    int64_t total = 0;
    for (const AIData* row : enemies) {
        const EnemyCollectionProgress progress = GetProgress(row->ID);
        if (progress.HasPendingReward())
            total += int64_t(progress.CurrentReward) * (progress.CompletedStageCount - progress.ClaimedStageCount);
    }
    if (total > INT_MAX) throw InvalidOperation("怪物图鉴待领取钻石总量超过 Int32 上限，请检查 CollectionData 奖励配置。");
    return isValid ? int(total) : 0;
}

bool EnemyCollectionModel::TryClaimNextStage(int enemyID, ItemDisplayInfo& reward) {
    const AIData* row = FindRow(DataContral::ExcleData().m_AIData, &AIData::ID, enemyID);
    reward = {};
    return row && Claim({row}, false, enemyID, reward);
}

bool EnemyCollectionModel::TryClaimAll(ItemDisplayInfo& reward) {
    reward = {};
    // Besides finding out whether there is anything to claim, the call throws above INT_MAX, so
    // the int sum in Claim can't overflow here.
    return GetTotalPendingDiamond() > 0 && Claim(enemies, true, -1, reward);
}

bool EnemyCollectionModel::Claim(const std::vector<const AIData*>& claimed, bool allStages, int changed, ItemDisplayInfo& reward) {
    if (!isValid) return false;
    int diamonds = 0;
    std::vector<std::pair<int, int>> stages;             // foe and target
    for (const AIData* row : claimed) {
        // Read anew each round, since the raised count moves CurrentTarget on: with 1 of 3
        // complete stages claimed, this runs twice, or once without allStages.
        for (EnemyCollectionProgress progress = GetProgress(row->ID); progress.HasPendingReward(); progress = GetProgress(row->ID)) {
            diamonds += progress.CurrentReward;
            stages.push_back({row->ID, progress.CurrentTarget});
            // A record must exist here: without one, kills are 0, and as the first target is 1,
            // nothing would be pending.
            Saved(row->ID)->ClaimedStageCount++;
            if (!allStages) break;
        }
    }
    if (stages.empty()) return false;
    // The stages are already marked, so anything that looks at progress during the payment finds
    // them claimed.
    world->Earn({{CurrencyType::Diamond, float(diamonds)}});
    TellChange(changed);
    reward = RewardBundle::Display({BaseItemType::Currency, int(CurrencyType::Diamond), diamonds});
    // One event per stage, even when many are paid at once, each with the target that was reached.
    for (const auto& [id, target] : stages)
        SDKManager::SendEvent("CollectionReward", {{"MonsterID", std::to_string(id)}, {"KillCount", std::to_string(target)}});
    return true;
}

// ---- telling

void EnemyCollectionModel::RefreshRedPoint(int enemyID) const {
    RedPointTree::Inst().SetRedPointCnt(RedPointNames::Enemy(enemyID), isValid && HasPendingReward(enemyID));
}

// Listeners get the same number, so they must also take -1 as a change to all foes.
void EnemyCollectionModel::TellChange(int enemyID) const {
    if (enemyID != -1) RefreshRedPoint(enemyID);
    else for (const AIData* row : enemies) RefreshRedPoint(row->ID);
    EvtDispatcher::Trigger(Events::OnEnemyCollectionChanged, enemyID);
}

// The foe must be loaded under the expected id and have exactly one animation controller. `error`
// is written only on failure, so its old text remains after a success.
bool EnemyCollectionModel::TryValidateLoadedTemplate(int enemyID, AI* source, std::string& error) {
    if (!source || source->ID != enemyID) {
        error = fmt::format("怪物 {0} 的已加载 Template 缺失或 ID 不匹配。", enemyID);
        return false;
    }
    const size_t controllers = source->GetNode().GetAllInChildren<EnemyAnimController>().size();
    if (controllers != 1) error = fmt::format("怪物 {0} 模板应有且仅有一个 EnemyAnimController，当前为 {1} 个。", enemyID, controllers);
    return controllers == 1;
}
