// Colliders, bodies and questions about space. Contacts are told to triggers, exits before enters (see Component).
#pragma once

#include "engine/object/Node.h"

#include <array>
#include <span>

class RigidBody;
class btConvexShape;
struct BodyState;
struct ColliderState;

class Collider : public Component {
    COMPONENT(Collider, Component, trigger, centre)
public:
    Collider();
    ~Collider() override;
    bool IsTrigger() const { return trigger; }
    void SetTrigger(bool isTrigger);
    Vec3 Centre() const { return centre; }               // local
    void SetCentre(Vec3 value);
    Vec3 WorldCentre() const { return GetNode().World().Point(centre); }
    Box3 Bounds() const;
    RigidBody* Body() const;                             // on its node or the nearest above

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnSettings() override;

protected:
    void MarkShape();                                    // size or centre changed

private:
    friend class PhysicsWorld;
    virtual std::unique_ptr<btConvexShape> MakeShape(Vec3 scale) const = 0;
    bool trigger = false;
    Vec3 centre;
    std::unique_ptr<ColliderState> state;
};

class BoxCollider : public Collider {
    COMPONENT(BoxCollider, Collider, size)
public:
    Vec3 Size() const { return size; }
    void SetSize(Vec3 value);
private:
    std::unique_ptr<btConvexShape> MakeShape(Vec3 scale) const override;
    Vec3 size{1, 1, 1};
};

class SphereCollider : public Collider {
    COMPONENT(SphereCollider, Collider, radius)
public:
    float Radius() const { return radius; }
    void SetRadius(float value);
private:
    std::unique_ptr<btConvexShape> MakeShape(Vec3 scale) const override;
    float radius = 0.5f;
};

class CapsuleCollider : public Collider {
    COMPONENT(CapsuleCollider, Collider, radius, height, axis)
public:
    float Radius() const { return radius; }
    float Height() const { return height; }              // with both round ends
    int Axis() const { return axis; }                    // 0 x, 1 y, 2 z
    void SetSize(float radius, float height);
private:
    std::unique_ptr<btConvexShape> MakeShape(Vec3 scale) const override;
    float radius = 0.5f, height = 2;
    int axis = 1;
};

// Makes its node, with all colliders at and below it, one body.
class RigidBody : public Component {
    COMPONENT(RigidBody, Component, kinematic, gravity, freezePosition, freezeHeight, freezeRotation, mass)
public:
    RigidBody();
    ~RigidBody() override;
    Vec3 Velocity() const { return velocity; }           // kept until changed or stopped by something solid: there is no damping
    void SetVelocity(Vec3 value) { velocity = value; }
    void SetAngularVelocity(Vec3 value) { angularVelocity = value; }
    Vec3 Position() const { return GetNode().Position(); }
    void SetPosition(Vec3 position);                     // queries see it after Physics::SyncTransforms or the next step
    bool IsKinematic() const { return kinematic; }       // moved by its node, not by forces
    void SetGravity(bool value);
    void Freeze(std::array<bool, 3> position, std::array<bool, 3> rotation);
    void AddExplosion(float force, Vec3 centre, float radius, float upwards = 0);

    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override;

private:
    friend class PhysicsWorld;
    bool kinematic = false, gravity = true;
    std::array<bool, 3> frozenPosition{}, frozenRotation{};
    bool freezePosition = false, freezeHeight = false, freezeRotation = false;           // for templates
    float mass = 1;
    Vec3 velocity, angularVelocity;
    std::unique_ptr<BodyState> state;
};

struct RayHit { Collider* collider = nullptr; Vec3 point, normal; float distance = 0; };

namespace Physics {
constexpr uint32_t AllLayers = ~0u;

// Each fills the caller's buffer and returns how many it put there: a full buffer is the signal to ask again with a larger one.
int OverlapSphere(Vec3 centre, float radius, uint32_t layers, bool withTriggers, std::span<Collider*> found);
int OverlapCapsule(Vec3 from, Vec3 to, float radius, uint32_t layers, bool withTriggers, std::span<Collider*> found);
bool Raycast(Vec3 from, Vec3 direction, float distance, uint32_t layers, bool withTriggers, RayHit& hit);   // the nearest
bool Overlap(const Collider& a, const Collider& b);      // at their current poses
bool DoLayersTouch(int a, int b);                        // as content/layers.txt says
void SyncTransforms();                                   // the next question sees what has moved in this frame

void Step(float seconds);                                // once a frame: moves bodies, then tells contacts
}
