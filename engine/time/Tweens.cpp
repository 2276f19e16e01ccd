// The kinds of movements.
#include "engine/base/Geometry.h"
#include "engine/base/Random.h"
#include "engine/base/Recycled.h"
#include "engine/object/Node.h"
#include "engine/render/Renderer.h"
#include "engine/time/TweenState.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Rect.h"

#include <array>

namespace {
// Something of a node that is up to four numbers.
using Numbers = std::array<float, 4>;
// Reading and writing go through plain functions without state, chosen once when the tween is
// made. A property with fewer than four numbers leaves the other slots at 0, and blending 0 with 0
// keeps them there. The ones that handle a whole value ignore `axis`.
struct Property {
    Numbers (*read)(const Node& node, int axis);
    void (*write)(Node& node, int axis, const Numbers& n);
};

Vec3 AsVec3(const Numbers& n) { return {n[0], n[1], n[2]}; }
Vec2 AsVec2(const Numbers& n) { return {n[0], n[1]}; }
Numbers Of(Vec3 v) { return {v.x, v.y, v.z}; }
Numbers Of(Vec2 v) { return {v.x, v.y}; }
Numbers Of(Colour c) { return {c.r, c.g, c.b, c.a}; }
// Puts the chosen component into slot 0, which is where the axis properties look for it when they
// write. Of a vector (4, 7, 9) and axis 1 it makes (7, 0, 0, 0).
template <class Vector> Numbers PartOf(Vector v, int axis) { return {Of(v)[axis]}; }
// `v` is a copy, so the caller's vector stays as it was. Whatever is neither 0 nor 1 counts as z.
Vec3 With(Vec3 v, int axis, float value) {
    (axis == 0 ? v.x : axis == 1 ? v.y : v.z) = value;
    return v;
}
Vec2 With(Vec2 v, int axis, float value) {
    (axis == 0 ? v.x : v.y) = value;
    return v;
}

// The tween constructors don't come here, so a node without a rect throws when its property is
// first read or written.
Rect& RectOf(const Node& node) {
    if (Rect* rect = node.GetRect()) return *rect;
    throw InvalidOperation("\"" + node.name + "\" stands on no screen.");
}

constexpr Property place{
    [](const Node& n, int) { return Of(n.Position()); },
    [](Node& n, int, const Numbers& v) { n.SetPosition(AsVec3(v)); }};
constexpr Property localPlace{
    [](const Node& n, int) { return Of(n.LocalPosition()); },
    [](Node& n, int, const Numbers& v) { n.SetLocalPosition(AsVec3(v)); }};
constexpr Property size{
    [](const Node& n, int) { return Of(n.LocalScale()); },
    [](Node& n, int, const Numbers& v) { n.SetLocalScale(AsVec3(v)); }};
// Each write reads the position again and replaces one component. That lets tweens on x and y run
// on the same node together, or other code move the remaining axes meanwhile.
constexpr Property placeAxis{
    [](const Node& n, int axis) { return PartOf(n.Position(), axis); },
    [](Node& n, int axis, const Numbers& v) { n.SetPosition(With(n.Position(), axis, v[0])); }};
constexpr Property localPlaceAxis{
    [](const Node& n, int axis) { return PartOf(n.LocalPosition(), axis); },
    [](Node& n, int axis, const Numbers& v) { n.SetLocalPosition(With(n.LocalPosition(), axis, v[0])); }};
constexpr Property sizeAxis{
    [](const Node& n, int axis) { return PartOf(n.LocalScale(), axis); },
    [](Node& n, int axis, const Numbers& v) { n.SetLocalScale(With(n.LocalScale(), axis, v[0])); }};
constexpr Property anchored{
    [](const Node& n, int) { return Of(RectOf(n).AnchoredPosition()); },
    [](Node& n, int, const Numbers& v) { RectOf(n).SetAnchoredPosition(AsVec2(v)); }};
constexpr Property anchoredAxis{
    [](const Node& n, int axis) { return PartOf(RectOf(n).AnchoredPosition(), axis); },
    [](Node& n, int axis, const Numbers& v) { RectOf(n).SetAnchoredPosition(With(RectOf(n).AnchoredPosition(), axis, v[0])); }};
constexpr Property sizeDelta{
    [](const Node& n, int) { return Of(RectOf(n).SizeDelta()); },
    [](Node& n, int, const Numbers& v) { RectOf(n).SetSizeDelta(AsVec2(v)); }};

// Returns a reference into the component, so the same lookup serves for reading and writing. A
// Graphic goes before a sprite when a node has both.
Colour& ColourOf(const Node& node) {
    if (Graphic* graphic = node.Get<Graphic>()) return graphic->colour;
    if (SpriteRenderer* sprite = node.Get<SpriteRenderer>()) return sprite->colour;
    throw InvalidOperation("\"" + node.name + "\" has no colour.");
}
// A CanvasGroup goes first: then the node's own colour keeps its alpha and the group's changes
// instead. The lookup is repeated at each read and write, not remembered by the tween.
float& AlphaOf(const Node& node) {
    CanvasGroup* group = node.Get<CanvasGroup>();
    return group ? group->alpha : ColourOf(node).a;
}

constexpr Property colour{
    [](const Node& n, int) { return Of(ColourOf(n)); },
    [](Node& n, int, const Numbers& v) { ColourOf(n) = {v[0], v[1], v[2], v[3]}; }};
constexpr Property alpha{
    [](const Node& n, int) { return Numbers{AlphaOf(n)}; },
    [](Node& n, int, const Numbers& v) { AlphaOf(n) = v[0]; }};
constexpr Property filling{
    [](const Node& n, int) { return Numbers{n.Need<Image>().FillAmount()}; },
    [](Node& n, int, const Numbers& v) { n.Need<Image>().SetFillAmount(v[0]); }};

// `node` is held beside `target` because the target only decides when the movement ends and can be
// set to another object. The kinds therefore test `node` themselves before they move it.
struct NodeTween : TweenState {
    Ref<Node> node;
    bool isPlaced = false;                               // its start was given

