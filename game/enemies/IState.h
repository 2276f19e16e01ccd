// What a unit does at the moment, and how it goes over to something else. Foes and followers both live by it.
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
