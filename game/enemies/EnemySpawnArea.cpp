/*
 * Fills a circle with its foes once and then runs what hangs on them: the boss's warning ring, the
 * offline cooldown and the falling chains. TryInitialize drives the start: it waits until the area
 * is due and the template ready, lets Build place the foes, calls Init on each and ends with
 * InitializeRuntime. Later calls work on spawnedEnemies; the cooldown and the chain fall insist
 * that the caller is the one foe here.
 */
#include "game/enemies/EnemySpawnArea.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/resources/DataAsset.h"
#include "game/actors/BasePlayer.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/GameSupport.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/enemies/AICreatTimeTip.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/AreaModel.h"
#include "game/enemies/EnemyPatrolPath.h"

COMPONENT_TYPE(EnemySpawnArea)

namespace {
constexpr int BossRangeSegmentCount = 64;
constexpr float BossRangeLineWidth = 0.1f, BossRangeHeightOffset = 0.05f;
constexpr Colour BossRangeColor{1, 0.1f, 0.05f, 0.45f};
constexpr Vec3 BossChainsConnectedRotation{0, 270, 0}, BossChainsFallenRotation{0, 270, 25};

const AIData* FindRowOf(int enemyID) { return FindRow(DataContral::ExcleData().m_AIData, &AIData::ID, enemyID); }
bool IsReady(int enemyID) { return AssetPackageManager::Inst && AssetPackageManager::Inst->IsEnemyReady(enemyID); }
}

bool EnemySpawnArea::IsInsideLeash(Vec3 position, float extraDistance) const {
    // With radius 5 and 2 extra, a foe exactly 7 away still counts as inside.
    return EngineExtension::DistanceXZ(Center(), position) <= radius + extraDistance;
}

// ---- who lives here

bool EnemySpawnArea::IsInitializationDue(int areaIndex, int unlockedAreaIndex) const {
    switch (initializationTiming) {
    case EnemySpawnInitializationTiming::CurrentAreaUnlock: return unlockedAreaIndex >= areaIndex;
    case EnemySpawnInitializationTiming::SceneStart: return true;
    // Area 3 is due once area 2 is unlocked; the floor of 0 lets area 0 use the same rule.
    case EnemySpawnInitializationTiming::PreviousAreaUnlock: return unlockedAreaIndex >= std::max(areaIndex - 1, 0);
    }
    throw ArgumentOutOfRange("initializationTiming", "生成圈初始化时机无效。");
}

bool EnemySpawnArea::TryInitialize(AIMap& map, Node& parent, AreaModel& model) {
    if (hasAttemptedInitialization || !IsInitializationDue(model.Index(), DataContral::CurrentWorld().CurrentAreaIndex())) return false;
    // Still loading: asked again when the templates are there.
    std::string address;
    const bool isKnown = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath)->TryGetUniqueAddress(enemyID, address);
    // An ID missing from the catalogue isn't waited for; it goes on to Build, where readiness is
    // checked again and a failure is logged.
    if (isKnown && !IsReady(enemyID)) return false;
    // Set before Build, so a faulty circle is logged once and not tried again.
    hasAttemptedInitialization = true;
    if (!Build(map, parent)) return false;
    for (const Ref<BaseEnemy>& enemy : spawnedEnemies) enemy->Init(&map);
    InitializeRuntime(model);
    return isInitialized = true;
}

bool EnemySpawnArea::Build(AIMap& map, Node& parent) {
    runtimeMap = map;
    const std::vector<AICreatTimeTip*> tips = GetNode().GetAllInChildren<AICreatTimeTip>();
    if (!tips.empty()) respawnTip = tips.front();

    int count = 0;
    bool isBoss = false;
    std::string fault;
    if (tips.size() > 1) fault = "倒计时 UI 最多只能配置一个";
    else if (!IsReady(enemyID)) fault = "怪物资源尚未准备";
    else FindSpawnCount(count, isBoss, fault);
    if (!fault.empty()) {
        ReportConfigurationError(map, fault);
        return false;
    }

    // Inst is known to exist here, because IsReady returned true above.
    const TemplateRef source = AssetPackageManager::Inst->GetEnemyTemplate(enemyID);
    const bool isFixed = source->Prototype().Need<AI>().IsFixedPosition();
    for (int i = 0; i < count; i++) {
        // Fixed foes take the exact centre without a look at the navigation mesh.
        const Vec3 position = isFixed ? Center() : ResolveSpawnPosition(&map, isBoss);
        AI& enemy = Instantiate(*source, position, GetNode().Rotation(), &parent).Need<AI>();
        enemy.SetSpawnArea(this);
        enemy.SetUseBossTip(useBossTip);
        spawnedEnemies.emplace_back(enemy);
    }
    return true;
}

