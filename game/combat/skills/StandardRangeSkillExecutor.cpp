/*
 * Applies range hits: one at once, one after a delay, or a series of ticks in an area that stays.
 * Execute picks the way, and whatever has to wait runs as a tracked routine, so CancelAll ends it.
 * RunArea and MoveEntrance share one Area: the first ticks in it and keeps it in place, the second
 * flies an effect towards it and may hand that node over as the loop. When RunArea ends, the Area
 * is cleared, and MoveEntrance takes the missing entrance node as its sign to stop.
 */
#include "engine/time/Time.h"
#include "game/combat/skills/SkillExecutor.h"

// An area on the ground, as long as it lasts.
struct StandardRangeSkillExecutor::Area {
    SkillContextRef context;
    Vec3 origin;
    Ref<Node> loop, entrance;                            // what shows it; what still flies there
    SkillHitTargets hitOnceTargets;
    int appliedCount = 0;

    const SkillDefinition& Skill() const { return *context->Definition; }
    // Both settings are needed: an area released anywhere but at the caster's position stays put,
    // even in FollowCaster mode.
    bool FollowsCaster() const {
        return Skill().AreaDuration.AnchorMode == SkillAreaAnchorMode::FollowCaster
            && Skill().ReleasePosition == SkillReleasePositionType::CasterPosition;
    }
    void ShowLoop() {
        if (const TemplateRef& effect = context->Runtime->AreaLoopVfx) loop = Instantiate(*effect, origin, context->ReleaseRotation());
    }
    void Clear() {
        for (Ref<Node>* each : {&loop, &entrance})
            if (Node* const shown = std::exchange(*each, nullptr).Get()) Destroy(*shown);
    }
};

void StandardRangeSkillExecutor::Execute(const SkillContextRef& context) {
    const SkillDefinition& skill = *context->Definition;
    const Vec3 origin = context->GetReleasePosition();
    if (skill.UsesAreaDuration()) return StartTracked(RunArea(context, origin));
    Show(context->Runtime->CastVfx, origin, context->ReleaseRotation());
    if (skill.Release.HitDelaySeconds > 0) StartTracked(HitAfterDelay(context, origin, skill.Release.HitDelaySeconds));
    else ApplyRangeDamage(*context, origin);
}

// Context and origin are copies, because the routine outlives the call to Execute; the hit lands
// where the skill was released, even if the caster has moved on.
Routine StandardRangeSkillExecutor::HitAfterDelay(SkillContextRef context, Vec3 origin, float delay) {
    co_await WaitUntilOrDead(Time::Now() + delay, context);
    if (!context->IsDead()) ApplyRangeDamage(*context, origin);
}

// ---- an area that stays

Routine StandardRangeSkillExecutor::RunArea(SkillContextRef context, Vec3 origin) {
    const SkillDefinition& skill = *context->Definition;
    const SkillAreaDurationConfig& config = skill.AreaDuration;
    if (config.TickCount < 1) {
        Log::Warning(fmt::format("[StandardRangeSkillExecutor] {0} has AreaDuration but TickCount is 0.", skill.GetDisplayName()));
        co_return;
    }
    const auto area = std::make_shared<Area>(Area{context, origin});
    // Clearing hangs on a destructor, so the nodes go on an early return and when the routine's
    // frame is destroyed, not just at the regular end.
    const struct Clearing { Area& area; ~Clearing() { area.Clear(); } } clearing{*area};
    if (context->Runtime->CastVfx != context->Runtime->AreaLoopVfx) Show(context->Runtime->CastVfx, origin, context->ReleaseRotation());
    const bool hasEntrance = StartEntrance(area);
    co_await WaitUntilOrDead(Time::Now() + skill.Release.HitDelaySeconds, context);
    // With an entrance the loop is left to MoveEntrance, which decides on arrival what stays to be
    // seen.
    if (!hasEntrance) area->ShowLoop();

    const double start = Time::Now(), duration = std::max(0.f, config.Duration);
    if (config.TickOnStart && !context->IsDead()) Tick(*area);
    const int first = area->appliedCount;
    while (area->appliedCount < config.TickCount) {
        // Times are reckoned from start, so late frames do not add up. With 5 ticks in 4 seconds
        // and one at the start, first is 1 and the others come at 1, 2, 3 and 4; without it they
        // come every 0.8 seconds. A single tick at the start skips the loop, so the divisor is
        // never 0.
        co_await WaitInArea(area, start + duration * (area->appliedCount + 1 - first) / (config.TickCount - first));
        if (context->IsDead()) co_return;
        Tick(*area);
    }
    // Keeps the area standing for its full duration when the ticks are done earlier, as with a
    // single one at the start.
    co_await WaitInArea(area, start + duration);
}

