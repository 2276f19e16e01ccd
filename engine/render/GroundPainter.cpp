/*
 * Gives each piece of ground a picture of its paths, pools and shade and a mesh with colours at
 * its corners, and draws the two together. PaintWhatChanged decides piece by piece: Paint renews
 * the picture in four passes of strokes, Spread renews the mesh. The colours of a corner mix those
 * of all pieces near it, so one new piece has them all spread again. Paint and Spread leave their
 * work in PaintedGround; Draw reads it for every piece, so PaintWhatChanged has to run first.
 */
#include "engine/render/GroundPainter.h"

#include "engine/base/Geometry.h"
#include "engine/render/Area.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraView.h"
#include "engine/render/GroundPaint.h"
#include "engine/render/RenderWorld.h"

#include <array>
#include <cstddef>

static constexpr std::string_view PaintSource =
#include "engine/render/shaders/paint.glsl"
    ;

// At 16 pixels per metre a field of 68 by 60 metres gets a picture of 1088 by 960. Mesh is the
// longest side of a cell, Blending how far colours run beyond their piece.
static constexpr float PixelsPerMetre = 16, Mesh = 4, Blending = 5;          // metres

namespace {
struct StrokeVertex { Vec2 point; float stroke[4]; float radius; };
// PaintedGround::mesh lists this layout by hand: two Vec2 of 8 bytes, then eight colours of 4
// bytes from offset 16. A change here or of Area::GroundColours has to be made there too.
struct GroundVertex { Vec2 point, place; uint8_t colours[Area::GroundColours][4]; };
}

struct PaintedGround {
    // Stays above picture: members are built in the order of their declaration, and picture takes
    // its size from field.
    Rect2 field;
    float grey = 0;
    size_t standing = 0;                                 // a number for all that throws a contact shade on it
    std::vector<Box3> pools;                             // in pieces, banks included
    Texture picture{Pixels::Colour, std::max(1, int(field.w * PixelsPerMetre)), std::max(1, int(field.h * PixelsPerMetre))};
    Shape mesh{sizeof(GroundVertex),
        {{0, Attribute::Float, 2, 0}, {1, Attribute::Float, 2, 8},
         {2, Attribute::Bytes, 4, 16}, {3, Attribute::Bytes, 4, 20}, {4, Attribute::Bytes, 4, 24}, {5, Attribute::Bytes, 4, 28},
         {6, Attribute::Bytes, 4, 32}, {7, Attribute::Bytes, 4, 36}, {8, Attribute::Bytes, 4, 40}, {9, Attribute::Bytes, 4, 44}}};
    explicit PaintedGround(const Rect2& field) : field(field) {}
};

namespace {
// A square around a line with round ends, or around a disc.
void AddStroke(std::vector<StrokeVertex>& vertices, Vec2 a, Vec2 b, float radius, float room) {
    const Vec2 low{std::min(a.x, b.x) - radius - room, std::min(a.y, b.y) - radius - room};
    const Vec2 high{std::max(a.x, b.x) + radius + room, std::max(a.y, b.y) + radius + room};
    // Six corners as two triangles, with low first and high third: Paint reads the boxes of the
    // pools from these places.
    for (const Vec2 point : {low, Vec2{high.x, low.y}, high, low, high, Vec2{low.x, high.y}})
        vertices.push_back({point, {a.x, a.y, b.x, b.y}, radius});
}

float DistanceTo(const Rect2& rect, Vec2 p) {
    return Vec2{std::max({rect.x - p.x, 0.f, p.x - rect.x - rect.w}), std::max({rect.y - p.y, 0.f, p.y - rect.y - rect.h})}.Length();
}

// The colours of all lands near a point, more of the nearer ones.
std::array<Vec3, Area::GroundColours> ColoursAt(Vec2 point) {
    std::array<Vec3, Area::GroundColours> colours{};
    float whole = 0;
    for (const GroundPaint* ground : GroundPaint::All()) {
        // Full inside, gone 5 metres outside. A corner in one piece and 2 metres from another has
        // weights 1 and 0.6, so it takes 62.5 and 37.5 percent of their colours.
        const float weight = std::max(0.f, 1 - DistanceTo(ground->Bounds(), point) / Blending);
        if (weight == 0) continue;
        const Area& area = Area::Find(ground->area);
        whole += weight;
        for (int i = 0; i < Area::GroundColours; i++) {
            const Vec3 c = area.ground[i];
            const Vec3 ash = Vec3{0.98f, 0.97f, 1.06f} * (Dot(c, {0.3f, 0.55f, 0.15f}) * 0.92f);
            colours[i] += Lerp(c, ash, ground->grey) * weight;
        }
    }
    // With no piece near, the sum is 0 and the small number keeps the division valid; the colours
    // stay black.
    for (Vec3& colour : colours) colour = colour / std::max(whole, 1e-6f);
    return colours;
}

uint8_t Byte(float linear) { return uint8_t(std::lround(255 * std::pow(Clamp01(linear), 1 / 2.2f))); }
}