void EnemySpawnArea::FindSpawnCount(int& count, bool& isBoss, std::string& fault) const {
    const AIData* row = FindRowOf(enemyID);
    isBoss = row && row->EnemyType == BaseEnemyType::Boss;
    count = IsOnlyOne() ? 1 : normalSpawnCount;
    // The two limits below concern Normal circles, so an OnlyOne circle leaves with a count of 1
    // and no fault.
    if (IsOnlyOne()) return;
    if (row && row->SleepOffline) fault = "Normal 生成圈不能配置离线冷却怪物";
    else if (isBoss) fault = "Boss 怪物必须使用 OnlyOne 生成圈";
}

void EnemySpawnArea::ReportConfigurationError(const AIMap& map, const std::string& reason) const {
    Log::Error(fmt::format("生成圈配置错误：区域 {0}，生成圈 {1}，怪物ID {2}。{3}，已跳过该生成圈。", map.GetNode().name, GetNode().name, enemyID, reason));
}

Vec3 EnemySpawnArea::ResolveSpawnPosition(const AIMap* map, bool isBoss) const {
    constexpr int Tries = 30;
    constexpr float Tolerance = 1;
    const uint32_t mask = map ? map->NavMask() : Areas::All;
    Vec3 found;
    // A boss tries the centre first; random places serve it when there is no ground within the
    // tolerance.
    if (isBoss && Navigation::Sample(Center(), Tolerance, mask, found)) return found;
    for (int i = 0; i < Tries; i++) {
        const Vec2 drawn = Random().InDisc() * radius;
        if (Navigation::Sample(Center() + Vec3{drawn.x, 0, drawn.y}, Tolerance, mask, found)) return found;
    }
    // After 30 misses the centre is the answer, on the mesh if possible, else as it stands.
    return Navigation::Sample(Center(), Tolerance, mask, found) ? found : Center();
}

void EnemySpawnArea::InitializeRuntime(AreaModel& model) {
    if (!spawnedEnemies.empty()) {
        if (respawnTip) respawnTip->Init(model, spawnId);
        if (Boss()) {
            EnsureBossRangeVisual();
            GameSupport::AddListener_FreeUpdate(Bind<&EnemySpawnArea::RefreshBossRangeVisual>(this));
            RefreshBossRangeVisual();
        }
        // The model still lists this circle as asleep: a foe that sleeps offline is told to
        // destroy itself, while for another kind the entry no longer applies and is dropped.
        if (IsOnlyOne() && model.IsSleep(spawnId)) {
            if (spawnedEnemies.front()->IsSleepOffline()) spawnedEnemies.front()->DestroySelf();
            else model.RemoveSleepEnemy(spawnId);
        }
    }
    // Last, because the foe's sleep and death flags decide the chains' pose.
    SynchronizeBossChains();
}

// ---- away, and back again

bool EnemySpawnArea::BeginOfflineCooldown(const BaseEnemy& enemy) {
    // The sleep time is filed under the circle's ID, not the foe's, so the circle must hold
    // exactly this one foe.
    if (IsOnlyOne() && runtimeMap && spawnedEnemies.size() == 1 && spawnedEnemies.front() == &enemy) {
        runtimeMap->AddSleepEnemy(spawnId, enemy.Data->SleepTime);
        return true;
    }
    Log::Error(fmt::format("离线冷却失败：区域 {0}，生成圈 {1}，怪物ID {2} 未满足 OnlyOne 唯一怪物约束。",
        runtimeMap ? runtimeMap->GetNode().name : "未绑定区域", GetNode().name, enemy.ID));
    return false;
}

void EnemySpawnArea::ReviveSleepingEnemy() {
    if (!IsOnlyOne() || spawnedEnemies.size() != 1 || !spawnedEnemies.front()) return;
    if (spawnedEnemies.front()->IsSleep) spawnedEnemies.front()->Revive(true);
}

void EnemySpawnArea::OnDestroy() {
    StopBossChainFall();
    GameSupport::RemoveListener_FreeUpdate(Bind<&EnemySpawnArea::RefreshBossRangeVisual>(this));
}

// ---- the red ring around a king

const AI* EnemySpawnArea::Boss() const {
    const auto* first = spawnedEnemies.empty() ? nullptr : dynamic_cast<const AI*>(spawnedEnemies.front().Get());
    // The cast gives null for a foe of another class, which then counts as no boss.
    return first && first->IsBoss() ? first : nullptr;
}

