#include "tools/playtest/Game.h"

#include "engine/object/Scene.h"
#include "game/core/DataContral.h"
#include "game/core/GameTypes.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/BaseEnemy.h"
#include "game/guidance/BaseTask.h"
#include "game/guidance/TaskModel.h"
#include "game/ui/UIRoot.h"
#include "tools/playtest/Lessons.h"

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
    if (name == "Lessons") return std::to_string(LessonsLearnt());
    if (name == "Task" && DataContral::HasWorld()) return std::to_string(DataContral::Task().Tasks().empty() ? 0 : DataContral::Task().Tasks().front()->ID());
    if (const auto currency = EnumFromName<CurrencyType>(name); currency && DataContral::HasWorld())
        return std::to_string(int64_t(DataContral::CurrentWorld().GetCurrency(*currency)));
    return {};
}

std::vector<Node*> FoesOf(const Node& area) {
    std::vector<Node*> foes;
    for (const Ref<BaseEnemy>& foe : area.Need<AIMap>().AIList) if (foe) foes.push_back(&foe->GetNode());
    return foes;
}

bool IsAlive(const Node& foe) { return foe.IsActive() && !foe.Need<BaseEnemy>().IsDeath && !foe.Need<BaseEnemy>().IsSleep; }
float FootOf(const Node& foe) { return foe.Need<BaseEnemy>().BodyRadius(); }
