// The part of ToolManager that looks at the window and its screens.
#include "engine/base/Geometry.h"
#include "engine/device/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "game/core/ToolManager.h"
#include "game/ui/UIRoot.h"

bool ToolManager::CheckInView(Vec3 worldPos) {
    const Camera* const camera = Camera::Main();
    if (!camera) return false;
    const Vec3 seen = camera->WorldToViewport(worldPos);
    // Strict on all sides, so a point exactly on the window's edge counts as outside.
    return seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1;
}

Vec3 ToolManager::GetUIPos(Vec3 worldPos) { return UIRoot::Inst() ? UIRoot::Inst()->GetUIPos(worldPos) : worldPos; }

Vec3 ToolManager::Screen2UIPos(Vec2 pixel) {
    Vec3 place;
    const UIRoot* const screens = UIRoot::Inst();
    // The zero vector answers both failures: no screens yet, or a conversion that reports false.
    return screens && Screen::ToWorldOnRect(*screens->Root(), pixel, place) ? place : Vec3{};
}

// The member pointers pick the axis, so both directions share this body. With a view of 400, a
// content of 1000 and a target 350 from the content's origin, hidden is 600, before is 350 - 200 =
// 150, and the value is 0.25, or 0.75 with isBack.
static float ScrollValue(Node& target, Scroll& view, bool isBack, float Vec2::*axis, float Vec3::*place) {
    Node& content = *view.content;
    // Must come before the sizes and the target's place are read, as a pending layout would leave
    // them out of date.
    Layout::RebuildNow(content);
    const float seen = view.GetNode().GetRect()->Size().*axis, hidden = content.GetRect()->Size().*axis - seen;
    const float before = std::fabs(content.ToLocal(target.Position()).*place) - seen / 2;
    // The clamp holds targets near either end, which cannot reach the middle, at 0 or 1.
    const float value = hidden > 0 ? Clamp01(before / hidden) : 0;           // all of it fits
    return isBack ? 1 - value : value;
}

float ToolManager::GetScrollViewVerticalPosValue(Node& target, Scroll& view, bool isBack) {
    return ScrollValue(target, view, isBack, &Vec2::y, &Vec3::y);
}
float ToolManager::GetScrollViewHorizontalPosValue(Node& target, Scroll& view, bool isBack) {
    return ScrollValue(target, view, isBack, &Vec2::x, &Vec3::x);
}

void ToolManager::SetColorFade(Node& root, float alpha, float seconds) {
    for (Graphic* const each : root.GetAllInChildren<Graphic>(false)) {
        // Written directly for 0; otherwise each graphic gets its own tween, which keeps its red,
        // green and blue.
        if (seconds == 0) each->colour.a = alpha;
        else Tweens::Tint(each->GetNode(), each->colour.WithAlpha(alpha), seconds).SetEase(Ease::Linear);
    }
}

Box3 ToolManager::GetLocalBounds(Node& target, bool includeChildren) {
    const std::vector<Renderer*> shown = target.GetAllInChildren<Renderer>(false);
    // Starts as a point at the target's place, which is the answer when there are no models and
    // stays inside the box as it grows.
    Box3 box{target.LocalPosition(), target.LocalPosition()};
    if (!includeChildren) return shown.empty() ? box : shown.front()->LocalBounds();
    for (const Renderer* const each : shown) Grow(box, each->LocalBounds());
    return box;
}
