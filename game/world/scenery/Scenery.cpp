/*
 * Creates a child node for each place it is told: single points first, then rows, then random
 * groves. Place gives the child its renderer and, where the model has one, its idle clip, and
 * SolidModel adds what blocks and what fades. Random numbers come from the seed and from the
 * number of children so far, so a changed order of places changes how the things look.
 */
#include "game/world/scenery/Scenery.h"

#include "engine/animation/Animation.h"
#include "engine/base/Random.h"
#include "engine/render/GroundPaint.h"
#include "engine/render/ModelData.h"
#include "engine/render/Renderer.h"
#include "game/world/scenery/SolidModel.h"

COMPONENT_TYPE(Scenery)

namespace {
template <class T>
void Draw(T& renderer, const std::string& model) {
    renderer.model = model;
    renderer.OnSettings();
}
}

void Scenery::OnCreate() {
    if (model.empty()) model = GetNode().name;
    for (const Vec3 place : at) Place({place.x, place.y}, place.z);
    for (const Row& row : rows) {
        // The step is adjusted so that both ends are taken: 64 metres at 3.8 give 16.8, so 17 gaps
        // of about 3.76 and 18 things. At least one gap, since the loop divides by the count.
        const int count = std::max(1, int(std::round(Distance(row.from, row.to) / row.step)));
        for (int i = 0; i <= count; i++) Place(Lerp(row.from, row.to, float(i) / float(count)), row.turn);
    }
    RandomSource chance{uint64_t(seed)};
    for (const Grove& grove : groves) Plant(grove, chance);
}

void Scenery::Plant(const Grove& grove, RandomSource& chance) {
    constexpr float FromPath = 0.9f;
    std::vector<Vec2> taken;
    // A refused place costs a try, so a grove that is too dense ends with fewer things instead of
    // looping on: 7 things get at most 210 tries.
    for (int tries = 0; int(taken.size()) < grove.count && tries < grove.count * 30; tries++) {
        const Vec2 place = grove.at + chance.InDisc() * grove.radius;
        // Paths are measured in the world, but the places of a grove in the space of this node.
        const Vec3 point = GetNode().World().Point({place.x, 0, place.y});
        const GroundPaint* const ground = GroundPaint::At(point);
        if (ground && ground->PathDistance(point.XZ()) < FromPath) continue;
        if (std::ranges::any_of(taken, [&](Vec2 other) { return Distance(place, other) < apart; })) continue;
        taken.push_back(place);
        Place(place, chance.Float(0, 360));
    }
}

void Scenery::Place(Vec2 place, float turn) {
    const auto data = ModelData::Find(model);
    if (!data) return;
    // Seed 1 with 4 children gives 1004. The count has to be read before the new child is created.
    // This sequence is apart from that of the groves, so variation in turn and size doesn't shift
    // their places.
    RandomSource chance{uint64_t(seed) * 1000 + uint64_t(GetNode().ChildCount())};
    Node& node = Node::Create(model, &GetNode());
    node.SetLocalPosition({place.x, lift, place.y});
    node.SetLocalDegrees({0, turn + chance.Float(-30, 30) * vary, 0});
    node.SetLocalScale(Vec3::One() * (scale * (1 + chance.Float(-1, 1) * vary)));
    if (Clip::Find(model + "/Idle")) {
        Draw(node.Add<ModelRenderer>(), model);
        AnimationPlayer& player = node.Add<AnimationPlayer>();
        player.clips = model;
        // Each begins somewhere else in the clip, so that neighbours don't move in step.
        if (ClipState* const idle = player.Play("Idle")) idle->SetNormalisedTime(chance.Unit());
    } else {
        Draw(node.Add<MeshRenderer>(), model);
    }
    SolidModel::Surround(node, *data, solid);
}