    NodeTween(Node& node, float time) : node(&node) {
        target = &node;
        hasTarget = true;
        seconds = time;
    }
};

struct PropertyTween : NodeTween {
    // A reference, so it must be bound to one of the constants above, which live as long as the
    // program.
    const Property& property;
    int axis;
    Numbers from{}, to;

    PropertyTween(Node& node, const Property& property, Numbers to, float time, int axis = 0)
        : NodeTween(node, time), property(property), axis(axis), to(to) {}

    // The start is read here and not in the constructor, so the movement sets out from where the
    // node is when it begins, even if something moved it after the tween was made.
    void Begin() override {
        if (!isPlaced) from = property.read(*node, axis);
    }
    // Properties of one number, such as an axis or an alpha, take theirs from `start.x`.
    void BeginAt(Vec3 start) override {
        from = Of(start);
        isPlaced = true;
        property.write(*node, axis, from);               // else it would show its old place until the first step
    }
    void Apply(float progress, int loop) override {
        Node* moved = node.Get();
        if (!moved) return;
        // Each further loop goes on where the last one ended. From 2 to 5, halfway through loop 2,
        // progress becomes 2.5 and the value 2 + 3 * 2.5 = 9.5.
        if (loopKind == Loop::Incremental) progress += float(loop);
        Numbers now;
        // Progress isn't clamped, so an ease that overshoots really carries the value past its
        // end.
        for (int i = 0; i < 4; i++) now[i] = from[i] + (to[i] - from[i]) * progress;
        property.write(*moved, axis, now);
    }
};

// Turns the shorter way, unless it is told to go 360 degrees or more.
struct TurnTween : NodeTween {
    Vec3 from, to;

    TurnTween(Node& node, Vec3 to, float time) : NodeTween(node, time), to(to) {}

