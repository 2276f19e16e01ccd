// Lets the foes of a floor rise: a ring of light tells where, two seconds later somebody stands there. The first of them are made
// before the battle, one a frame, and who has fallen is used again.
//
//     if (!spawner.TryPrepare(config, hero, error)) ...
//     while (!isComplete) spawner.TryPrewarmStep(isComplete, error);                      // one a frame
//     spawner.Tick(secondsOfBattle);                                                      // each frame
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Template.h"

#include <vector>

class AI;
class BaseEnemy;
class BasePlayer;
struct AIData;
struct TowerEnemyData;
struct TowerRuntimeFloorConfig;
struct TowerTemplateData;

class TowerSpawnController : public Component {
    COMPONENT(TowerSpawnController, Component, maximumEnemyCount, spawnEffectTemplate, spawnEffectScalePerRadius, initialSpawnInterval,
              enemyRoot, spawnWarningTemplate, minimumSpawnSpacing, sampleAttemptCount, navMeshSampleDistance)
public:
    // False for a floor that can't be fought; nothing is prepared then.
    bool TryPrepare(const TowerRuntimeFloorConfig& config, BasePlayer* hero, std::string& error);
    bool TryPrewarmStep(bool& isComplete, std::string& error);
    void Tick(float elapsedTime);
    void Cleanup();                                      // nobody is left

    int TotalCount() const { return int(plans.size()); }
    int SpawnedCount() const { return spawnedCount; }
    int DefeatedCount() const { return defeatedCount; }
    int AliveCount() const { return spawnedCount - defeatedCount; }
    bool AllScheduledSpawned() const { return !plans.empty() && spawnedCount == TotalCount(); }

    Listeners<AI&> EnemySpawned{"TowerSpawnController.EnemySpawned"}, EnemyDied{"TowerSpawnController.EnemyDied"};
    Listeners<const std::string&> Failed{"TowerSpawnController.Failed"};     // once: nobody comes any more

private:
    static constexpr float SpawnRadius = 9.6f;           // around the middle of the scene
    static constexpr float PlayerSafeRadius = 4;

    struct SpawnPlan {
        const TowerTemplateData* Row;
        const TowerEnemyData* EnemyData;
        const AIData* Source;
        TemplateRef Template;
        Vec3 Position{};
        bool WarningStarted = false, Spawned = false;
        float WarningStartedAt = 0;
        Ref<Node> WarningObject;
    };
    struct FloorEnemy {
        Ref<AI> enemy;
        int seat;
        bool isIdle;                                     // switched off, ready to rise
    };

    void Advance(size_t plan, float elapsedTime);
    bool CanStartWarning(size_t plan, float elapsedTime) const;
    void PositionPlan(SpawnPlan& plan) const;
    bool TrySampleSpawnPosition(Vec3 reachablePlayerPoint, const std::vector<Vec3>& occupied, Vec3& position) const;
    void StartWarning(SpawnPlan& plan, float elapsedTime);
    void Spawn(SpawnPlan& plan);
    FloorEnemy& CreateEnemy(const SpawnPlan& plan, Vec3 position);
    void RecycleEnemy(AI& enemy);
    void OnEnemyLogicalDied(BaseEnemy& enemy);
    void FailRuntime(const std::string& message);

    int maximumEnemyCount = 30;                          // alive or announced
    TemplateRef spawnEffectTemplate, spawnWarningTemplate;                   // none: no effect; a plain ring
    float spawnEffectScalePerRadius = 2;
    float initialSpawnInterval = 0.05f;                  // seconds between two of the first
    Ref<Node> enemyRoot;
    float minimumSpawnSpacing = 0.75f;                   // metres between those of a wave
    int sampleAttemptCount = 64;
    float navMeshSampleDistance = 1;

    Ref<BasePlayer> player;
    std::vector<SpawnPlan> plans;                        // in the order in which they are due
    std::vector<FloorEnemy> floorEnemies;
    size_t initialSpawnCount = 0;                        // of the plans that are due first
    int spawnedCount = 0, defeatedCount = 0, warningCount = 0;
    float nextInitialWarningTime = 0, nextInitialSpawnTime = 0;
    bool isPrewarmed = false, hasFailed = false;
};
