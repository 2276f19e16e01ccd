/*
 * Tells where renderers are and which material values they use. Enabling one puts it into the
 * lists of RenderWorld, disabling takes it out. A change of model or mesh drops shape, which was
 * made for the old one. Bounds gives a box in the world and LocalBounds one from the node; Placed
 * leads from one to the other, with a looser box where the node is turned. SurfacePoint picks a
 * vertex by a number, or falls back to a middle or the node's place.
 */
#include "engine/render/Renderer.h"

#include "engine/base/Geometry.h"
#include "engine/render/ModelData.h"
#include "engine/render/RenderWorld.h"
#include "engine/time/Time.h"

COMPONENT_TYPE(Renderer)
COMPONENT_TYPE(ModelRenderer)
COMPONENT_TYPE(MeshRenderer)
COMPONENT_TYPE(SpriteRenderer)
COMPONENT_TYPE(LineRenderer)

void Renderer::OnEnable() { RenderWorld::Add(*this); }
void Renderer::OnDisable() { RenderWorld::Remove(*this); }
// The overrides are not among the settings in the COMPONENT line, so they are handed over here.
void Renderer::OnCopy(const Component& source) { overrides = static_cast<const Renderer&>(source).overrides; }
bool Renderer::IsVisible() const { return lastSeen >= Time::Frame() - 1; }

void Renderer::SetMaterials(std::vector<std::shared_ptr<Material>> value) { materials = std::move(value); }

const Properties& Renderer::Overrides(int slot) const {
    static const Properties none;
    // Slot -1 is entry 0 and slot 0 is entry 1. A slot that was never set gives the shared empty
    // set, so reading doesn't make the list longer.
    return size_t(slot + 1) < overrides.size() ? overrides[slot + 1] : none;
}

void Renderer::SetOverrides(const Properties& value, int slot) {
    // Slot 0 is allowed even before there are materials.
    if (slot < -1 || slot >= std::max(1, int(materials.size()))) throw ArgumentOutOfRange("slot");
    // Slots in between stay empty: setting slot 2 first makes four entries.
    if (size_t(slot + 1) >= overrides.size()) overrides.resize(slot + 2);
    overrides[slot + 1] = value;
}

static Properties& ForAllSlots(std::vector<Properties>& overrides) {
    if (overrides.empty()) overrides.resize(1);
    return overrides[0];
}
void Renderer::SetOverride(PropertyId id, float value) { ForAllSlots(overrides).Set(id, value); }
void Renderer::SetOverride(PropertyId id, Colour value) { ForAllSlots(overrides).Set(id, value); }

Vec4 Renderer::PropertyValue(PropertyId id, int slot, Vec4 otherwise) const {
    // Has is asked first, so that an override of zero still counts and doesn't fall through to the
    // material.
    if (const Properties& own = Overrides(slot); own.Has(id)) return own.Vector(id);
    if (const Properties& all = Overrides(-1); all.Has(id)) return all.Vector(id);
    const bool hasMaterial = slot >= 0 && size_t(slot) < materials.size() && materials[slot];
    return hasMaterial ? materials[slot]->properties.Vector(id, otherwise) : otherwise;
}

// Moves the middle and adds up how far the three half sides reach along each world axis. A box of
// 2 by 2 by 2 turned by 45 degrees about y reaches 0.71 + 0.71 = 1.41 along x instead of 1. This
// saves moving eight corners.
Box3 Placed(const Box3& box, const Affine& pose) {
    const Vec3 middle = pose.Point(box.Middle()), half = box.Size() * 0.5f;
    const auto reach = [&](float Vec3::*axis) {
        return std::abs(pose.x.*axis) * half.x + std::abs(pose.y.*axis) * half.y + std::abs(pose.z.*axis) * half.z;
    };
    const Vec3 far{reach(&Vec3::x), reach(&Vec3::y), reach(&Vec3::z)};
    return {middle - far, middle + far};
}

Vec3 Renderer::SurfacePoint(uint32_t) const { return Bounds().Middle(); }

static Vec3 PointOf(const ModelMesh& mesh, const ModelVertex& vertex) {
    // Vertices hold their place in multiples of the mesh's step.
    return Vec3{float(vertex.point[0]), float(vertex.point[1]), float(vertex.point[2])} * mesh.step;
}

// ---------------------------------------------------------------------------------------------------- models

void ModelRenderer::OnSettings() {
    if (materials.empty()) materials.push_back(Material::Find("Model"));
    shape = nullptr;
    data = model.empty() ? nullptr : ModelData::Find(model);
    MakeParts();
}

void ModelRenderer::SetModel(const std::string& name, int newGrade) {
    model = name;
    grade = newGrade;
    OnSettings();
}

// Parts of the same name stay, with all that hangs on them.
void ModelRenderer::MakeParts() {
    // The old parts are held back until the new list is complete, as only then it is known which
    // are no longer needed. Without data the loop doesn't run and all old parts go.
    const std::vector<Ref<Node>> old = std::exchange(parts, {});
    for (size_t i = 0; data && i < data->nodes.size(); i++) {
        const ModelNode& wanted = data->nodes[i];
        // The parent is looked up in the list being built, so a model's nodes must name parents
        // that come before them.
        Node& above = i == 0 ? GetNode() : *parts[wanted.parent];
        Node* known = nullptr;
        // Looks among direct children alone: a part that moved to another parent is made anew.
        for (int k = 0; k < above.ChildCount() && !known; k++) if (above.Child(k).name == wanted.name) known = &above.Child(k);
        Node& part = known ? *known : Node::Create(wanted.name, &above);
        // A part that stays loses its pose, but not its children.
        part.SetLocalPosition(wanted.place);
        part.SetLocalRotation({});
        part.SetLocalScale(Vec3::One());
        parts.push_back(part);
    }
    for (const Ref<Node>& part : old)
        if (part && std::find(parts.begin(), parts.end(), part) == parts.end()) DestroyNow(*part);
}

