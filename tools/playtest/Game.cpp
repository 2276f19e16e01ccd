#include "tools/playtest/Game.h"

#include "engine/object/Scene.h"
#include "game/core/DataContral.h"
#include "game/core/GameTypes.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/BaseEnemy.h"
#include "game/guidance/EventPermeate.h"
#include "game/guidance/TutorialManager.h"
#include "game/guidance/TutorialScript.h"
#include "game/ui/UIRoot.h"

void StartGame(const std::string& scene) {
    if (scene != "S0") DataContral::LoadData();
    Scenes::Load(scene);
}

void OpenScreen(const std::string& panel) { UIRoot::Add(panel); }

Node* Hero() {
    Node* hero = nullptr;
    for (const auto& root : Scenes::Current().roots)
        root->ForEachBelow([&](Node& node) {
            if (!hero && node.IsActive() && (node.FindComponentNamed("MainPlayer") || node.FindComponentNamed("TowerPlayer"))) hero = &node;
        });
    return hero;
}

std::optional<std::string> GameValue(const std::string& name) {
    if (const auto currency = EnumFromName<CurrencyType>(name); currency && DataContral::HasWorld())
        return std::to_string(int64_t(DataContral::CurrentWorld().GetCurrency(*currency)));
    return {};
}

bool LetsThrough(const Node& lid, const Node& control) {
    const EventPermeate* const filter = lid.Get<EventPermeate>();
    return filter && filter->Target() && (filter->Target()->IsBelow(control) || control.IsBelow(*filter->Target()));
}

void SkipLessons() {
    TutorialManager* const tutorial = TutorialManager::Instance();
    if (!tutorial) throw InvalidOperation("the main scene isn't there yet");
    const auto skip = [&](TutorialType type, const std::vector<TutorialGroup>& groups) {
        for (const TutorialGroup& group : groups) tutorial->SaveGroup(type, group.Id);
        tutorial->StopTutorial(type);
    };
    skip(TutorialType::Mainline, CreateMainlineGroups());
    skip(TutorialType::Merge, CreateMergeGroups());
    skip(TutorialType::Advanced, CreateAdvancedGroups());
    tutorial->StartTutorial(TutorialType::Mainline, CreateMainlineGroups());     // it finds nothing left to teach
}

std::vector<Node*> FoesOf(const Node& area) {
    std::vector<Node*> foes;
    for (const Ref<BaseEnemy>& foe : area.Need<AIMap>().AIList) if (foe) foes.push_back(&foe->GetNode());
    return foes;
}

bool IsAlive(const Node& foe) { return foe.IsActive() && !foe.Need<BaseEnemy>().IsDeath && !foe.Need<BaseEnemy>().IsSleep; }
float FootOf(const Node& foe) { return foe.Need<BaseEnemy>().BodyRadius(); }
