/*
 * Keeps a model's triangles on the graphics card, colours already worked into the vertices, along
 * with the instances to draw for one camera. Find shares a shape between users of the same model
 * and colours, and each living shape stands in one common list through which the pass reaches it.
 * For each camera the order is Clear, Add and AddHidden, Send, then the draws. The draws take
 * ranges out of the one buffer that Send lays out, so nothing may be added between Send and them.
 */
#include "engine/render/ModelShape.h"

#include "engine/render/Renderer.h"

#include <cstddef>

namespace {
// VertexLayout describes these fields by offset. The last four bytes are read as one attribute, so
// they have to stay together and in this order.
struct Vertex {
    Vec3 point;
    int8_t normal[4], hull[4];
    uint8_t colour[4];                                   // the fourth is the baked shade
    uint8_t node, gloss, glow, isOutline;
};

// The clamp matters: ColourAt can go up to 1.03 times a colour, which would wrap around in a byte.
uint8_t Byte(float unit) { return uint8_t(std::lround(255 * Clamp01(unit))); }

// A single colour is a little darker at a part's foot; two run into each other.
Colour ColourAt(const ModelVertex& vertex, const std::vector<Colour>& palette) {
    const float height = float(vertex.height) / 255;
    const Colour top = palette[vertex.top], foot = palette[vertex.foot];
    // The blend is flat at both ends: a quarter of the way up takes about 0.16 of the top colour,
    // halfway takes 0.5. Indices are compared, not colours.
    if (vertex.top != vertex.foot) return Lerp(foot, top, height * height * (3 - 2 * height));
    return top * Lerp(Colour{0.90f, 0.89f, 0.95f}, Colour{1.03f, 1.03f, 1}, height);
}

constexpr std::initializer_list<Attribute> VertexLayout{
    {0, Attribute::Float, 3, offsetof(Vertex, point)},
    {1, Attribute::SignedBytes, 4, offsetof(Vertex, normal)},
    {2, Attribute::SignedBytes, 4, offsetof(Vertex, hull)},
    {3, Attribute::Bytes, 4, offsetof(Vertex, colour)},
    {4, Attribute::Bytes, 4, offsetof(Vertex, node)}};
// ModelInstance cut into four groups of four floats, 16 bytes apart. A field moved there changes
// what the shader reads.
constexpr std::initializer_list<Attribute> InstanceLayout{
    {5, Attribute::Float, 4, 0}, {6, Attribute::Float, 4, 16}, {7, Attribute::Float, 4, 32}, {8, Attribute::Float, 4, 48}};

std::vector<ModelShape*>& AllShapes() {
    static std::vector<ModelShape*> all;
    return all;
}
}

ModelShape::ModelShape(const ModelMesh& mesh, const std::vector<Colour>& palette)
    : triangles(sizeof(Vertex), VertexLayout, sizeof(ModelInstance), InstanceLayout) {
    // The floor is there because AddSurfaces divides by the height.
    height = std::max(0.05f, mesh.bounds.Size().y);
    std::vector<Vertex> vertices;
    // The outline adds at most one copy of each vertex, so twice the count is enough.
    vertices.reserve(mesh.vertices.size() * 2);
    for (const ModelVertex& from : mesh.vertices) {
        Vertex& to = vertices.emplace_back();
        to.point = Vec3{float(from.point[0]), float(from.point[1]), float(from.point[2])} * mesh.step;
        std::copy_n(from.normal, 3, to.normal);
        std::copy_n(from.hull, 3, to.hull);
        const Colour colour = ColourAt(from, palette);
        to.colour[0] = Byte(colour.r), to.colour[1] = Byte(colour.g), to.colour[2] = Byte(colour.b), to.colour[3] = from.shade;
        to.node = from.node, to.gloss = from.gloss, to.glow = from.glow, to.isOutline = 0;
    }
    // The outline is the model once more, blown up a little and seen from inside: its triangles turn the other way.
    std::vector<uint32_t> indices(mesh.triangles.begin(), mesh.triangles.end());
    // Counted before the outline is appended, so the first `solid` indices are the model alone and
    // the first `whole` include its outline.
    solid = int(indices.size());
    // 0 stands for "no copy yet". No real copy can have that index, as copies come after all the
    // model's own vertices.
    std::vector<uint32_t> twin(mesh.vertices.size(), 0);
    for (uint32_t i = 0; i < mesh.lined; i += 3) {
        // Two corners swap places, so triangle 0, 1, 2 comes back as 0, 2, 1.
        for (const uint32_t corner : {i, i + 2, i + 1}) {
            uint32_t& copy = twin[mesh.triangles[corner]];
            if (copy == 0) {
                copy = uint32_t(vertices.size());
                vertices.push_back(vertices[mesh.triangles[corner]]);
                vertices.back().isOutline = 255;
            }
            indices.push_back(copy);
        }
    }
    whole = int(indices.size());
    triangles.SetVertices(vertices.data(), vertices.size(), true);
    triangles.SetIndices(indices.data(), indices.size(), true);
    AllShapes().push_back(this);
}

