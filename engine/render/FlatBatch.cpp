/*
 * Gathers the flat things of a frame, such as sprites, particles, trails, lines and marks on the
 * ground, as triangles in world space and draws them with one shader. Collect picks what the
 * camera sees; each Add opens an item with Begin, and the indices that follow belong to that last
 * item. Draw sorts the items, joins their indices in that order, uploads everything once and
 * starts a new draw call only where the texture page changes. It then empties the lists for the
 * next Collect.
 */
#include "engine/render/FlatBatch.h"

#include "engine/base/Geometry.h"
#include "engine/render/CameraView.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/render/RenderWorld.h"
#include "engine/ui/Graphics.h"

#include <cstddef>
#include <tuple>

// The shader file stands here as the initialiser, so its content has to be a string literal.
static constexpr std::string_view Source =
#include "engine/render/shaders/flat.glsl"
    ;

// The last attribute reads two floats from kind on, so full has to stay right behind kind in
// Vertex. The numbers 0 to 3 are the places at which the shader expects them.
FlatBatch::FlatBatch()
    : shader("flat", Source),
      shape(sizeof(Vertex), {{0, Attribute::Float, 3, offsetof(Vertex, point)}, {1, Attribute::Float, 2, offsetof(Vertex, place)},
                             {2, Attribute::Bytes, 4, offsetof(Vertex, colour)}, {3, Attribute::Float, 2, offsetof(Vertex, kind)}}) {}

// ---------------------------------------------------------------------------------------------------- gathering

void FlatBatch::Begin(Kind newKind, const std::string* page, int order, float far) {
    // Kind and full hold for the quads that follow. Full goes back to 0 here, or the progress of
    // one warning would show up in the next item.
    kind = newKind;
    full = 0;
    // The item starts at the present end of the indices and grows with each triangle. Only the
    // pointer to the page is kept, so the name has to live until Draw.
    items.push_back({order, far, uint32_t(indices.size()), 0, page});
}

// Needs a Begin before it, as the count goes to the last item.
void FlatBatch::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    indices.insert(indices.end(), {a, b, c});
    items.back().count += 3;
}

// Joins the last two pairs of vertices of a strip, so each pair must be added in the same order of
// edges. With vertices 0 to 3, corner is 2 and the triangles are 0 1 3 and 0 3 2.
void FlatBatch::AddPiece() {
    const uint32_t corner = uint32_t(vertices.size()) - 2;
    AddTriangle(corner - 2, corner - 1, corner + 1);
    AddTriangle(corner - 2, corner + 1, corner);
}

// "glow" makes the colour add to what is behind it.
static void Pack(Colour colour, float glow, uint8_t* out) {
    // The colour is multiplied by its alpha beforehand. White at alpha 0.5 gives 128 in all four
    // bytes; with a glow of 1 the last one becomes 0, so nothing of the background is taken away.
    const float parts[] = {colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a * (1 - glow)};
    for (int i = 0; i < 4; i++) out[i] = uint8_t(std::lround(255 * Clamp01(parts[i])));
}

// The corners go round the quad from the start of "place": corner 1 is a width further, corner 2 a
// width and a height, corner 3 a height. Another order would twist the picture.
void FlatBatch::AddQuad(const Vec3 (&corners)[4], const Rect2& place, Colour colour, float glow) {
    const uint32_t first = uint32_t(vertices.size());
    for (int i = 0; i < 4; i++) {
        Vertex& vertex = vertices.emplace_back();
        vertex.point = corners[i];
        vertex.place = {place.x + (i == 1 || i == 2 ? place.w : 0), place.y + (i >= 2 ? place.h : 0)};
        vertex.kind = float(kind), vertex.full = full;
        Pack(colour, glow, vertex.colour);
    }
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first, first + 2, first + 3);
}

