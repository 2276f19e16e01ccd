// Do two shapes touch? Round ones are answered at once, boxes by Bullet.
#pragma once

class btConvexShape;
class btTransform;

bool DoShapesTouch(const btConvexShape& a, const btTransform& poseOfA, const btConvexShape& b, const btTransform& poseOfB);
