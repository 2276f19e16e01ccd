/*
 * Keeps the list of unlocked features in the player's save and tells the game when a feature opens
 * or closes. Events lead to RefreshConditions, which checks what the player has reached and hands
 * it to Unlock; Unlock writes the id into the save, and PublishStates then reports what differs
 * from the states last told. The conditions are read through DataContral from the world, the tasks
 * and the enemy collection, so those must exist before the constructor runs. Red points are tied
 * to the same IsOpen answers at the end.
 */
#include "game/goals/FeatureUnlockModel.h"

#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/GameKey.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/goals/TaskModel.h"
#include "game/goals/TutorialManager.h"
#include "game/growth/WeaponModel.h"

namespace {
// PublishStates walks the ids between these two, so a feature outside the range gets no state
// event.
constexpr FeatureId FirstFeature = FeatureId::Upgrade, LastFeature = FeatureId::CurrencyAD;

// Closed as long as the other one isn't unlocked.
const std::map<FeatureId, FeatureId> parents{
    {FeatureId::BasicUpgrade, FeatureId::Upgrade},
    {FeatureId::AdvancedUpgrade, FeatureId::Upgrade},
    {FeatureId::Merge, FeatureId::Equipment},
    {FeatureId::FreeDiamond, FeatureId::Shop},
};

// Opened by a task of the main line: by its start, or by taking its reward.
struct TaskGate { FeatureId feature; int task; bool (TaskModel::*isReached)(int) const; };
// Both checks still hold after the task's reward was taken, so a gate stays reached on later
// refreshes. Task 8 serves twice: WeaponBuilding unlocks when it starts, CurrencyAD when its
// reward is taken.
const TaskGate taskGates[]{
    {FeatureId::HomeBuilding, 3, &TaskModel::HasMainTaskStarted},
    {FeatureId::WeaponBuilding, 8, &TaskModel::HasMainTaskStarted},
    {FeatureId::BoxBuilding, 27, &TaskModel::HasMainTaskStarted},
    {FeatureId::Blessing, 29, &TaskModel::HasMainTaskReward},
    {FeatureId::BattlePass, 35, &TaskModel::HasMainTaskReward},
    {FeatureId::ADBox, 15, &TaskModel::HasMainTaskReward},
    {FeatureId::BackHome, 50, &TaskModel::HasMainTaskReward},
    {FeatureId::AutoAttack, 32, &TaskModel::HasMainTaskReward},
    {FeatureId::CurrencyAD, 8, &TaskModel::HasMainTaskReward},
};

const std::map<FeatureId, const char*> conditionTexts{
    {FeatureId::Challenge, "建造封魔塔后开放"},
    {FeatureId::Collection, "完成主线教程后开放"},
    {FeatureId::Merge, "达成合成条件后开放"},
    {FeatureId::AdvancedUpgrade, "开启第三章后开放"},
    {FeatureId::ChallengeBuilding, "击败白骨妖后开放"},
};
}

FeatureUnlockModel::FeatureUnlockModel(PlayerInfo& saved) : info(saved) {
    for (const Events evt : {Events::OnTaskCreat, Events::OnTaskGetReward, Events::OnWeaponItemListChange, Events::OnNewAreaUnlock,
            Events::OnTutorialFinish, Events::OnBuildUnlock})
        EvtDispatcher::AddListener(evt, Bind<&FeatureUnlockModel::RefreshConditions>(this));
    EvtDispatcher::AddListener(Events::OnEnemyCollectionChanged, Bind<&FeatureUnlockModel::OnEnemyCollectionChanged>(this));
    // The listeners hear only what happens from now on; what the save has already reached is
    // caught up with here.
    RefreshConditions();
}

// A feature named here stays closed even when its id is in the save, because IsOpen asks for this
// as well.
bool FeatureUnlockModel::IsVersionEnabled(FeatureId feature) {
    return feature != FeatureId::DailyShop && feature != FeatureId::CharacterBox && feature != FeatureId::EquipmentCharacter;
}

bool FeatureUnlockModel::IsUnlocked(FeatureId feature) const { return std::ranges::count(info.UnlockedFeatures, int(feature)) > 0; }

// With Merge in the save but not Equipment, Merge is unlocked yet closed, and opens without a
// further unlock once Equipment comes. The parent has to be unlocked, not open.
bool FeatureUnlockModel::IsOpen(FeatureId feature) const {
    const auto parent = parents.find(feature);
    return IsVersionEnabled(feature) && IsUnlocked(feature) && (parent == parents.end() || IsUnlocked(parent->second));
}

std::string FeatureUnlockModel::GetConditionText(FeatureId feature) {
    if (!IsVersionEnabled(feature)) return "暂未开放";
    // Gates are looked up before conditionTexts, and the number comes from the gate itself, so the
    // text follows a changed gate: WeaponBuilding gives "任务8开始后开放".
    if (const auto gate = std::ranges::find(taskGates, feature, &TaskGate::feature); gate != std::end(taskGates)) {
        const bool opensAtStart = gate->isReached == &TaskModel::HasMainTaskStarted;
        return opensAtStart ? fmt::format("任务{0}开始后开放", gate->task) : fmt::format("领取任务{0}奖励后开放", gate->task);
    }
    const auto found = conditionTexts.find(feature);
    return found == conditionTexts.end() ? "跟随教程开放" : found->second;
}

