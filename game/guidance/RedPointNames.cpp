/*
 * Builds the paths of red points and ties some of them to unlockable features.
 * InitializeOpenConditions hands the tree one condition per path and has it look at them again
 * whenever a feature changes state. The path functions only format strings.
 */
#include "game/guidance/RedPointNames.h"

#include "game/core/EvtDispatcher.h"
#include "game/core/models/FeatureUnlockModel.h"
#include "game/guidance/RedPointTree.h"

std::string RedPointNames::ShopBox(ShopBoxType type, int boxID) {
    return fmt::format("Root|Shop|Box|{0}|{1}", EnumName(type), boxID);
}

std::string RedPointNames::Enemy(int enemyID) { return fmt::format("{0}|{1}", EnemyCollection, enemyID); }
std::string RedPointNames::Task(int taskID) { return fmt::format("{0}|{1}", MainTask, taskID); }

void RedPointNames::InitializeOpenConditions(const FeatureUnlockModel& features) {
    const std::pair<const char*, FeatureId> gates[]{
        {Shop, FeatureId::Shop}, {Shop_FreeDiamond, FeatureId::FreeDiamond}, {Shop_SkinBox, FeatureId::CharacterBox},
        {Equipment, FeatureId::Equipment}, {Equipment_Merge, FeatureId::Merge}, {Evo, FeatureId::Upgrade},
        {Evo_LevelUP, FeatureId::BasicUpgrade}, {Evo_Evolution, FeatureId::AdvancedUpgrade}, {EnemyCollection, FeatureId::Collection},
        {MainTask, FeatureId::Tasks}, {BattlePass, FeatureId::BattlePass}, {TowerBattlePass, FeatureId::Challenge}};
    RedPointTree& tree = RedPointTree::Inst();
    // The conditions outlive this call, so they hold a Ref and answer false when it is empty.
    const Ref<const FeatureUnlockModel> model = &features;
    for (const auto& [path, feature] : gates) tree.SetOpenCondition(path, [model, feature] { return model && model->IsOpen(feature); });
    const EvtDispatcher::Listener refresh = Bind<&RedPointTree::RefreshOpenConditions>(&tree);
    // Removing first is meant for repeated calls, which would otherwise register the refresh
    // twice.
    EvtDispatcher::RemoveListener(Events::OnFeatureStateChanged, refresh);
    EvtDispatcher::AddListener(Events::OnFeatureStateChanged, refresh);
    // Applies the conditions now; otherwise they would first count at the next state change.
    tree.RefreshOpenConditions();
}
