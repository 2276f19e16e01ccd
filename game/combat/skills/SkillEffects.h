// What a cast sets off, and what may outlive it: lasting areas, falling things, volleys. It ends by itself, with its caster, or
// when everything is called off; whatever it has put into the world then goes with its routine.
#pragma once

#include "game/combat/skills/SkillDamageResolver.h"

class SkillExecutor;

class SkillEffects {
public:
    explicit SkillEffects(SkillExecutor& executor) : executor(executor) {}
    SkillEffects(const SkillEffects&) = delete;
    void CancelAll();

protected:
    // From the pool; it goes back by itself when its life is over. None without an effect.
    static Node* Show(const TemplateRef& effect, Vec3 position, Quat rotation = {});
    void StartTracked(Routine routine);
    static bool HasCome(double time);                    // in game time; ninety frames of 1/90 are one second
    static Routine WaitUntilOrDead(double time, SkillContextRef context);
    // One hit, told to whoever listens.
    void ApplyRangeDamage(const SkillCastContext& context, Vec3 origin, float damageScale = 1, const SkillRangeConfig* range = nullptr,
        SkillHitTargets* hitOnceTargets = nullptr) const;

    SkillExecutor& executor;                             // routines run on it

private:
    std::vector<RoutineHandle> activeRoutines;
    int cancelCount = 0;
};

// Everybody in the skill's shape: at once, or again and again in an area that stays.
class StandardRangeSkillExecutor : public SkillEffects {
public:
    using SkillEffects::SkillEffects;
    void Execute(const SkillContextRef& context);

private:
    struct Area;
    Routine HitAfterDelay(SkillContextRef context, Vec3 origin, float delay);
    Routine RunArea(SkillContextRef context, Vec3 origin);
    Routine WaitInArea(std::shared_ptr<Area> area, double time) const;
    void Tick(Area& area) const;
    bool StartEntrance(const std::shared_ptr<Area>& area);
    static Routine MoveEntrance(std::shared_ptr<Area> area, Vec3 start);
};

// Things that fall on marked places, each hitting everybody around it.
class DropSkillExecutor : public SkillEffects {
public:
    using SkillEffects::SkillEffects;
    struct Batch;                                        // the things of one cast: they are gone with the last who keeps it
    using BatchRef = std::shared_ptr<Batch>;
    BatchRef Begin(const SkillContextRef& context, float skillDuration);     // when the cast starts
    void Release(const SkillContextRef& context, BatchRef batch);            // when it takes effect

private:
    static void PrepareInstances(Batch& batch);
    void SpawnPreparedInstances(const BatchRef& batch);
    Routine SpawnInstancesSequentially(BatchRef batch, float interval);
    Routine ReleasePreparedInstances(BatchRef batch, float interval);
    void SpawnInstance(const BatchRef& batch, size_t index);
    void ReleaseInstance(const BatchRef& batch, size_t index);
    Routine ImpactAfterDelay(BatchRef batch, size_t index, float delay);
    void Impact(Batch& batch, size_t index) const;
};

// Shots from the caster's weapon or mouth. They fly on by themselves.
class ProjectileSkillExecutor : public SkillEffects {
public:
    using SkillEffects::SkillEffects;
    void Execute(const SkillContextRef& context);

private:
    static Routine FireBurst(SkillContextRef context, int count);
    static void SpawnProjectile(const SkillCastContext& context, int index, int count);
    static Vec3 ResolveShotDirection(const SkillCastContext& context, Quat rotation, int index, int count, Vec3 start);
};
