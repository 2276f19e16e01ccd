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
    Frustum seen, lit;                                   // lit: whatever may throw a shadow into the picture
    Vec3 eye, right, up, forward;
    float focus;                                         // metres to what it looks at

private:
    Mat4 ShadowProjection(int shadowSize) const;
};
