#include "engine/ui/Rect.h"

#include "engine/object/Node.h"
#include "engine/object/Value.h"
#include "engine/ui/Canvas.h"

const Rect* Rect::Above() const { return node.Parent() ? node.Parent()->GetRect() : nullptr; }

Rect2 Rect::Room() const {
    const Rect* screen = Above();
    if (!screen) return {};
    Vec2 from;
    if (side != Side::None)
        for (; screen->Above(); screen = screen->Above()) from -= Vec2{screen->LocalPosition().x, screen->LocalPosition().y};
    Rect2 room = screen->Area();
    room.x += from.x, room.y += from.y;
    if (side == Side::None || !Screen::IsWide()) return room;
    const float stage = room.w - Screen::Reference.x;
    if (side == Side::Stage) return {room.x, room.y + beyond, stage, room.h - beyond};
    return {room.x + stage, room.y, Screen::Reference.x, room.h + beyond};
}

bool Rect::FillsStage() const { return side == Side::Stage && beyond > 0 && Screen::IsWide(); }

float Rect::StageGrowth() const {
    if (FillsStage()) return Size().y / sizeDelta.y;
    return Above() && anchorMin.y != anchorMax.y ? Above()->StageGrowth() : 1;
}

Vec2 Rect::Size() const {
    const Rect2 room = Room();
    if (FillsStage()) return {room.w, room.h};
    if (wide.x > 0 && Screen::IsWide()) return wide;
    const Vec2 size = Vec2{room.w, room.h} * (anchorMax - anchorMin) + sizeDelta;
    return {Narrowed(size.x), size.y};
}

Rect2 Rect::Area() const {
    const Vec2 size = Size();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

Vec3 Rect::LocalPosition() const {
    const Rect2 room = Room();
    const Vec2 anchor = FillsStage() ? pivot : anchorMin + (anchorMax - anchorMin) * pivot;
    const Vec2 at = Vec2{room.x, room.y} + anchor * Vec2{room.w, room.h} + (FillsStage() ? Vec2{} : anchoredPosition);
    return {at.x, at.y, depth};
}

void Rect::SetLocalPosition(Vec3 position) {
    const Vec3 now = LocalPosition();
    depth = position.z;
    anchoredPosition += Vec2{position.x - now.x, position.y - now.y};
    node.MarkMoved();
}

void Rect::MarkSize() {                                  // everything below may hang on it
    node.MarkMoved();
    MarkArrangement();
}

void Rect::SetAnchors(Vec2 min, Vec2 max) {
    anchorMin = min, anchorMax = max;
    MarkSize();
}

void Rect::SetPivot(Vec2 value) {
    anchoredPosition += sizeDelta * (value - pivot);
    pivot = value;
    MarkSize();
}

void Rect::SetAnchoredPosition(Vec2 position) {
    anchoredPosition = position;
    node.MarkMoved();
}

void Rect::SetSizeDelta(Vec2 delta) {
    if (sizeDelta == delta) return;
    sizeDelta = delta;
    MarkSize();
}

void Rect::SetSize(Vec2 size) {
    const Rect2 room = Room();
    SetSizeDelta(size - Vec2{room.w, room.h} * (anchorMax - anchorMin));
}

void Rect::Fill() {
    anchorMin = {}, anchorMax = {1, 1};
    sizeDelta = anchoredPosition = {};
    MarkSize();
}

void Rect::MarkArrangement() {
    for (Rect* rect = this; rect && !rect->needsArrangement;) {              // up to the root, where the arranging begins
        rect->needsArrangement = true;
        const Node* above = rect->node.Parent();
        rect = above ? above->GetRect() : nullptr;
    }
}

// ---------------------------------------------------------------------------------------------------- templates

void Rect::TakePlace(const Rect& o) {
    anchorMin = o.anchorMin, anchorMax = o.anchorMax, pivot = o.pivot, anchoredPosition = o.anchoredPosition, sizeDelta = o.sizeDelta;
    depth = o.depth, across = o.across, down = o.down, isGrouped = o.isGrouped, widest = o.widest, covered = o.covered;
    side = o.side, beyond = o.beyond, wide = o.wide;
}

void Rect::Place(const std::vector<std::string>& words, bool isFirst, bool isAlone, const std::string& where) {
    const auto number = [&](size_t at) { return at < words.size() ? float(Value{words[at], where}.Number()) : 0.f; };
    const auto sizing = [&](size_t at) {
        return at >= words.size() ? Sizing::Fixed : words[at] == "fit" ? Sizing::Fit : words[at] == "fill" ? Sizing::Share : Sizing::Fixed;
    };
    const auto length = [&](size_t at) { return sizing(at) == Sizing::Fixed ? number(at) : 0.f; };
    // One direction: its anchor, the margin from it going inwards (from the middle: right and up), and the size.
    const auto hold = [&](float Vec2::*axis, float anchor, Sizing& sized) {
        sized = sizing(2);
        isGrouped = false;
        anchorMin.*axis = anchorMax.*axis = anchor;
        if (sized == Sizing::Fit) pivot.*axis = anchor;  // grows away from where it is held
        sizeDelta.*axis = length(2);
        const float margin = anchor == 1 ? -number(1) : number(1);
        anchoredPosition.*axis = margin + sizeDelta.*axis * (pivot.*axis - anchor);
    };
    const auto fill = [&](float Vec2::*axis, float low, float high) {
        isGrouped = false;
        anchorMin.*axis = 0, anchorMax.*axis = 1;
        sizeDelta.*axis = -low - high;
        anchoredPosition.*axis = low + sizeDelta.*axis * pivot.*axis;
    };
    const std::string& word = words[0];
    if (word == "left") hold(&Vec2::x, 0, across);
    else if (word == "centre") hold(&Vec2::x, 0.5f, across);
    else if (word == "right") hold(&Vec2::x, 1, across);
    else if (word == "top") hold(&Vec2::y, 1, down);
    else if (word == "middle") hold(&Vec2::y, 0.5f, down);
    else if (word == "bottom") hold(&Vec2::y, 0, down);
    else if (word == "fill") {
        const float near = number(1), far = number(words.size() > 2 ? 2 : 1);
        if (isAlone && words.size() > 2) throw FormatError(where + ": two margins, but of which direction?");
        if (isFirst) fill(&Vec2::x, near, far);
        if (!isFirst || isAlone) fill(&Vec2::y, far, near);                  // the upper margin is said first
    } else if (word == "size") {
        isGrouped = true;
        across = sizing(1), down = sizing(2);
        anchorMin = anchorMax = {0, 1};
        sizeDelta = {length(1), length(2)};
    } else if (word == "widest") widest = number(1);
    else if (word == "wide") wide = {number(1), number(2)};
    else if (word == "sheet" || word == "stage") side = word == "sheet" ? Side::Sheet : Side::Stage, beyond = number(1);
    else if (word == "pivot") SetPivot({number(1), number(2)});
    else throw FormatError(where + ": unknown word " + word);
    MarkSize();
}