// Two names need no drawing: "light" is a soft glow, "particle" a round dot.
void FlatBatch::UsePicture(const std::string& name, int order, float far, Rect2& place) {
    place = {0, 0, 1, 1};
    if (name == "light" || name == "particle" || name.empty())
        return Begin(name == "light" ? Light : name.empty() ? Plain : Spot, nullptr, order, far);
    const SpriteRef sprite = Sprite::Find(name);
    Begin(Picture, sprite ? &sprite->page : nullptr, order, far);
    // The quad's first two corners are its lower ones, so the place starts at the far edge and
    // runs back. With y = 0.25 and h = 0.5 the lower corners get 0.75 and the upper ones 0.25.
    if (sprite) place = {sprite->uv.x, sprite->uv.y + sprite->uv.h, sprite->uv.w, -sprite->uv.h};
}

// The same place on the screen, but nearer: what lies below the ground would be cut off.
static Vec3 AboveGround(Vec3 point, Vec3 eye) {
    constexpr float ground = 0.05f;
    // Moves the point along the line of sight. From an eye at height 2.05, a point at -1.95 goes 2
    // / 4 = half of the way, which is at 0.05. Both conditions together keep the divisor above
    // zero.
    return point.y < ground && eye.y > ground ? eye + (point - eye) * ((eye.y - ground) / (eye.y - point.y)) : point;
}

void FlatBatch::Add(const SpriteRenderer& sprite, const CameraView& view) {
    const Affine& pose = sprite.GetNode().World();
    const Vec3 at = pose.at + view.forward * sprite.behind;
    const float far = Dot(at - view.eye, view.forward);
    // A sprite that doesn't face the camera lies in the plane of its node's x and z axes, with the
    // node's size already in them.
    Vec3 right = pose.x, up = pose.z;
    if (sprite.facesCamera) {                            // turned as it is within its parent
        const float angle = sprite.GetNode().LocalRotation().Degrees().z * DegreesToRadians, c = std::cos(angle), s = std::sin(angle);
        right = (view.right * c + view.up * s) * pose.x.Length();
        up = (view.up * c - view.right * s) * pose.y.Length();
    }
    right *= sprite.size.x / 2;
    up *= sprite.size.y / 2;
    Rect2 place;
    UsePicture(sprite.picture, sprite.order, sprite.facesCamera ? far : far + 1000, place);      // what lies comes first
    Vec3 corners[] = {at - right - up, at + right - up, at + right + up, at - right + up};
    // Only the corners move; the distance for sorting was taken before.
    if (sprite.behind > 0) for (Vec3& corner : corners) corner = AboveGround(corner, view.eye);
    AddQuad(corners, place, sprite.colour);
}

void FlatBatch::Add(const ParticleSystem& system, const CameraView& view) {
    if (!system.model.empty()) return;                   // those are models, see ModelPass
    // Particles that live in the world have their final places already, so the node's pose must
    // not be applied again.
    const Affine pose = system.inWorld ? Affine{} : system.GetNode().World();
    Rect2 place;
    // The whole system is one item, sorted by the distance of its node. Its particles keep the
    // order in which they are visited.
    UsePicture(system.picture, 0, Dot(system.GetNode().Position() - view.eye, view.forward), place);
    system.ForEachShown([&](const ParticleSystem::Shown& each) {
        // Half the size is worked into c and s, so x and y below reach from the middle to the
        // edges.
        const float angle = each.turn * DegreesToRadians, c = std::cos(angle) * each.size / 2, s = std::sin(angle) * each.size / 2;
        const Vec3 at = pose.Point(each.at), x = view.right * c + view.up * s, y = view.up * c - view.right * s;
        AddQuad({at - x - y, at + x - y, at + x + y, at - x + y}, place, each.colour, system.glow);
    });
}

void FlatBatch::Add(const DebugDraw::Mark& mark, const CameraView& view) {
    // Two centimetres to each side, turned so that the broad side faces the camera.
    const Vec3 side = Cross(mark.to - mark.from, view.forward).Normalised() * 0.02f;
    // The high order draws marks after everything of a lower order.
    Begin(Plain, nullptr, 100, 0);
    AddQuad({mark.from - side, mark.from + side, mark.to + side, mark.to - side}, {}, mark.colour);
}

