#include "engine/render/CameraView.h"

#include "engine/base/Geometry.h"
#include "engine/render/Camera.h"

static constexpr float HighestCaster = 3.5f;             // metres

static float FocusOf(Vec3 eye, Vec3 forward) {           // what it looks at stands on the ground, chest high
    constexpr float usual = 12;
    return forward.y < -0.05f ? std::clamp((eye.y - 0.8f) / -forward.y, 2.f, 60.f) : usual;
}

CameraView::CameraView(const Camera& camera, const Area& area, int shadowSize)
    : camera(camera), area(area), toScreen(camera.Projection() * Mat4(camera.View())), seen(toScreen),
      eye(camera.GetNode().Position()), lit(toScreen) {
    const Quat turn = camera.GetNode().Rotation();
    right = turn * Vec3::Right();
    up = turn * Vec3::Up();
    forward = turn * Vec3::Forward();
    focus = FocusOf(eye, forward);
    toShadow = ShadowProjection(shadowSize);
    lit = Frustum(toShadow);
}

// It falls on the ground, or on what stands on its way there.
bool CameraView::SeesShadowOf(const Box3& box) const {
    const Vec3 way = -area.toSun * (std::max(box.high.y, 0.f) / area.toSun.y);
    Box3 reached = box;
    Grow(reached, box.low + way);
    Grow(reached, box.high + way);
    return lit.Touches(box) && seen.Touches(reached);
}

// Around the ground in view and what stands there. It keeps its size while the camera moves and steps by whole points of the
// map, or the edges of shadows would crawl.
Mat4 CameraView::ShadowProjection(int shadowSize) const {
    const Affine sun = Affine::From({}, Quat::Look(-area.toSun, Vec3::Forward()), Vec3::One()).Inverse();
    const Mat4 back = toScreen.Inverse();
    Box3 box = NoBox;
    for (int corner = 0; corner < 4; corner++) {
        const auto at = [&](float depth) {
            const Mat4::Clip p = back.Project({corner & 1 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, depth});
            return Vec3{p.x, p.y, p.z} / p.w;
        };
        const Vec3 from = at(-1), way = (at(1) - from).Normalised();
        for (const float height : {0.f, HighestCaster}) {
            float far = way.y < -1e-3f ? (from.y - height) / -way.y : 1e9f;
            far = std::clamp(far, 0.f, focus * 2.2f);
            Grow(box, sun.Point(from + way * far));
        }
    }
    const auto step = [](float size) { return std::ceil(size * 2 + 0.6f) / 2; };
    const Vec3 low = box.low;
    const float wide = step(box.Size().x), tall = step(box.Size().y);
    const float x = std::floor(low.x / (wide / float(shadowSize))) * (wide / float(shadowSize));
    const float y = std::floor(low.y / (tall / float(shadowSize))) * (tall / float(shadowSize));
    return Mat4::Orthographic(x, x + wide, y, y + tall, low.z - 14, box.high.z + 6) * Mat4(sun);
}
