/*
 * Runs the life of a pooled projectile: each time it is enabled its timer starts anew, and either
 * the timer or a touch of the hero gives it back to the pool. Other colliders and a paused hero
 * are ignored, and it flies on.
 */
#include "game/enemies/BaseBullet.h"

#include "engine/physics/Physics.h"
#include "game/actors/BasePlayer.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/Const.h"
#include "game/core/effects/Pool_Effect.h"
#include "game/core/effects/Pool_OBJ.h"

COMPONENT_TYPE(BaseBullet)

void BaseBullet::OnCreate() { rigidbody = GetNode().Get<RigidBody>(); }

void BaseBullet::OnEnable() {
    life.Stop();
    life = StartRoutine(Expire());
}

Routine BaseBullet::Expire() {
    // SleepTime is read a frame later, so a value set just after enabling still counts.
    co_await NextFrame();
    co_await Seconds(SleepTime);
    Pool_OBJ::RemoveResources(&GetNode());
}

void BaseBullet::OnTriggerEnter(Collider& other) {
    BasePlayer* const player = BasePlayer::Inst();
    if (!player || player->IsPause || other.GetNode().Layer() != Const::PlayerLayerIndex) return;
    CombatDamageResolver::ApplyDamage({Attacker.Get(), player, float(Damage), CombatDamageSourceType::Projectile});
    if (Node* const effect = Pool_Effect::GetResources(EffectName, 1)) effect->SetPosition(GetNode().Position());
    life.Stop();
    Pool_OBJ::RemoveResources(&GetNode());
}