// A plain mesh gets no outline, so both index counts are the same and its hull stays zero. Missing
// normals point up. Normals must not be longer than 1, or they leave the range of a signed byte.
ModelShape::ModelShape(const MeshData& mesh) : triangles(sizeof(Vertex), VertexLayout, sizeof(ModelInstance), InstanceLayout) {
    std::vector<Vertex> vertices(mesh.points.size());
    for (size_t i = 0; i < vertices.size(); i++) {
        const Vec3 normal = i < mesh.normals.size() ? mesh.normals[i] : Vec3::Up();
        const Colour colour = i < mesh.colours.size() ? mesh.colours[i] : Colour{};
        vertices[i] = {mesh.points[i], {int8_t(normal.x * 127), int8_t(normal.y * 127), int8_t(normal.z * 127)}, {},
                       {Byte(colour.r), Byte(colour.g), Byte(colour.b), 255}, 0, 0, 0, 0};
    }
    solid = whole = int(mesh.triangles.size());
    triangles.SetVertices(vertices.data(), vertices.size(), true);
    triangles.SetIndices(mesh.triangles.data(), mesh.triangles.size(), true);
    AllShapes().push_back(this);
}

ModelShape::~ModelShape() { std::erase(AllShapes(), this); }
const std::vector<ModelShape*>& ModelShape::All() { return AllShapes(); }

// The key joins the name, the number of indices and the raw bytes of the palette, so grades that
// come out alike share one shape. Only weak pointers are kept: a shape goes when its last user
// lets go. One that is no longer alive is replaced here, while its old holders keep theirs until
// they ask again.
std::shared_ptr<ModelShape> ModelShape::Find(const ModelData& model, int grade, const std::string& area,
                                             const std::vector<std::string>& colours) {
    static std::map<std::string, std::weak_ptr<ModelShape>> shapes;
    const ModelMesh& mesh = model.Mesh(grade);
    const std::vector<Colour> palette = model.Palette(grade, area, colours);
    std::string key = model.name + ' ' + std::to_string(mesh.triangles.size()) + ' ';
    key.append(reinterpret_cast<const char*>(palette.data()), palette.size() * sizeof(Colour));
    std::weak_ptr<ModelShape>& known = shapes[key];
    std::shared_ptr<ModelShape> shape = known.lock();
    if (!shape || !shape->IsAlive()) known = shape = std::make_shared<ModelShape>(mesh, palette);
    return shape;
}

void ModelShape::Add(const ModelInstance& instance, bool isSeen, bool hasShadow) {
    // The test gives the index: 0 for whole ones, 1 for fading ones. Embers of either sign count,
    // so an overlay's -1 does too.
    Group& group = groups[instance.presence < 1 || instance.embers != 0];
    isMoving |= instance.hasMovingParts > 0;
    if (isSeen) (hasShadow ? group.both : group.seen).push_back(instance);
    else if (hasShadow) group.shadows.push_back(instance);
}

void ModelShape::Clear() {
    for (Group& group : groups) {
        group.seen.clear();
        group.both.clear();
        group.shadows.clear();
    }
    hidden.clear();
    sent.clear();
    isMoving = false;
}

// In one row, so that what is seen and what throws shadows overlap.
void ModelShape::Send() {
    // With 2 seen, 3 both and 1 shadow, DrawSeen takes 5 from `first` and DrawShadows takes 4 from
    // `first` + 2. The three in the middle are stored once and used twice. Changing the order of
    // the lists breaks both ranges.
    for (Group& group : groups) {
        group.first = int(sent.size());
        for (const auto* list : {&group.seen, &group.both, &group.shadows}) sent.insert(sent.end(), list->begin(), list->end());
    }
    sent.insert(sent.end(), hidden.begin(), hidden.end());
    if (!sent.empty()) triangles.SetInstances(sent.data(), sent.size());
}

void ModelShape::DrawSeen(bool isFading) const {
    const Group& group = groups[isFading];
    triangles.DrawInstances(0, whole, group.first, int(group.seen.size() + group.both.size()));
}
// Shadows and silhouettes leave the outline out; only DrawSeen uses `whole`.
void ModelShape::DrawShadows(bool isFading) const {
    const Group& group = groups[isFading];
    triangles.DrawInstances(0, solid, group.first + int(group.seen.size()), int(group.both.size() + group.shadows.size()));
}
// The hidden ones are the tail of the buffer, so their start is counted back from its end. That
// holds only after Send.
void ModelShape::DrawHidden() const { triangles.DrawInstances(0, solid, int(sent.size() - hidden.size()), int(hidden.size())); }
