/*
 * Sends an event foe away and brings it back: it idles before it is switched off, and patrols
 * again from a freshly initialised move area once shown.
 */
#include "game/enemies/AI_Activity.h"

#include "game/enemies/EnemyMoveAreaMode.h"
#include "game/enemies/EnemyVisibilityManager.h"

COMPONENT_TYPE(AI_Activity)

void AI_Activity::InitMoveAreaMode() {
    if (!GetNode().Get<EnemyMoveAreaMode>()) GetNode().Add<WorldEnemyMoveAreaMode>();        // whatever its behaviour would choose
    AI::InitMoveAreaMode();
}

void AI_Activity::Hide() {
    ChangeState(AIState::Idle);
    AI::Hide();
}

void AI_Activity::Show() {
    // A foe that is dead and away can't be called back early.
    if (IsSleep) return;
    if (MoveAreaMode) MoveAreaMode->Init(*this);
    AI::Show();
    ChangeState(AIState::Patrol);
    EnemyVisibilityManager::RefreshEnemyNow(this);
}
