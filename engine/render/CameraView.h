// What a camera sees in this frame, and in which light.
#pragma once

#include "engine/render/Area.h"
#include "engine/render/Frustum.h"

class Camera;

struct CameraView {
    CameraView(const Camera& camera, const Area& area, int shadowSize);

    const Camera& camera;
    const Area& area;
    Mat4 toScreen, toShadow;
    Frustum seen;
    Vec3 eye, right, up, forward;
    float focus;                                         // metres to what it looks at
    bool SeesShadowOf(const Box3& box) const;

private:
    Frustum lit;                                         // what the shadow map covers
    Mat4 ShadowProjection(int shadowSize) const;
};
