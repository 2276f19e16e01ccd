/*
 * Plays one entry of a show: first its effects, then its sound, then its shots. Who attacks and
 * from where comes with the context. Fire launches the shots at once, or leaves a burst with an
 * interval to a routine on the host; either way each shot goes through SpawnProjectile, which
 * works out its start, aim and direction. The shoot point helpers at the end find the node to fire
 * from and can remember it in a cache that the caller keeps.
 */
#include "game/combat/CombatActionShowPlayback.h"

#include "engine/base/Log.h"
#include "game/combat/CombatFxParticleSpeedCache.h"
#include "game/combat/ProjectileObj.h"
#include "game/core/AudioControl.h"
#include "game/core/effects/Pool_Effect.h"

#include <unordered_set>

namespace {
struct Pose { Vec3 position; Quat rotation; };

Quat TargetRotation(const CombatActionShowContext& context) {
    if (!context.Owner) return {};
    const Vec3 way = (context.TargetPosition - context.Owner->Position()).Flat();
    // With the target right above, below or on the owner there is no level direction, so the
    // owner's rotation serves.
    return way.LengthSquared() > 0.0001f ? Quat::Look(way) : context.Owner->Rotation();
}

Pose ResolvePose(const CombatFx& fx, const Node* parent, const CombatActionShowContext& context) {
    const Quat turn = Quat::FromDegrees(fx.LocalEulerAngles);
    if (fx.Space == CombatFxSpace::TargetLocal) {
        const Quat towards = TargetRotation(context);
        return {context.TargetPosition + towards * fx.LocalPosition, towards * turn};
    }
    // Without a parent the local values are taken as world values.
    return parent ? Pose{parent->World().Point(fx.LocalPosition), parent->Rotation() * turn} : Pose{fx.LocalPosition, turn};
}

bool MayFireOn(const CombatActionShowContext& context) {
    // Tested first, because calling an empty std::function throws.
    return !context.CanContinueProjectileBatch || context.CanContinueProjectileBatch();
}

// Takes the shot and the context by value: the routine goes on after Fire has returned, when
// references to the caller's objects might no longer hold.
Routine FireBurst(ShotPattern shot, CombatActionShowContext context, int count) {
    for (int i = 0; i < count && MayFireOn(context); i++) {
        CombatActionShowPlayback::SpawnProjectile(shot, context, i, count);
        // No wait follows the last shot: 3 shots at 0.2 seconds leave at about 0, 0.2 and 0.4.
        if (i + 1 < count) co_await Seconds(shot.Interval);
    }
}
}

void CombatActionShowPlayback::Play(const CombatActionShow* show, const CombatActionShowContext& context) {
    if (!show) return;
    PlayEffects(show->Effects, context);
    PlaySfx(show->SfxName);
    Fire(show->Shot, context);
}

void CombatActionShowPlayback::PlayEffects(const std::vector<CombatFx>& effects, const CombatActionShowContext& context) {
    for (const CombatFx& fx : effects) PlayEffect(fx, context);
}

void CombatActionShowPlayback::PlayEffect(const CombatFx& fx, const CombatActionShowContext& context) {
    if (!fx.EffectTemplate) return;
    // Without this check the effect would appear at a position nobody has set.
    if (fx.Space == CombatFxSpace::TargetLocal && !context.HasTargetPosition)
        return Log::Warning("[CombatActionShowPlayback] 目标位置特效 '" + fx.EffectTemplate->Name() + "' 缺少目标快照，已跳过播放。");
    Node* const anchor = fx.Space == CombatFxSpace::ActionAnchorLocal ? context.ActionAnchor.Get() : nullptr;
    // Serves OwnerLocal effects as well as those whose action anchor is missing.
    Node* const parent = anchor ? anchor : context.Owner.Get();
    const bool isAttached = fx.Space != CombatFxSpace::TargetLocal && fx.Follow == CombatFxFollow::Follow && parent;
    Node* const effect = isAttached ? Pool_Effect::GetResources(fx.EffectTemplate, parent, fx.Scale)
        : Pool_Effect::GetResources(fx.EffectTemplate, fx.Scale);
    if (!effect) return;
    // Set even when the speed is 1, as a reused effect may still have the speed of its last use.
    CombatFxParticleSpeedCache::ApplyTo(*effect, fx.FollowAnimationSpeed ? context.AnimationSpeed : 1);
    if (isAttached) {
        // As a child of the parent it needs only local values, and moves along with it from here
        // on.
        effect->SetLocalPosition(fx.LocalPosition);
        effect->SetLocalDegrees(fx.LocalEulerAngles);
        return;
    }
    const Pose pose = ResolvePose(fx, parent, context);
    effect->SetPose(pose.position, pose.rotation);
}

void CombatActionShowPlayback::PlaySfx(const std::string& sfxName) {
    if (!sfxName.empty()) AudioControl::ShowSFX(sfxName, 0, 1, 1);
}

