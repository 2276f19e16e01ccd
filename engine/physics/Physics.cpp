/*
 * Cuts a frame into steps of the physics world and answers questions about space. A question first
 * lets Bullet's broad phase pick the objects whose bounds come near, then tests the exact shape of
 * each collider in them, filtered by layer and trigger. The colliders' poses come from the state
 * that PhysicsWorld keeps, except in Overlap, which places its two colliders itself.
 */
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Shapes.h"

bool Physics::DoLayersTouch(int a, int b) { return Layers::TouchedBy(a) & Layers::Bit(b); }
void Physics::SyncTransforms() { PhysicsWorld::Get().Sync(); }

void Physics::Step(float seconds) {
    constexpr float longest = 1 / 50.f;                  // a slow frame takes several, so that nobody walks through a wall
    PhysicsWorld& world = PhysicsWorld::Get();
    if (seconds <= 0) return world.TellOfTheGone();
    // A frame of 0.05 s gives 2.5 - 0.01, rounded up to 3 steps of 1/60 s. The 0.01 keeps a frame
    // of just about 1/50 s from being split in two by rounding.
    const int steps = std::max(1, int(std::ceil(seconds / longest - 0.01f)));
    for (int i = 0; i < steps; i++) world.Advance(seconds / float(steps));
    // The last step has moved nodes and its contact hooks may have moved more, so the colliders
    // are brought up to date for the questions that follow.
    world.Sync();
}

// ---------------------------------------------------------------------------------------------------- questions

static bool IsAskedFor(const Collider& collider, uint32_t layers, bool withTriggers) {
    return (Layers::Bit(collider.GetNode().Layer()) & layers) && (withTriggers || !collider.IsTrigger());
}

static int Overlapping(
    const btConvexShape& shape, const btTransform& pose, uint32_t layers, bool withTriggers, std::span<Collider*> found) {
    struct Near : btBroadphaseAabbCallback {
        const btConvexShape& shape;
        const btTransform& pose;
        uint32_t layers;
        bool withTriggers;
        std::span<Collider*> found;
        size_t count = 0;
        Near(const btConvexShape& shape, const btTransform& pose, uint32_t layers, bool withTriggers, std::span<Collider*> found)
            : shape(shape), pose(pose), layers(layers), withTriggers(withTriggers), found(found) {}
        bool process(const btBroadphaseProxy* proxy) override {
            PhysicsWorld::ForEachCollider(*static_cast<const btCollisionObject*>(proxy->m_clientObject), [&](Collider& collider) {
                // One proxy may stand for a body with several colliders, so the room left is
                // checked for each collider too. An empty buffer finds nothing.
                if (count == found.size() || !IsAskedFor(collider, layers, withTriggers)) return;
                const ColliderState& state = PhysicsWorld::StateOf(collider);
                if (DoShapesTouch(shape, pose, *state.shape, state.pose)) found[count++] = &collider;
            });
            return count < found.size();
        }
    } near(shape, pose, layers, withTriggers, found);
    PhysicsWorld::Get().SyncNew();
    btVector3 low, high;
    shape.getAabb(pose, low, high);
    PhysicsWorld::Get().Broadphase().aabbTest(low, high, near);
    return int(near.count);
}

int Physics::OverlapSphere(Vec3 centre, float radius, uint32_t layers, bool withTriggers, std::span<Collider*> found) {
    return Overlapping(btSphereShape(radius), btTransform(btQuaternion::getIdentity(), ToBullet(centre)), layers, withTriggers, found);
}

int Physics::OverlapCapsule(Vec3 from, Vec3 to, float radius, uint32_t layers, bool withTriggers, std::span<Collider*> found) {
    const Vec3 way = to - from;
    const float length = way.Length();
    // Bullet's capsule stands along y and is turned to lie along the way. From and to are the
    // centres of its round ends: (0, 0, 0) to (0, 2, 0) with radius 0.5 reaches from y -0.5 to
    // 2.5. If both are the same point there is no direction to divide out, and the capsule is a
    // sphere.
    const btQuaternion turn = length > 0 ? shortestArcQuat({0, 1, 0}, ToBullet(way / length)) : btQuaternion::getIdentity();
    return Overlapping(btCapsuleShape(radius, length), btTransform(turn, ToBullet((from + to) * 0.5f)), layers, withTriggers, found);
}

