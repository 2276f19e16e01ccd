/*
 * Keeps a unit's hit points and moves it through knockback and hit flash. ReceiveDamage starts the
 * knockback and then lowers HP through AdjustHP, which also notices the death. OnUpdate advances
 * the timers and gathers the way to go; OnFrameEnd applies it to the node and the model. The
 * updates need Init first; after that, enabling registers them, and disabling removes them and
 * clears knockback and flash.
 */
#include "game/combat/Attacked.h"

#include "engine/animation/Animation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/GameSupport.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/effects/Pool_Effect.h"

COMPONENT_TYPE(Attacked)

namespace {
PropertyId EmissionColor() {
    static const PropertyId id = Property("_EmissionColor");
    return id;
}

// Both the time and the result are held to 0..1, so a curve can't carry a unit past the full
// distance or height. An empty curve throws with the given message.
float Evaluate(const Curve& curve, float share, const char* missing) {
    if (curve.keys.empty()) throw InvalidOperation(missing);
    return Clamp01(curve.At(Clamp01(share)));
}
}

// ---- life

void Attacked::OnCreate() {
    Node* const model = GetNode().Find("Model");
    // A child named "Model" counts only if it has the AnimationPlayer itself; otherwise the node
    // of a player found by GetInChildren is taken.
    if (model && model->Get<AnimationPlayer>()) Model = model;
    else if (AnimationPlayer* const player = GetNode().GetInChildren<AnimationPlayer>()) Model = &player->GetNode();
    collider = GetNode().Get<Collider>();
    // The hop is added to this rest position, and the model returns to it when a knockback ends or
    // is cleared.
    if (Model) modelInitPos = Model->LocalPosition();
}

void Attacked::Init() {
    HP = FullHP();
    RefreshHP();
    // Must be set before registering, which does nothing until then; an OnEnable before Init
    // therefore has no effect.
    isInitialized = true;
    RegisterRuntimeUpdates();
}

void Attacked::OnEnable() { RegisterRuntimeUpdates(); }

void Attacked::OnDisable() {
    UnregisterRuntimeUpdates();
    ClearKnockbackState();
    ResetHitFlash();
}

void Attacked::OnDestroy() { UnregisterRuntimeUpdates(); }

void Attacked::RegisterRuntimeUpdates() {
    // Init and OnEnable both come here, and the flag keeps the listeners from being added twice.
    if (!isInitialized || areRuntimeUpdatesRegistered || !CanRegisterRuntimeUpdates()) return;
    areRuntimeUpdatesRegistered = true;
    GameSupport::OnUpdate.Add(Bind<&Attacked::OnUpdate>(this));
    GameSupport::AddListener_FreeUpdate(Bind<&Attacked::OnFreeUpdate>(this));
}

void Attacked::UnregisterRuntimeUpdates() {
    if (!areRuntimeUpdatesRegistered) return;
    areRuntimeUpdatesRegistered = false;
    GameSupport::OnUpdate.Remove(Bind<&Attacked::OnUpdate>(this));
    GameSupport::RemoveListener_FreeUpdate(Bind<&Attacked::OnFreeUpdate>(this));
}

// Leaves HP alone. If it is still 0 from the last life, the next AdjustHP that doesn't raise it
// counts as a new death.
void Attacked::ResetForNewSpawn() {
    IsDeath = isLock = false;
    SpawnVersion++;
    LastAttackPosition = {};
    HasLastAttackPosition = false;
    ClearKnockbackState();
    ResetHitFlash();
}

void Attacked::OnUpdate() {
    const float seconds = std::max(0.f, Time::Delta());
    AdvanceKnockback(seconds);
    AdvanceHitFlash(seconds);
}

// ---- hit points

void Attacked::ReceiveDamage(const DamageResult& result) {
    // Written as !(x > 0), so that a NaN damage is turned away as well.
    if (!result.IsHit || !(result.FinalDamage > 0) || IsDeath) return;
    if (result.HasAttackPosition) {
        LastAttackPosition = result.AttackPosition;
        HasLastAttackPosition = true;
    }
    OnDamageReceived(result);
    // Comes before AdjustHP, so even a killing blow has started its push when OnDeath runs.
    // Additional hits take hit points without pushing.
    if (!result.IsAdditionalHit()) StartKnockback(result);
    AdjustHP(-result.FinalDamage);
}