void CombatActionShowPlayback::Fire(const ShotPattern& shot, const CombatActionShowContext& context) {
    if (!context.CanFireProjectile || !context.RoutineHost || !context.Attacker) return;
    if (!shot.HasProjectile || !shot.Projectile || !shot.ProjectileTemplate) return;
    const int count = shot.GetEffectiveCount() + context.AdditionalProjectileCount;
    // Without an interval, or with a single shot, there is nothing to wait for, and the loop below
    // does the work.
    if (shot.FireMode == ShotFireMode::Burst && shot.Interval > 0 && count > 1) {
        context.RoutineHost->StartRoutine(FireBurst(shot, context, count));
        return;
    }
    for (int i = 0; i < count && MayFireOn(context); i++) SpawnProjectile(shot, context, i, count);
}

Vec3 CombatActionShowPlayback::ResolveAimPosition(
    const ShotPattern& shot, const CombatActionShowContext& context, Vec3 start, Quat startRotation) {
    // The recorded position comes before the live target, so shots go to where the target was,
    // even if it has moved since.
    if (context.HasTargetPosition) return context.TargetPosition;
    if (const Attacked* target = context.Target.Get()) return target->AttackPoint();
    // With nothing to aim at, the aim lies straight ahead at the projectile's full range.
    return start + startRotation * Vec3::Forward() * shot.Projectile->MaxDistance;
}

void CombatActionShowPlayback::SpawnProjectile(const ShotPattern& shot, const CombatActionShowContext& context, int index, int count) {
    const Node* anchor = nullptr;
    for (const Ref<Node>* each : {&context.ProjectileAnchor, &context.ActionAnchor, &context.Owner}) if (!anchor) anchor = each->Get();
    const Vec3 offset = size_t(index) < shot.SpawnOffsets.size() ? shot.SpawnOffsets[size_t(index)] : Vec3{};
    const Vec3 start = anchor ? anchor->World().Point(offset) : offset;
    const Quat startRotation = anchor ? anchor->Rotation() : Quat{};
    const Vec3 aim = ResolveAimPosition(shot, context, start, startRotation);
    Vec3 direction = aim - start;
    // If the aim lies on the start there is no direction to normalise, so the shot goes the way
    // the anchor faces.
    direction = direction.LengthSquared() > 0.0001f ? direction.Normalised() : startRotation * Vec3::Forward();
    if (shot.FireMode == ShotFireMode::Spread && count > 1 && shot.AngleSpread > 0) {
        // Runs from -0.5 to 0.5: with 3 shots and a spread of 30 the turns are -15, 0 and 15
        // degrees. The check for count > 1 also keeps this from dividing by zero.
        const float share = float(index) / float(count - 1) - 0.5f;
        direction = Quat::AboutAxis(Vec3::Up(), share * shot.AngleSpread) * direction;
    }

    ProjectileObj* const projectile = Pool_Effect::SpawnProjectile(shot.ProjectileTemplate, start, Quat::Look(direction));
    if (!projectile) return;
    ShotContext launched;
    launched.Attacker = context.Attacker;
    launched.Target = context.Target;
    launched.StartPosition = start;
    launched.StartRotation = startRotation;
    launched.Direction = direction;
    // The aim point isn't turned with the fan; only Direction is.
    launched.TargetPosition = aim;
    launched.Damage = context.DamageBase * shot.DamageScalePerProjectile;
    launched.DamageFlags = context.DamageFlags;
    launched.AttributeContext = context.AttributeContext;
    launched.TargetLayer = shot.Projectile->TargetLayer ? shot.Projectile->TargetLayer : context.DefaultTargetLayer;
    launched.Knockback = context.Knockback;
    launched.LifeStealTipContext = context.LifeStealTipContext;
    projectile->Init(shot.Projectile, launched);
}

Node* CombatShootPointUtility::FindShootPoint(Node* root) {
    if (!root) return nullptr;
    // A node named ShootPointName wins wherever it is found below the root; the other name is
    // tried only if there is none.
    Node* const point = root->FindDeep(ShootPointName);
    return point ? point : root->FindDeep(ModelShootPointName);
}

Node* CombatShootPointUtility::Resolve(Node* root, bool warnWhenMissing) {
    Cache cache;
    // The cache lasts for this call only, so each call searches the tree anew.
    return ResolveCached(root, cache, warnWhenMissing);
}

Node* CombatShootPointUtility::ResolveCached(Node* root, Cache& cache, bool warnWhenMissing) {
    if (!root) return nullptr;
    // An id without a node means that the point was found once and is gone since, which calls for
    // a new search.
    const bool isLost = cache.point.Id() != 0 && !cache.point;
    // A search that found nothing is remembered too, so a point added later under the same root
    // isn't noticed through this cache.
    if (!cache.isResolved || cache.root != root || isLost) cache = {root, FindShootPoint(root), true};
    if (Node* const point = cache.point.Get()) return point;
    static std::unordered_set<uint64_t> warned;
    // Each root is warned about once, however many caches ask for it.
    if (warnWhenMissing && warned.insert(root->Id()).second)
        Log::Warning("[CombatShootPointUtility] Missing ShootPoint under '" + root->name + "'. Using '" + root->name
            + "' as projectile origin fallback.");
    // With a root given the result is never null, so callers can fire from it even without a shoot
    // point.
    return root;
}
