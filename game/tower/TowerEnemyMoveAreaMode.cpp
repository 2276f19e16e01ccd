/*
 * Opens all NavMesh areas to a tower enemy: its random position is its start position, and a point
 * is in range when the mesh lies within 0.5.
 */
#include "game/tower/TowerEnemyMoveAreaMode.h"

#include "engine/navigation/Navigation.h"
#include "game/enemies/AI.h"

COMPONENT_TYPE(TowerEnemyMoveAreaMode)

void TowerEnemyMoveAreaMode::Init(AI& enemy) {
    EnemyMoveAreaMode::Init(enemy);
    enemy.SetNavMeshAreaMask(Areas::All);
}

Vec3 TowerEnemyMoveAreaMode::GetRandomPos() { return Enemy->InitPosition(); }

bool TowerEnemyMoveAreaMode::IsInRange(Vec3 pos) {
    Vec3 found;
    return Navigation::Sample(pos, 0.5f, Areas::All, found);
}
