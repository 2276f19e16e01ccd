/*
 * Drops things on places in the world and strikes where they land. One batch for a cast holds the
 * points, the actors and the warnings on the ground. Begin makes the batch and, as the config
 * says, fixes the points and spawns at cast start; Release does what is still to do and lets the
 * waiting drops go. From there a timer leads each drop to its impact, whether or not an actor is
 * to be seen. The routines share ownership of the batch, so it lives at least until the last of
 * them has ended.
 */
#include "engine/base/Random.h"
#include "engine/time/Time.h"
#include "game/combat/skills/DropActor.h"
#include "game/combat/skills/SkillExecutor.h"

using AttackRangeUtility::ToWorldOffset;

struct DropSkillExecutor::Batch {
    struct Drop {
        Vec3 ImpactPosition, SpawnPosition;
        Ref<DropActor> Actor;
        Ref<RangeWarning> ImpactWarning;
        // Spawned is set even when no actor came of it; Released keeps a drop from being let go
        // twice.
        bool Spawned = false, Released = false;
    };
    SkillContextRef context;
    float secondsToRelease = 0;                          // from the start of the cast
    std::vector<Drop> drops;

    const SkillDefinition& Skill() const { return *context->Definition; }
    const SkillDropConfig& Config() const { return Skill().Drop; }
    void StopWarning(Drop& drop) const {
        // The reference is emptied before the stop, so a second call finds nothing to do.
        if (RangeWarning* const warning = std::exchange(drop.ImpactWarning, nullptr).Get()) warning->Stop();
    }
    ~Batch() {                                           // what has not landed by now never will
        // Impact empties both references of a drop that has landed, so such a drop is passed over
        // here.
        for (Drop& drop : drops) {
            StopWarning(drop);
            if (drop.Actor) drop.Actor->Cancel();
        }
    }
};

namespace {
Vec3 RandomPointInQuery(const AttackRangeQuery& query) {
    switch (query.ShapeType) {
    case AttackRangeShapeType::Circle: {
        const Vec2 point = Random().InDisc() * query.Radius;
        return query.Origin + Vec3{point.x, 0, point.y};
    }
    case AttackRangeShapeType::Sector: {                 // the root spreads them evenly over its ground
        // A Unit() of 0.25 gives half the radius, inside which lies a quarter of the ground. The
        // angle runs to both sides of Forward: 90 degrees give -45 to 45.
        const float far = std::sqrt(Random().Unit()) * query.SectorRadius, angle = Random().Float(-0.5f, 0.5f) * query.SectorAngle;
        return query.Origin + Quat::AboutAxis(Vec3::Up(), angle) * query.Forward * far;
    }
    case AttackRangeShapeType::Rectangle:
    case AttackRangeShapeType::Line: {
        const float length = query.Length + query.LineLength, width = query.Width + query.LineWidth;         // the other shape's are 0
        // Aside goes to both sides, ahead only forward from the origin: width 2 and length 6 give
        // -1 to 1 and 0 to 6.
        const float aside = Random().Float(-0.5f, 0.5f) * width, ahead = Random().Unit() * length;
        return query.Origin + ToWorldOffset({aside, ahead}, query.Forward);
    }
    case AttackRangeShapeType::Point: break;
    }
    return query.Origin;
}

std::vector<Vec3> CreateImpactPositions(const SkillCastContext& context) {
    const SkillDropConfig& config = context.Definition->Drop;
    const Vec3 centre = context.GetReleasePosition(), direction = context.LockedReleaseDirection;
    const std::vector<Vec2>& offsets = config.FixedOffsets;
    const AttackRangeQuery zone = context.Definition->SkillRange.CreateRangeQuery(centre, direction, false);
    std::vector<Vec3> points;
    // A count of zero or less still makes one drop.
    for (size_t i = 0, count = size_t(std::max(1, config.Count)); i < count; i++) {
        // Fixed offsets are reused in turn: two offsets for five drops give 0, 1, 0, 1, 0. Without
        // offsets they all fall on the centre.
        if (config.PointMode == DropPointMode::RandomInZone) points.push_back(RandomPointInQuery(zone));
        else points.push_back(offsets.empty() ? centre : centre + ToWorldOffset(offsets[i % offsets.size()], direction));
    }
    return points;
}

Vec3 ResolveSpawnPosition(const SkillCastContext& context, Vec3 impactPosition) {
    const SkillDropConfig& config = context.Definition->Drop;
    const Vec3 centre = context.GetReleasePosition(), caster = context.CasterTransform ? context.CasterTransform->Position() : centre;
    // Forward is the level way from the caster to the centre. When that is a centimetre or less,
    // or there is no caster, the locked direction takes its place.
    const Vec3 way = (centre - caster).Flat(), direction = way.LengthSquared() > 0.0001f ? way : context.LockedReleaseDirection;
    // From above the caster all drops of a batch start at one place; otherwise each starts over
    // its own point.
    const Vec3 base = config.SpawnOrigin == DropActorSpawnOrigin::CasterAbove ? caster : impactPosition;
    return base + AttackRangeUtility::NormalizeForward(direction) * config.SpawnForwardOffset + Vec3::Up() * config.SpawnHeight;
}

void WarnOfFixedOffsets(const SkillDefinition& skill) {
    const SkillDropConfig& config = skill.Drop;
    // Counts as CreateImpactPositions does, so a Count of 0 with one offset is no mismatch.
    if (config.PointMode != DropPointMode::FixedOffsets || size_t(std::max(1, config.Count)) == config.FixedOffsets.size()) return;
    const std::string fault = config.FixedOffsets.empty()
        ? "uses fixed drop offsets, but no offsets are configured. All drops will use the locked center point."
        : fmt::format("drop count ({0}) does not match fixed offset count ({1}). Offsets will be reused by index modulo.",
            config.Count, config.FixedOffsets.size());
    Log::Warning(fmt::format("[DropSkillExecutor] {0} {1}", skill.GetDisplayName(), fault));
}
}

