// What Bullet knows of the colliders and bodies. Bullet moves the bodies and finds near pairs; whether a trigger is touched
// and who hears of it is decided here.
#pragma once

#include "engine/physics/Physics.h"

#include <btBulletDynamicsCommon.h>

struct ColliderState {
    std::unique_ptr<btConvexShape> shape;
    std::unique_ptr<btCollisionObject> object;           // none while it is part of a moving body
    btTransform pose = btTransform::getIdentity();
    Vec3 scale;                                          // that the shape was made for
    RigidBody* body = nullptr;                           // the nearest active one
    const Node* parent = nullptr;
    uint32_t moves = 0;                                  // of the node, when it was last looked at
    int layer = -1, slot = -1;
    uint32_t timesOn = 0, changes = 0;                   // changes make a contact a new one
    bool isStale = true, isGone = false;
};

struct BodyState {
    std::unique_ptr<btCompoundShape> shape;
    std::unique_ptr<btRigidBody> body;                   // none while it is kinematic
    std::vector<Collider*> parts;
    uint32_t moves = 0;
    bool isStale = true;
};

class PhysicsWorld {
public:
    static PhysicsWorld& Get();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Forget(const Collider& collider);               // its memory goes
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void Renew(RigidBody& body);                         // with everything that belongs to it

    void Sync();
    void SyncNew() { if (hasStale) Sync(); }
    void Advance(float seconds);
    void TellOfTheGone();
    void MarkStale(Collider& collider) {
        collider.state->isStale = true;
        hasStale = true;
    }

    // The collider's shape where its node is now, also while it is switched off.
    const ColliderState& Place(const Collider& collider);

    btDbvtBroadphase& Broadphase() { return broadphase; }
    template <class Visitor> static void ForEachCollider(const btCollisionObject& object, Visitor&& visit) {
        if (object.getUserIndex() == OwnObject) return visit(*static_cast<Collider*>(object.getUserPointer()));
        for (Collider* part : static_cast<RigidBody*>(object.getUserPointer())->state->parts) visit(*part);
    }
    static const ColliderState& StateOf(const Collider& collider) { return *collider.state; }

private:
    enum { OwnObject, MovingBody };                      // what a collision object's user pointer is
    struct Contact {
        uint64_t triggerId, otherId;
        Collider *trigger, *other;                       // no other: nobody was told
        uint32_t timesOn, triggerChanges, otherChanges;
        std::pair<uint64_t, uint64_t> Key() const { return {triggerId, otherId}; }
        bool IsSame(const Contact& o) const { return other && triggerChanges == o.triggerChanges && otherChanges == o.otherChanges; }
    };
    struct PairFilter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
    };

    PhysicsWorld();
    static bool IsTrigger(const btCollisionObject& object);
    static void OnNear(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
    void FindContacts(const btCollisionObject& a, const btCollisionObject& b);
    void TellContacts();
    static void Tell(const Contact& contact, void (Component::*hook)(Collider&));

    void Insert(Collider& collider);
    void TakeOut(Collider& collider);
    void Build(RigidBody& body);
    void Push(RigidBody& body);
    void Pull(RigidBody& body);

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    PairFilter filter;
    std::vector<Collider*> colliders;
    std::vector<RigidBody*> bodies;
    std::vector<Contact> contacts, found, exits;         // contacts: by key
    std::vector<size_t> enters;
    bool hasStale = false;
};

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline Vec3 FromBullet(const btVector3& v) { return {float(v.x()), float(v.y()), float(v.z())}; }
