// What a foe does at the moment.
#pragma once

#include "engine/base/Describe.h"

class IState {
public:
    virtual ~IState() = default;
    virtual void OnEnter() {}
    virtual void OnUpdate() {}                           // every frame
    virtual void OnFreeUpdate() {}                       // some six times a second
    virtual void OnExit() {}
};

enum class AIState : int { Idle, Patrol, FearRun, Follow, Attack, DisengageReturn, Death, DeepSleep, BossIdle };
DESCRIBE_ENUM(AIState, Idle, Patrol, FearRun, Follow, Attack, DisengageReturn, Death, DeepSleep, BossIdle)
