/*
 * Passes a collider's switching on and off and the changes of its fields on to the physics world,
 * and makes the Bullet shape for each kind. A new size or centre only drops the old shape and
 * marks the collider stale; PhysicsWorld::Place makes the next one, with the node's scale worked
 * in.
 */
#include "engine/physics/PhysicsWorld.h"

COMPONENT_TYPE(Collider)
COMPONENT_TYPE(BoxCollider)
COMPONENT_TYPE(SphereCollider)
COMPONENT_TYPE(CapsuleCollider)

Collider::Collider() : state(std::make_unique<ColliderState>()) {}
Collider::~Collider() { PhysicsWorld::Get().Forget(*this); }

void Collider::OnEnable() { PhysicsWorld::Get().Add(*this); }
void Collider::OnDisable() { PhysicsWorld::Get().Remove(*this); }
void Collider::OnDestroy() { state->isGone = true; }
void Collider::OnSettings() { MarkShape(); }

void Collider::MarkShape() {
    state->shape = nullptr;
    PhysicsWorld::Get().MarkStale(*this);
}

void Collider::SetTrigger(bool isTrigger) {
    if (trigger == isTrigger) return;
    trigger = isTrigger;
    // The count is copied into the contacts that FindContacts records, so one found after this
    // differs from one found before.
    state->changes++;
    PhysicsWorld::Get().MarkStale(*this);
}

void Collider::SetCentre(Vec3 value) {
    centre = value;
    MarkShape();
}

RigidBody* Collider::Body() const { return GetNode().GetInParents<RigidBody>(); }

Box3 Collider::Bounds() const {
    const ColliderState& now = PhysicsWorld::Get().Place(*this);
    btVector3 low, high;
    now.shape->getAabb(now.pose, low, high);
    return {FromBullet(low), FromBullet(high)};
}

void BoxCollider::SetSize(Vec3 value) {
    size = value;
    MarkShape();
}
void SphereCollider::SetRadius(float value) {
    radius = value;
    MarkShape();
}
void CapsuleCollider::SetSize(float newRadius, float newHeight) {
    radius = newRadius;
    height = newHeight;
    MarkShape();
}

std::unique_ptr<btConvexShape> BoxCollider::MakeShape(Vec3 scale) const {
    const Vec3 half = size * scale * 0.5f;
    // Bullet takes half the edges, and they must not be negative.
    return std::make_unique<btBoxShape>(btVector3(std::abs(half.x), std::abs(half.y), std::abs(half.z)));
}

std::unique_ptr<btConvexShape> SphereCollider::MakeShape(Vec3 scale) const {
    return std::make_unique<btSphereShape>(radius * std::max({scale.x, scale.y, scale.z}));
}

std::unique_ptr<btConvexShape> CapsuleCollider::MakeShape(Vec3 scale) const {
    const float along[] = {scale.x, scale.y, scale.z};
    // Bullet's capsule height leaves out the round ends. With radius 0.5, height 2 along y and
    // scale (2, 3, 1), thick is 0.5 * 2 = 1 and straight 2 * 3 - 2 = 4. Below zero it becomes 0,
    // which leaves a sphere.
    const float thick = radius * std::max(along[(axis + 1) % 3], along[(axis + 2) % 3]);
    const float straight = std::max(height * along[axis] - 2 * thick, 0.f);
    if (axis == 0) return std::make_unique<btCapsuleShapeX>(thick, straight);
    if (axis == 2) return std::make_unique<btCapsuleShapeZ>(thick, straight);
    return std::make_unique<btCapsuleShape>(thick, straight);
}