void FlatBatch::Add(const LineRenderer& line, const CameraView& view) {
    const int count = int(line.points.size());
    if (count < 2) return;
    const Affine pose = line.inWorld ? Affine{} : line.GetNode().World();
    Begin(Plain, nullptr, 0, Dot(pose.Point(line.points[0]) - view.eye, view.forward));
    // A closed line wraps round and an open one stops at its ends. With 3 points, -1 is point 2
    // when closed and point 0 when open.
    const auto at = [&](int i) { return pose.Point(line.points[line.isClosed ? (i + count) % count : std::clamp(i, 0, count - 1)]); };
    // A closed line comes back to its first point, which needs one more pair of vertices.
    const int steps = line.isClosed ? count + 1 : count;
    for (int i = 0; i < steps; i++) {
        // The direction runs from the point before to the point after, so both pieces at a bend
        // share one edge and leave no gap.
        const Vec3 point = at(i), side = Cross(at(i + 1) - at(i - 1), view.eye - point).Normalised() * (line.width / 2);
        // There are at least two steps here, so the divisor is never zero.
        const Colour colour = Lerp(line.startColour, line.endColour, float(i) / float(steps - 1));
        for (const Vec3 edge : {point - side, point + side}) {
            Vertex& vertex = vertices.emplace_back();
            vertex.point = edge, vertex.kind = Plain;
            Pack(colour, 0, vertex.colour);
        }
        if (i > 0) AddPiece();
    }
}

// Between its points it runs in a curve: a quick blade leaves few of them.
void FlatBatch::Add(const TrailRenderer& trail) {
    constexpr int steps = 4;
    const int count = int(trail.points.size());
    if (count < 2) return;
    Begin(Ribbon, nullptr, 0, 0);
    const auto at = [&](int i) -> const TrailRenderer::Point& { return trail.points[std::clamp(i, 0, count - 1)]; };
    // Three points make 2 * 4 pieces and so 9 pairs of vertices. The last pair has t = 0 at the
    // last point, where the clamp in "at" supplies the missing neighbours.
    for (int i = 0; i <= (count - 1) * steps; i++) {
        const int from = i / steps;
        const float t = float(i % steps) / steps;
        const auto along = [&](Vec3 TrailRenderer::Point::*part) {
            return AlongCurve(at(from - 1).*part, at(from).*part, at(from + 1).*part, at(from + 2).*part, t);
        };
        const Vec3 middle = along(&TrailRenderer::Point::at), side = along(&TrailRenderer::Point::side);
        // Runs from 1 when fresh to 0 at the age of "seconds". Its square goes into the alpha, so
        // at half the age a quarter is left.
        const float life = Clamp01(1 - Lerp(at(from).age, at(from + 1).age, t) / trail.seconds);
        for (const float edge : {-1.f, 1.f}) {
            Vertex& vertex = vertices.emplace_back();
            vertex.point = middle + side * edge, vertex.place = {life, edge * 0.5f + 0.5f}, vertex.kind = Ribbon;
            Pack(trail.colour.WithAlpha(trail.colour.a * life * life), 0, vertex.colour);
        }
        if (i > 0) AddPiece();
    }
}

// A mark on the ground, its own colour or filling up as a warning.
void FlatBatch::Add(const MeshRenderer& renderer) {
    static const PropertyId mode = Property("_Mode"), progress = Property("_Progress"), background = Property("_BackgroundColor"),
                            radius = Property("_Radius"), halfLength = Property("_HalfLength"), tint = Property("_Color");
    // There must be a mesh and at least one material, which Collect checks before it calls this.
    const MeshData& mesh = *renderer.Mesh();
    const Affine& pose = renderer.GetNode().World();
    const bool isWarning = renderer.Materials()[0]->shader == "Ground", isRound = renderer.PropertyValue(mode, 0).x == 0;
    // Order -1 puts these marks beneath everything of order 0 and above.
    Begin(!isWarning ? Plain : isRound ? RoundWarning : LongWarning, nullptr, -1, 1000);
    const Vec4 back = renderer.PropertyValue(isWarning ? background : tint, 0, {1, 1, 1, 1});
    const float size = renderer.PropertyValue(isRound ? radius : halfLength, 0, {1}).x, wide = std::max(mesh.bounds.high.x, 0.01f);
    // This has to come after Begin, which sets it to 0.
    full = renderer.PropertyValue(progress, 0).x;
    const uint32_t first = uint32_t(vertices.size());
    for (size_t i = 0; i < mesh.points.size(); i++) {
        const Vec3 p = mesh.points[i];
        Vertex& vertex = vertices.emplace_back();
        vertex.point = pose.Point(p), vertex.kind = float(kind), vertex.full = full;
        // Scaled so that the edge is at 1: with a radius of 3, a point at x = 1.5 gets 0.5.
        vertex.place = {p.x / (isRound ? size : wide), p.z / std::max(size, 0.01f)};
        Pack(Colour{back.x, back.y, back.z, back.w} * (i < mesh.colours.size() ? mesh.colours[i] : Colour{}), 0, vertex.colour);
    }
    // The mesh counts its vertices from 0, but here they stand behind those of earlier items, so
    // each index is moved by first.
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3)
        AddTriangle(first + mesh.triangles[i], first + mesh.triangles[i + 1], first + mesh.triangles[i + 2]);
}