    // The end may lie outside the usual range so that plain blending takes the short way: from 170
    // to -170 the difference is 20, so it ends at 190. A target of 360 from 10 is kept and turns
    // 350 degrees.
    static float End(float from, float to) { return std::abs(to) < 360 ? from + DeltaAngle(from, to) : to; }
    void Begin() override {
        const Vec3 now = node->LocalRotation().Degrees();
        // Brings the angles read from the node to the range around 0, so 350 becomes -10. A start
        // that was given is used as it stands.
        if (!isPlaced) from = {DeltaAngle(0, now.x), DeltaAngle(0, now.y), DeltaAngle(0, now.z)};
        // Each axis picks its way on its own, and only once the start is known, since the end is
        // counted from it.
        to = Vec3{End(from.x, to.x), End(from.y, to.y), End(from.z, to.z)};
    }
    void BeginAt(Vec3 start) override {
        from = start;
        isPlaced = true;
        node->SetLocalDegrees(from);
    }
    void Apply(float progress, int loop) override {
        if (loopKind == Loop::Incremental) progress += float(loop);
        // Blends the degrees and not the rotations, because a rotation can't tell 360 degrees from
        // none and full turns would be lost.
        if (node) node->SetLocalDegrees(Lerp(from, to, progress));
    }
};

// Needs no Begin, since both ends are given from outside. `set` is called at each Apply, and
// nothing here checks that what it captured still exists; ending with a target is up to `target`.
struct ValueTween : TweenState {
    float from, to;
    std::function<void(float)> set;

    void BeginAt(Vec3 start) override { from = start.x; }
    void Apply(float progress, int loop) override {
        if (loopKind == Loop::Incremental) progress += float(loop);
        set(Lerp(from, to, progress));
    }
};

// At even speed along a smooth line through the points.
struct PathTween : NodeTween {
    static constexpr int Pieces = 10;                    // between two points
    std::vector<Vec3> points, line;
    // Runs parallel to `line`: it has as many entries, begins with 0 and never falls.
    std::vector<float> lengths;                          // of the line up to each of its points

    PathTween(Node& node, std::vector<Vec3> points, float time) : NodeTween(node, time), points(std::move(points)) {}

    void Begin() override {
        // The node's own place becomes the first point, so even with no points given the line has
        // one entry and Apply has somewhere to put the node.
        points.insert(points.begin(), node->Position());
        // The curve needs a neighbour on both sides of each stretch. At the ends there is none, so
        // the first or last point is used twice.
        const auto point = [&](int i) { return points[std::clamp(i, 0, int(points.size()) - 1)]; };
        line = {points[0]};
        lengths = {0};
        for (int i = 0; i + 1 < int(points.size()); i++) {
            for (int piece = 1; piece <= Pieces; piece++) {
                line.push_back(AlongCurve(point(i - 1), point(i), point(i + 1), point(i + 2), float(piece) / Pieces));
                // Adds up the straight pieces, which comes close enough to the length of the curve
                // to keep the speed even.
                lengths.push_back(lengths.back() + Distance(line[line.size() - 2], line.back()));
            }
        }
    }
    void Apply(float progress, int) override {
        if (!node) return;
        // Clamped, so an overshooting ease waits at an end of the path instead of leaving it. The
        // loop isn't used: an incremental path runs the same way again.
        const float along = Clamp01(progress) * lengths.back();
        // Finds the first length greater than `along`. As the first length is 0, `next` is at
        // least 1, and the piece before it is never of zero length, even where points coincide.
        // With lengths 0, 2, 2, 5 and 3.5 along, `next` is 3 and the share (3.5 - 2) / 3 = 0.5.
        const size_t next = std::upper_bound(lengths.begin(), lengths.end(), along) - lengths.begin();
        // At the very end no length is greater, so the last point is set directly.
        if (next >= line.size()) return node->SetPosition(line.back());
        node->SetPosition(Lerp(line[next - 1], line[next], (along - lengths[next - 1]) / (lengths[next] - lengths[next - 1])));
    }
};

// Swings about the place where it began, from one turning point to the next.
struct SwingTween : NodeTween {
    enum Kind { Place, Turn, Size } kind;
    // Holds at least three entries, as there is at least one swing between the two zeros. Apply
    // relies on having two or more.
    std::vector<Vec3> turns;                             // from the start, which is the first and the last
    Vec3 start;
    Quat startTurn;

