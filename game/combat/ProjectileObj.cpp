/*
 * Flies a pooled projectile from Init until it has hit enough, gets too old or too far, or is
 * disabled. Each frame steers, moves in strides that test for units, and then checks the limits;
 * trigger contacts come in beside that and end in the same Hit. Hit deals the damage, to one unit
 * or to those near, and decides whether the flight goes on. isReady is the shared switch: damage
 * can end the flight in the middle of this, so the loops check it again before they go on.
 */
#include "game/combat/ProjectileObj.h"

#include "engine/animation/Animation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Particles.h"
#include "engine/resources/DataAsset.h"
#include "engine/time/Time.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/combat/LifeStealTipContext.h"
#include "game/core/effects/Pool_Effect.h"

COMPONENT_TYPE(ProjectileObj)

void ReadValue(const Value& value, ProjectileSetRef& out, TemplateScope&) { out = LoadDataAsset<ProjectileSet>(value.Text()); }

void ProjectileObj::OnCreate() {
    body = GetNode().Get<SphereCollider>();
    for (ParticleSystem* each : GetNode().GetAllInChildren<ParticleSystem>()) particles.push_back(each);
    for (TrailRenderer* each : GetNode().GetAllInChildren<TrailRenderer>()) {
        trails.push_back(each);
        // Kept because OnDisable turns emission off; ResetLooks restores it for the next shot.
        trailEmitting.push_back(each->isEmitting);
    }
    for (RigidBody* each : GetNode().GetAllInChildren<RigidBody>()) bodies.push_back(each);
    for (AnimationPlayer* each : GetNode().GetAllInChildren<AnimationPlayer>()) animators.push_back(each);
}

// The node must already stand where the flight begins, since startPosition is read from it and not
// from the shot, and the set must not be null.
void ProjectileObj::Init(ProjectileSetRef newSet, const ShotContext& shot) {
    ClearFlight();
    set = std::move(newSet);
    context = shot;
    startPosition = GetNode().Position();
    isReady = true;
    const Vec3 direction = shot.Direction.LengthSquared() > 0.0001f ? shot.Direction.Normalised() : GetNode().Forward();
    velocity = direction * set->Speed;
    GetNode().SetRotation(Quat::Look(direction));
    ResetLooks();
}

void ProjectileObj::ResetLooks() {
    for (const Ref<AnimationPlayer>& animator : animators) {
        ClipState* const clip = animator && animator->IsActive() ? animator->Current() : nullptr;
        if (!clip) continue;
        clip->SetTime(0);
        animator->Evaluate(0);
    }
    for (size_t i = 0; i < trails.size(); i++) {
        if (!trails[i]) continue;
        trails[i]->Clear();
        trails[i]->isEmitting = trailEmitting[i];
    }
    for (const Ref<ParticleSystem>& each : particles) {
        if (!each) continue;
        each->Stop(false, true);
        if (each->IsActive() && each->playOnStart) each->Play(false);
    }
}

void ProjectileObj::ClearFlight() {
    set = nullptr;
    context = {};
    isReady = false;
    startPosition = velocity = {};
    lifeTimer = 0;
    hitCount = 0;
    hitTargets.clear();
    for (const Ref<RigidBody>& body : bodies) {
        if (!body || body->IsKinematic()) continue;
        body->SetVelocity({});
        body->SetAngularVelocity({});
    }
}

void ProjectileObj::Steer(float seconds) {
    const Vec3 here = GetNode().Position();
    if (set->MoveType == ProjectileMoveType::FixedTarget) {
        const Vec3 way = context.TargetPosition - here;
        if (way.LengthSquared() > 0.0001f) velocity = way.Normalised() * set->Speed;
    }
    if (set->MoveType != ProjectileMoveType::Homing) return;
    const Attacked* const target = context.Target.Get();
    if (!target || target->IsDeath) return;
    // Turns by a share of 8 * seconds: about 0.13 of the way at 60 frames a second, all of it in a
    // frame of 0.125 s or longer.
    const Vec3 way = target->AttackPoint() - here;
    // Not renormalised: it slows down a little while it turns.
    if (way.LengthSquared() > 0.0001f) velocity = Lerp(velocity.Normalised(), way.Normalised(), Clamp01(8 * seconds)) * set->Speed;
}

void ProjectileObj::OnFrame() {
    if (!isReady || !set) return;
    const float seconds = Time::Delta();
    lifeTimer += seconds;
    Steer(seconds);
    // Taken before gravity is applied, so this frame moves with the old velocity and gravity shows
    // from the next one on.
    const Vec3 step = velocity * seconds;
    if (set->UseGravity || set->MoveType == ProjectileMoveType::GravityArc) velocity.y -= set->Gravity * seconds;
    const Vec3 place = GetNode().Position() + step;
    if (!FlyPast(step)) return;
    GetNode().SetPose(place, velocity.LengthSquared() > 0.0001f ? Quat::Look(velocity) : GetNode().Rotation());
    // Distance is the straight line from the start, not the path flown. At speed 18 a straight
    // shot with a limit of 12 ends after about 0.67 s, long before a LifeTime of 2 s.
    const bool isOver = (set->LifeTime > 0 && lifeTimer >= set->LifeTime)
        || (set->MaxDistance > 0 && Distance(place, startPosition) >= set->MaxDistance);
    if (isOver) Expire(false);
}

