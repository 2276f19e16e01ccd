/*
 * Keeps the handles of routines that outlast the call that began them, so that all can be stopped
 * together, and holds the waiting, hitting and showing that the kinds of skill share. A handle
 * enters through StartTracked and leaves once a later start finds it ended or CancelAll stops it.
 */
#include "game/combat/skills/SkillEffects.h"

#include "engine/time/Time.h"
#include "game/combat/skills/SkillExecutor.h"
#include "game/core/effects/Pool_Effect.h"

void SkillEffects::StartTracked(Routine routine) {
    std::erase_if(activeRoutines, [](const RoutineHandle& each) { return !each.IsRunning(); });
    const int before = cancelCount;
    RoutineHandle started = executor.StartRoutine(std::move(routine));       // its first part may have called everything off
    // During that first part the handle was not in the list yet, so CancelAll could not reach it;
    // the changed count tells that it must stop as well.
    if (before != cancelCount) started.Stop();
    else if (started.IsRunning()) activeRoutines.push_back(std::move(started));
}

void SkillEffects::CancelAll() {
    cancelCount++;
    // The list is emptied before the first Stop, so nothing that a stop sets off can disturb the
    // walk.
    for (RoutineHandle& each : std::exchange(activeRoutines, {})) each.Stop();
}

bool SkillEffects::HasCome(double time) { return Time::Now() + 1e-5 >= time; }

Routine SkillEffects::WaitUntilOrDead(double time, SkillContextRef context) {
    while (!HasCome(time) && !context->IsDead()) co_await NextFrame();
}

void SkillEffects::ApplyRangeDamage(const SkillCastContext& context, Vec3 origin, float damageScale, const SkillRangeConfig* range,
    SkillHitTargets* hitOnceTargets) const {
    const SkillHitResult result = SkillDamageResolver::ApplyRangeDamage(context, origin, damageScale, range, hitOnceTargets);
    if (!result.Targets.empty()) Show(context.Definition->Visual.HitVfx, origin);
    executor.SkillHit(result);
}

Node* SkillEffects::Show(const TemplateRef& effect, Vec3 position, Quat rotation) {
    return effect ? Pool_Effect::SpawnAt(effect, position, rotation) : nullptr;
}