    SwingTween(Node& node, Kind kind, std::vector<Vec3> turns, float time) : NodeTween(node, time), kind(kind), turns(std::move(turns)) {
        // Apply eases every stretch between turning points by itself; another ease over the whole
        // would bunch the swings together.
        ease = Ease::Linear;
    }

    // Remembers the start once. Apply adds to it instead of to the current value, so the steps
    // don't pile up.
    void Begin() override {
        if (kind == Turn) startTurn = node->LocalRotation();
        else start = kind == Place ? node->LocalPosition() : node->LocalScale();
    }
    void Apply(float progress, int) override {
        if (!node) return;
        const float at = Clamp01(progress) * float(turns.size() - 1);
        // The whole part of `at` picks the stretch, the rest is the way along it: with four turns,
        // progress 0.5 gives 1.5, halfway from turn 1 to turn 2. The limit matters at progress 1,
        // where `at` is 3 but the last stretch is 2; it then ends on the closing zero.
        const size_t turn = std::min(size_t(at), turns.size() - 2);
        // The first stretch leaves at full speed like a blow, the others slow down at both ends,
        // where the direction changes.
        const Vec3 away = Lerp(turns[turn], turns[turn + 1], Eased(turn == 0 ? Ease::OutSine : Ease::InOutSine, at - float(turn)));
        if (kind == Turn) node->SetLocalRotation(startTurn * Quat::FromDegrees(away));
        else if (kind == Place) node->SetLocalPosition(start + away);
        else node->SetLocalScale(start + away);
    }
};

// Rounds down: 10 a second for 0.25 seconds makes 2 swings, and for 0.05 seconds the minimum of 1.
int SwingsIn(float seconds, int vibrato) { return std::max(1, int(float(vibrato) * seconds)); }

std::vector<Vec3> PunchTurns(Vec3 by, float seconds, int vibrato, float elasticity) {
    const int swings = SwingsIn(seconds, vibrato);
    std::vector<Vec3> turns{{}};
    // The strength falls in even steps and every second swing goes to the other side, scaled by
    // `elasticity`. Three swings with 0.5 give 0, 1, -0.33, 0.33, 0 times `by`.
    for (int i = 0; i < swings; i++) turns.push_back(by * ((1 - float(i) / float(swings)) * (i % 2 == 0 ? 1 : -elasticity)));
    turns.push_back({});
    return turns;
}

std::vector<Vec3> ShakeTurns(Vec3 strength, float seconds, int vibrato, float randomness, bool fadeOut) {
    // Shared by all shakes and seeded once, so shakes in a row differ from each other.
    static RandomSource chance(0x5EED);                  // its own, so that a shake changes no roll of the game
    const int swings = SwingsIn(seconds, vibrato);
    // How far a swing may fall short of full strength: 0 keeps all at full, 90 lets them vary from
    // half to full, 180 from nothing to full.
    const float spread = Clamp01(randomness / 180);
    std::vector<Vec3> turns{{}};
    for (int i = 0; i < swings; i++) {
        const auto swing = [&](bool alternates) {        // x and z go to and fro, y anywhere
            const float side = alternates ? (i % 2 == 0 ? 1.f : -1.f) : (chance.Unit() < 0.5f ? 1.f : -1.f);
            return side * Lerp(1, chance.Unit(), spread) * (fadeOut ? 1 - float(i) / float(swings) : 1);
        };
        const float x = swing(true), y = swing(false), z = swing(true);
        turns.push_back({strength.x * x, strength.y * y, strength.z * z});
    }
    turns.push_back({});
    return turns;
}
}

// Passes the arguments on as they came, so a Property stays a reference to its constant. The
// returned handle and Run share one state, which is why settings chained after the call reach the
// running movement.
template <class Kind, class... Args>
static std::shared_ptr<TweenState> Start(Args&&... args) {
    auto state = std::allocate_shared<Kind>(Recycled<Kind>(), std::forward<Args>(args)...);
    TweenState::Run(state);
    return state;
}

