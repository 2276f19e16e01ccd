/*
 * Works out where a node lies from its anchors, its pivot and the room of its parent, and
 * translates template phrases into those numbers. Nothing computed is stored: Size, Area and
 * LocalPosition go up through Room each time they are asked, so a change above shows at once.
 * Getters and setters alike work on the Hold that Now picks. Setters that may alter the size end
 * in MarkSize, so that Layout arranges the contents again, while mere moves only mark the node as
 * moved.
 */
#include "engine/ui/Rect.h"

#include "engine/object/Node.h"
#include "engine/object/Value.h"
#include "engine/ui/Screen.h"

// In a wide window a setter therefore changes `wide` if there is one and leaves `usual` alone;
// without one it changes `usual`.
const Rect::Hold& Rect::Now() const { return wide && Screen::IsWide() ? *wide : usual; }

Rect* Rect::Parent() const { return node.Parent() ? node.Parent()->GetRect() : nullptr; }

Rect2 Rect::Room() const {
    const Rect* around = Parent();
    if (!around) return {};
    if (side == Side::None) return around->Area();
    Vec2 root;                                           // its pivot, from that of the parent
    // Adds up the positions between the parent and the root with the sign turned, which gives the
    // root's pivot as seen from the parent. The root itself is left out, as its area is counted
    // from its own pivot.
    for (; around->Parent(); around = around->Parent()) root -= Vec2{around->LocalPosition().x, around->LocalPosition().y};
    Rect2 screen = around->Area();
    screen.x += root.x, screen.y += root.y;
    if (!Screen::IsWide()) return screen;
    // A screen 3000 units wide leaves 3000 - 1080 = 1920 for the stage, and the sheet begins where
    // that ends.
    const float stage = screen.w - Screen::Reference.x;
    if (side == Side::Stage) return {screen.x, screen.y, stage, screen.h};
    return {screen.x + stage, screen.y, Screen::Reference.x, screen.h + rise};
}

// A node stretched in height passes the question on to its parent. Any other compares its height
// with the usual one: 900 in place of 600 gives 1.5.
float Rect::Growth() const {
    const bool isStretched = usual.anchorMin.y != usual.anchorMax.y;
    if (isStretched) return Parent() ? Parent()->Growth() : 1;
    return &Now() == &usual ? 1 : Size().y / usual.sizeDelta.y;
}

Vec2 Rect::Size() const {
    const Rect2 room = Room();
    // Anchors at 0 and 1 in a room of 1000 with a size delta of -40 give 960.
    const Vec2 size = Vec2{room.w, room.h} * (Now().anchorMax - Now().anchorMin) + Now().sizeDelta;
    return {Narrowed(size.x), size.y};
}

