/*
 * Fills a node with copies of one model, at single places, along rows and scattered in groves.
 * OnCreate works out the places and Place builds each copy, with a body to bump into and an
 * occluder if it is tall enough. The random values come from the seed, so the same settings give
 * the same scenery.
 */
#include "game/world/Scenery.h"

#include "engine/animation/Animation.h"
#include "engine/base/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/GroundPaint.h"
#include "engine/render/ModelData.h"
#include "engine/render/Renderer.h"
#include "game/world/OcclusionObstacle.h"

COMPONENT_TYPE(Scenery)

namespace {
constexpr float LowestBody = 0.45f, LowestOccluder = 1.9f;                   // metres

// Around what a walker would bump into: a tree is as wide as its trunk.
Box3 BodyOf(const ModelData& model) {
    constexpr float Ankle = 0.12f, Chest = 1;
    const ModelMesh& mesh = model.Mesh(-1);
    // Starts inside out, so the first vertex in the band sets both corners. If there is none, low
    // stays above high and AddBody makes nothing.
    Box3 body{{1e9f, 0, 1e9f}, {-1e9f, Chest, -1e9f}};
    for (const ModelVertex& vertex : mesh.vertices) {
        const Vec3 point = Vec3{float(vertex.point[0]), float(vertex.point[1]), float(vertex.point[2])} * mesh.step;
        if (point.y < Ankle || point.y > Chest) continue;
        body.low = {std::min(body.low.x, point.x), 0, std::min(body.low.z, point.z)};
        body.high = {std::max(body.high.x, point.x), Chest, std::max(body.high.z, point.z)};
    }
    return body;
}

template <class T>
void Draw(T& renderer, const std::string& model) {
    renderer.model = model;
    renderer.OnSettings();
}
}

void Scenery::OnCreate() {
    if (model.empty()) model = GetNode().name;
    // x and y are the place on the ground, z is the turn in degrees.
    for (const Vec3 place : at) Place({place.x, place.y}, place.z);
    for (const Row& row : rows) {
        // The step is stretched to fit whole gaps: 10 metres with step 3 give 3 gaps, so 4 copies
        // about 3.33 apart, both ends included.
        const int count = std::max(1, int(std::round(Distance(row.from, row.to) / row.step)));
        for (int i = 0; i <= count; i++) Place(Lerp(row.from, row.to, float(i) / float(count)), row.turn);
    }
    // One source serves all groves in turn, so changing an earlier grove also moves the plants of
    // later ones.
    RandomSource chance{uint64_t(seed)};
    for (const Grove& grove : groves) Plant(grove, chance);
}

void Scenery::Plant(const Grove& grove, RandomSource& chance) {
    constexpr float FromPath = 0.9f;
    std::vector<Vec2> taken;
    // At most 30 tries per plant, so a crowded grove ends with fewer plants instead of looping
    // forever.
    for (int tries = 0; int(taken.size()) < grove.count && tries < grove.count * 30; tries++) {
        const Vec2 place = grove.at + chance.InDisc() * grove.radius;
        const Vec3 point = GetNode().World().Point({place.x, 0, place.y});
        const GroundPaint* const ground = GroundPaint::At(point);
        if (ground && ground->PathDistance(point.XZ()) < FromPath) continue;
        // Compares only with plants of this grove, not with single places, rows or other groves.
        if (std::ranges::any_of(taken, [&](Vec2 other) { return Distance(place, other) < apart; })) continue;
        taken.push_back(place);
        Place(place, chance.Float(0, 360));
    }
}

void Scenery::Place(Vec2 place, float turn) {
    const auto data = ModelData::Find(model);
    if (!data) return;
    // The child count, taken before the new node is added, gives each copy its own sequence: seed
    // 7 with 3 children uses 7003.
    RandomSource chance{uint64_t(seed) * 1000 + uint64_t(GetNode().ChildCount())};
    Node& node = Node::Create(model, &GetNode());
    node.SetLocalPosition({place.x, lift, place.y});
    // With vary 0.2 a copy turns up to 6 degrees either way and its size lies between 0.8 and 1.2
    // of scale; with 0 both are exact.
    node.SetLocalDegrees({0, turn + chance.Float(-30, 30) * vary, 0});
    node.SetLocalScale(Vec3::One() * (scale * (1 + chance.Float(-1, 1) * vary)));
    const Box3 box = data->Bounds(-1);
    if (Clip::Find(model + "/Idle")) {
        Draw(node.Add<ModelRenderer>(), model);
        AnimationPlayer& player = node.Add<AnimationPlayer>();
        player.clips = model;
        // A random starting point keeps neighbouring copies from moving in step.
        if (ClipState* const idle = player.Play("Idle")) idle->SetNormalisedTime(chance.Unit());
    } else {
        Draw(node.Add<MeshRenderer>(), model);
    }
    if (solid && box.high.y >= LowestBody) AddBody(node, BodyOf(*data));
    if (box.high.y >= LowestOccluder) AddOccluder(node, box);
}

void Scenery::AddBody(Node& node, const Box3& body) {
    if (body.low.x > body.high.x) return;
    Node& made = Node::Create("Body", &node);
    made.SetLayer(Layers::Find("Outside"));              // touches nobody but the hero
    const Vec3 size = body.Size();
    // Sizes are the model's own, before the node's scale. A trunk of 0.6 by 0.4 gets a radius of
    // 0.3.
    if (size.x < 1 && size.z < 1) {                      // round: he slips by
        CapsuleCollider& round = made.Add<CapsuleCollider>();
        round.SetSize(std::max(size.x, size.z) / 2, 3);
        round.SetCentre(body.Middle());
    } else {
        BoxCollider& box = made.Add<BoxCollider>();
        // Taller than the measured body: centred at 0.5, it reaches from -1 to 2, so uneven ground
        // leaves no gap below.
        box.SetSize({size.x, 3, size.z});
        box.SetCentre(body.Middle());
    }
    NavObstacle& obstacle = made.Add<NavObstacle>();
    constexpr float thinnest = 0.6f;                     // the mesh doesn't notice less
    obstacle.centre = body.Middle(), obstacle.fixed = true;
    obstacle.size = {std::max(size.x, thinnest), size.y, std::max(size.z, thinnest)};
}

void Scenery::AddOccluder(Node& node, const Box3& box) {
    Node& made = Node::Create("Occluder", &node);
    made.SetActive(false);                               // until it knows what it fades
    made.SetLayer(Layers::Find("PlayerArea"));
    BoxCollider& shape = made.Add<BoxCollider>();
    shape.SetTrigger(true);
    // Smaller than the model's bounds, so merely brushing its outer edge doesn't count: 2 metres
    // become 1.6.
    shape.SetSize(box.Size() * 0.8f);
    shape.SetCentre(box.Middle());
    made.Add<OcclusionObstacle>().Target = node;
    made.SetActive(true);
}
