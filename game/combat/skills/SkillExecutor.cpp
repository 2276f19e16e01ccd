/*
 * Carries one cast from PlaySkill to its end. A routine compares the elapsed share of the duration
 * with the configured points and shows the warning, clears it and sets off the effect as each is
 * passed. The effect goes to one of three helpers, whose routines may run on after the cast is
 * over. castNumber ties the routine to its cast: ending it or starting another raises the number,
 * and a routine with an older one leaves without touching the new state.
 */
#include "game/combat/skills/SkillExecutor.h"

#include "engine/time/Time.h"
#include "game/core/AudioControl.h"

COMPONENT_TYPE(SkillExecutor)

float SkillExecutor::CalculateSkillDuration(const SkillRuntimeEntry& skill, bool forceInstantCast) {
    const ClipRef& clip = skill.Definition->Animation.SkillAnimation;
    // Without a clip the result is 0 even when SkillDuration is set, and the cast then runs
    // through within PlaySkill.
    if (forceInstantCast || !clip) return 0;
    return skill.SkillDuration > 0 ? skill.SkillDuration : clip->length;
}

bool SkillExecutor::PlaySkill(const SkillRuntimeRef& skill, const SkillContextRef& context, Callback<const SkillRuntimeRef&> onFinished) {
    if (!skill || !skill->Definition || !context || isCasting || !IsActive()) return false;
    currentRuntime = skill;
    finishCallback = std::move(onFinished);
    isCasting = true;
    // Taken before the listeners hear of the start: if one of them cancels, castNumber has moved
    // on and Cast never enters its loop.
    const int number = ++castNumber;
    context->Prepare(skill, GetNode());
    SkillStarted(*skill);
    // Its first part runs in this call: it may be over by then, cancelled, or followed by the next one.
    RoutineHandle cast = StartRoutine(Cast(context, number));
    // A cast that is already over has raised castNumber; storing its handle then could overwrite
    // that of a skill started from its callback.
    if (number == castNumber) executeRoutine = cast;
    else cast.Stop();
    return true;
}

Routine SkillExecutor::Cast(SkillContextRef context, int number) {
    const SkillDefinition& skill = *context->Definition;
    const SkillChargeConfig& charge = skill.Charge;
    const float duration = CalculateSkillDuration(*context->Runtime, context->ForceInstantCast), rounding = 1e-5f;
    const double start = Time::Now();
    // Each happens once, in this order.
    bool willWarn = charge.Enabled && charge.ShowSkillWarning, willStopWarning = willWarn, willRelease = true;
    DropSkillExecutor::BatchRef falling;
    if (skill.UsesDrop()) falling = drops.Begin(context, duration);
    while (number == castNumber) {
        if (context->IsDead()) {
            CancelCurrentSkill(false);
            co_return;
        }
        // With a duration of 2, one second gives a share of 0.5. A duration of 0 never reaches the
        // division and gives 1.
        const float elapsed = float(Time::Now() - start) + rounding, share = elapsed < duration ? elapsed / duration : 1;
        if (share >= Clamp01(charge.StartNormalized) && std::exchange(willWarn, false)) {
            if (context->EnsureReleaseParametersLocked("charge warning start")) ShowWarning(*context, duration);
        }
        if (share >= Clamp01(charge.EndNormalized) && std::exchange(willStopWarning, false)) ClearWarning();
        if (share >= Clamp01(skill.Release.ReleaseTriggerNormalized) && std::exchange(willRelease, false))
            TriggerSkillEffect(context, falling);
        // The points are clamped to 1, so at a share of 1 each check above has had its turn, even
        // if one long frame jumped over them all.
        if (share >= 1) break;
        co_await NextFrame();
    }
    // The effect itself may have led to a cancel or to another skill, which must not be finished
    // from here.
    if (number == castNumber) FinishCurrentSkill(true);
}

void SkillExecutor::TriggerSkillEffect(const SkillContextRef& context, const DropSkillExecutor::BatchRef& falling) {
    const SkillDefinition& skill = *context->Definition;
    // Without locked parameters nothing is released, yet the cast still runs on to its end and
    // reports it.
    if (!context->EnsureReleaseParametersLocked("release")) return;
    if (!skill.Visual.SoundKey.empty()) AudioControl::ShowSFX(skill.Visual.SoundKey);
    switch (skill.ExecutionType) {
    case SkillExecutionType::DirectHit:
    case SkillExecutionType::AreaDuration: return ranges.Execute(context);
    case SkillExecutionType::ProjectileLogic: return projectiles.Execute(context);
    case SkillExecutionType::DropLogic: return drops.Release(context, falling);
    case SkillExecutionType::MoveCaster: break;
    }
    Log::Warning(fmt::format("[SkillExecutor] {0} execution type {1} is not supported by SkillExecutor.",
        skill.GetDisplayName(), EnumName(skill.ExecutionType)));
}

// ---- the warning

static RangeWarning* CreateWarning(const SkillRangeConfig& range, Vec3 origin, Vec3 direction, float seconds) {
    using enum AttackRangeShapeType;
    constexpr float pointRadius = 0.5f;
    switch (range.ShapeType) {
    case Point: return RangeWarning::CreateCircle(origin, pointRadius, seconds);
    case Circle: return RangeWarning::CreateCircle(origin, range.Radius, seconds);
    case Sector: return RangeWarning::CreateSector(origin, direction, range.SectorRadius, range.SectorAngle, seconds);
    case Rectangle: return RangeWarning::CreateRectangle(origin, origin + direction * range.Length, range.Width, seconds);
    case Line: return RangeWarning::CreateRectangle(origin, origin + direction * range.LineLength, range.LineWidth, seconds);
    }
    return nullptr;
}

void SkillExecutor::ShowWarning(const SkillCastContext& context, float skillDuration) {
    const SkillDefinition& skill = *context.Definition;
    // With a start of 0.25, an end of 0.75 and a duration of 2 the warning gets 1 second.
    const float seconds = (Clamp01(skill.Charge.EndNormalized) - Clamp01(skill.Charge.StartNormalized)) * skillDuration;
    ClearWarning();
    currentWarning = CreateWarning(skill.SkillRange, context.GetReleasePosition(), context.LockedReleaseDirection, seconds);
}

void SkillExecutor::ClearWarning() {
    if (currentWarning) currentWarning->Stop();
    currentWarning = nullptr;
}

// ---- the end

void SkillExecutor::FinishCurrentSkill(bool notifyFinished) {
    castNumber++;
    isCasting = false;
    ClearWarning();
    // Both are taken out of the fields before anyone is told, because a listener or the callback
    // may call PlaySkill, which fills them again.
    const SkillRuntimeRef skill = std::exchange(currentRuntime, nullptr);
    const auto callback = std::exchange(finishCallback, {});
    if (!skill || !notifyFinished) return;
    SkillFinished(*skill);
    callback(skill);
}

void SkillExecutor::CancelCurrentSkill(bool notifyFinished) {
    std::exchange(executeRoutine, {}).Stop();
    // Lasting effects stop before the end is told; otherwise a skill begun by a listener would
    // lose its own effects here.
    for (SkillEffects* each : std::initializer_list<SkillEffects*>{&ranges, &drops, &projectiles}) each->CancelAll();
    FinishCurrentSkill(notifyFinished);
}

// Its routines stop with it: nothing may be left on the ground.
void SkillExecutor::OnDisable() { CancelCurrentSkill(false); }