Rect2 Rect::Area() const {
    const Vec2 size = Size(), pivot = Now().pivot;
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

Vec3 Rect::LocalPosition() const {
    const Rect2 room = Room();
    const Hold& now = Now();
    // The point between the anchors that corresponds to the pivot; where both anchors are the same
    // it is simply that anchor.
    const Vec2 anchor = now.anchorMin + (now.anchorMax - now.anchorMin) * now.pivot;
    const Vec2 at = Vec2{room.x, room.y} + anchor * Vec2{room.w, room.h} + now.anchoredPosition;
    return {at.x, at.y, depth};
}

void Rect::SetLocalPosition(Vec3 position) {
    const Vec3 now = LocalPosition();
    depth = position.z;
    // The position follows anchoredPosition one to one, so adding the difference is enough and
    // neither anchors nor room have to be undone.
    Now().anchoredPosition += Vec2{position.x - now.x, position.y - now.y};
    node.MarkMoved();
}

void Rect::MarkSize() {                                  // everything below may hang on it
    node.MarkMoved();
    MarkArrangement();
}

void Rect::SetAnchors(Vec2 min, Vec2 max) {
    Now().anchorMin = min, Now().anchorMax = max;
    MarkSize();
}

void Rect::SetAnchoredPosition(Vec2 position) {
    Now().anchoredPosition = position;
    node.MarkMoved();
}

void Rect::SetSizeDelta(Vec2 delta) {
    // Without this, setting the same size each frame would have everything up to the root arranged
    // again.
    if (Now().sizeDelta == delta) return;
    Now().sizeDelta = delta;
    MarkSize();
}

void Rect::SetSize(Vec2 size) {
    const Rect2 room = Room();
    SetSizeDelta(size - Vec2{room.w, room.h} * (Now().anchorMax - Now().anchorMin));
}

void Rect::Fill() {
    // Only the pivot survives; the rest goes back to the defaults of Hold, whose anchors span the
    // whole parent.
    Now() = {.pivot = Now().pivot};
    MarkSize();
}

void Rect::MarkArrangement() {
    // Stops at the first marked rect and relies on those above it being marked as well.
    for (Rect* rect = this; rect && !rect->needsArrangement; rect = rect->Parent())      // up to the root, where the arranging begins
        rect->needsArrangement = true;
}

// ---------------------------------------------------------------------------------------------------- templates

void Rect::TakePlace(const Rect& o) {
    usual = o.usual;
    // A copy of its own, so that later changes to one node do not reach the other.
    // needsArrangement and arrangedSize are not taken over, and nothing is marked here.
    wide = o.wide ? std::make_unique<Hold>(*o.wide) : nullptr;
    side = o.side;
    rise = o.rise;
    depth = o.depth;
    across = o.across;
    down = o.down;
    isGrouped = o.isGrouped;
    widest = o.widest;
    covered = o.covered;
}

void Rect::Place(const std::vector<std::string>& words, bool isFirst, bool isAlone, const std::string& where) {
    if (words[0] != "wide") return Place(usual, words, isFirst, isAlone, where);
    // Starts from the usual place as it is at this moment, so usual phrases that come later no
    // longer reach the wide one.
    if (!wide) wide = std::make_unique<Hold>(usual);
    Place(*wide, {words.begin() + 1, words.end()}, isFirst, isAlone, where);
}

void Rect::Place(Hold& place, const std::vector<std::string>& words, bool isFirst, bool isAlone, const std::string& where) {
    const auto number = [&](size_t at) { return at < words.size() ? float(Value{words[at], where}.Number()) : 0.f; };
    const auto sizing = [&](size_t at) {
        if (at >= words.size()) return Sizing::Fixed;
        return words[at] == "fit" ? Sizing::Fit : words[at] == "fill" ? Sizing::Share : Sizing::Fixed;
    };
    // For "fit" and "fill" the length is 0 until Layout finds the real one.
    const auto length = [&](size_t at) { return sizing(at) == Sizing::Fixed ? number(at) : 0.f; };
    // One direction: its anchor, the margin from it going inwards (from the middle: right and up), and the size.
    const auto hold = [&](float Vec2::*axis, float anchor, Sizing& sized) {
        // Without a third word the size and sizing given earlier stay.
        if (words.size() > 2) {
            sized = sizing(2);
            place.sizeDelta.*axis = length(2);
        }
        isGrouped = false;
        place.anchorMin.*axis = place.anchorMax.*axis = anchor;
        if (sized == Sizing::Fit) place.pivot.*axis = anchor;                // grows away from where it is held
        const float margin = anchor == 1 ? -number(1) : number(1);
        // "right 20 300" with a middle pivot gives -20 + 300 * (0.5 - 1) = -170, which puts the
        // right edge at -20.
        place.anchoredPosition.*axis = margin + place.sizeDelta.*axis * (place.pivot.*axis - anchor);
    };
    const auto fill = [&](float Vec2::*axis, float low, float high) {
        isGrouped = false;
        place.anchorMin.*axis = 0;
        place.anchorMax.*axis = 1;
        place.sizeDelta.*axis = -low - high;
        // "fill 10 30" across gives a size delta of -40 and, with a middle pivot, a position of 10
        // - 20 = -10.
        place.anchoredPosition.*axis = low + place.sizeDelta.*axis * place.pivot.*axis;
    };
    const std::string& word = words[0];
    if (word == "left") hold(&Vec2::x, 0, across);
    else if (word == "centre") hold(&Vec2::x, 0.5f, across);
    else if (word == "right") hold(&Vec2::x, 1, across);
    else if (word == "top") hold(&Vec2::y, 1, down);
    else if (word == "middle") hold(&Vec2::y, 0.5f, down);
    else if (word == "bottom") hold(&Vec2::y, 0, down);
    else if (word == "fill") {
        // A single margin counts for both ends.
        const float near = number(1), far = number(words.size() > 2 ? 2 : 1);
        if (isAlone && words.size() > 2) throw FormatError(where + ": two margins, but of which direction?");
        if (isFirst) fill(&Vec2::x, near, far);
        if (!isFirst || isAlone) fill(&Vec2::y, far, near);                  // the upper margin is said first
    } else if (word == "size") {
        isGrouped = true;
        across = sizing(1);
        down = sizing(2);
        // The upper left corner, which Layout::ArrangeGroup counts from when it sets the position.
        place.anchorMin = place.anchorMax = {0, 1};
        place.sizeDelta = {length(1), length(2)};
    } else if (word == "widest") widest = number(1);
    else if (word == "sheet" || word == "stage") {
        side = word == "sheet" ? Side::Sheet : Side::Stage;
        rise = number(1);
    } else if (word == "pivot") {                        // its edges stay
        const Vec2 pivot{number(1), number(2)};
        // For a size of 200, moving the pivot from 0.5 to 0 shifts the position by -100, exactly
        // to the left edge.
        place.anchoredPosition += place.sizeDelta * (pivot - place.pivot);
        place.pivot = pivot;
    } else throw FormatError(where + ": unknown word " + word);
    MarkSize();
}