void FeatureUnlockModel::Unlock(FeatureId feature) {
    // Keeps duplicates out of the list, and lets repeated refreshes pass without a save or an
    // event.
    if (IsUnlocked(feature)) return;
    info.UnlockedFeatures.push_back(int(feature));
    // Goes straight into the list, so both features share one save and are in place before a
    // listener hears of either.
    if (feature == FeatureId::Shop && !IsUnlocked(FeatureId::FreeDiamond)) info.UnlockedFeatures.push_back(int(FeatureId::FreeDiamond));
    DataContral::SaveData();
    PublishStates();
}

// Compares the whole range because one unlock can open several features, a parent and its waiting
// children. On the first call states is empty, so each feature is told once, closed ones included.
void FeatureUnlockModel::PublishStates() {
    for (int id = int(FirstFeature); id <= int(LastFeature); id++) {
        const FeatureId feature{id};
        const bool isOpen = IsOpen(feature);
        const auto known = states.find(feature);
        if (known != states.end() && known->second == isOpen) continue;
        // Stored before the event, so a listener that leads back here doesn't cause the same
        // change to be told again.
        states[feature] = isOpen;
        EvtDispatcher::Trigger(Events::OnFeatureStateChanged, feature);
    }
}

void FeatureUnlockModel::RefreshConditions() {
    const WorldModel& world = DataContral::CurrentWorld();
    const TaskModel& task = DataContral::Task();
    const auto unlockIf = [&](bool isReached, FeatureId feature) { if (isReached) Unlock(feature); };
    // BasicUpgrade is unlocked from the start but stays closed until its parent Upgrade is
    // unlocked.
    for (const FeatureId always : {FeatureId::Settings, FeatureId::Tasks, FeatureId::Level, FeatureId::Currency, FeatureId::BasicUpgrade})
        Unlock(always);
    unlockIf(TutorialManager::IsMainlineCompleted(), FeatureId::Collection);
    // Covers a save that has Shop without FreeDiamond: Unlock would return early for Shop and not
    // add it.
    unlockIf(IsUnlocked(FeatureId::Shop), FeatureId::FreeDiamond);
    for (const TaskGate& gate : taskGates) unlockIf((task.*gate.isReached)(gate.task), gate.feature);
    unlockIf(world.Weapon->HasQuickMergeWeapons(), FeatureId::Merge);
    // Areas count from 0, so 2 is the third one.
    unlockIf(world.CurrentAreaIndex() >= 2, FeatureId::AdvancedUpgrade);
    RefreshChallengeBuilding();
    const auto tower = info.EventNum.find(GameKey::UnlockPad(UnlockBuildType::Tower));
    unlockIf(tower != info.EventNum.end() && tower->second == GameKey::Built, FeatureId::Challenge);
    // Unlock publishes only when something is new. After a load that unlocks nothing, this is the
    // call that tells the states.
    PublishStates();
}

void FeatureUnlockModel::RefreshChallengeBuilding() {
    if (IsUnlocked(FeatureId::ChallengeBuilding)) return;
    if (DataContral::EnemyCollection().GetProgress(Const::ChallengeBuildingEnemyID).KillCount > 0) Unlock(FeatureId::ChallengeBuilding);
}

void FeatureUnlockModel::OnEnemyCollectionChanged(const EvtArgs& args) {
    const int enemy = args.Get<int>(0, 0);
    // An argument of -1 counts as concerning this enemy too.
    if (enemy == Const::ChallengeBuildingEnemyID || enemy == -1) RefreshChallengeBuilding();
}

void RedPointNames::InitializeOpenConditions(const FeatureUnlockModel& features) {
    const std::pair<const char*, FeatureId> gates[]{
        {Shop, FeatureId::Shop}, {Shop_FreeDiamond, FeatureId::FreeDiamond}, {Shop_SkinBox, FeatureId::CharacterBox},
        {Equipment, FeatureId::Equipment}, {Equipment_Merge, FeatureId::Merge}, {Evo, FeatureId::Upgrade},
        {Evo_LevelUP, FeatureId::BasicUpgrade}, {Evo_Evolution, FeatureId::AdvancedUpgrade}, {EnemyCollection, FeatureId::Collection},
        {MainTask, FeatureId::Tasks}, {BattlePass, FeatureId::BattlePass}, {TowerBattlePass, FeatureId::Challenge}};
    RedPointTree& tree = RedPointTree::Inst();
    const Ref<const FeatureUnlockModel> model = &features;
    // Each condition holds its own copy of the feature and answers false when the model reference
    // is empty.
    for (const auto& [path, feature] : gates)
        tree.SetOpenCondition(path, [model, feature = feature] { return model && model->IsOpen(feature); });
    const EvtDispatcher::Listener refresh = Bind<&RedPointTree::RefreshOpenConditions>(&tree);
    // Removed first, so that calling this again for another model doesn't register the tree twice.
    EvtDispatcher::RemoveListener(Events::OnFeatureStateChanged, refresh);
    EvtDispatcher::AddListener(Events::OnFeatureStateChanged, refresh);
    tree.RefreshOpenConditions();
}