Routine StandardRangeSkillExecutor::WaitInArea(std::shared_ptr<Area> area, double time) const {
    while (!HasCome(time) && !area->context->IsDead()) {
        co_await NextFrame();
        // The wait also moves the area, so the next Tick strikes where the caster stands by then.
        if (area->FollowsCaster()) area->origin = area->context->ResolveCurrentCasterReleasePosition();
        if (area->loop) area->loop->SetPosition(area->origin);
    }
}

void StandardRangeSkillExecutor::Tick(Area& area) const {
    const SkillDefinition& skill = area.Skill();
    const int count = skill.AreaDuration.TickCount;
    // The set belongs to the Area, so with HitOnce it is carried from tick to tick.
    SkillHitTargets* const spared = skill.SkillRange.HitOnce ? &area.hitOnceTargets : nullptr;
    area.appliedCount++;
    // Each tick has its share of the damage: with 5 ticks the scale is 0.2, which adds up to 1
    // over all of them.
    ApplyRangeDamage(*area.context, area.origin, 1 / float(count), nullptr, spared);
    if (!skill.AreaDuration.LogTicks) return;
    Log::Info(fmt::format("[StandardRangeSkillExecutor] {0} {1}/{2}", skill.GetDisplayName(), area.appliedCount, count));
}

// ---- what flies to it first

bool StandardRangeSkillExecutor::StartEntrance(const std::shared_ptr<Area>& area) {
    const SkillEntranceVisualConfig& entrance = area->Skill().Visual.Entrance;
    const SkillCastContext& context = *area->context;
    const TemplateRef& effect = context.Runtime->CastVfx ? context.Runtime->CastVfx : entrance.VfxTemplate;
    // False tells RunArea to show the loop by itself.
    if (!entrance.Enabled || !effect) return false;
    Vec3 start = (context.CasterTransform ? context.CasterTransform->Position() : Vec3{}) + entrance.StartOffset;
    if (entrance.StartPoint == SkillEntranceStartPoint::EffectOrigin) start = area->origin + entrance.StartOffset;
    // When no shoot point can be resolved, the start stays at the caster's position plus the
    // offset.
    if (const Node* const point = entrance.StartPoint == SkillEntranceStartPoint::ShootPoint ? context.ResolveShootPoint() : nullptr)
        start = point->World().Point(entrance.StartOffset);
    // Must be set before the routine starts, since MoveEntrance looks for this node in its first
    // part.
    area->entrance = Instantiate(*effect, start, {});
    StartTracked(MoveEntrance(area, start));
    return true;
}

Routine StandardRangeSkillExecutor::MoveEntrance(std::shared_ptr<Area> area, Vec3 start) {
    const SkillEntranceVisualConfig& entrance = area->Skill().Visual.Entrance;
    const Vec3 destination = area->origin;
    float seconds = entrance.TravelSpeed > 0 ? Distance(start, destination) / entrance.TravelSpeed : 0;
    // A distance of 10 at speed 5 takes 2 seconds, unless a fixed duration replaces it. At 0 the
    // loop below is skipped and the effect arrives at once.
    if (entrance.MoveMode == SkillEntranceMoveMode::FixedDuration) seconds = entrance.TravelDuration;
    for (float elapsed = 0; area->entrance && elapsed < seconds; elapsed += Time::Delta()) {
        const float share = elapsed / seconds, way = entrance.MoveCurve.keys.empty() ? share : Clamp01(entrance.MoveCurve.At(share));
        // The sine is 0 at both ends and 1 halfway, so the full ArcHeight is reached at a share of
        // 0.5.
        const float height = std::sin(share * std::numbers::pi_v<float>) * std::max(0.f, entrance.ArcHeight);
        const Vec3 place = Lerp(start, destination, way) + Vec3::Up() * height;
        const Vec3 move = place - area->entrance->Position();
        // A step shorter than 0.01 gives no reliable direction, so the old rotation is kept.
        const bool turns = entrance.FaceMoveDirection && move.LengthSquared() > 0.0001f;
        area->entrance->SetPose(place, turns ? Quat::Look(move) : area->entrance->Rotation());
        co_await NextFrame();
    }
    if (!area->entrance) co_return;                      // the area was over first
    if (entrance.ArriveAction == SkillEntranceArriveAction::ReuseAsAreaLoop) {
        area->loop = std::exchange(area->entrance, nullptr);
        // The destination was fixed at take-off; an area that follows its caster may have moved
        // since.
        area->loop->SetPosition(area->origin);
        co_return;
    }
    area->Clear();
    if (entrance.ArriveAction == SkillEntranceArriveAction::ReplaceWithAreaLoop) area->ShowLoop();
}