DropSkillExecutor::BatchRef DropSkillExecutor::Begin(const SkillContextRef& context, float skillDuration) {
    const auto batch = std::make_shared<Batch>();
    batch->context = context;
    // A duration of 2 seconds with the trigger at 0.6 gives 1.2. It serves the length of the
    // warnings; the drops themselves wait for the call of Release.
    batch->secondsToRelease = skillDuration * Clamp01(context->Definition->Release.ReleaseTriggerNormalized);
    const SkillDropConfig& config = batch->Config();
    // The points must come before the actors, as the spawn walks the drops made here. If the lock
    // is refused the list stays empty, and Release tries again.
    if (config.PointLockTiming == DropPointLockTiming::CastStart) PrepareInstances(*batch);
    if (config.ActorSpawnTiming == DropActorSpawnTiming::CastStart) SpawnPreparedInstances(batch);
    return batch;
}

void DropSkillExecutor::Release(const SkillContextRef& context, BatchRef batch) {
    const SkillDropConfig& config = batch->Config();
    const bool isLate = batch->drops.empty();
    if (isLate) {
        // The release is now, so a warning made from here on must not add the time of the cast.
        batch->secondsToRelease = 0;
        PrepareInstances(*batch);
    }
    // Empty here means that the lock was refused, and the reason is in the log already.
    if (batch->drops.empty()) return;
    WarnOfFixedOffsets(batch->Skill());
    // Where they come from: he throws them up, or they gather over the place.
    const bool isThrown = config.SpawnOrigin == DropActorSpawnOrigin::CasterAbove && context->CasterTransform;
    const Vec3 from = isThrown ? context->CasterTransform->Position() : context->GetReleasePosition();
    Show(context->Runtime->CastVfx, from, context->ReleaseRotation());
    // Late drops spawn here whatever the spawn timing says, for at cast start there were none to
    // spawn.
    if (isLate || config.ActorSpawnTiming == DropActorSpawnTiming::Release) SpawnPreparedInstances(batch);
    // With another release timing SpawnInstance lets each drop go as soon as it appears.
    if (config.ReleaseTiming == DropReleaseTiming::OnSkillReleaseAll)
        StartTracked(ReleasePreparedInstances(batch, config.ReleaseSchedule == DropSpawnSchedule::Interval ? config.ReleaseInterval : 0));
}

void DropSkillExecutor::PrepareInstances(Batch& batch) {
    if (!batch.context->EnsureReleaseParametersLocked("drop point prepare")) return;
    for (const Vec3 point : CreateImpactPositions(*batch.context))
        batch.drops.push_back({point, ResolveSpawnPosition(*batch.context, point)});
}

// ---- they appear

void DropSkillExecutor::SpawnPreparedInstances(const BatchRef& batch) {
    const SkillDropConfig& config = batch->Config();
    if (config.SpawnSchedule == DropSpawnSchedule::Interval && config.SpawnInterval > 0)
        return StartTracked(SpawnInstancesSequentially(batch, config.SpawnInterval));
    for (size_t i = 0; i < batch->drops.size(); i++) SpawnInstance(batch, i);
}

