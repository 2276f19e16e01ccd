// A simple thing that flies at the hero: it hurts him where it touches him, and is gone after a while. Who fires it takes it from
// Pool_OBJ, gives it its velocity, and says how hard it is and who pays for it.
#pragma once

#include "engine/object/Component.h"
#include "game/combat/ICombat.h"

class RigidBody;

class BaseBullet : public Component {
    COMPONENT(BaseBullet, Component, Damage, EffectName, SleepTime)
public:
    int Damage = 0;
    CombatRef Attacker;                                  // none: it only shows its effect
    std::string EffectName = "Attacked";
    float SleepTime = 0;                                 // seconds of game time

    RigidBody* Body() const { return rigidbody.Get(); }

    void OnCreate() override;
    void OnEnable() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Routine Expire();
    Ref<RigidBody> rigidbody;
    RoutineHandle life;
};
