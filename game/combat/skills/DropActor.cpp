/*
 * Keeps a dropped thing waiting at its spawn place, circling if so set up, until Release lets it
 * fall along an arc to the impact position. Init has to come first and makes a pooled actor ready
 * for another fall. Landing does not remove it here; Cancel does.
 */
#include "game/combat/skills/DropActor.h"

#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "game/core/effects/Pool_Effect.h"

COMPONENT_TYPE(DropActor)

void DropActor::Init(const DropActorContext& context) {
    Context = context;
    released = false;
    facing = GetNode().Rotation();
    spin = 0;
    GetNode().SetPosition(context.SpawnPosition);
    for (TrailRenderer* trail : GetNode().GetAllInChildren<TrailRenderer>()) trail->Clear();           // of its last fall
    const Node* const caster = context.CastContext ? context.CastContext->CasterTransform.Get() : nullptr;
    // Circles the moving caster only if it was spawned within 0.25 of it on the ground plane,
    // otherwise the fixed spawn place.
    orbitAroundCaster = caster && (context.SpawnPosition - caster->Position()).Flat().Length() <= 0.25f;
    orbitHeight = orbitAroundCaster ? context.SpawnPosition.y - caster->Position().y : 0;
    // Spreads a group evenly: index 1 of 3 starts at 120 degrees.
    orbitAngle = context.Count >= 2 ? float(context.Index) * 360 / float(context.Count) : 0;
    if (isHiddenBeforeRelease) ShowLooks(false);
}

void DropActor::ShowLooks(bool isShown) {
    for (int i = 0; i < GetNode().ChildCount(); i++) GetNode().Child(i).SetActive(isShown);
}

void DropActor::OnFrame() { if (!released && orbitBeforeRelease) Orbit(); }

void DropActor::Orbit() {
    orbitAngle += orbitSpeed * Time::Delta();
    const Node* const caster = orbitAroundCaster ? Context.CastContext->CasterTransform.Get() : nullptr;
    const Vec3 centre = caster ? caster->Position() + Vec3::Up() * orbitHeight : Context.SpawnPosition;
    const float angle = orbitAngle * DegreesToRadians, bob = std::sin(float(Time::Now()) * orbitBobSpeed + float(Context.Index));
    const Vec3 aside = Vec3{std::sin(angle), 0, std::cos(angle)} * std::max(0.f, orbitRadius);
    GetNode().SetPosition(centre + aside + Vec3::Up() * (orbitBobAmplitude * bob));
    spin += spinDegreesPerSecond * Time::Delta();
    GetNode().SetRotation(Quat::AboutAxis(Vec3::Up(), spin) * facing);
}

void DropActor::Release() {
    if (std::exchange(released, true)) return;
    if (isHiddenBeforeRelease) ShowLooks(true);
    fallTween.Stop();
    // Without a duration it lands at once, with no arc and no turn.
    if (Context.FallDuration <= 0) return GetNode().SetPosition(Context.ImpactPosition);
    fallStart = GetNode().Position();
    fallTween = Tweens::Value(0, 1, Context.FallDuration, [this](float share) { Fall(share); }, this);
    fallTween.SetEase(Ease::Linear);
}

void DropActor::Fall(float share) {
    const Vec3 before = GetNode().Position();
    // A parabola, 0 at both ends and arcHeight at half time: a share of 0.25 gives 4 * 0.25 * 0.75
    // = 0.75 of it.
    const float arc = 4 * share * (1 - share) * arcHeight;
    const Vec3 place = share >= 1 ? Context.ImpactPosition : Lerp(fallStart, Context.ImpactPosition, fallEase.At(share)) + Vec3::Up() * arc;
    GetNode().SetPosition(place);
    const Vec3 move = place - before;
    const bool isFacing = faceFallDirection && move.LengthSquared() > 0.0001f;
    // In an almost vertical fall the up axis gives no usable sideways direction, so forward takes
    // its place.
    if (isFacing) facing = Quat::Look(move.Normalised(), std::abs(move.Normalised().y) > 0.98f ? Vec3::Forward() : Vec3::Up());
    spin += spinDegreesPerSecond * Time::Delta();
    GetNode().SetRotation(Quat::AboutAxis(Vec3::Up(), spin) * facing);
}

void DropActor::Cancel() {
    // Stopped before the context is cleared: Fall would otherwise head for an empty
    // ImpactPosition.
    fallTween.Stop();
    Context = {};
    if (!Pool_Effect::TryRemoveResources(&GetNode())) Destroy(GetNode());
}
