/*
 * Ties an area's foes and spawn circles to its AreaModel. OnCreate gathers them from the node's
 * children, Init takes the model and builds the table of circles by id, and InitMap then starts
 * the foes; it relies on that model and table, so Init has to come first. Later, a sleep-over
 * event finds its circle through the same table and has it revive its foe.
 */
#include "game/enemies/AIMap.h"

#include "engine/base/Log.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Node.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/enemies/AreaModel.h"
#include "game/enemies/BaseEnemy.h"
#include "game/enemies/EnemySpawnArea.h"

COMPONENT_TYPE(AIMap)

using EngineExtension::SetActiveBetter;

void AIMap::OnCreate() {
    Node& node = GetNode();
    UnlockTra = node.Find("Unlock");
    LockTra = node.Find("Lock");
    for (BaseEnemy* each : node.GetAllInChildren<BaseEnemy>(false)) AIList.emplace_back(each);
    for (EnemySpawnArea* each : node.GetAllInChildren<EnemySpawnArea>()) SpawnAreas.emplace_back(each);
    centerTra = node.Find("Center");
    runtimeEnemyRoot = node.Find("RuntimeEnemies");
    if (!runtimeEnemyRoot) runtimeEnemyRoot = Node::Create("RuntimeEnemies", &node);
}

void AIMap::OnDestroy() { EvtDispatcher::RemoveListener(Events::OnEnemySleepOver, Bind<&AIMap::OnEnemySleepOver>(this)); }

void AIMap::Init(AreaModel& model) {
    if (hasInitializedArea) return;
    mapModel = model;
    RegisterSpawnAreas();
    // Needs the table filled just before; with an empty one every sleep record would look stale
    // and be removed.
    DropStaleRecords();
    EvtDispatcher::AddListener(Events::OnEnemySleepOver, Bind<&AIMap::OnEnemySleepOver>(this));
    hasInitializedArea = true;
    RefreshState();
}

void AIMap::RegisterSpawnAreas() {
    spawnAreasById.clear();
    for (const Ref<EnemySpawnArea>& each : SpawnAreas) {
        if (!each) continue;
        const int spawnId = each->SpawnID();
        const std::string who = fmt::format("生成圈注册失败：区域 {0}，生成圈 {1}，怪物ID {2}",
            GetNode().name, each->GetNode().name, each->ConfiguredEnemyID());
        if (spawnId <= 0) {
            Log::Error(who + " 的 SpawnID 无效，已跳过。");
            continue;
        }
        // The first circle to claim an id keeps it. If two carry 7, the second is logged here, and
        // InitMap passes it over because FindSpawnArea(7) returns the first.
        const auto [holder, isNew] = spawnAreasById.emplace(spawnId, each);
        if (!isNew) Log::Error(fmt::format("{0} 与生成圈 {1} 使用了相同 SpawnID {2}，已跳过后者。", who, holder->second->GetNode().name, spawnId));
    }
}

void AIMap::DropStaleRecords() {
    // Loops over a copy, so removing records can't disturb the iteration.
    for (const int spawnId : std::vector<int>(mapModel->GetSleepingSpawnIDs())) {
        const EnemySpawnArea* circle = FindSpawnArea(spawnId);
        if (!circle || !circle->IsOnlyOne()) mapModel->RemoveSleepEnemy(spawnId);
    }
}

bool AIMap::InitMap() {
    // Read before InitAI sets the flag and before new circle foes join AIList, so it tells of
    // placed foes alone.
    bool hasNew = !hasInitializedPlacedEnemies && !AIList.empty();
    InitAI();
    for (const Ref<EnemySpawnArea>& circle : SpawnAreas) {
        if (!circle || FindSpawnArea(circle->SpawnID()) != circle.Get()) continue;
        // A circle that returns false adds nobody and is asked again on the next InitMap.
        if (!circle->TryInitialize(*this, *runtimeEnemyRoot, *mapModel)) continue;
        for (const Ref<BaseEnemy>& enemy : circle->SpawnedEnemies()) if (enemy) AIList.push_back(enemy);
        hasNew = true;
    }
    return hasNew;
}

void AIMap::InitAI() {
    if (hasInitializedPlacedEnemies) return;
    ShowAI();
    for (const Ref<BaseEnemy>& enemy : AIList) if (enemy) enemy->Init(this);
    hasInitializedPlacedEnemies = true;
}

void AIMap::ShowAI() { for (const Ref<BaseEnemy>& enemy : AIList) if (enemy) enemy->Show(); }

void AIMap::HideAI() { for (const Ref<BaseEnemy>& enemy : AIList) if (enemy) enemy->Hide(); }

void AIMap::RefreshState() {
    SetActiveBetter(UnlockTra, mapModel->IsUnlock());
    SetActiveBetter(LockTra, !mapModel->IsUnlock());
}

void AIMap::AddSleepEnemy(int spawnId, float time) { mapModel->AddSleepEnemy(spawnId, time); }

int AIMap::AreaIndex() const { return mapModel->Index(); }

Vec3 AIMap::CenterPos() const { return centerTra->Position(); }

bool AIMap::IsInArea(Vec3 pos) const {
    constexpr float Tolerance = 0.5f;
    Vec3 found;
    return Navigation::Sample(pos, Tolerance, NavMask(), found) && Distance(pos, found) < Tolerance;
}

bool AIMap::IsInRange(Vec3 pos) const {
    // Stricter than IsInArea: ground 0.4 away is within that one's 0.5 but beyond the 0.3 searched
    // here.
    Vec3 found;
    return Navigation::Sample(pos, 0.3f, NavMask(), found);
}

EnemySpawnArea* AIMap::FindSpawnArea(int spawnId) const {
    const auto found = spawnAreasById.find(spawnId);
    return found == spawnAreasById.end() ? nullptr : found->second.Get();
}

void AIMap::OnEnemySleepOver(const EvtArgs& args) {
    // Each area has its own id table, so an event for another area must stop here, or it could
    // revive a circle that happens to share the id.
    if (args.Get<int>(0) != mapModel->Index()) return;
    if (EnemySpawnArea* circle = FindSpawnArea(args.Get<int>(1))) circle->ReviveSleepingEnemy();
}