Routine DropSkillExecutor::SpawnInstancesSequentially(BatchRef batch, float interval) {
    // The times count from one start, so late frames don't add up: with an interval of 0.2 the
    // third drop is due at 0.4. The batch comes by value, because a reference might not outlast
    // the waits.
    const double start = Time::Now();
    for (size_t i = 0; i < batch->drops.size(); i++) {
        co_await WaitUntilOrDead(start + interval * float(i), batch->context);
        if (batch->context->IsDead()) co_return;
        SpawnInstance(batch, i);
    }
}

void DropSkillExecutor::SpawnInstance(const BatchRef& batch, size_t index) {
    const SkillDropConfig& config = batch->Config();
    Batch::Drop& drop = batch->drops[index];
    // Set even if nothing can be shown, because ReleasePreparedInstances waits for it before it
    // goes on.
    drop.Spawned = true;
    const bool waits = config.ReleaseTiming == DropReleaseTiming::OnSkillReleaseAll;
    if (config.ImpactWarningEnabled) {
        // For a batch that appears all at once at cast start, with a fall of 0.8, a release after
        // 1.2 and a release interval of 0.3, the third drop gets 0.8 + 1.2 + 0.6 = 2.6 seconds.
        float seconds = std::max(0.f, config.FallDuration);                  // until it lands
        if (waits && config.ActorSpawnTiming == DropActorSpawnTiming::CastStart) seconds += batch->secondsToRelease;
        if (waits && config.ReleaseSchedule == DropSpawnSchedule::Interval) seconds += std::max(0.f, config.ReleaseInterval) * float(index);
        // A fall without length still gets 0.01, as CreateCircle refuses a duration of 0. It
        // refuses a radius of 0 too, hence the test below.
        drop.ImpactWarning = RangeWarning::CreateCircle(drop.ImpactPosition, config.ImpactRadius, std::max(seconds, 0.01f));
        if (drop.ImpactWarning) drop.ImpactWarning->WaitWhenFull();
    }
    // If there is no thing to show, the drop still strikes in its time.
    if (Node* const thing = Show(config.ActorTemplate, drop.SpawnPosition)) {
        drop.Actor = thing->GetOrAdd<DropActor>();
        drop.Actor->Init({&batch->Skill(), batch->context, int(index), int(batch->drops.size()),
            drop.SpawnPosition, drop.ImpactPosition, config.FallDuration});
    }
    if (!waits) ReleaseInstance(batch, index);
}

// ---- and fall

Routine DropSkillExecutor::ReleasePreparedInstances(BatchRef batch, float interval) {
    const double start = Time::Now();
    for (size_t i = 0; i < batch->drops.size(); i++) {
        // The drops go in order. One that has not appeared yet holds up those behind it; they
        // follow without a further wait if they are there and their time has passed meanwhile.
        co_await WaitUntilOrDead(start + interval * float(i), batch->context);
        while (!batch->drops[i].Spawned && !batch->context->IsDead()) co_await NextFrame();
        if (batch->context->IsDead()) co_return;
        ReleaseInstance(batch, i);
    }
}

void DropSkillExecutor::ReleaseInstance(const BatchRef& batch, size_t index) {
    Batch::Drop& drop = batch->drops[index];
    if (std::exchange(drop.Released, true)) return;
    if (drop.Actor) drop.Actor->Release();
    // This timer, not the actor, decides when the drop strikes.
    StartTracked(ImpactAfterDelay(batch, index, std::max(0.f, batch->Config().FallDuration)));
}

Routine DropSkillExecutor::ImpactAfterDelay(BatchRef batch, size_t index, float delay) {
    co_await WaitUntilOrDead(Time::Now() + delay, batch->context);
    // After the caster's death nothing strikes; what still hangs in the air is cleared away by the
    // batch's destructor.
    if (!batch->context->IsDead()) Impact(*batch, index);
}

void DropSkillExecutor::Impact(Batch& batch, size_t index) const {
    Batch::Drop& drop = batch.drops[index];
    batch.StopWarning(drop);
    if (drop.Actor) drop.Actor->Cancel();
    drop.Actor = nullptr;
    const SkillDropConfig& config = batch.Config();
    Show(config.ImpactVfx, drop.ImpactPosition, batch.context->ReleaseRotation());
    // The blow takes the same ImpactRadius as the warning, around the point fixed at preparation
    // and not around the actor.
    SkillRangeConfig around;
    around.Radius = std::max(0.f, config.ImpactRadius);
    ApplyRangeDamage(*batch.context, drop.ImpactPosition, 1, &around);
}