// Contacts are only told where a frame ends: in the long steps of a slow phone it would leap over whoever stands between.
bool ProjectileObj::FlyPast(Vec3 step) {
    constexpr float stride = 0.5f;
    const Vec3 from = GetNode().Position();
    // A step of 1.8 gives 4 strides, tested at 0.45, 0.9 and 1.35; the end point is left to the
    // contacts. Steps up to 0.5 are not tested here.
    const int strides = int(std::ceil(step.Length() / stride));
    for (int i = 1; i < strides && isReady; i++) {
        GetNode().SetPosition(from + step * (float(i) / float(strides)));
        ForEachWithin(body ? body->Radius() : 0, &ProjectileObj::Hit);
    }
    return isReady;
}

bool ProjectileObj::IsAttackerSelf(const Attacked& unit) const { return context.Attacker.Get() == &unit; }

bool ProjectileObj::IsNewTarget(const Attacked& unit) const {
    if (IsAttackerSelf(unit) || unit.IsDeath) return false;
    // The spawn version counts too: a unit brought back to life during the flight may be hit
    // again.
    for (const Struck& each : hitTargets) if (each.unit == unit.Id() && each.spawnVersion == unit.SpawnVersion) return false;
    return true;
}

void ProjectileObj::OnTriggerEnter(Collider& other) {
    if (!isReady || !set || !(context.TargetLayer & Layers::Bit(other.GetNode().Layer()))) return;
    Attacked* const unit = other.GetNode().GetInParents<Attacked>();
    if (unit && IsNewTarget(*unit)) Hit(*unit);
}

void ProjectileObj::ShowEffect(const TemplateRef& effect) const {
    if (!effect) return;
    if (Node* const shown = Pool_Effect::GetResources(effect, 1)) shown->SetPose(GetNode().Position(), {});
}

void ProjectileObj::Hit(Attacked& unit) {
    const ProjectileSetRef kind = set;                   // the damage may end the flight
    if (kind->HitRadius > 0 || kind->HitPolicy == ProjectileHitPolicy::AreaOnHit) ForEachWithin(kind->HitRadius, &ProjectileObj::Damage);
    else Damage(unit);
    ShowEffect(kind->HitEffectTemplate);
    if (!isReady) return;
    hitCount++;
    if (kind->HitPolicy == ProjectileHitPolicy::PassThrough) return;
    const bool isPiercing = kind->HitPolicy == ProjectileHitPolicy::PierceTargets || kind->CanPierce;
    // A blow counts once however many it reached. With a PierceCount of 1 the first hit asks 1 > 1
    // and flies on; the second asks 2 > 1 and ends the flight.
    if (!isPiercing || hitCount > kind->PierceCount) Expire(true);
}

void ProjectileObj::ForEachWithin(float radius, void (ProjectileObj::*strike)(Attacked&)) {
    // At most 64 colliders are looked at. One unit may own several, so IsNewTarget is asked right
    // before each strike and not while collecting.
    std::array<Collider*, 64> found;
    const int count = Physics::OverlapSphere(GetNode().Position(), std::max(0.01f, radius), context.TargetLayer, true, found);
    // Units first: what a hit sets off may remove colliders.
    std::array<Ref<Attacked>, 64> units;
    for (int i = 0; i < count; i++) units[size_t(i)] = found[size_t(i)]->GetNode().GetInParents<Attacked>();
    for (int i = 0; i < count && isReady; i++)
        if (Attacked* const unit = units[size_t(i)].Get(); unit && IsNewTarget(*unit)) (this->*strike)(*unit);
}

void ProjectileObj::Damage(Attacked& unit) {
    // Noted before the damage is dealt, so that whatever the damage sets off cannot strike this
    // unit again through the same shot.
    hitTargets.push_back({unit.Id(), unit.SpawnVersion});
    // Held here because the damage may end the flight, and ClearFlight would then drop the
    // context's share while the request still points at it.
    const std::shared_ptr<LifeStealTipContext> tip = context.LifeStealTipContext;
    DamageRequest request(context.Attacker.Get(), &unit, std::max(0.f, context.Damage), CombatDamageSourceType::Projectile);
    request.Flags = context.DamageFlags;
    request.AttributeContext = context.AttributeContext;
    request.Knockback = context.Knockback;
    request.KnockbackOrigin = GetNode().Position();
    request.HasKnockbackOrigin = true;
    request.LifeStealTipContext = tip.get();
    CombatDamageResolver::ApplyDamage(request);
    if (tip) tip->CompleteRangedTarget(&unit);
}

void ProjectileObj::Expire(bool byHit) {
    if (!isReady) return;
    // Cleared before the node goes back, so that OnDisable does not ask for its removal a second
    // time.
    isReady = false;
    if (!byHit) ShowEffect(set->DestroyEffectTemplate);
    Pool_Effect::TryRemoveResources(&GetNode());
}

void ProjectileObj::OnDisable() {
    const bool wasFlying = isReady;
    ClearFlight();
    for (const Ref<TrailRenderer>& trail : trails) {
        if (!trail) continue;
        trail->isEmitting = false;
        trail->Clear();
    }
    for (const Ref<ParticleSystem>& each : particles) if (each) each->Stop(false, true);
    if (wasFlying) Pool_Effect::TryRemoveResourcesDeferred(&GetNode());
}