Tween Tweens::Move(Node& node, Vec3 to, float seconds) { return Tween(Start<PropertyTween>(node, place, Of(to), seconds)); }
Tween Tweens::LocalMove(Node& node, Vec3 to, float seconds) { return Tween(Start<PropertyTween>(node, localPlace, Of(to), seconds)); }
Tween Tweens::MoveAxis(Node& node, int axis, float to, float seconds) {
    // The goal goes into slot 0 whatever the axis, to match PartOf.
    return Tween(Start<PropertyTween>(node, placeAxis, Numbers{to}, seconds, axis));
}
Tween Tweens::LocalMoveAxis(Node& node, int axis, float to, float seconds) {
    return Tween(Start<PropertyTween>(node, localPlaceAxis, Numbers{to}, seconds, axis));
}
Tween Tweens::Path(Node& node, std::vector<Vec3> points, float seconds) {
    return Tween(Start<PathTween>(node, std::move(points), seconds));
}
Tween Tweens::AnchoredMove(Node& node, Vec2 to, float seconds) { return Tween(Start<PropertyTween>(node, anchored, Of(to), seconds)); }
Tween Tweens::AnchoredMoveAxis(Node& node, int axis, float to, float seconds) {
    return Tween(Start<PropertyTween>(node, anchoredAxis, Numbers{to}, seconds, axis));
}
Tween Tweens::Size(Node& node, Vec2 to, float seconds) { return Tween(Start<PropertyTween>(node, sizeDelta, Of(to), seconds)); }
Tween Tweens::Scale(Node& node, Vec3 to, float seconds) { return Tween(Start<PropertyTween>(node, size, Of(to), seconds)); }
Tween Tweens::ScaleAxis(Node& node, int axis, float to, float seconds) {
    return Tween(Start<PropertyTween>(node, sizeAxis, Numbers{to}, seconds, axis));
}
Tween Tweens::Rotate(Node& node, Vec3 degrees, float seconds) { return Tween(Start<TurnTween>(node, degrees, seconds)); }

Tween Tweens::Fade(Node& node, float to, float seconds) { return Tween(Start<PropertyTween>(node, alpha, Numbers{to}, seconds)); }
Tween Tweens::Tint(Node& node, Colour to, float seconds) {
    return Tween(Start<PropertyTween>(node, colour, Of(to), seconds));
}
Tween Tweens::Fill(Node& node, float amount, float seconds) { return Tween(Start<PropertyTween>(node, filling, Numbers{amount}, seconds)); }

Tween Tweens::Value(float from, float to, float seconds, std::function<void(float)> set, const Object* target) {
    // Doesn't use Start, because the fields are filled in after construction and should be
    // complete before Run gets the state.
    auto state = std::make_shared<ValueTween>();
    state->from = from, state->to = to, state->seconds = seconds;
    state->set = std::move(set);
    // Without a target `hasTarget` is false and the movement isn't tied to the life of any object.
    state->target = const_cast<Object*>(target), state->hasTarget = target;
    TweenState::Run(state);
    return Tween(state);
}

Tween Tweens::PunchScale(Node& node, Vec3 by, float seconds, int vibrato, float elasticity) {
    // The turning points are laid out now, but the scale they are added to is read when the
    // movement begins.
    return Tween(Start<SwingTween>(node, SwingTween::Size, PunchTurns(by, seconds, vibrato, elasticity), seconds));
}
Tween Tweens::PunchRotation(Node& node, Vec3 degrees, float seconds, int vibrato, float elasticity) {
    return Tween(Start<SwingTween>(node, SwingTween::Turn, PunchTurns(degrees, seconds, vibrato, elasticity), seconds));
}
Tween Tweens::ShakePosition(Node& node, float seconds, Vec3 strength, int vibrato, float randomness, bool fadeOut) {
    return Tween(Start<SwingTween>(node, SwingTween::Place, ShakeTurns(strength, seconds, vibrato, randomness, fadeOut), seconds));
}
Tween Tweens::ShakeRotation(Node& node, float seconds, Vec3 strength, int vibrato, float randomness, bool fadeOut) {
    return Tween(Start<SwingTween>(node, SwingTween::Turn, ShakeTurns(strength, seconds, vibrato, randomness, fadeOut), seconds));
}