bool Physics::Raycast(Vec3 from, Vec3 direction, float distance, uint32_t layers, bool withTriggers, RayHit& hit) {
    struct Ray : btBroadphaseRayCallback {
        btVector3 from, way;
        float length;
        uint32_t layers;
        bool withTriggers;
        RayHit& hit;
        explicit Ray(RayHit& hit) : hit(hit) {}

        bool process(const btBroadphaseProxy* proxy) override {
            const auto& object = *static_cast<const btCollisionObject*>(proxy->m_clientObject);
            PhysicsWorld::ForEachCollider(object, [&](Collider& collider) {
                if (IsAskedFor(collider, layers, withTriggers)) Test(collider, object);
            });
            return true;
        }
        // Only along the part of the ray that lies in the shape's bounds: over a long way the numbers would get coarse.
        void Test(Collider& collider, const btCollisionObject& object) {
            const ColliderState& state = PhysicsWorld::StateOf(collider);
            btVector3 low, high, normal;
            state.shape->getAabb(state.pose, low, high);
            // Goes in as the furthest fraction of the ray to look at, and comes back as the
            // fraction where the ray enters the bounds; 0 if it starts inside them.
            btScalar enter = 1;
            if (!btRayAabb(from, from + way * length, low, high, enter, normal)) return;
            // On a ray of 100 that enters at 0.3, with bounds 2 across the diagonal, begin is 29.9
            // and end 32.1. The margins keep a surface that lies right on the bounds inside the
            // tested part.
            const float begin = std::max(0.f, float(enter) * length - 0.1f);
            const float end = std::min(length, begin + float((high - low).length()) + 0.2f);
            // Bounds that begin behind the nearest hit so far can't hold a nearer one.
            if (begin >= hit.distance) return;
            const btTransform start(btQuaternion::getIdentity(), from + way * begin), goal(btQuaternion::getIdentity(), from + way * end);
            btCollisionWorld::ClosestRayResultCallback result(start.getOrigin(), goal.getOrigin());
            const btCollisionObjectWrapper wrapper(nullptr, state.shape.get(), &object, state.pose, -1, -1);
            btCollisionWorld::rayTestSingleInternal(start, goal, &wrapper, result);
            // The fraction counts along the short part only: 0.5 between 29.9 and 32.1 is a
            // distance of 31.
            const float distance = begin + (end - begin) * float(result.m_closestHitFraction);
            if (!result.hasHit() || distance >= hit.distance) return;
            hit = {&collider, FromBullet(from + way * distance), FromBullet(result.m_hitNormalWorld), distance};
        }
    } ray(hit);
    PhysicsWorld::Get().SyncNew();
    const Vec3 way = direction.Normalised();
    // The distance starts as the limit and shrinks with each nearer hit. Without a hit it stays
    // the full distance and the collider null.
    hit = {nullptr, {}, {}, distance};
    ray.from = ToBullet(from), ray.way = ToBullet(way), ray.length = distance, ray.layers = layers, ray.withTriggers = withTriggers;
    // A ray along an axis has zeros in its direction; a very large number stands in for the
    // division by zero. The signs below tell the broad phase which side of a box the ray meets
    // first on each axis.
    const auto inverse = [](float v) { return v == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / v; };
    ray.m_rayDirectionInverse = {inverse(way.x), inverse(way.y), inverse(way.z)};
    for (int i = 0; i < 3; i++) ray.m_signs[i] = ray.m_rayDirectionInverse[i] < 0;
    ray.m_lambda_max = distance;
    PhysicsWorld::Get().Broadphase().rayTest(ray.from, ray.from + ray.way * distance, ray);
    return hit.collider;
}

// Layers, triggers and being switched on play no part here. Place refreshes both poses, so no sync
// is needed before.
bool Physics::Overlap(const Collider& a, const Collider& b) {
    const ColliderState &one = PhysicsWorld::Get().Place(a), &other = PhysicsWorld::Get().Place(b);
    return DoShapesTouch(*one.shape, one.pose, *other.shape, other.pose);
}
