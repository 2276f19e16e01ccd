/*
 * Keeps a body in the physics world while it is enabled and pushes it by changing its velocities.
 * The short freeze settings only ever switch axes on in the two arrays, and Freeze has the world
 * renew an active body once both arrays are set.
 */
#include "engine/physics/PhysicsWorld.h"

COMPONENT_TYPE(RigidBody)

RigidBody::RigidBody() : state(std::make_unique<BodyState>()) {}
RigidBody::~RigidBody() = default;

void RigidBody::OnEnable() { PhysicsWorld::Get().Add(*this); }
void RigidBody::OnDisable() { PhysicsWorld::Get().Remove(*this); }

void RigidBody::OnSettings() {
    if (freezeHeight) frozenPosition[1] = true;
    if (freezePosition) frozenPosition = {true, true, true};
    if (freezeRotation) frozenRotation = {true, true, true};
}

void RigidBody::SetPosition(Vec3 position) { GetNode().SetPosition(position); }
void RigidBody::SetGravity(bool value) { gravity = value; }

void RigidBody::Freeze(std::array<bool, 3> position, std::array<bool, 3> rotation) {
    frozenPosition = position;
    frozenRotation = rotation;
    if (IsActive()) PhysicsWorld::Get().Renew(*this);
}

// A push of a fiftieth of a second, weaker with the distance.
void RigidBody::AddExplosion(float force, Vec3 centre, float radius, float upwards) {
    const Vec3 way = Position() - (centre - Vec3::Up() * upwards);
    const float distance = way.Length();
    if (kinematic || distance >= radius) return;
    // With a force of 500, a mass of 2 and half the radius away, this is 500 / 2 / 50 * 0.5 = 2.5.
    const Vec3 push = (distance > 0 ? way / distance : Vec3::Up()) * (force / mass / 50 * (1 - distance / radius));
    velocity += push;
    angularVelocity += Cross(Vec3::Up(), push) * 2;      // rolls away from the blast
}
