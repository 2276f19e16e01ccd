/*
 * Brings a floor's enemies into the battle from a list of plans, one per enemy. TryPrepare expands
 * the spawn rows into plans in order of time, and repeated TryPrewarmStep calls build the first
 * batch hidden; until that is complete Tick does nothing. Tick then takes each plan through a
 * warning ring to its spawn. Enemies marked idle are reused by later plans of their seat. An
 * exception during the battle stops all further spawning and fires Failed, while Cleanup returns
 * everything to the unprepared state.
 */
#include "game/tower/TowerSpawnController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/navigation/Navigation.h"
#include "game/actors/BasePlayer.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/core/effects/Pool_Effect.h"
#include "game/core/tables/WorldRows.h"
#include "game/enemies/AI.h"
#include "game/enemies/EnemyBehaviorProfile.h"
#include "game/tower/TowerConfigValidator.h"
#include "game/tower/TowerEnemyMoveAreaMode.h"
#include "game/tower/TowerSpawnWarningVisual.h"

COMPONENT_TYPE(TowerSpawnController)

using EngineExtension::DistanceXZ;

// As strong as the floor says, and never losing sight of the hero.
static AIData CreateRuntimeAIData(const AIData& source, const TowerEnemyData& seat) {
    // Works on a copy, so the table row shared by other seats and floors keeps its values.
    AIData data = source;
    data.DPSValue = seat.EnemyDPS;
    data.HP = seat.EnemyHP;
    data.MoveSpeed = data.FollowSpeed = seat.EnemyMoveSpeed;
    data.BehaviorTemplate = int(EnemyBehaviorTemplate::LocalAggressiveChase);
    data.AttFollowRange = std::numeric_limits<float>::max();
    if (seat.SkillID.find_first_not_of(' ') != std::string::npos) data.SkillId = seat.SkillID;
    return data;
}

// ---- before the battle

bool TowerSpawnController::TryPrepare(const TowerRuntimeFloorConfig& config, BasePlayer* hero, std::string& error) {
    // Runs before the checks, so a refused call leaves nothing of the floor before.
    Cleanup();
    const auto refuse = [&](const char* why) {
        error = std::string("爬塔刷怪准备失败：") + why;
        Log::Error(error);
        return false;
    };
    if (config.SpawnRows.empty()) return refuse("运行时楼层配置为空。");
    if (!hero) return refuse("玩家引用为空。");
    if (maximumEnemyCount < 1) return refuse("在场怪物上限必须大于零。");
    // Written as a negated comparison so that NaN is refused too.
    if (!(initialSpawnInterval > 0) || !std::isfinite(initialSpawnInterval)) return refuse("首批出生间隔必须是有限正数。");
    player = hero;
    for (const TowerTemplateData* row : config.SpawnRows) {
        const TowerEnemyData* const seat = config.EnemyBySeat.at(row->EnemySeat);
        // A row with CreatNum 3 becomes three plans, each with its own ring, place and time of
        // spawning.
        plans.insert(plans.end(), size_t(row->CreatNum),
            {row, seat, config.AIDataByEnemyID.at(seat->EnemyID), config.TemplateByEnemyID.at(seat->EnemyID)});
    }
    const auto dueAt = [](const SpawnPlan& plan) { return plan.Row->CreatTime; };
    std::ranges::stable_sort(plans, {}, dueAt);
    // The first batch is whatever shares the earliest time, up to the limit on the field. Times 0,
    // 0, 0, 5 with a limit of 2 give 2; the third plan is then treated like the later ones. The
    // stable sort keeps the table's order among equal times.
    initialSpawnCount = size_t(std::min<std::ptrdiff_t>(std::ranges::count(plans, dueAt(plans.front()), dueAt), maximumEnemyCount));
    return true;
}

bool TowerSpawnController::TryPrewarmStep(bool& isComplete, std::string& error) {
    isComplete = false;
    try {
        if (plans.empty()) throw InvalidOperation("本层尚未准备。");
        // Builds at most one enemy per call, which spreads the cost. The number already built is
        // the index of the next plan.
        if (floorEnemies.size() < initialSpawnCount) {
            FloorEnemy& made = CreateEnemy(plans[floorEnemies.size()], player->Pos());
            made.enemy->GetNode().SetActive(false);
            // Idle means free to take: Spawn finds these by seat, just as it finds recycled ones.
            made.isIdle = true;
        }
    } catch (const std::exception& reason) {
        error = std::string("爬塔预热失败：") + reason.what();
        return false;
    }
    isComplete = isPrewarmed = floorEnemies.size() >= initialSpawnCount;
    return true;
}

