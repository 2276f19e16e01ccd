/*
 * Picks the places a foe wanders to and tells whether a place is on navigation ground it may use.
 * The base class draws points around home and lets the subclass judge them through IsInRange. The
 * local mode goes by its map's mask, the world mode by a mask built from the areas reached so far.
 * Init must come first, since drawing a place reads Enemy.
 */
#include "game/enemies/EnemyMoveAreaMode.h"

#include "engine/base/Random.h"
#include "engine/navigation/Navigation.h"
#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/AI.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemyPatrolPath.h"
#include "game/enemies/EnemySpawnArea.h"

COMPONENT_TYPE(EnemyMoveAreaMode)
COMPONENT_TYPE(LocalEnemyMoveAreaMode)
COMPONENT_TYPE(WorldEnemyMoveAreaMode)

void EnemyMoveAreaMode::Init(AI& enemy) { Enemy = enemy; }

Vec3 EnemyMoveAreaMode::RandomPosAroundHome() {
    constexpr int Tries = 20;
    const float range = Enemy->MoveRandomRange;
    for (int i = 0; i < Tries; i++) {
        // With a range of 3, both offsets lie between -3 and 3, so a corner is about 4.2 from
        // home; the height stays that of home.
        const Vec3 candidate = Enemy->InitPos + Vec3{Random().Float(-range, range), 0, Random().Float(-range, range)};
        if (IsInRange(candidate)) return candidate;
    }
    return Enemy->InitPos;
}

uint32_t LocalEnemyMoveAreaMode::AreaMask() const { return Enemy->m_Map ? Enemy->m_Map->NavMask() : Areas::All; }

Vec3 LocalEnemyMoveAreaMode::GetRandomPos() {
    const EnemySpawnArea* circle = Enemy->SpawnArea.Get();
    if (!circle) return RandomPosAroundHome();
    if (const EnemyPatrolPath* path = circle->PatrolPath()) {
        Vec3 point;
        if (TryGetPatrolPoint(*path, point)) return point;
        // The failure is logged, then the circle below serves instead.
        path->IsValid() ? path->ReportSamplingFailureOnce() : path->ReportInvalidConfigurationOnce();
    }
    return circle->GetRandomSpawnPosition(Enemy->m_Map.Get());
}

bool LocalEnemyMoveAreaMode::TryGetPatrolPoint(const EnemyPatrolPath& path, Vec3& point) const {
    for (int i = 0; i < EnemyPatrolPath::MaxRuntimeSamples; i++) {
        Vec3 drawn;
        if (!path.TryGetRandomPatrolPoint(drawn)) return false;
        // Snapping to the mesh can move the point off the path's strip, so it is tested again.
        if (Navigation::Sample(drawn, 1, AreaMask(), point) && path.ContainsWorldPoint(point)) return true;
    }
    return false;
}

bool LocalEnemyMoveAreaMode::IsInRange(Vec3 pos) {
    Vec3 found;
    return Navigation::Sample(pos, 0.3f, AreaMask(), found);
}

void WorldEnemyMoveAreaMode::Init(AI& enemy) {
    EnemyMoveAreaMode::Init(enemy);
    RefreshAreaMask();
    Enemy->SetNavMeshAreaMask(areaMask);
}

void WorldEnemyMoveAreaMode::RefreshAreaMask() {
    areaMask = Areas::Walkable;                          // the gates between them
    // With area 2 current, the mask holds areas 0, 1 and 2 besides Walkable.
    for (int area = 0; area <= DataContral::CurrentWorld().CurrentAreaIndex(); area++) areaMask |= Areas::Area(area);
}

Vec3 WorldEnemyMoveAreaMode::GetRandomPos() {
    // Done at each draw, as the current area may have moved on since Init; the foe gets the same
    // mask that judges the points.
    RefreshAreaMask();
    Enemy->SetNavMeshAreaMask(areaMask);
    return RandomPosAroundHome();
}

bool WorldEnemyMoveAreaMode::IsInRange(Vec3 pos) {
    Vec3 found;
    return Navigation::Sample(pos, 0.3f, areaMask, found);
}
