/*
 * Measures how far a place is from painted paths, pools, clearings and ponds, and strews models
 * over the ground by that distance. Enabled components enter themselves in a list per type,
 * through which others find them. Scatter strews when its patches are first asked for: it takes
 * its field, avoids meshes standing there, draws places at random and sorts what it accepts into
 * squares with bounds of their own.
 */
#include "engine/render/GroundPaint.h"

#include "engine/base/Random.h"
#include "engine/render/RenderWorld.h"

COMPONENT_TYPE(GroundPaint)
COMPONENT_TYPE(Scatter)

template <class T>
static std::vector<T*>& Running() {
    // Each component type gets its own list, made at first use.
    static std::vector<T*> running;
    return running;
}

const std::vector<GroundPaint*>& GroundPaint::All() { return Running<GroundPaint>(); }
void GroundPaint::OnEnable() { Running<GroundPaint>().push_back(this); }
void GroundPaint::OnDisable() {
    std::erase(Running<GroundPaint>(), this);
    painted = nullptr;
    isPainted = false;
}

// The corners are relative to the node. The rectangle's y is the world's z.
Rect2 GroundPaint::Bounds() const {
    const Vec2 place = GetNode().Position().XZ();
    return {place.x + from.x, place.y + from.y, to.x - from.x, to.y - from.y};
}

// Where grounds overlap, the one enabled first wins; outside all of them the answer is null.
GroundPaint* GroundPaint::At(Vec3 point) {
    for (GroundPaint* each : All()) if (each->Bounds().Contains(point.XZ())) return each;
    return nullptr;
}

static float DistanceToLine(const GroundPaint::Stroke& stroke, Vec2 point) {
    float nearest = 1e9f;
    for (size_t i = 0; i < stroke.points.size(); i++) {
        // The last point is paired with itself, so a stroke of a single point still works as a
        // round dot. The lower limit below keeps that zero length from dividing by zero.
        const Vec2 a = stroke.points[i], way = stroke.points[std::min(i + 1, stroke.points.size() - 1)] - a;
        const float along = std::clamp(Dot(point - a, way) / std::max(Dot(way, way), 1e-6f), 0.f, 1.f);
        nearest = std::min(nearest, Distance(point, a + way * along));
    }
    // Negative within the stroke: 0.6 from the middle of one 2 wide gives -0.4.
    return nearest - stroke.width / 2;
}

// Negative inside anything painted, and 1e9 when there is nothing. Strokes and discs are relative
// to the node; a disc's z is its radius.
float GroundPaint::PathDistance(Vec2 place) const {
    const Vec2 point = place - GetNode().Position().XZ();
    float nearest = 1e9f;
    for (const auto* strokes : {&paths, &pools})
        for (const Stroke& stroke : *strokes) nearest = std::min(nearest, DistanceToLine(stroke, point));
    for (const auto* discs : {&clearings, &ponds})
        for (const Vec3 disc : *discs) nearest = std::min(nearest, Distance(point, {disc.x, disc.y}) - disc.z);
    return nearest;
}

// ---------------------------------------------------------------------------------------------------- scatter

const std::vector<Scatter*>& Scatter::All() { return Running<Scatter>(); }
void Scatter::OnEnable() { Running<Scatter>().push_back(this); }
void Scatter::OnDisable() {
    std::erase(Running<Scatter>(), this);
    OnSettings();
}

const std::vector<Scatter::Patch>& Scatter::Patches() {
    // Marked as done before strewing, so later calls return the same patches.
    if (!std::exchange(isStrewn, true)) Strew();
    return patches;
}

void Scatter::Strew() {
    patches.clear();
    const GroundPaint* ground = GetNode().GetInParents<GroundPaint>();
    Rect2 field{GetNode().Position().x + from.x, GetNode().Position().z + from.y, to.x - from.x, to.y - from.y};
    // Equal corners mean the whole of the ground above this node.
    if (from == to && ground) field = ground->Bounds();
    if (field.w <= 0 || field.h <= 0 || models.empty()) return;

    std::vector<Box3> taken;
    for (const MeshRenderer* each : RenderWorld::Meshes()) {
        const Box3 box = each->Bounds();
        // Keeps what stands near the ground, by absolute height: a floor whose top is at 0.1 bars
        // nothing, nor does a branch that begins at 2.
        if (box.low.y < 0.3f && box.high.y > 0.12f && field.Contains(box.Middle().XZ())) taken.push_back(box);
    }
    // The same seed gives the same field only while the draws keep their order; one more draw in
    // between moves everything after it.
    RandomSource chance{uint64_t(seed)};
    std::vector<Vec3> centres;                           // of clumps: x, z, radius
    // One clump per 12 units of area and at least one: a field of 10 by 12 gets 10.
    for (int i = 0; clumps && i < std::max(1, int(field.w * field.h / 12)); i++)
        centres.push_back({field.x + chance.Unit() * field.w, field.y + chance.Unit() * field.h, chance.Float(0.6f, 1.6f)});

    const int across = int(std::ceil(field.w / Square)), along = int(std::ceil(field.h / Square));
    std::vector<Patch> squares(size_t(across) * along);
    // Gives up after 20 tries per wanted thing, so a field that is mostly barred ends with fewer
    // instead of looping forever.
    for (int made = 0, tries = 0; made < count && tries < count * 20; tries++) {
        Vec2 place{field.x + chance.Unit() * field.w, field.y + chance.Unit() * field.h};
        if (clumps) {
            const Vec3 centre = centres[chance.Int(0, int(centres.size()))];
            place = Vec2{centre.x, centre.y} + chance.InDisc() * centre.z;
            if (!field.Contains(place)) continue;
        }
        // Capped at 1000, so that a reach of 1000 or more also accepts ground without any paths.
        const float path = ground ? std::min(ground->PathDistance(place), 1e3f) : 1e3f;     // a land may have none
        if (path < margin || path > reach) continue;
        const auto isOn = [&](const Box3& box) {
            constexpr float room = 0.05f;
            return place.x > box.low.x - room && place.x < box.high.x + room && place.y > box.low.z - room && place.y < box.high.z + room;
        };
        if (std::any_of(taken.begin(), taken.end(), isOn)) continue;
        // A place on the far edge would land one square too far, hence the limit.
        const int x = std::min(int((place.x - field.x) / Square), across - 1), z = std::min(int((place.y - field.y) / Square), along - 1);
        const Vec3 at{place.x, GetNode().Position().y, place.y};
        squares[size_t(z) * across + x].things.push_back(
            {chance.Int(0, int(models.size())), at, chance.Float(0, 360), chance.Float(scale.x, scale.y), chance.Float(-0.5f, 0.5f)});
        made++;
    }
    for (int i = 0; i < across * along; i++) {
        if (squares[i].things.empty()) continue;
        const float x = field.x + float(i % across) * Square, z = field.y + float(i / across) * Square;
        // Wider by half a unit on each side, since things are sorted by their middle and may stick
        // out of their square.
        squares[i].bounds = {{x - 0.5f, -0.5f, z - 0.5f}, {x + Square + 0.5f, 1.5f, z + Square + 0.5f}};
        patches.push_back(std::move(squares[i]));
    }
}
