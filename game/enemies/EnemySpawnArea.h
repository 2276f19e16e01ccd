// A circle on the ground where foes of one kind live. A king has it for himself: it is ringed in red, and he doesn't leave it.
#pragma once

#include "engine/object/Node.h"
#include "engine/time/Tween.h"
#include "game/enemies/EnemyPatrolPath.h"

#include <span>

class AI;
class AICreatTimeTip;
class AIMap;
class AreaModel;
class BaseEnemy;
class LineRenderer;
class Template;

enum class EnemySpawnAreaType : int { Normal, OnlyOne };                     // OnlyOne: for bosses and for who sleeps offline
DESCRIBE_ENUM(EnemySpawnAreaType, Normal, OnlyOne)

// When its foes come: with its own area, at once, or with the area before.
enum class EnemySpawnInitializationTiming : int { CurrentAreaUnlock, SceneStart, PreviousAreaUnlock };
DESCRIBE_ENUM(EnemySpawnInitializationTiming, CurrentAreaUnlock, SceneStart, PreviousAreaUnlock)

class EnemySpawnArea : public Component {
    COMPONENT(EnemySpawnArea, Component, areaType, initializationTiming, spawnId, enemyID, useBossTip, radius, bossWarningShowDistance,
              normalSpawnCount, patrolPath)
public:
    int SpawnID() const { return spawnId; }
    int ConfiguredEnemyID() const { return enemyID; }
    EnemySpawnInitializationTiming InitializationTiming() const { return initializationTiming; }
    float Radius() const { return radius; }
    EnemyPatrolPath* PatrolPath() const { return patrolPath.Get(); }
    const std::vector<Ref<BaseEnemy>>& SpawnedEnemies() const { return spawnedEnemies; }
    bool IsOnlyOne() const { return areaType == EnemySpawnAreaType::OnlyOne; }
    bool IsInitialized() const { return isInitialized; }
    Vec3 Center() const { return GetNode().Position(); }
    bool IsInsideLeash(Vec3 position, float extraDistance = 0) const;        // heights don't count

    bool IsInitializationDue(int areaIndex, int unlockedAreaIndex) const;
    // Its one attempt, once it is due. While the foe's template still loads it isn't.
    bool TryInitialize(AIMap& map, Node& parent, AreaModel& model);
    Vec3 GetRandomSpawnPosition(const AIMap* map) const { return ResolveSpawnPosition(map, false); }
    Vec3 ResolveSpawnPosition(const AIMap* map, bool isBoss) const;

    bool BeginOfflineCooldown(const BaseEnemy& enemy);   // false: this circle can't keep its time
    void ReviveSleepingEnemy();

    // ---- the chains that fall with the last king
    void BindBossChains(std::span<Node* const> chains);  // three
    void PlayBossChainFall(const AI& source, float duration);
    void RestoreBossChains(const AI& source);

    void OnDestroy() override;

private:
    bool Build(AIMap& map, Node& parent);
    void FindSpawnCount(int& count, bool& isBoss, std::string& fault) const;
    void InitializeRuntime(AreaModel& model);
    void ReportConfigurationError(const AIMap& map, const std::string& reason) const;
    void EnsureBossRangeVisual();
    void RefreshBossRangeVisual();
    const AI* Boss() const;                              // none when its first foe isn't one
    bool ValidateBossChainSource(const AI* source) const;
    void SynchronizeBossChains();
    void SetBossChainPose(Vec3 degrees);
    void StopBossChainFall() { bossChainFall.Stop(); }

    EnemySpawnAreaType areaType = EnemySpawnAreaType::Normal;
    EnemySpawnInitializationTiming initializationTiming = EnemySpawnInitializationTiming::CurrentAreaUnlock;
    int spawnId = -1, enemyID = 0;
    bool useBossTip = false;
    float radius = 5, bossWarningShowDistance = 10;
    int normalSpawnCount = 1;
    Ref<EnemyPatrolPath> patrolPath;

    std::vector<Ref<BaseEnemy>> spawnedEnemies;
    Ref<AICreatTimeTip> respawnTip;
    Ref<AIMap> runtimeMap;
    Ref<LineRenderer> bossRange;
    std::vector<Ref<Node>> bossChains;
    Tween bossChainFall;
    bool hasAttemptedInitialization = false, isInitialized = false;
};
