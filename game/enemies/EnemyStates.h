// What a foe does in each of its states. Transitions: AI.cpp has those that hits bring, EnemyVisibilityManager those of deep sleep.
#pragma once

#include "game/enemies/IState.h"

#include <memory>

class AI;

// None for Idle, which is only a way to stand.
std::unique_ptr<IState> MakeEnemyState(AI& npc, AIState state);
