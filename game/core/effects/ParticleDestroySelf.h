// A life of some seconds. At its end the node goes back to its pool, or away if it has none.
#pragma once

#include "game/core/effects/ObjectPool.h"

enum class PoolType : int { Pool_OBJ, Pool_Effect, Pool_Sound };
DESCRIBE_ENUM(PoolType, Pool_OBJ, Pool_Effect, Pool_Sound)

class ParticleDestroySelf : public Pooled {
    COMPONENT(ParticleDestroySelf, Pooled, UsePool, poolType, Time)
public:
    bool UsePool = true;
    PoolType poolType = PoolType::Pool_Effect;
    float Time = 2;                                      // seconds of game time

    void RefreshTime(float seconds);                     // begins anew, also for later lives of this node

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnSpawned() override;
    void OnDespawned() override;

private:
    bool IsEffect() const { return UsePool && poolType == PoolType::Pool_Effect; }
    void RestartLifecycle(float seconds);
    void CompleteLifecycle(bool atFrameEnd);

    float secondsLeft = 0;
    bool lifecycleRunning = false;
    bool isCompleting = false;                           // until the pool has taken an effect back
};
