// Lets an effect play as fast as the attack that shows it. Pooled effects keep it, with the speeds of their template.
#pragma once

#include "engine/object/Component.h"

class AnimationPlayer;
class ParticleDestroySelf;
class ParticleSystem;

class CombatFxParticleSpeedCache : public Component {
    COMPONENT(CombatFxParticleSpeedCache, Component)
public:
    void Apply(float speedMultiplier);
    static void ApplyTo(Node& effect, float speedMultiplier);

private:
    struct Particles { Ref<ParticleSystem> system; float speed; };
    struct Timer { Ref<ParticleDestroySelf> timer; float seconds; };
    bool isCached = false;
    std::vector<Particles> particles;
    std::vector<Timer> timers;
    std::vector<Ref<AnimationPlayer>> players;           // their clips are made for speed 1
};