TowerSpawnController::FloorEnemy& TowerSpawnController::CreateEnemy(const SpawnPlan& plan, Vec3 position) {
    Node& node = Instantiate(*plan.Template, position, plan.Template->Prototype().LocalRotation(), enemyRoot.Get());
    AI& enemy = node.Need<AI>();
    floorEnemies.push_back({enemy, plan.Row->EnemySeat, false});
    node.GetOrAdd<TowerEnemyMoveAreaMode>();
    // Bound once at creation and not in Spawn, so a reused enemy doesn't count its death twice.
    enemy.LogicalDied.Add(Bind<&TowerSpawnController::OnEnemyLogicalDied>(this));
    return floorEnemies.back();
}

void TowerSpawnController::Cleanup() {
    for (const SpawnPlan& plan : plans) if (plan.WarningObject) Destroy(*plan.WarningObject);
    for (const FloorEnemy& each : floorEnemies) {
        if (!each.enemy) continue;
        each.enemy->UnbindTowerSpawnOwner();
        Destroy(each.enemy->GetNode());
    }
    plans.clear();
    floorEnemies.clear();
    player = nullptr;
    initialSpawnCount = 0;
    spawnedCount = defeatedCount = warningCount = 0;
    nextInitialWarningTime = nextInitialSpawnTime = 0;
    isPrewarmed = hasFailed = false;
}

// ---- the battle

void TowerSpawnController::Tick(float elapsedTime) {
    if (!isPrewarmed || hasFailed) return;
    try {
        // Goes in order of time, so when places are short the earlier plans get them.
        for (size_t i = 0; i < plans.size(); i++) if (!plans[i].Spawned) Advance(i, elapsedTime);
    } catch (const std::exception& reason) {
        FailRuntime(std::string("爬塔刷怪失败：") + reason.what());
    }
}

void TowerSpawnController::Advance(size_t index, float elapsedTime) {
    SpawnPlan& plan = plans[index];
    const bool isInitial = index < initialSpawnCount;
    if (!plan.WarningStarted) {
        if (!CanStartWarning(index, elapsedTime)) return;
        PositionPlan(plan);
        StartWarning(plan, elapsedTime);
        // Spaces out the rings of the first batch; later plans have no such gap.
        if (isInitial) nextInitialWarningTime = elapsedTime + initialSpawnInterval;
    }
    const float progress = (elapsedTime - plan.WarningStartedAt) / Const::TowerSpawnWarningDuration;
    plan.WarningObject->Need<TowerSpawnWarningVisual>().SetProgress(Clamp01(progress));
    // The first batch also waits for the gap between spawns. If a long frame completes two rings
    // at once, only one enemy appears and the other follows after the interval.
    if (progress < 1 || (isInitial && elapsedTime < nextInitialSpawnTime)) return;
    if (isInitial) nextInitialSpawnTime = elapsedTime + initialSpawnInterval;
    try {
        Spawn(plan);
    } catch (const std::exception& reason) {
        // Adds wave, seat and enemy to the reason before Tick reports it.
        throw InvalidOperation(fmt::format("波次 {0}、槽位 {1}、EnemyID {2} 实例化异常。\n{3}",
            plan.Row->AttWave, plan.Row->EnemySeat, plan.EnemyData->EnemyID, reason.what()));
    }
}

// The first come one by one, and before all others.
bool TowerSpawnController::CanStartWarning(size_t plan, float elapsedTime) const {
    // A ring already holds a place. With a limit of 5, three alive and two rings let no further
    // warning start.
    if (elapsedTime < plans[plan].Row->CreatTime || AliveCount() + warningCount >= maximumEnemyCount) return false;
    // Plans after the first batch wait until its last ring has started, even if their own time has
    // come.
    return plan < initialSpawnCount ? elapsedTime >= nextInitialWarningTime : plans[initialSpawnCount - 1].WarningStarted;
}

void TowerSpawnController::PositionPlan(SpawnPlan& plan) const {
    Vec3 reachable;
    if (!player || !Navigation::Sample(player->Pos(), navMeshSampleDistance, Areas::All, reachable))
        throw InvalidOperation(fmt::format("波次 {0} 预警前玩家不在有效 NavMesh 上。", plan.Row->AttWave));
    std::vector<Vec3> occupied;
    // Only places of the same wave keep their distance. The plan itself isn't in the list, as its
    // warning hasn't started.
    for (const SpawnPlan& other : plans)
        if (other.WarningStarted && other.Row->AttWave == plan.Row->AttWave) occupied.push_back(other.Position);
    if (!TrySampleSpawnPosition(reachable, occupied, plan.Position))
        throw InvalidOperation(fmt::format("波次 {0}、槽位 {1} 在 {2} 次采样内无法得到有效位置。",
            plan.Row->AttWave, plan.Row->EnemySeat, sampleAttemptCount));
}

