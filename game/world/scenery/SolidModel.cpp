/*
 * Measures a model and builds child nodes from it: bodies that block, and for tall things a
 * trigger with an OcclusionObstacle that fades them. Scenery calls Surround for each thing it
 * creates; a node with this component does the same for its own renderer in OnCreate. A room is
 * split into pieces instead, and each piece gets a body.
 */
#include "game/world/scenery/SolidModel.h"

#include "engine/base/Geometry.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/ModelData.h"
#include "engine/render/Renderer.h"
#include "game/world/scenery/OcclusionObstacle.h"

COMPONENT_TYPE(SolidModel)

namespace {
// Something 1 metre high blocks but never fades; from 1.9 metres up it does both.
constexpr float LowestBody = 0.45f, LowestOccluder = 1.9f;                   // metres

// Around what a walker would bump into: a tree is as wide as its trunk.
Box3 BodyOf(const ModelData& model) {
    // Only vertices in this band count, so roots at the ground and a crown overhead don't widen
    // the body.
    constexpr float Ankle = 0.12f, Chest = 1;
    const ModelMesh& mesh = model.Mesh(-1);
    Box3 body = NoBox;
    for (const ModelVertex& vertex : mesh.vertices) {
        const Vec3 point = Vec3{float(vertex.point[0]), float(vertex.point[1]), float(vertex.point[2])} * mesh.step;
        if (point.y >= Ankle && point.y <= Chest) Grow(body, point);
    }
    // Only the heights are set. If no vertex lay in the band, the box stays empty in x, and
    // AddBody passes over it.
    body.low.y = 0;
    body.high.y = Chest;
    return body;
}

// What stands in a room, but for its floor and what lies flat: parts that share corners are one piece.
std::vector<Box3> FurnitureOf(const ModelData& model) {
    const ModelMesh& mesh = model.Mesh(-1);
    // Vertices are joined into sets: those at the same corner first, then the three of each
    // triangle. Each set that is left is one piece and gets one box. Corners are compared as
    // stored whole numbers, so there is no rounding to allow for.
    std::map<std::array<int, 3>, size_t> first;          // corner, and the vertex that stands for its piece
    std::vector<size_t> piece(mesh.vertices.size());
    // Follows the links to the vertex that points to itself, and shortens the way for later
    // searches.
    const auto root = [&](size_t vertex) {
        while (piece[vertex] != vertex) vertex = piece[vertex] = piece[piece[vertex]];
        return vertex;
    };
    for (size_t i = 0; i < piece.size(); i++) {
        const auto& point = mesh.vertices[i].point;
        // If vertices 3 and 9 lie at the same corner, piece[9] becomes 3, while 3 points to
        // itself.
        piece[i] = first.try_emplace({point[0], point[1], point[2]}, i).first->second;
    }
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3)
        for (const size_t corner : {i + 1, i + 2}) piece[root(mesh.triangles[corner])] = root(mesh.triangles[i]);
    std::map<size_t, Box3> boxes;
    for (size_t i = 0; i < piece.size(); i++) {
        const auto& vertex = mesh.vertices[i].point;
        const Vec3 point = Vec3{float(vertex[0]), float(vertex[1]), float(vertex[2])} * mesh.step;
        Grow(boxes.try_emplace(root(i), NoBox).first->second, point);
    }
    std::vector<Box3> furniture;
    for (const auto& [vertex, box] : boxes) {
        const float length = std::max(box.Size().x, box.Size().z), width = std::min(box.Size().x, box.Size().z);
        // A piece has to pass through the height of 0.45 metres: a carpet ends below it, a shelf
        // high on the wall begins above it. Thin things drop out too, such as a pole of 0.1 by
        // 0.1.
        if (box.low.y < LowestBody && box.high.y >= LowestBody && length > 0.4f && width > 0.2f) furniture.push_back(box);
    }
    return furniture;
}

void AddBody(Node& node, const Box3& body) {
    if (body.low.x > body.high.x) return;
    Node& made = Node::Create("Body", &node);
    made.SetLayer(Layers::Find("Outside"));              // touches nobody but the hero
    const Vec3 size = body.Size();
    // A trunk of 0.6 by 0.8 metres becomes a capsule with radius 0.4, half of its longer side.
    if (size.x < 1 && size.z < 1) {                      // round: he slips by
        CapsuleCollider& round = made.Add<CapsuleCollider>();
        round.SetSize(std::max(size.x, size.z) / 2, 3);
        round.SetCentre(body.Middle());
    } else {
        BoxCollider& box = made.Add<BoxCollider>();
        // The height is 3 metres whatever the body measures, about the body's middle: one from 0
        // to 1 gets a collider from -1 to 2.
        box.SetSize({size.x, 3, size.z});
        box.SetCentre(body.Middle());
    }
    NavObstacle& obstacle = made.Add<NavObstacle>();
    constexpr float thinnest = 0.6f;                     // the mesh doesn't notice less
    obstacle.centre = body.Middle(), obstacle.fixed = true;
    // A fence 0.1 metres thin counts as 0.6 here, while its collider keeps the true width.
    obstacle.size = {std::max(size.x, thinnest), size.y, std::max(size.z, thinnest)};
}

void AddOccluder(Node& node, const Box3& box) {
    Node& made = Node::Create("Occluder", &node);
    made.SetActive(false);                               // until it knows what it fades
    made.SetLayer(Layers::Find("PlayerArea"));
    BoxCollider& shape = made.Add<BoxCollider>();
    shape.SetTrigger(true);
    // Four fifths of the size about the same middle: of 5 metres the inner 4 count, so what only
    // grazes the edge doesn't make it fade.
    shape.SetSize(box.Size() * 0.8f);
    shape.SetCentre(box.Middle());
    made.Add<OcclusionObstacle>().Target = node;
    // OcclusionObstacle looks for renderers in its OnCreate and not again, so they have to be on
    // the node before this.
    made.SetActive(true);
}
}

void SolidModel::Surround(Node& node, const ModelData& model, bool isSolid) {
    // The full height decides, crown included, though the body is measured lower down.
    const Box3 box = model.Bounds(-1);
    if (isSolid && box.high.y >= LowestBody) AddBody(node, BodyOf(model));
    if (box.high.y >= LowestOccluder) AddOccluder(node, box);
}

void SolidModel::OnCreate() {
    const auto* const moving = GetNode().Get<ModelRenderer>();
    const auto* const still = GetNode().Get<MeshRenderer>();
    // The renderer has to be on the node already. If there are both kinds, the ModelRenderer
    // decides.
    const auto model = ModelData::Find(moving ? moving->model : still ? still->model : "");
    if (!model) return;
    // A room gets no occluder, and the value of solid plays no part in it.
    if (!isRoom) return Surround(GetNode(), *model, solid);
    for (const Box3& piece : FurnitureOf(*model)) AddBody(GetNode(), piece);
}
