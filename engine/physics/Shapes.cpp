/*
 * Decides whether two convex shapes touch, by the simplest test that fits the pair. Spheres and
 * capsules become a line with a radius, so two of them need only the distance between their lines.
 * A sphere meets a box in the box's own space, and the other pairs go to Bullet's GJK solver.
 * Shapes that only just meet count as touching.
 */
#include "engine/physics/Shapes.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <btBulletCollisionCommon.h>

namespace {
// A sphere or a capsule: everything within a radius of a line.
struct Round { btVector3 from, way; btScalar radius; };

bool AsRound(const btConvexShape& shape, const btTransform& pose, Round& round) {
    if (shape.getShapeType() == SPHERE_SHAPE_PROXYTYPE) {
        round = {pose.getOrigin(), {0, 0, 0}, static_cast<const btSphereShape&>(shape).getRadius()};
        return true;
    }
    if (shape.getShapeType() != CAPSULE_SHAPE_PROXYTYPE) return false;
    const auto& capsule = static_cast<const btCapsuleShape&>(shape);
    // Half the height leaves out the round ends, so the line joins the centres of the two end
    // spheres.
    const btVector3 half = pose.getBasis().getColumn(capsule.getUpAxis()) * capsule.getHalfHeight();
    round = {pose.getOrigin() - half, half * 2, capsule.getRadius()};
    return true;
}

btScalar Clamp01(btScalar v) { return v > 0 ? (v < 1 ? v : 1) : 0; }

// The nearest points of two lines, one of which may be a point.
btScalar SquaredDistance(const Round& a, const Round& b) {
    const btVector3 between = a.from - b.from;
    const btScalar aa = a.way.length2(), bb = b.way.length2(), ab = a.way.dot(b.way);
    const btScalar atA = a.way.dot(between), atB = b.way.dot(between);
    const btScalar area = aa * bb - ab * ab;
    btScalar s = area > SIMD_EPSILON ? Clamp01((ab * atB - atA * bb) / area) : 0;
    const btScalar t = bb > SIMD_EPSILON ? Clamp01((ab * s + atB) / bb) : 0;
    // t may have been clamped after s was chosen, so s is found anew for it; parallel lines also
    // lose the 0 they began with.
    if (aa > SIMD_EPSILON) s = Clamp01((ab * t - atA) / aa);
    return (between + a.way * s - b.way * t).length2();
}

bool DoesSphereTouchBox(const Round& sphere, const btBoxShape& box, const btTransform& pose) {
    // A centre at x = 3 against a half width of 1 is held to 1, so a radius of 2 just touches.
    const btVector3 centre = pose.invXform(sphere.from), half = box.getHalfExtentsWithMargin();
    btVector3 nearest = centre;
    nearest.setMax(-half);
    nearest.setMin(half);
    return (centre - nearest).length2() <= sphere.radius * sphere.radius;
}
}

bool DoShapesTouch(const btConvexShape& a, const btTransform& poseOfA, const btConvexShape& b, const btTransform& poseOfB) {
    Round roundA, roundB;
    const bool isARound = AsRound(a, poseOfA, roundA), isBRound = AsRound(b, poseOfB, roundB);
    if (isARound && isBRound) {
        const btScalar reach = roundA.radius + roundB.radius;
        return SquaredDistance(roundA, roundB) <= reach * reach;
    }
    // What is neither sphere nor capsule has to be a box, or the cast is wrong.
    if (isARound && a.getShapeType() == SPHERE_SHAPE_PROXYTYPE)
        return DoesSphereTouchBox(roundA, static_cast<const btBoxShape&>(b), poseOfB);
    if (isBRound && b.getShapeType() == SPHERE_SHAPE_PROXYTYPE)
        return DoesSphereTouchBox(roundB, static_cast<const btBoxShape&>(a), poseOfA);
    btGjkEpaSolver2::sResults found;
    const bool areCoresApart = btGjkEpaSolver2::Distance(&a, poseOfA, &b, poseOfB, poseOfB.getOrigin() - poseOfA.getOrigin(), found);
    // The solver measures between the shapes without their margins, so these are added here.
    return !areCoresApart || found.distance <= a.getMargin() + b.getMargin();
}
