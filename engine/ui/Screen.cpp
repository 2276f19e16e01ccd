/*
 * Turns window pixels into places on nodes and back, and sizes the root canvases of screens. The
 * unit scale ties both together: a root is as large as the window divided by it, and the
 * conversions multiply or divide by the same number. A node on a screen is converted through its
 * root canvas, one in the world through the main camera. The hit test builds on the local point,
 * which builds on where a line through the pixel meets the node's plane.
 */
#include "engine/ui/Screen.h"

#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/ui/Canvas.h"

static float scaleSet = 1;

static const Camera* Eye() { return Camera::Main(); }    // canvases in the world are seen through it

// Zero, negative numbers and NaN fail the comparison and count as 1. The roots depend on the
// scale, so they are fitted at once.
void Screen::SetUnitScale(float scale) {
    scaleSet = scale > 0 ? scale : 1;
    FitRoots();
}

bool Screen::IsWide() { return Render::ScreenSize().x > Render::ScreenSize().y; }

float Screen::UnitScale() {
    // With a scale set of 1, a window of 1080 by 1920 gives min(1, 0.82), so its root gets about
    // 1316 by 2340 units.
    const Vec2 pixels = Render::ScreenSize(), least = IsWide() ? WideReference : Reference;
    return std::min(pixels.x / least.x, pixels.y / least.y) * scaleSet;
}

void Screen::FitRoots() {
    for (const Canvas* canvas : Canvas::All()) {
        if (!canvas->isScreen) continue;
        Rect& rect = canvas->GetNode().MakeRect();       // its template may say no place
        if (!rect.isScreenRoot) {                        // made in the world, and only then told what it is
            rect.isScreenRoot = true;
            rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
            canvas->GetNode().SetLocalPosition({});
            canvas->GetNode().SetLocalRotation({});
        }
        const Vec2 size = Render::ScreenSize() / UnitScale();
        // While the size stays the same, nothing below is marked to be arranged again.
        if (rect.Size() == size) continue;
        rect.SetSize(size);
        canvas->GetNode().ForEachBelow([](Node& each) { if (each.GetRect()) each.GetRect()->MarkArrangement(); });
    }
}

// The root of the screen that a node lies on; none in the world.
static const Node* ScreenOf(const Node& node) {
    const Canvas* canvas = Canvas::Of(node);
    const Canvas* root = canvas ? &canvas->RootCanvas() : nullptr;
    return root && root->isScreen ? &root->GetNode() : nullptr;
}

static Vec2 Corner(const Node& root) { return Vec2{root.GetRect()->Area().x, root.GetRect()->Area().y}; }

Vec2 Screen::FromWorld(const Node& rect, Vec3 point) {
    if (const Node* root = ScreenOf(rect)) {
        const Vec3 local = root->ToLocal(point);
        return (Vec2{local.x, local.y} - Corner(*root)) * UnitScale();
    }
    const Vec3 pixel = Eye() ? Eye()->WorldToScreen(point) : Vec3{-1, -1, 0};
    return {pixel.x, pixel.y};
}

Vec2 Screen::FromWorld(const Node& rect) { return FromWorld(rect, rect.Position()); }

bool Screen::ToWorldOnRect(const Node& rect, Vec2 screenPoint, Vec3& world) {
    const Affine& plane = rect.World();
    const Vec3 normal = Cross(plane.x, plane.y);
    Vec3 from, direction;
    if (const Node* root = ScreenOf(rect)) {
        const Vec2 local = screenPoint / UnitScale() + Corner(*root);
        from = root->World().Point({local.x, local.y, 0});
        direction = root->World().z;
    } else {
        if (!Eye()) return false;
        const Camera::Ray ray = Eye()->ScreenRay(screenPoint);
        from = ray.from;
        direction = ray.direction;
    }
    const float slope = Dot(direction, normal), distance = Dot(plane.at - from, normal) / slope;
    // A slope of 0 makes the distance infinite or NaN. On a screen it may be negative, as the line
    // starts on the root's plane and nodes can lie on both sides of it.
    if (!std::isfinite(distance) || (!ScreenOf(rect) && distance < 0)) return false;       // edge on, or behind the camera
    world = from + direction * distance;
    return true;
}

bool Screen::ToLocal(const Node& rect, Vec2 screenPoint, Vec2& local) {
    Vec3 world;
    if (!ToWorldOnRect(rect, screenPoint, world)) return false;
    const Affine& plane = rect.World();
    const Vec3 to = world - plane.at;
    // Solves for both axes together, so they may be scaled or skewed. With x = (2,0,0), y =
    // (0,1,0) and to = (4,3,0), k is 1/4 and local becomes (2, 3).
    const float xx = Dot(plane.x, plane.x), xy = Dot(plane.x, plane.y), yy = Dot(plane.y, plane.y), k = 1 / (xx * yy - xy * xy);
    const float x = Dot(to, plane.x), y = Dot(to, plane.y);
    local = {(x * yy - y * xy) * k, (y * xx - x * xy) * k};
    return std::isfinite(local.x) && std::isfinite(local.y);
}

bool Screen::Contains(const Node& rect, Vec2 screenPoint) {
    Vec2 local;
    return rect.GetRect() && ToLocal(rect, screenPoint, local) && rect.GetRect()->Area().Contains(local);
}
