#include "tools/playtest/Game.h"

#include "engine/object/Scene.h"
#include "game/core/DataContral.h"
#include "game/core/GameTypes.h"
#include "game/core/models/WorldModel.h"

void StartGame(const std::string& scene) {
    if (scene != "S0") DataContral::LoadData();
    Scenes::Load(scene);
}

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
