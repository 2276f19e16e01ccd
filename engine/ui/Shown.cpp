/*
 * Flattens the node trees of the outermost canvases into one list, from back to front. Each node
 * hands its children a copy of its record, with opacity, mask, touchability and order worked in,
 * so that siblings don't affect each other. World canvases join in if there is a main camera. The
 * list is then sorted by layer, order and nearness, and lives in one shared vector.
 */
#include "engine/ui/Shown.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"

COMPONENT_TYPE(Mask)

static Rect2 Common(const Rect2& a, const Rect2& b) {
    // Rectangles that don't meet get a size of 0, not a negative one: 0 to 10 and 20 to 30 give 10
    // - 20, raised to 0.
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.x + a.w, b.x + b.w) - x), std::max(0.f, std::min(a.y + a.h, b.y + b.h) - y)};
}

static Rect2 PixelBounds(const Node& node) {
    const Rect2 area = node.GetRect()->Area();
    // A node may be turned, so its corners are taken one by one; the result is the upright box
    // around them.
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const float x : {area.x, area.x + area.w})
        for (const float y : {area.y, area.y + area.h}) {
            const Vec2 pixel = Screen::FromWorld(node, node.World().Point({x, y, 0}));
            low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
            high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
        }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// A row that has been scrolled out of sight. What lies in it may reach out of it by as much as its size.
static bool IsScrolledAway(const Node& node, const Rect2& mask) {
    if (!node.GetRect() || !node.GetRect()->isGrouped || mask.x == Shown::NoMask.x) return false;
    const Rect2 row = PixelBounds(node);
    // With the mask's lower edge at 0, a row 40 high goes once its y is below -80: its top is then
    // more than 40 under the edge, which leaves room for what sticks out.
    return row.x + 2 * row.w < mask.x || row.x - row.w > mask.x + mask.w || row.y + 2 * row.h < mask.y || row.y - row.h > mask.y + mask.h;
}

static Shown::Layer LayerInWorld(const Canvas& canvas) { return canvas.order < 0 ? Shown::Ground : Shown::World; }

static void Collect(Node& node, const Shown& above, std::vector<Shown>& all) {
    if (!node.IsActiveSelf() || IsScrolledAway(node, above.mask)) return;
    Shown shown = above;
    shown.node = &node;
    bool isMask = false;
    for (const auto& component : node.Components()) {
        if (!component->IsEnabled()) continue;
        const ComponentType& type = component->Type();
        if (&type == &CanvasGroup::StaticType()) {
            const CanvasGroup& group = static_cast<const CanvasGroup&>(*component);
            shown.alpha *= Clamp01(group.alpha);
            shown.takesTouches &= group.blocksTouches;
        } else if (&type == &Mask::StaticType()) isMask = true;
        else if (&type == &Canvas::StaticType() && component.get() != above.canvas) {
            // The outermost canvas is skipped at its own node, as its order is already in the
            // record and would count twice.
            const Canvas& canvas = static_cast<const Canvas&>(*component);
            shown.canvas = &canvas;
            shown.takesTouches &= canvas.takesTouches;
            if (above.layer < Shown::Screens) {          // in the world each says for itself whether it lies or stands
                shown.layer = LayerInWorld(canvas);
                shown.order = canvas.order;
                continue;
            }
            // Order 2 inside order 10 gives 12, or plain 2 if it overrides.
            shown.order = canvas.order + (canvas.overridesSorting ? 0 : above.order);
            if (canvas.overridesSorting) shown.layer = Shown::Screens;
            if (canvas.sortingLayer == SortingLayer::Effect) shown.layer = Shown::Effects;
        }
    }
    if (node.GetRect()) all.push_back(shown);
    // After the push, so a mask clips its children but not itself.
    if (isMask && node.GetRect()) shown.mask = Common(shown.mask, PixelBounds(node));
    for (int i = 0; i < node.ChildCount(); i++) Collect(node.Child(i), shown, all);
}

const std::vector<Shown>& Shown::Collect() {
    static std::vector<Shown> all;
    all.clear();
    const Camera* camera = Camera::Main();
    for (Canvas* canvas : Canvas::All()) {
        Node& node = canvas->GetNode();
        if (node.Parent() && Canvas::Of(*node.Parent())) continue;
        if (!canvas->isScreen && !camera) continue;
        Shown top{&node, canvas, 1, true, NoMask, Screens, canvas->order, 0};
        if (!canvas->isScreen) {
            top.layer = LayerInWorld(*canvas);
            // Things 10 and 4 ahead get -10 and -4, so the farther one sorts first and is drawn
            // over.
            top.nearness = -Dot(node.Position() - camera->GetNode().Position(), camera->GetNode().Forward());
        }
        ::Collect(node, top, all);
    }
    const auto isBefore = [](const Shown& a, const Shown& b) {
        if (a.layer != b.layer) return a.layer < b.layer;
        return a.order != b.order ? a.order < b.order : a.nearness < b.nearness;
    };
    // Stable, because equals must keep the walk's order, parents before their children.
    if (!std::is_sorted(all.begin(), all.end(), isBefore)) std::stable_sort(all.begin(), all.end(), isBefore);
    return all;
}
