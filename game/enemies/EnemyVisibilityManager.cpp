/*
 * Sorts registered foes into visibility tiers by what the main camera sees, and moves patrolling
 * ones in and out of deep sleep by their distance to the player. OnFrame goes round the list in
 * portions, with checkIndex marking whose turn is next, while the Refresh calls evaluate at once.
 * Both ways end in EvaluateEnemy, which takes the tier from ResolveTier.
 */
#include "game/enemies/EnemyVisibilityManager.h"

#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "game/actors/BasePlayer.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/enemies/AI.h"

COMPONENT_TYPE(EnemyVisibilityManager)

EnemyVisibilityManager& EnemyVisibilityManager::Instance() {
    // Relies on OnCreate having set inst by the time Add returns.
    if (!inst) Node::Create(ManagerName).Add<EnemyVisibilityManager>();
    return *inst;
}

void EnemyVisibilityManager::OnCreate() {
    // A second manager removes its own node and leaves inst to the first; OnDestroy compares for
    // the same reason.
    if (inst) return Destroy(GetNode());
    inst = this;
}

void EnemyVisibilityManager::OnDestroy() { if (inst == this) inst = nullptr; }

void EnemyVisibilityManager::Register(AI* enemy) {
    if (!enemy) return;
    std::vector<Ref<AI>>& enemies = Instance().enemies;
    if (std::find(enemies.begin(), enemies.end(), enemy) == enemies.end()) enemies.emplace_back(enemy);
}

void EnemyVisibilityManager::Unregister(AI* enemy) {
    // Asks inst rather than Instance(), so that a foe signing off doesn't create a manager.
    if (!inst || !enemy) return;
    const auto found = std::find(inst->enemies.begin(), inst->enemies.end(), enemy);
    if (found == inst->enemies.end()) return;
    // With checkIndex 5 and the foe at 2 erased, the next in turn moves from 5 to 4, and the index
    // with it.
    if (size_t(found - inst->enemies.begin()) < inst->checkIndex) inst->checkIndex--;        // nobody loses his turn
    inst->enemies.erase(found);
}

void EnemyVisibilityManager::RefreshEnemyNow(AI* enemy) { if (enemy) Instance().EvaluateEnemy(*enemy); }

void EnemyVisibilityManager::RefreshAllNow() {
    if (!inst) return;
    for (size_t i = 0; i < inst->enemies.size(); i++) if (AI* enemy = inst->enemies[i].Get()) inst->EvaluateEnemy(*enemy);
}

void EnemyVisibilityManager::OnFrame() {
    // With 20 checks and 50 foes, a full round takes two and a half frames.
    const size_t checks = std::min(size_t(std::max(checksPerFrame, 1)), enemies.size());
    for (size_t i = 0; i < checks && !enemies.empty(); i++) {
        if (checkIndex >= enemies.size()) checkIndex = 0;
        AI* enemy = enemies[checkIndex].Get();
        // The next foe slides into the freed slot, so the index stays; the removal still uses up
        // one check.
        if (!enemy) {
            enemies.erase(enemies.begin() + std::ptrdiff_t(checkIndex));
            continue;
        }
        // Moves on before evaluating, so that Unregister corrects the index rightly should the foe
        // leave the list meanwhile.
        checkIndex++;
        EvaluateEnemy(*enemy);
    }
}

void EnemyVisibilityManager::EvaluateEnemy(AI& enemy) {
    if (!enemy.IsActive() || enemy.IsDeath || enemy.IsSleep) return;
    const EnemyVisibilityTier tier = ResolveTier(enemy);
    const BasePlayer* player = BasePlayer::Inst();
    if (player && !enemy.IsTowerEnemy()) {
        const float distance = EngineExtension::DistanceXZ(player->CenterPos(), enemy.CenterPos());
        const bool isFar = tier == EnemyVisibilityTier::FarOffscreen;
        // Only Patrol leads to sleep, so a fighting foe or a boss in BossIdle stays awake. The
        // exit distance must stay below the enter distance, or a foe between them would wake and
        // fall asleep by turns.
        if (isFar && distance >= Const::EnemyDeepSleepEnterDistance && enemy.CurrentState() == AIState::Patrol) {
            enemy.ChangeState(AIState::DeepSleep);
        } else if (enemy.IsDeepSleeping() && (!isFar || distance <= Const::EnemyDeepSleepExitDistance)) {
            enemy.ChangeState(AIState::Patrol);
            return enemy.SetVisibilityTier(tier, true);
        }
    }
    enemy.SetVisibilityTier(tier, false);
}

EnemyVisibilityTier EnemyVisibilityManager::ResolveTier(const AI& enemy) const {
    if (!IsShowNpc) return EnemyVisibilityTier::FarOffscreen;
    const Camera* camera = Camera::Main();
    // Without a camera nothing can be judged, so nobody is hidden.
    if (!camera) return EnemyVisibilityTier::Visible;
    const Vec3 centre = enemy.CenterPos(), reach = Vec3::One() * enemy.VisibilityCheckRadius();
    if (camera->Sees({centre - reach, centre + reach})) return EnemyVisibilityTier::Visible;
    // Comes in nearer than it went out, so that nobody flickers at the edge.
    const float margin = enemy.VisibilityTier() == EnemyVisibilityTier::FarOffscreen ? nearEnterViewportMargin : nearExitViewportMargin;
    // The top is tested too, for a tall foe whose centre is already beyond the margin.
    const bool isNear = IsInsideExpandedViewport(*camera, centre, margin) || IsInsideExpandedViewport(*camera, enemy.TopPos(), margin);
    return isNear ? EnemyVisibilityTier::NearOffscreen : EnemyVisibilityTier::FarOffscreen;
}

bool EnemyVisibilityManager::IsInsideExpandedViewport(const Camera& camera, Vec3 worldPosition, float margin) {
    const Vec3 view = camera.WorldToViewport(worldPosition);
    // A point behind the camera can have x and y within the limits, hence the test of z.
    return view.z > 0 && view.x >= -margin && view.x <= 1 + margin && view.y >= -margin && view.y <= 1 + margin;
}