// position is overwritten by each try and is valid only when this returns true.
bool TowerSpawnController::TrySampleSpawnPosition(Vec3 reachablePlayerPoint, const std::vector<Vec3>& occupied, Vec3& position) const {
    for (int i = 0; i < sampleAttemptCount; i++) {
        const Vec2 drawn = Random().InDisc() * SpawnRadius;
        if (!Navigation::Sample({drawn.x, 0, drawn.y}, navMeshSampleDistance, Areas::All, position)) continue;
        // Sampling can shift the drawn point, so the radius around the origin is checked again,
        // along with the distance to the player.
        if (DistanceXZ(position, {}) > SpawnRadius || DistanceXZ(position, player->Pos()) < PlayerSafeRadius) continue;
        if (std::ranges::any_of(occupied, [&](Vec3 other) { return DistanceXZ(position, other) < minimumSpawnSpacing; })) continue;
        NavPath path;
        // A partial path would mean a place cut off from the player, so only a complete one
        // counts.
        if (Navigation::FindPath(reachablePlayerPoint, position, Areas::All, path) && path.status == NavPath::Complete) return true;
    }
    return false;
}

void TowerSpawnController::StartWarning(SpawnPlan& plan, float elapsedTime) {
    Node& ring = spawnWarningTemplate ? Instantiate(*spawnWarningTemplate, &GetNode()) : Node::Create("TowerSpawnWarning", &GetNode());
    ring.SetPosition(plan.Position);
    ring.GetOrAdd<TowerSpawnWarningVisual>().Configure(plan.Row->CreatRadius);
    plan.WarningObject = ring;
    plan.WarningStarted = true;
    plan.WarningStartedAt = elapsedTime;
    warningCount++;
}

void TowerSpawnController::Spawn(SpawnPlan& plan) {
    plan.Spawned = true;
    Destroy(*plan.WarningObject);
    // The seat is enough to match by: on one floor it fixes the EnemyID and with it the template.
    const auto isFree = [&](const FloorEnemy& each) { return each.isIdle && each.seat == plan.Row->EnemySeat; };
    const auto idle = std::ranges::find_if(floorEnemies, isFree);
    FloorEnemy& chosen = idle != floorEnemies.end() ? *idle : CreateEnemy(plan, plan.Position);
    chosen.isIdle = false;
    AI& enemy = *chosen.enemy;
    Node& node = enemy.GetNode();
    node.SetPose(plan.Position, plan.Template->Prototype().LocalRotation());
    // Taken from the prototype and not from the node, or reuse would multiply it again: 1.5 twice
    // would become 2.25.
    node.SetLocalScale(plan.Template->Prototype().LocalScale() * plan.EnemyData->EnemyScale);
    EngineExtension::LookAtXZ(node, player->Pos());
    enemy.InitTowerSpawn(Bind<&TowerSpawnController::RecycleEnemy>(this), CreateRuntimeAIData(*plan.Source, *plan.EnemyData));
    warningCount--;
    spawnedCount++;
    const float size = enemy.BodyRadius() * spawnEffectScalePerRadius;
    Node* const effect = spawnEffectTemplate ? Pool_Effect::GetResources(spawnEffectTemplate, size) : nullptr;
    if (effect) effect->SetPosition(plan.Position);
    EnemySpawned(enemy);
}

void TowerSpawnController::OnEnemyLogicalDied(BaseEnemy& enemy) {
    // Death counts at once, but the enemy is free only after RecycleEnemy. A spawn in between
    // takes another idle one or creates a new one.
    defeatedCount++;
    EnemyDied(dynamic_cast<AI&>(enemy));
}

void TowerSpawnController::RecycleEnemy(AI& enemy) {
    const auto found = std::ranges::find_if(floorEnemies, [&](const FloorEnemy& each) { return each.enemy == &enemy; });
    if (found != floorEnemies.end()) found->isIdle = true;
}

void TowerSpawnController::FailRuntime(const std::string& message) {
    // Set before the listeners are called, so a Tick from one of them does nothing. Enemies
    // already on the field stay until Cleanup.
    hasFailed = true;
    Log::Error(message);
    Failed(message);
}