GroundPainter::GroundPainter()
    : paint("paint", PaintSource),
      strokes(sizeof(StrokeVertex), {{0, Attribute::Float, 2, offsetof(StrokeVertex, point)},
                                     {1, Attribute::Float, 4, offsetof(StrokeVertex, stroke)},
                                     {2, Attribute::Float, 1, offsetof(StrokeVertex, radius)}}) {}

// What stands there for good: drops and other small things come and go all the time.
static bool ThrowsShade(const MeshRenderer& renderer, const Rect2& field, Vec2& middle, float& reach) {
    constexpr float smallest = 0.35f;
    if (renderer.model.empty() || !renderer.castsShadow) return false;
    const Box3 box = renderer.Bounds();
    middle = box.Middle().XZ();
    reach = std::max(box.Size().x, box.Size().z) * 0.6f;
    // Low enough to stand on the ground, yet not as flat as something lying on it. middle and
    // reach are of use only after true.
    return reach >= smallest && box.low.y < 0.3f && box.high.y > 0.15f && DistanceTo(field, middle) < reach;
}

static size_t Standing(const Rect2& field) {
    size_t sum = 1;
    Vec2 middle;
    float reach;
    // Adding up makes the order of the meshes irrelevant. Places are rounded to an eighth of a
    // metre, so a tremble seldom changes the sum; the 1 lets a thing at the origin count.
    for (const MeshRenderer* each : RenderWorld::Meshes())
        if (ThrowsShade(*each, field, middle, reach))
            sum += size_t(std::lround(middle.x * 8)) * 7919 + size_t(std::lround(middle.y * 8)) * 104729 + 1;
    return sum;
}

// Buildings come and go; the shade below them follows once things have settled.
void GroundPainter::PaintWhatChanged() {
    const size_t count = RenderWorld::Meshes().size();
    quietFrames = count == thingCount ? quietFrames + 1 : 0;
    thingCount = count;
    // True in one frame of each quiet spell, as Standing looks at every mesh for every piece and
    // would be costly each frame.
    const bool hasSettled = quietFrames == 20;
    bool hasNew = false;
    // Asked before the loop below, since Paint sets isPainted and pieces earlier in the list need
    // the answer too. A changed grey needs new corner colours but no new picture.
    for (const GroundPaint* ground : GroundPaint::All())
        hasNew |= !ground->isPainted || (ground->painted && ground->painted->grey != ground->grey);
    for (GroundPaint* ground : GroundPaint::All()) {
        const bool isAlive = ground->painted && ground->painted->mesh.IsAlive();
        // The order counts: isAlive is tested before the standing of painted is read, which may
        // still be null.
        if (!ground->isPainted || !isAlive || (hasSettled && ground->painted->standing != Standing(ground->Bounds()))) Paint(*ground);
        if (hasNew || !isAlive) Spread(*ground);         // its colours run into those of the new one
    }
}