Box3 ModelRenderer::LocalBounds() const { return data ? data->Bounds(grade) : Box3{}; }

// Room for arms and weapons that reach out: limbs move, the box does not.
Box3 ModelRenderer::Bounds() const {
    Box3 box = LocalBounds();
    // A quarter of the larger of width and height, on every side: a model 1 wide and 2 high gets
    // 0.5.
    const Vec3 room = Vec3::One() * (0.25f * std::max(box.Size().x, box.Size().y));
    box.low -= room, box.high += room;
    return Placed(box, GetNode().World());
}

Vec3 ModelRenderer::SurfacePoint(uint32_t any) const {
    if (!data || data->Mesh(grade).vertices.empty()) return GetNode().Position();
    const ModelMesh& mesh = data->Mesh(grade);
    const ModelVertex& vertex = mesh.vertices[any % mesh.vertices.size()];
    const Ref<Node>& part = parts[vertex.node];
    // Vertices are placed from the model's feet. Taking off the node's rest gives the place from
    // the node, which then follows the limb: a vertex at height 1.75 on a node resting at 1.5 is
    // 0.25 above it.
    return part ? part->World().Point(PointOf(mesh, vertex) - data->nodes[vertex.node].rest) : GetNode().Position();
}

// ---------------------------------------------------------------------------------------------------- meshes

void MeshRenderer::OnSettings() { if (!model.empty()) SetModel(model, grade); }

void MeshRenderer::OnCopy(const Component& source) {
    Renderer::OnCopy(source);
    // The copy shares the mesh, so points written through one renderer change for both.
    mesh = static_cast<const MeshRenderer&>(source).mesh;
}

void MeshRenderer::SetModel(const std::string& name, int newGrade) {
    model = name;
    grade = newGrade;
    if (materials.empty()) materials.push_back(Material::Find("Model"));
    shape = nullptr;
    mesh = nullptr;
    boundsMoves = 0;
    data = ModelData::Find(model);
}

void MeshRenderer::SetMesh(std::shared_ptr<MeshData> value) {
    mesh = std::move(value);
    data = nullptr;
    shape = nullptr;
    boundsMoves = 0;
    // With a name left, OnSettings would load that model over the mesh.
    model.clear();
}

Box3 MeshRenderer::LocalBounds() const { return mesh ? mesh->bounds : data ? data->Bounds(grade) : Box3{}; }

Box3 MeshRenderer::Bounds() const {
    const Affine& pose = GetNode().World();
    // The box is worked out again when the node's count of moves differs from the one noted at the
    // last call, which spares resting scenery the work.
    if (std::exchange(boundsMoves, GetNode().Moves()) != GetNode().Moves()) bounds = Placed(LocalBounds(), pose);
    return bounds;
}

Vec3 MeshRenderer::SurfacePoint(uint32_t any) const {
    // A mesh without points falls through to the node's place.
    if (mesh && !mesh->points.empty()) return GetNode().World().Point(mesh->points[any % mesh->points.size()]);
    if (!data || data->Mesh(grade).vertices.empty()) return GetNode().Position();
    const ModelMesh& made = data->Mesh(grade);
    return GetNode().World().Point(PointOf(made, made.vertices[any % made.vertices.size()]));
}

static Box3 Around(const std::vector<Vec3>& points, float margin = 0) {
    // Leaves early, since NoBox is a start for growing and no answer.
    if (points.empty()) return {};
    Box3 box = NoBox;
    for (const Vec3 point : points) Grow(box, point);
    return {box.low - Vec3::One() * margin, box.high + Vec3::One() * margin};
}
void MeshData::RecalculateBounds() { bounds = Around(points); }

// ---------------------------------------------------------------------------------------------------- pictures and lines

Box3 SpriteRenderer::LocalBounds() const {
    // The longer side counts in both directions: a picture of 2 by 1 reaches 1 each way. Flat ones
    // have no height; those facing the camera get the full cube.
    const float reach = std::max(size.x, size.y) / 2;
    return {{-reach, facesCamera ? -reach : 0, -reach}, {reach, facesCamera ? reach : 0, reach}};
}
Box3 SpriteRenderer::Bounds() const { return Placed(LocalBounds(), GetNode().World()); }

Box3 LineRenderer::LocalBounds() const {
    if (!inWorld) return Around(points, width / 2);
    // Points in the world have to be brought back to the node.
    return Placed(Around(points, width / 2), GetNode().World().Inverse());
}
Box3 LineRenderer::Bounds() const { return inWorld ? Around(points, width / 2) : Placed(LocalBounds(), GetNode().World()); }

void LineRenderer::OnCopy(const Component& source) {
    Renderer::OnCopy(source);
    // Like the overrides, the points are not in the COMPONENT line.
    points = static_cast<const LineRenderer&>(source).points;
}
