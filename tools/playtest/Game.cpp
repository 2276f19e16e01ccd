/*
 * Answers the play-tester's questions about this game by reading its scenes and models, and starts
 * the game or opens a panel for it. Money, tasks and belongings are read only while a world is
 * loaded; without one they come back empty. The hero and the foes are found in the node tree and
 * in an area's AIMap.
 */
#include "tools/playtest/Game.h"

#include "engine/object/Scene.h"
#include "game/core/DataContral.h"
#include "game/core/GameTypes.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/BaseEnemy.h"
#include "game/goals/BaseTask.h"
#include "game/goals/TaskModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/ui/UIRoot.h"
#include "tools/playtest/Lessons.h"

void StartGame() { Scenes::Load("S0"); }

void OpenScreen(const std::string& panel) { UIRoot::Add(panel); }

Node* Hero() {
    // The walk goes on after a find, but the first active match is kept.
    Node* hero = nullptr;
    for (const auto& root : Scenes::Current().roots)
        root->ForEachBelow([&](Node& node) {
            if (!hero && node.IsActive() && (node.FindComponentNamed("MainPlayer") || node.FindComponentNamed("TowerPlayer"))) hero = &node;
        });
    return hero;
}

std::optional<std::string> GameValue(const std::string& name) {
    if (name == "Lessons") return std::to_string(LessonsLearnt());
    // No task at all is told as 0. Without a world the name falls through to the currencies, and
    // those need a world as well.
    if (name == "Task" && DataContral::HasWorld())
        return std::to_string(DataContral::Task().Tasks().empty() ? 0 : DataContral::Task().Tasks().front()->ID());
    if (const auto currency = EnumFromName<CurrencyType>(name); currency && DataContral::HasWorld())
        return std::to_string(int64_t(DataContral::CurrentWorld().GetCurrency(*currency)));
    return {};
}

// Belongings and NameOfBelonging share this layout: 0 to 10 are money, 11 is experience, 12 is
// weapons. Change both together, and raise the number if CurrencyType grows.
constexpr size_t MoneyKinds = 11;

std::vector<int64_t> Belongings() {
    if (!DataContral::HasWorld()) return {};
    const WorldModel& world = DataContral::CurrentWorld();
    std::vector<int64_t> has;
    for (size_t type = 0; type < MoneyKinds; type++) has.push_back(int64_t(world.GetCurrency(CurrencyType(type))));
    has.push_back(world.Exp->LV());
    has.push_back(int64_t(DataContral::Weapon().ItemList().size()));
    return has;
}

std::string NameOfBelonging(size_t index) {
    return index < MoneyKinds ? std::string(EnumName(CurrencyType(index))) : index == MoneyKinds ? "experience" : "weapons";
}

std::vector<Node*> FoesOf(const Node& area) {
    std::vector<Node*> foes;
    // The list can hold empty references, which are skipped; the dead and the sleeping stay in, so
    // ask IsAlive before going after one.
    for (const Ref<BaseEnemy>& foe : area.Need<AIMap>().AIList) if (foe) foes.push_back(&foe->GetNode());
    return foes;
}

bool IsAlive(const Node& foe) { return foe.IsActive() && !foe.Need<BaseEnemy>().IsDeath && !foe.Need<BaseEnemy>().IsSleep; }
float FootOf(const Node& foe) { return foe.Need<BaseEnemy>().BodyRadius(); }