// Items of equal order and distance are drawn as they were collected, so the order of these loops
// decides which lies on top. Debug marks are taken without a look at layers or view.
void FlatBatch::Collect(const CameraView& view) {
    const auto isShown = [&](const Renderer& renderer) {
        const Node& node = renderer.GetNode();
        // Nodes with a rect are left out, whatever their layer.
        return view.camera.layers & Layers::Bit(node.Layer()) && !node.GetRect() && view.seen.Touches(renderer.Bounds());
    };
    for (const MeshRenderer* mesh : RenderWorld::Meshes()) {
        // The first material alone decides whether a mesh belongs here.
        const Material* material = mesh->Mesh() && !mesh->Materials().empty() ? mesh->Materials()[0].get() : nullptr;
        if (material && material->shader != "Model" && isShown(*mesh)) Add(*mesh);
    }
    for (const SpriteRenderer* sprite : RenderWorld::Sprites()) if (!sprite->fillsView && isShown(*sprite)) Add(*sprite, view);
    for (const TrailRenderer* trail : RenderWorld::Trails()) if (isShown(*trail)) Add(*trail);
    for (const LineRenderer* line : RenderWorld::Lines()) if (isShown(*line)) Add(*line, view);
    for (const ParticleSystem* system : RenderWorld::Particles()) if (isShown(*system)) Add(*system, view);
    for (const DebugDraw::Mark& mark : DebugDraw::Marks()) Add(mark, view);
}

// ---------------------------------------------------------------------------------------------------- drawing

void FlatBatch::Draw(const Mat4& toScreen) {
    if (items.empty()) return;
    const auto isBefore = [](const Item& a, const Item& b) {
        // The two distances are swapped, so within one order the farther item comes first: order
        // -1, then order 0 at 12 metres, then order 0 at 5. The place of the first index settles
        // ties, as std::sort doesn't keep them in order.
        return std::tuple(a.order, b.far, a.first) < std::tuple(b.order, a.far, b.first);
    };
    std::sort(items.begin(), items.end(), isBefore);
    sorted.clear();
    // The items point into the unsorted indices, so the sorted ones need a list of their own.
    for (const Item& item : items) sorted.insert(sorted.end(), indices.begin() + item.first, indices.begin() + item.first + item.count);
    shape.SetVertices(vertices.data(), vertices.size());
    shape.SetIndices(sorted.data(), sorted.size());
    shader.Use();
    shader.Set("uView", toScreen);
    int from = 0, to = 0;
    const std::string* page = nullptr;                   // what needs no page is drawn with any
    const auto draw = [&] {
        static const std::string none;
        Texture::Page(page ? *page : none).Bind(0);
        shape.Draw(from, to - from);
    };
    for (const Item& item : items) {
        // Pages are compared by name, and items without one join the run. Pages A, none, A, B take
        // two draws: the first three items, then the last.
        if (item.page && page && *item.page != *page) {
            draw();
            from = to;
            page = nullptr;
        }
        if (item.page) page = item.page;
        to += int(item.count);
    }
    // The loop draws only when the page changes, so the last run is still waiting here.
    draw();
    vertices.clear();
    indices.clear();
    items.clear();
}
