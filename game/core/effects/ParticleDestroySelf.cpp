/*
 * Counts down game time and then destroys the node or hands it to the pool that poolType names. An
 * effect can also end early, by being disabled or by being lent under a parent that is off. These
 * ways meet in CompleteLifecycle, where isCompleting keeps an end from being handled twice.
 */
#include "game/core/effects/ParticleDestroySelf.h"

#include "engine/time/Time.h"
#include "game/core/effects/Pool_Effect.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/effects/Pool_Sound.h"

COMPONENT_TYPE(ParticleDestroySelf)

void ParticleDestroySelf::RefreshTime(float seconds) {
    Time = seconds;
    if (IsActive() && !isCompleting) RestartLifecycle(seconds);
}

void ParticleDestroySelf::OnEnable() { if (!isCompleting) RestartLifecycle(Time); }

// A pool switches off what it takes back. What is switched off with its parent goes back on its own.
void ParticleDestroySelf::OnDisable() {
    // CompleteLifecycle clears lifecycleRunning before it removes the node, so a disable caused by
    // that removal stops here.
    if (isCompleting || !lifecycleRunning || (UsePool && !IsEffect())) return;
    CompleteLifecycle(true);
}

void ParticleDestroySelf::OnSpawned() {
    if (!IsEffect() || isCompleting) return;
    // Under an inactive parent the effect goes back at once, and Pool_Effect then returns none to
    // its caller.
    if (GetNode().IsActive()) return RestartLifecycle(Time);
    lifecycleRunning = true;
    CompleteLifecycle(false);
}

void ParticleDestroySelf::OnDespawned() {
    if (IsEffect()) lifecycleRunning = isCompleting = false;
}

void ParticleDestroySelf::RestartLifecycle(float seconds) {
    lifecycleRunning = true;
    secondsLeft = seconds;
}

void ParticleDestroySelf::OnFrame() {
    // The member Time hides the clock's name, hence the leading colons.
    if (lifecycleRunning && (secondsLeft -= ::Time::Delta()) <= 0) CompleteLifecycle(false);
}

void ParticleDestroySelf::CompleteLifecycle(bool atFrameEnd) {
    if (isCompleting) return;
    lifecycleRunning = false;
    isCompleting = true;
    Node& node = GetNode();
    if (!UsePool) return Destroy(node);
    if (!IsEffect()) {
        // OnDespawned resets the flag for effects only; left set here, it would keep the next life
        // from starting.
        isCompleting = false;
        return poolType == PoolType::Pool_OBJ ? Pool_OBJ::RemoveResources(&node) : Pool_Sound::RemoveResources(&node);
    }
    // When the pool refuses, the flag is cleared so that a later end can try again.
    if (!(atFrameEnd ? Pool_Effect::TryRemoveResourcesDeferred(&node) : Pool_Effect::TryRemoveResources(&node))) isCompleting = false;
}