void GroundPainter::Paint(GroundPaint& ground) {
    const Rect2 field = ground.Bounds();
    ground.isPainted = true;
    // The size of the picture and the corners of the mesh belong to one field, so moved or resized
    // ground starts afresh.
    const bool isKept = ground.painted && ground.painted->mesh.IsAlive() && ground.painted->field == field;
    if (!isKept) ground.painted = std::make_shared<PaintedGround>(field);
    const Target target(ground.painted->picture);
    target.Use();
    paint.Use();
    paint.Set("uMap", Vec4{field.x, field.y, 1 / field.w, 1 / field.h});
    std::vector<StrokeVertex> vertices;
    const auto draw = [&](float kind, Blend blend) {
        if (!vertices.empty()) {
            Gpu::SetState({.blend = blend, .depthTest = false, .depthWrite = false});
            paint.Set("uKind", kind);
            strokes.SetVertices(vertices.data(), vertices.size());
            strokes.Draw();
        }
        vertices.clear();
    };
    // Covers the whole field without blending, which wipes what a kept picture held before.
    AddStroke(vertices, {field.x, field.y}, {field.x + field.w, field.y + field.h}, 0, 1);
    draw(0, Blend::None);

    const Vec2 place = ground.GetNode().Position().XZ();
    const auto add = [&](const std::vector<GroundPaint::Stroke>& lines, const std::vector<Vec3>& discs) {
        for (const GroundPaint::Stroke& stroke : lines) {
            const std::vector<Vec2> line = CutCorners(stroke.points, stroke.points.size() > 2 ? 3 : 0, false);
            for (size_t i = 0; i + 1 < line.size(); i++) AddStroke(vertices, place + line[i], place + line[i + 1], stroke.width / 2, 0.9f);
        }
        for (const Vec3 disc : discs) AddStroke(vertices, place + Vec2{disc.x, disc.y}, place + Vec2{disc.x, disc.y}, disc.z, 0.9f);
    };
    add(ground.paths, ground.clearings);
    // Keeps the larger value where strokes overlap, so the shared ends of two segments do not add
    // up.
    draw(1, Blend::Largest);
    add(ground.pools, ground.ponds);
    ground.painted->pools.clear();
    // Has to come before draw, which empties vertices: each six of them make one rectangle.
    for (size_t i = 0; i < vertices.size(); i += 6) {
        const Vec2 low = vertices[i].point, high = vertices[i + 2].point;
        ground.painted->pools.push_back({{low.x, 0, low.y}, {high.x, 0, high.y}});
    }
    draw(2, Blend::Largest);

    Vec2 middle;
    float reach;
    for (const MeshRenderer* each : RenderWorld::Meshes())
        if (ThrowsShade(*each, field, middle, reach)) AddStroke(vertices, middle, middle, reach * 1.1f, 0);
    draw(3, Blend::Multiply);
    ground.painted->standing = Standing(field);
}

void GroundPainter::Spread(GroundPaint& ground) {
    if (!ground.painted) return;
    ground.painted->grey = ground.grey;
    const Rect2 field = ground.Bounds();
    // Rounded up so that no cell is longer than 4 metres: 70 metres make 18 cells of 3.89.
    const int across = std::max(1, int(std::ceil(field.w / Mesh))), along = std::max(1, int(std::ceil(field.h / Mesh)));
    std::vector<GroundVertex> vertices;
    std::vector<uint32_t> indices;
    for (int z = 0; z <= along; z++) {
        for (int x = 0; x <= across; x++) {
            const Vec2 place{float(x) / float(across), float(z) / float(along)};
            GroundVertex& vertex = vertices.emplace_back();
            vertex.point = {field.x + place.x * field.w, field.y + place.y * field.h};
            vertex.place = place;
            const auto colours = ColoursAt(vertex.point);
            for (int i = 0; i < Area::GroundColours; i++) {
                uint8_t* out = vertex.colours[i];
                out[0] = Byte(colours[i].x), out[1] = Byte(colours[i].y), out[2] = Byte(colours[i].z);
            }
            // The last column and row close cells but open none. The indices point a row ahead, to
            // corners that the next round adds.
            if (x == across || z == along) continue;
            const uint32_t corner = uint32_t(vertices.size()) - 1, row = uint32_t(across) + 1;
            indices.insert(indices.end(), {corner, corner + row, corner + row + 1, corner, corner + row + 1, corner + 1});
        }
    }
    ground.painted->mesh.SetVertices(vertices.data(), vertices.size(), true);
    ground.painted->mesh.SetIndices(indices.data(), indices.size(), true);
}

void GroundPainter::Draw(const CameraView& view, bool hasPools) const {
    for (const GroundPaint* ground : GroundPaint::All()) {
        const Rect2& field = ground->painted->field;
        if (!(view.camera.layers & Layers::Bit(ground->GetNode().Layer()))) continue;
        if (!view.seen.Touches({{field.x, 0, field.y}, {field.x + field.w, 0, field.y + field.h}})) continue;
        const auto isSeen = [&](const Box3& pool) { return view.seen.Touches(pool); };
        if (std::ranges::any_of(ground->painted->pools, isSeen) != hasPools) continue;
        ground->painted->picture.Bind(2);
        ground->painted->mesh.Draw();
    }
}
