/*
 * Keeps Bullet's world in step with the nodes, moves bodies by forces and tells triggers who came
 * and went. Solid colliders of a body that moves by forces become parts of its one compound shape;
 * the others get a collision object of their own. Changes only mark things stale, and Sync then
 * inserts colliders first and builds bodies from them afterwards. Advance syncs, pushes velocities
 * into Bullet, steps, pulls the results back into the nodes and last tells the contacts found on
 * the way. Contacts are kept from step to step, so that comparing two lists gives the enters and
 * exits.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/base/Guard.h"
#include "engine/physics/Shapes.h"

// Never destroyed: colliders of scenes that are left at the end still say goodbye.
PhysicsWorld& PhysicsWorld::Get() {
    static PhysicsWorld& world = *new PhysicsWorld;
    return world;
}

PhysicsWorld::PhysicsWorld() {
    dispatcher.setNearCallback(&OnNear);
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    // Bullet then leaves the bounds of objects at rest alone, so whoever moves one by hand must
    // call updateSingleAabb, as Sync does.
    world.setForceUpdateAllAabbs(false);
    world.getSolverInfo().m_splitImpulsePenetrationThreshold = 0;            // being pushed out of a wall adds no speed
}

// ---------------------------------------------------------------------------------------------------- who is in the world

void PhysicsWorld::Add(Collider& collider) {
    ColliderState& state = *collider.state;
    state.slot = int(colliders.size());
    // Contacts carry this count, and Tell drops those from an earlier time the trigger was on.
    state.timesOn++;
    state.changes++;
    colliders.push_back(&collider);
    MarkStale(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    ColliderState& state = *collider.state;
    if (state.slot < 0) return;
    TakeOut(collider);
    // The last collider takes the free slot, so nothing needs to be searched or shifted. With
    // three colliders and slot 0 removed, the one in slot 2 moves to 0. If the collider is itself
    // the last, this changes nothing, which is why its own slot may be cleared only at the end.
    colliders.back()->state->slot = state.slot;
    colliders[state.slot] = colliders.back();
    colliders.pop_back();
    state.slot = -1;
}

void PhysicsWorld::TakeOut(Collider& collider) {
    ColliderState& state = *collider.state;
    // The world holds a bare pointer, so the object has to leave it before it is freed.
    if (state.object) world.removeCollisionObject(state.object.get());
    state.object = nullptr;
    if (!state.body) return;
    std::vector<Collider*>& parts = state.body->state->parts;
    // Only solid colliders of a body moved by forces are among its parts. For a trigger nothing is
    // erased, and the body needn't be built again.
    if (std::erase(parts, &collider) > 0) {
        state.body->state->isStale = true;
        hasStale = true;
    }
    state.body = nullptr;
}

void PhysicsWorld::Forget(const Collider& collider) {
    // A contact without other is not told any more. The entry itself stays, because TellContacts
    // relies on the list being sorted by key.
    for (Contact& contact : contacts) if (contact.trigger == &collider || contact.other == &collider) contact.other = nullptr;
}

void PhysicsWorld::Add(RigidBody& body) {
    bodies.push_back(&body);
    Renew(body);
}

void PhysicsWorld::Remove(RigidBody& body) {
    std::erase(bodies, &body);
    // Triggers know their body too, though they are not among its parts, so all colliders are
    // looked through. Once stale, they find the next active body above, or none, at the next sync.
    for (Collider* collider : colliders)
        if (collider->state->body == &body) {
            TakeOut(*collider);
            MarkStale(*collider);
        }
    if (body.state->body) world.removeRigidBody(body.state->body.get());
    body.state->body = nullptr;
    body.state->parts.clear();
}

void PhysicsWorld::Renew(RigidBody& body) {
    body.state->isStale = hasStale = true;
    // Whether a collider is a part or an object of its own depends on the body, so those below are
    // inserted again. A slot below 0 means the collider is switched off and not in the world.
    for (Collider* collider : body.GetNode().GetAllInChildren<Collider>(false)) if (collider->state->slot >= 0) MarkStale(*collider);
}

// The nearest one that is active, beginning at the node itself: a body that is switched off is
// passed over and one further up takes the collider.
static RigidBody* ActiveBodyOf(const Node& node) {
    for (const Node* at = &node; at; at = at->Parent())
        if (RigidBody* body = at->Get<RigidBody>(); body && body->IsActive()) return body;
    return nullptr;
}

void PhysicsWorld::Insert(Collider& collider) {
    TakeOut(collider);
    ColliderState& state = *collider.state;
    const Node& node = collider.GetNode();
    state.isStale = false;
    state.parent = node.Parent();
    if (state.layer != node.Layer()) {
        state.layer = node.Layer();
        state.changes++;
    }
    state.body = ActiveBodyOf(node);
    // Comes after the body is known, since a newly made shape marks that body stale, and before
    // the object below, which needs shape and pose.
    Place(collider);
    if (state.body && !state.body->kinematic && !collider.trigger) {
        state.body->state->parts.push_back(&collider);
        // Built later in the same Sync, whose loop over the bodies comes after the one over the
        // colliders.
        state.body->state->isStale = true;
        return;
    }
    state.object = std::make_unique<btCollisionObject>();
    state.object->setCollisionShape(state.shape.get());
    state.object->setWorldTransform(state.pose);
    state.object->setUserPointer(&collider);
    // Says what the user pointer points at: a Collider here, a RigidBody for MovingBody. Casting
    // it without looking at this index first would read the wrong type.
    state.object->setUserIndex(OwnObject);
    state.object->forceActivationState(DISABLE_SIMULATION);                  // its bounds change only when it was moved
    world.addCollisionObject(state.object.get(), int(Layers::Bit(state.layer)), int(Layers::TouchedBy(state.layer)));
}

// ---------------------------------------------------------------------------------------------------- poses

static btTransform PoseOf(const Affine& at, Vec3 scale, Vec3 centre) {
    const auto axis = [](Vec3 v, float length, Vec3 otherwise) { return length > 0 ? v / length : otherwise; };
    Vec3 x = axis(at.x, scale.x, {1, 0, 0}), y = axis(at.y, scale.y, {0, 1, 0}), z = axis(at.z, scale.z, {0, 0, 1});
    // A scale of (-1, 1, 1) gives x = (-1, 0, 0), and the product is -1; turning x round makes it
    // a proper rotation again.
    if (Dot(Cross(x, y), z) < 0) x = -x;                 // mirrored; shapes are the same on both sides
    return btTransform(btMatrix3x3(x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z), ToBullet(at.Point(centre)));
}

static Vec3 ScaleOf(const Affine& at) { return {at.x.Length(), at.y.Length(), at.z.Length()}; }

const ColliderState& PhysicsWorld::Place(const Collider& collider) {
    ColliderState& state = *collider.state;
    const Affine& at = collider.GetNode().World();
    const Vec3 scale = ScaleOf(at);
    // Compares squares, so the shape is made again when the scale differs by more than about
    // 0.0003 of its length. Rounding in a turning node stays below that and costs no new shape.
    if (!state.shape || (scale - state.scale).LengthSquared() > 1e-7f * scale.LengthSquared()) {
        state.shape = collider.MakeShape(scale);
        state.scale = scale;
        // Both the object and the body's compound hold bare pointers to the shape. The object gets
        // the new one at once, the compound by being built again.
        if (state.object) state.object->setCollisionShape(state.shape.get());
        else if (state.body) state.body->state->isStale = hasStale = true;
    }
    state.pose = PoseOf(at, scale, collider.centre);
    state.moves = collider.GetNode().Moves();
    return state;
}

void PhysicsWorld::Sync() {
    hasStale = false;
    for (size_t i = 0; i < colliders.size(); i++) {
        Collider& collider = *colliders[i];
        ColliderState& state = *collider.state;
        const Node& node = collider.GetNode();
        // Layer and parent are compared here, so a change of either needs no call to MarkStale. A
        // new parent may mean another body.
        if (state.isStale || state.layer != node.Layer() || state.parent != node.Parent()) {
            Insert(collider);
            continue;
        }
        if (state.moves == node.Moves()) continue;
        Place(collider);
        // Parts of a body have no object of their own; they are in its compound.
        if (!state.object) continue;
        state.object->setWorldTransform(state.pose);
        world.updateSingleAabb(state.object.get());
    }
    for (RigidBody* body : bodies) {
        if (body->state->isStale) Build(*body);
        // Pull notes the count after each step, so a difference means that something else moved
        // the node, and the body jumps there. Kinematic bodies have no Bullet body and are
        // skipped.
        if (!body->state->body || body->state->moves == body->GetNode().Moves()) continue;
        const Affine& at = body->GetNode().World();
        const btTransform pose = PoseOf(at, ScaleOf(at), {});
        body->state->body->setWorldTransform(pose);
        body->state->body->setInterpolationWorldTransform(pose);
        body->state->moves = body->GetNode().Moves();
        world.updateSingleAabb(body->state->body.get());
    }
}

// ---------------------------------------------------------------------------------------------------- moving bodies

void PhysicsWorld::Build(RigidBody& body) {
    BodyState& state = *body.state;
    state.isStale = false;
    // The old body leaves the world and is freed before the compound it points at is replaced.
    if (state.body) world.removeRigidBody(state.body.get());
    state.body = nullptr;
    if (body.kinematic) return;
    const Affine& at = body.GetNode().World();
    const btTransform pose = PoseOf(at, ScaleOf(at), {});
    state.shape = std::make_unique<btCompoundShape>();
    uint32_t layers = 0, touched = 0;
    for (const Collider* part : state.parts) {
        // Parts lie relative to the body: with the body at (10, 0, 0) unturned and a part at (10,
        // 1, 0), the child sits at (0, 1, 0).
        state.shape->addChildShape(pose.inverse() * part->state->pose, part->state->shape.get());
        // The body meets whatever one of its parts may meet. FindContacts therefore checks the
        // layers of each pair again.
        layers |= Layers::Bit(part->state->layer);
        touched |= Layers::TouchedBy(part->state->layer);
    }
    btVector3 inertia(0, 0, 0);
    // Without parts the inertia stays zero, which Bullet takes as a body that no push can turn.
    if (!state.parts.empty()) state.shape->calculateLocalInertia(body.mass, inertia);
    state.body = std::make_unique<btRigidBody>(btRigidBody::btRigidBodyConstructionInfo(body.mass, nullptr, state.shape.get(), inertia));
    // The factors are 1 for a free axis and 0 for a frozen one: {true, false, true} gives (0, 1,
    // 0).
    const auto free = [](const std::array<bool, 3>& frozen) { return btVector3(!frozen[0], !frozen[1], !frozen[2]); };
    state.body->setLinearFactor(free(body.frozenPosition));
    state.body->setAngularFactor(free(body.frozenRotation));
    const bool staysUpright = body.frozenRotation[0] && body.frozenRotation[2];
    state.body->setFriction(staysUpright ? 0 : 0.6f);    // who walks slides along walls
    // Otherwise Bullet would set the world's gravity when the body is added; Push sets the body's
    // own before each step.
    state.body->setFlags(BT_DISABLE_WORLD_GRAVITY);
    // A body asleep would not act on a velocity set from outside.
    state.body->setActivationState(DISABLE_DEACTIVATION);
    state.body->setUserPointer(&body);
    state.body->setUserIndex(MovingBody);
    state.body->setWorldTransform(pose);
    state.body->setInterpolationWorldTransform(pose);
    state.moves = body.GetNode().Moves();
    world.addRigidBody(state.body.get(), int(layers), int(touched));
}

// Between steps the component's velocities count, not Bullet's, so they are written anew each
// time, with the frozen axes taken out. The caller makes sure that there is a Bullet body.
void PhysicsWorld::Push(RigidBody& body) {
    btRigidBody& moved = *body.state->body;
    moved.setLinearVelocity(ToBullet(body.velocity) * moved.getLinearFactor());
    moved.setAngularVelocity(ToBullet(body.angularVelocity) * moved.getAngularFactor());
    moved.setGravity({0, body.gravity ? -9.81f : 0.f, 0});
}

void PhysicsWorld::Pull(RigidBody& body) {
    const btRigidBody& moved = *body.state->body;
    body.velocity = FromBullet(moved.getLinearVelocity());
    body.angularVelocity = FromBullet(moved.getAngularVelocity());
    Node& node = body.GetNode();
    const Vec3 place = FromBullet(moved.getWorldTransform().getOrigin());
    // A body that doesn't turn leaves the node's rotation as it is, so no rounding creeps in by
    // way of Bullet.
    if (body.angularVelocity != Vec3{}) {
        const btQuaternion turn = moved.getWorldTransform().getRotation();
        node.SetRotation({float(turn.x()), float(turn.y()), float(turn.z()), float(turn.w())});
    }
    if (place != node.Position()) node.SetPosition(place);
    node.World();
    // Without this the next Sync would take the body's own motion for a move from outside and set
    // its pose again.
    body.state->moves = node.Moves();
}

void PhysicsWorld::Advance(float seconds) {
    Sync();
    found.clear();
    for (RigidBody* body : bodies) if (body->state->body) Push(*body);
    // With 0 substeps Bullet makes one step of just this length, instead of saving up time for
    // fixed ones.
    world.stepSimulation(seconds, 0);                    // finds the contacts on its way, see OnNear
    for (RigidBody* body : bodies) if (body->state->body) Pull(*body);
    // Comes after every body was pulled, so that the hooks find all nodes at their new places.
    TellContacts();
}

// ---------------------------------------------------------------------------------------------------- contacts

bool PhysicsWorld::IsTrigger(const btCollisionObject& object) {
    // A moving body is no trigger itself, since Insert keeps triggers out of the compounds.
    return object.getUserIndex() == OwnObject && static_cast<Collider*>(object.getUserPointer())->trigger;
}

// Pairs that nobody needs are never looked at: two that don't move by forces, without a trigger; two of the same body.
bool PhysicsWorld::PairFilter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
    if (!(a->m_collisionFilterGroup & b->m_collisionFilterMask) || !(b->m_collisionFilterGroup & a->m_collisionFilterMask)) return false;
    const auto& one = *static_cast<const btCollisionObject*>(a->m_clientObject);
    const auto& other = *static_cast<const btCollisionObject*>(b->m_clientObject);
    const auto bodyOf = [](const btCollisionObject& object) -> const void* {
        return object.getUserIndex() == MovingBody ? object.getUserPointer() : static_cast<Collider*>(object.getUserPointer())->state->body;
    };
    // A trigger's own object answers with the body above it, so it doesn't meet the parts of that
    // body. Two objects without a body don't count as the same.
    if (const void* body = bodyOf(one); body && body == bodyOf(other)) return false;
    return IsTrigger(one) || IsTrigger(other) || one.getUserIndex() == MovingBody || other.getUserIndex() == MovingBody;
}

void PhysicsWorld::OnNear(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    const auto& a = *static_cast<const btCollisionObject*>(pair.m_pProxy0->m_clientObject);
    const auto& b = *static_cast<const btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    // Pairs with a trigger never reach Bullet's own contact search, so a trigger pushes nobody
    // away.
    if (IsTrigger(a) || IsTrigger(b)) Get().FindContacts(a, b);
    else btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
}

void PhysicsWorld::FindContacts(const btCollisionObject& a, const btCollisionObject& b) {
    ForEachCollider(a, [&](Collider& one) {
        ForEachCollider(b, [&](Collider& other) {
            const ColliderState &s = *one.state, &o = *other.state;
            if (!(Layers::TouchedBy(s.layer) & Layers::Bit(o.layer)) || !DoShapesTouch(*s.shape, s.pose, *o.shape, o.pose)) return;
            // Two triggers that touch give two entries, one from the view of each.
            if (one.trigger) found.push_back({one.Id(), other.Id(), &one, &other, s.timesOn, s.changes, o.changes});
            if (other.trigger) found.push_back({other.Id(), one.Id(), &other, &one, o.timesOn, o.changes, s.changes});
        });
    });
}

// Walks the sorted old and new contacts side by side. With old keys 1, 2, 4 and new ones 2, 3,
// contact 1 goes to the exits, 2 is known and stays quiet, 3 enters, and 4 is left over and exits
// too.
void PhysicsWorld::TellContacts() {
    std::sort(found.begin(), found.end(), [](const Contact& a, const Contact& b) { return a.Key() < b.Key(); });
    exits.clear();
    enters.clear();
    size_t before = 0;
    for (size_t i = 0; i < found.size(); i++) {
        while (before < contacts.size() && contacts[before].Key() < found[i].Key()) exits.push_back(contacts[before++]);
        const Contact* known = before < contacts.size() && contacts[before].Key() == found[i].Key() ? &contacts[before++] : nullptr;
        if (known && known->IsSame(found[i])) continue;
        // Same pair, but something about it changed since: it is told as an exit and a new enter.
        if (known) exits.push_back(*known);
        enters.push_back(i);
    }
    exits.insert(exits.end(), contacts.begin() + before, contacts.end());
    // Done before any hook runs, so that Forget reaches the new contacts when a hook destroys a
    // collider. Enters holds indexes for the same reason: the loop below sees what was cleared
    // meanwhile.
    std::swap(contacts, found);
    for (const Contact& contact : exits) if (contact.other) Tell(contact, &Component::OnTriggerExit);
    for (const size_t i : enters) {
        Contact& contact = contacts[i];
        if (contact.other && contact.other->IsActive() && contact.trigger->IsActive()) Tell(contact, &Component::OnTriggerEnter);
        else contact.other = nullptr;
    }
}

// While the game stands still nothing moves, but who touched something that is destroyed must hear of it while it can be named.
void PhysicsWorld::TellOfTheGone() {
    exits.clear();
    for (Contact& contact : contacts)
        if (contact.other && contact.other->state->isGone) {
            // Copied before it is cleared, so the exit is told once and not again by the next
            // step. The hooks run only after the loop, when they can no longer disturb it.
            exits.push_back(contact);
            contact.other = nullptr;
        }
    for (const Contact& contact : exits) Tell(contact, &Component::OnTriggerExit);
}

// To the trigger's node and to the node of its body. Whoever was switched off meanwhile hears nothing.
void PhysicsWorld::Tell(const Contact& contact, void (Component::*hook)(Collider&)) {
    Collider& trigger = *contact.trigger;
    if (!trigger.IsActive() || trigger.state->timesOn != contact.timesOn) return;
    const auto tell = [&](const Node& node) {
        // Counts by index and asks for the size each time, because a hook may add or remove
        // components.
        for (size_t i = 0; i < node.Components().size(); i++) {
            Component& component = *node.Components()[i];
            if (component.IsActive()) Guarded(component.Type().name, [&] { (component.*hook)(*contact.other); });
        }
    };
    const Ref<RigidBody> body = trigger.state->body;
    tell(trigger.GetNode());
    // Looked at only after the first round of hooks, which may have switched off the body or the
    // trigger. If both sit on one node, it has been told already.
    if (body && body->IsActive() && trigger.IsActive() && &body->GetNode() != &trigger.GetNode()) tell(body->GetNode());
}