void EnemySpawnArea::EnsureBossRangeVisual() {
    if (bossRange) return;
    LineRenderer& ring = GetNode().Add<LineRenderer>();
    ring.castsShadow = ring.outline = false;
    // Closed, so the 64 points need no repeated first one; they are world positions, taken once
    // from the centre and radius of this moment.
    ring.isClosed = ring.inWorld = true;
    ring.width = BossRangeLineWidth;
    ring.startColour = ring.endColour = BossRangeColor;
    for (int i = 0; i < BossRangeSegmentCount; i++) {
        // Steps of 360/64 = 5.625 degrees; point 16 is at 90 degrees, straight along z.
        const float angle = 2 * std::numbers::pi_v<float> * float(i) / BossRangeSegmentCount;
        const Vec3 edge = Vec3{std::cos(angle), 0, std::sin(angle)} * std::max(radius, 0.f);
        ring.points.push_back(Center() + Vec3{0, BossRangeHeightOffset, 0} + edge);
    }
    ring.SetEnabled(false);
    bossRange = ring;
}

void EnemySpawnArea::RefreshBossRangeVisual() {
    const AI* boss = Boss();
    const BasePlayer* player = BasePlayer::Inst();
    const bool isThere = boss && boss->GetNode().IsActive() && !boss->IsDeath;
    // Measured from the centre, not the ring: with radius 5 and a show distance of 10, it appears
    // when the player is 5 outside the edge.
    const bool isShown = isThere && player
        && EngineExtension::DistanceXZ(player->CombatTargetPos(), Center()) <= bossWarningShowDistance;
    if (bossRange && bossRange->IsEnabled() != isShown) bossRange->SetEnabled(isShown);
}

// ---- the chains that fall with the last king

void EnemySpawnArea::BindBossChains(std::span<Node* const> chains) {
    const std::string& name = GetNode().name;
    if (!IsOnlyOne() || chains.size() != 3)
        throw ArgumentError(fmt::format("生成圈 {0} 的 Boss 锁链绑定要求 OnlyOne 和三条锁链。", name), "chains");
    for (size_t i = 0; i < chains.size(); i++) {
        if (!chains[i]) throw ArgumentError(fmt::format("生成圈 {0} 的第 {1} 条 Boss 锁链缺失。", name, i + 1), "chains");
        if (std::find(chains.begin(), chains.begin() + std::ptrdiff_t(i), chains[i]) != chains.begin() + std::ptrdiff_t(i))
            throw ArgumentError(fmt::format("生成圈 {0} 的 Boss 锁链引用重复：{1}。", name, chains[i]->name), "chains");
    }
    // Nothing has changed up to here, so a throw above leaves the earlier binding whole. The old
    // fall is stopped before its chains are replaced.
    StopBossChainFall();
    bossChains.assign(chains.begin(), chains.end());
    SetBossChainPose(BossChainsConnectedRotation);
}

bool EnemySpawnArea::ValidateBossChainSource(const AI* source) const {
    const std::string failed = "Boss 锁链联动失败：生成圈 " + GetNode().name;
    if (!IsOnlyOne() || !source || spawnedEnemies.size() != 1 || !(spawnedEnemies.front() == source)) {
        Log::Error(failed + " 的调用来源不是本圈唯一怪物。");
        return false;
    }
    // A chain's node can be destroyed after binding; checking here keeps the callers from
    // following an empty reference.
    for (const Ref<Node>& chain : bossChains) {
        if (chain) continue;
        Log::Error(failed + " 的已绑定锁链已丢失。");
        return false;
    }
    return true;
}

void EnemySpawnArea::SynchronizeBossChains() {
    if (bossChains.empty()) return;
    // Anything but a single AI gives null, which ValidateBossChainSource logs as an error.
    const auto* boss = spawnedEnemies.size() == 1 ? dynamic_cast<const AI*>(spawnedEnemies.front().Get()) : nullptr;
    if (!ValidateBossChainSource(boss)) return;
    SetBossChainPose(boss->IsSleep || boss->IsDeath ? BossChainsFallenRotation : BossChainsConnectedRotation);
}

void EnemySpawnArea::PlayBossChainFall(const AI& source, float duration) {
    if (bossChains.empty() || !ValidateBossChainSource(&source)) return;
    if (duration <= 0) return SetBossChainPose(BossChainsFallenRotation);
    StopBossChainFall();
    Sequence fall;
    // Each turn starts at time 0, so the chains fall together. InQuad speeds up: at half the
    // duration a quarter of the turn is done, about 6 of 25 degrees from the connected pose.
    for (const Ref<Node>& chain : bossChains)
        fall.Insert(0, Tweens::Rotate(*chain, BossChainsFallenRotation, duration).SetEase(Ease::InQuad));
    bossChainFall = fall;
}

void EnemySpawnArea::RestoreBossChains(const AI& source) {
    if (!bossChains.empty() && ValidateBossChainSource(&source)) SetBossChainPose(BossChainsConnectedRotation);
}

void EnemySpawnArea::SetBossChainPose(Vec3 degrees) {
    // A fall still running would go on turning the chains away from this pose.
    StopBossChainFall();
    for (const Ref<Node>& chain : bossChains) chain->SetLocalDegrees(degrees);
}