float Attacked::AdjustHP(float value) {
    const float full = FullHP();
    HP = std::min(std::max(0.f, HP + value), full);
    RefreshHP();
    // The clamp above yields exactly 0, so the comparison is exact. IsDeath is set before OnDeath,
    // so an AdjustHP called from there can't announce the death again.
    if (HP == 0 && !IsDeath) {
        IsDeath = true;
        OnDeath();
    }
    return HP / full;
}

void Attacked::Recovery() {
    // With FullHP 200 and a speed of 0.05, a frame of 0.02 seconds gives back 0.2 points.
    if (HP < FullHP()) AdjustHP(FullHP() * RecoverySpeed() * Time::Delta());
}

void Attacked::RecoveryAll() {
    if (HP < FullHP()) AdjustHP(FullHP());
}

Node* Attacked::ShowDeathEffect(float scale) const {
    Node* const effect = Pool_Effect::GetResources("Death_Enemy", scale);
    if (!effect) return nullptr;
    const Vec3 away = (HasLastAttackPosition ? Pos() - LastAttackPosition : GetNode().Forward()).Flat();
    // Without a level direction, as after a hit from straight above, the effect keeps the rotation
    // it has.
    effect->SetPose(Pos() + Vec3{0, 0.6f, 0}, away.LengthSquared() > 0.0001f ? Quat::Look(away) : effect->Rotation());
    return effect;
}

// ---- being pushed back

void Attacked::StartKnockback(const DamageResult& result) {
    if (!result.Knockback.IsActive()) return;
    const Vec3 here = Pos(), forward = GetNode().Forward();
    const auto* const attacker = dynamic_cast<const Attacked*>(result.Attacker);
    // A given origin comes first, then the place of an attacker that is itself an Attacked. With
    // neither, a point behind the unit stands in, which sends it forward.
    const Vec3 origin = result.HasKnockbackOrigin ? result.KnockbackOrigin : attacker ? attacker->Pos() : here - forward;
    Vec3 away = (here - origin).Flat();
    // The origin lies on the unit itself, so there is no direction to take from it; the unit goes
    // backwards.
    if (away.LengthSquared() <= 0.0001f) away = -forward;

    const float distance = std::max(0.f, result.Knockback.Distance), height = std::max(0.f, result.Knockback.Height);
    const float duration = std::max(Const::MinimumKnockbackDuration, distance * Const::KnockbackSecondsPerUnit);
    // Replaces a push that is still running, together with any way it had gathered but not yet
    // applied.
    push = {distance > 0, 0, duration, distance, 0, away.Normalised(), {}};
    if (!hop.isActive) hop = {height > 0, 0, duration, height};              // who is in the air comes down first
    isKnockbackApplyPending = true;
    // Drops an end that is still waiting, so that OnFrameEnd doesn't report it just as the new
    // knockback begins.
    isKnockbackFinishPending = false;
    OnKnockbackStarted();
}

void Attacked::AdvanceKnockback(float seconds) {
    if (!IsKnockbackActive()) return;
    const bool wasHopping = hop.isActive;
    if (push.isActive) push.elapsed += seconds;
    if (hop.isActive) hop.elapsed += seconds;
    isKnockbackApplyPending = true;

    if (push.isActive) {
        const float time = push.duration > 0 ? Clamp01(push.elapsed / push.duration) : 1;
        const float way = Evaluate(DataContral::Config().KnockbackHorizontalCurve, time, "ResourcesConfig 未配置水平击退曲线。");
        // Progress never falls, so a dip in the curve doesn't pull the unit back. Only the gain is
        // added: from 0.25 to 0.4 of a distance of 2 makes 0.3.
        const float progress = std::max(push.progress, way);
        push.delta += push.direction * (push.distance * (progress - push.progress));
        push.progress = progress;
        if (time >= 1) push.isActive = false;
    }
    // The hop has its own clock and may outlast the push or end before it; the knockback is over
    // when both are.
    if (wasHopping && hop.elapsed >= hop.duration) hop.isActive = false;
    if (!IsKnockbackActive()) isKnockbackFinishPending = true;
}

