/*
 * Scales the particles, lifetimes and animations of an effect together, so that they stay in step
 * at any speed.
 */
#include "game/combat/CombatFxParticleSpeedCache.h"

#include "engine/animation/Animation.h"
#include "engine/render/Particles.h"
#include "game/core/effects/ParticleDestroySelf.h"

COMPONENT_TYPE(CombatFxParticleSpeedCache)

void CombatFxParticleSpeedCache::ApplyTo(Node& effect, float speedMultiplier) {
    effect.GetOrAdd<CombatFxParticleSpeedCache>().Apply(speedMultiplier);
}

void CombatFxParticleSpeedCache::Apply(float speedMultiplier) {
    // The original values are read once, before the first change. Later calls scale these, not the
    // current ones: a speed of 2 goes to 3 at 1.5, and back to 2 at 1.
    if (!isCached) {
        isCached = true;
        for (ParticleSystem* each : GetNode().GetAllInChildren<ParticleSystem>()) particles.push_back({each, each->simulationSpeed});
        for (ParticleDestroySelf* each : GetNode().GetAllInChildren<ParticleDestroySelf>()) timers.push_back({each, each->Time});
        for (AnimationPlayer* each : GetNode().GetAllInChildren<AnimationPlayer>()) players.emplace_back(each);
    }
    // The floor keeps the division below from reaching zero. Speeds are multiplied but times
    // divided: 3 seconds at 1.5 become 2.
    const float multiplier = std::max(0.01f, speedMultiplier);
    for (const Particles& each : particles) if (each.system) each.system->simulationSpeed = each.speed * multiplier;
    for (const Timer& each : timers) if (each.timer) each.timer->RefreshTime(each.seconds / multiplier);
    for (const Ref<AnimationPlayer>& each : players) if (ClipState* const clip = each ? each->Current() : nullptr) clip->speed = multiplier;
}
