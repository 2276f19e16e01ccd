/*
 * Walks the hero towards enemies once he has been left alone for a while. Each frame OnFrame
 * checks that hunting is allowed, lets idleTime grow past autoStartDelay and then calls Walk,
 * which chooses between standing, searching and following the current way. FindWay supplies the
 * next corner in moveCorner, and the player is steered towards it. Manual input, a lost permission
 * or disabling the component all end in StopAutoAttack, which starts the wait anew.
 */
#include "game/actors/PlayerAutoAttackController.h"

#include "engine/base/Log.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/models/OtherModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/WorldRows.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/BaseEnemy.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(PlayerAutoAttackController)

static float LevelDistance(Vec3 a, Vec3 b) { return (a - b).Flat().Length(); }

static bool IsPrey(const BaseEnemy* foe, int area) {
    const bool isAlive = foe && !foe->IsDeath && foe->Data;
    // Enemies on another area's map are left out even when they stand within the search radius.
    return isAlive && foe->Data->EnemyType != BaseEnemyType::Boss && foe->m_Map && foe->m_Map->AreaIndex() == area;
}

void PlayerAutoAttackController::OnCreate() {
    player = GetNode().Get<MainPlayer>();
    agent = GetNode().Get<NavAgent>();
    // The physics search fills this ready-made buffer, and only as many entries as the count it
    // returns are read.
    found.resize(64);
    if (player) player->ManualMoveInputReceived.Add(Bind<&PlayerAutoAttackController::StopAutoAttack>(this));
}

void PlayerAutoAttackController::OnDisable() { StopAutoAttack(); }

bool PlayerAutoAttackController::IsAllowed() const {
    const FreeControl* const scene = FreeControl::Inst();
    return player && scene && scene->Player == player && player->CanAutoAttackControl()
        && DataContral::CurrentWorld().Other->IsAutoAttackActive();
}

void PlayerAutoAttackController::StopAutoAttack() {
    // Runs every frame while hunting isn't allowed, so it has to be harmless when repeated;
    // SetAutoAttacking acts only on a change.
    moveTarget = nullptr;
    moveCorner.reset();
    idleTime = scanTimer = 0;
    SetAutoAttacking(false);
}

void PlayerAutoAttackController::SetAutoAttacking(bool value) {
    // The exchange stores the new value and returns the old one, so the player is stopped and
    // notified once per change rather than every frame.
    if (!player || std::exchange(isAutoAttacking, value) == value) return;
    if (!value) player->StopAutoMove();
    player->NotifyAutoAttackStateChanged(value);
}

void PlayerAutoAttackController::OnFrame() {
    if (!IsAllowed()) return StopAutoAttack();
    idleTime += Time::Delta();
    if (idleTime < autoStartDelay) return;
    SetAutoAttacking(true);
    Walk(Time::Delta());
}

void PlayerAutoAttackController::Walk(float seconds) {
    // Someone is within reach, so he stands still and lets the strikes happen. Dropping moveTarget
    // makes the next walk begin with a fresh search.
    if (player->HasAttackableTargetInRange()) {
        moveTarget = nullptr;
        moveCorner.reset();
        return player->StopAutoMove();
    }
    scanTimer -= seconds;
    // A full search runs when the target is lost or scanInterval is over. Between searches the way
    // to the same target is asked for again only at a corner, and otherwise he keeps heading for
    // the one he has.
    if (!IsTargetValid() || scanTimer <= 0) {
        FindNearestEnemyInSearchRange();
        scanTimer = scanInterval;
    } else if (!moveCorner || IsAt(*moveCorner)) {
        FindWay(moveTarget->Pos());
    }
    // A failed FindWay has emptied moveCorner, so he stops here instead of following an old way.
    if (moveTarget && moveCorner) player->ApplyAutoMove(*moveCorner - player->Pos());
    else player->StopAutoMove();
}

bool PlayerAutoAttackController::IsTargetValid() const {
    return moveTarget && !moveTarget->IsDeath && moveTarget->IsActive() && LevelDistance(moveTarget->Pos(), player->Pos()) <= searchRange;
}

// The nearest of them that a way leads to.
void PlayerAutoAttackController::FindNearestEnemyInSearchRange() {
    // Cleared first, so that an unknown area or a search without result leaves no old target
    // behind.
    moveTarget = nullptr;
    moveCorner.reset();
    int area = -1;
    if (!FreeControl::Inst()->TryGetPlayerAreaIndex(area)) return;
    const Vec3 here = player->Pos();
    const int count = Physics::OverlapSphere(here, searchRange, Const::AILayer, true, found);
    foes.clear();
    for (int i = 0; i < count; i++) {
        BaseEnemy* const foe = found[size_t(i)]->GetNode().GetInParents<BaseEnemy>();
        // An enemy with several colliders turns up several times in the buffer but is listed once.
        if (IsPrey(foe, area) && std::ranges::count(foes, foe) == 0) foes.push_back(foe);
    }
    std::ranges::stable_sort(foes, {}, [here](const BaseEnemy* foe) { return LevelDistance(foe->Pos(), here); });
    // Tries the nearest first and stops at the first success, so farther enemies cost no path
    // search. FindWay also leaves moveCorner set for exactly that enemy, so don't call it again
    // for another one afterwards.
    const auto reached = std::ranges::find_if(foes, [this](const BaseEnemy* foe) { return FindWay(foe->Pos()); });
    if (reached != foes.end()) moveTarget = *reached;
}

// Or so near that his next step would go past it.
bool PlayerAutoAttackController::IsAt(Vec3 corner) const {
    // With a Speed of 6 and a frame of 1/30 s the limit is 0.2; at 1/100 s a step is only 0.06 and
    // the floor of 0.1 holds.
    return LevelDistance(corner, player->Pos()) < std::max(0.1f, player->Speed * Time::Delta());
}

bool PlayerAutoAttackController::FindWay(Vec3 to) {
    moveCorner.reset();
    if (!agent || !agent->IsOnMesh()) {
        // The flag lets the warning out once per component, as this can be reached every frame.
        if (!std::exchange(hasWarnedAgentUnavailable, true))
            Log::Warning("[PlayerAutoAttackController] 自动寻敌需要可用的 NavAgent：玩家必须携带该组件并站在导航网格上。");
        return false;
    }
    if (!Navigation::FindPath(player->Pos(), to, agent->areaMask, navPath)) return false;
    // A way that ends short of the enemy is refused. Two corners at least are needed for the
    // iterators below.
    if (navPath.status != NavPath::Complete || navPath.corners.size() < 2) return false;
    // The first corner is the start, so it is skipped. The last isn't tested: if those between are
    // all reached, find_if returns its end, which is the last corner. Of A, B, C, D it tests B and
    // C and falls back to D.
    moveCorner = *std::find_if(navPath.corners.begin() + 1, navPath.corners.end() - 1, [this](Vec3 corner) { return !IsAt(corner); });
    return true;
}
