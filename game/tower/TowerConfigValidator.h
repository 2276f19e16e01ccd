// The rules that a floor of the tower must keep, and the floor as they find it. The game asks before each fight, the build for
// all floors.
#pragma once

#include "engine/object/Template.h"

#include <functional>
#include <map>
#include <vector>

struct AIData;
struct EnemyTemplateCatalog;
struct GameConfigurations;
struct TowerEnemyData;
struct TowerLayerData;
struct TowerTemplateData;

struct TowerRuntimeFloorConfig {
    const TowerLayerData* LayerData = nullptr;
    std::map<int, const TowerEnemyData*> EnemyBySeat;    // 1 to 4
    std::map<int, const AIData*> AIDataByEnemyID;
    std::map<int, TemplateRef> TemplateByEnemyID;
    std::vector<const TowerTemplateData*> SpawnRows;     // in the table's order
    int TotalEnemyCount = 0;
};

namespace TowerConfigValidator {
inline constexpr int MinSeat = 1, MaxSeat = 4;

// By the tables alone, or with the template of each foe as well. Raises InvalidOperation at the first broken rule.
using FindTemplate = std::function<TemplateRef(const TowerEnemyData& seat)>;
TowerRuntimeFloorConfig Read(int floor, const GameConfigurations& tables, const FindTemplate& findTemplate = {});

// With foes that are loaded. False, with a log line, when the floor can't be fought.
bool TryValidateStatic(int floor, const EnemyTemplateCatalog* catalog, TowerRuntimeFloorConfig& config, std::string& error);
}