// After everyone's step of this frame, so that whoever moves the unit himself has done it.
void Attacked::OnFrameEnd() {
    if (isKnockbackApplyPending) {
        isKnockbackApplyPending = false;
        // Takes the gathered way and zeroes it, so that no part is applied twice.
        ApplyKnockbackMovement(std::exchange(push.delta, {}));
        if (Model && (hop.isActive || isKnockbackFinishPending)) {
            const float time = hop.duration > 0 ? hop.elapsed / hop.duration : 1;
            const float height = hop.height * Evaluate(DataContral::Config().KnockbackVerticalCurve, time, "ResourcesConfig 未配置垂直飞行曲线。");
            Model->SetLocalPosition(modelInitPos + Vec3{0, height, 0});
        }
    }
    if (!isKnockbackFinishPending) return;
    // Cleared before the callback, so that a knockback started from there keeps the flags it sets.
    isKnockbackFinishPending = false;
    if (Model) Model->SetLocalPosition(modelInitPos);
    OnKnockbackFinished();
}

void Attacked::ApplyKnockbackMovement(Vec3 delta) {
    if (delta != Vec3{}) GetNode().SetPosition(GetNode().Position() + delta);
}

void Attacked::ClearKnockbackState() {
    push = {};
    hop = {};
    // With both flags down, a cleared knockback ends without OnKnockbackFinished.
    isKnockbackApplyPending = isKnockbackFinishPending = false;
    if (Model) Model->SetLocalPosition(modelInitPos);
}

// ---- the flash of a hit

void Attacked::FindHitFlashTargets() {
    // Set even if nothing is found, so that a unit without a fitting material isn't searched again
    // at every hit.
    areHitFlashTargetsCached = true;
    if (!Model) return;
    for (Renderer* const renderer : Model->GetAllInChildren<Renderer>()) {
        if (!renderer->Type().Is(ModelRenderer::StaticType()) && !renderer->Type().Is(MeshRenderer::StaticType())) continue;
        for (size_t slot = 0; slot < renderer->Materials().size(); slot++) {
            const auto& material = renderer->Materials()[slot];
            if (!material || !material->HasProperty(EmissionColor())) continue;
            const Colour own = material->properties.GetColour(EmissionColor());
            // The slot's override comes before the material's own colour. It is read once, and
            // every later flash goes back to this value.
            hitFlashTargets.push_back({renderer, int(slot), renderer->Overrides(int(slot)).GetColour(EmissionColor(), own), {}});
        }
    }
}

void Attacked::TriggerHitFlash() {
    if (!areHitFlashTargetsCached) FindHitFlashTargets();
    if (hitFlashTargets.empty()) return;
    // A hit during a flash only renews the time; the materials are already bright.
    hitFlashRemaining = Const::HitFlashDuration;
    if (!isHitFlashActive) ShowHitFlash(true);
}

void Attacked::AdvanceHitFlash(float seconds) {
    if (isHitFlashActive && (hitFlashRemaining -= seconds) <= 0) ResetHitFlash();
}

void Attacked::ResetHitFlash() {
    if (isHitFlashActive) ShowHitFlash(false);
    hitFlashRemaining = 0;
}

void Attacked::ShowHitFlash(bool on) {
    constexpr float bright = Const::HitFlashEmissionIntensity;
    isHitFlashActive = on;
    for (HitFlashMaterialTarget& target : hitFlashTargets) {
        if (!target.renderer) continue;
        // Starts from the slot's present overrides, so that what others have set there is kept and
        // only the emission changes.
        target.scratch = target.renderer->Overrides(target.materialIndex);
        target.scratch.Set(EmissionColor(), on ? Colour{bright, bright, bright} : target.originalEmissionColor);
        target.renderer->SetOverrides(target.scratch, target.materialIndex);
    }
}
