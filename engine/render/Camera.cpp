/*
 * Turns points of the world into places on the camera's picture, and pixels back into rays. All of
 * it rests on Projection and View, which are worked out anew at each call, and on the size of the
 * target texture, or of the screen when there is no target.
 */
#include "engine/render/Camera.h"

#include "engine/render/Frustum.h"
#include "engine/render/Render.h"
#include "engine/render/RenderWorld.h"

COMPONENT_TYPE(Camera)

void Camera::OnEnable() { RenderWorld::Add(*this); }
void Camera::OnDisable() { RenderWorld::Remove(*this); }

Camera* Camera::Main() {
    for (Camera* camera : RenderWorld::Cameras()) if (!camera->target) return camera;
    return nullptr;
}

static Vec2 SizeOf(const Camera& camera) {
    return camera.target ? Vec2{float(camera.target->width), float(camera.target->height)} : Render::ScreenSize();
}

Mat4 Camera::Projection() const {
    const Vec2 size = SizeOf(*this);
    // A picture without height would divide by zero.
    const float aspect = size.y > 0 ? size.x / size.y : 1;
    if (!isOrthographic) return Mat4::Perspective(fieldOfView, aspect, near, far);
    const float high = orthographicSize, wide = high * aspect;
    return Mat4::Orthographic(-wide, wide, -high, high, near, far);
}

// Its node's size doesn't count.
Affine Camera::View() const { return Affine::From(GetNode().Position(), GetNode().Rotation(), Vec3::One()).Inverse(); }

Vec3 Camera::WorldToViewport(Vec3 point) const {
    const Vec3 seen = View().Point(point);
    const Mat4::Clip clip = Projection().Project(seen);
    // In perspective w nears zero in the plane of the eye; the small divisor keeps the result
    // finite.
    const float w = std::abs(clip.w) > 1e-6f ? clip.w : 1e-6f;
    // x and y go from -1..1 to 0..1, while z is taken before the projection and so stays in
    // metres.
    return {clip.x / w / 2 + 0.5f, clip.y / w / 2 + 0.5f, seen.z};
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Vec3 place = WorldToViewport(point);
    const Vec2 size = SizeOf(*this);
    return {place.x * size.x, place.y * size.y, place.z};
}

Camera::Ray Camera::ScreenRay(Vec2 pixel) const {
    const Vec2 size = SizeOf(*this);
    const Mat4 back = (Projection() * Mat4(View())).Inverse();
    const auto at = [&](float depth) {
        const Mat4::Clip p = back.Project({pixel.x / size.x * 2 - 1, pixel.y / size.y * 2 - 1, depth});
        return Vec3{p.x, p.y, p.z} / p.w;
    };
    // Depth -1 is the near plane, so the ray starts there and not at the eye.
    const Vec3 from = at(-1);
    return {from, (at(1) - from).Normalised()};
}

bool Camera::Sees(const Box3& box) const { return Frustum(Projection() * Mat4(View())).Touches(box); }
