// Small things that templates use.
#include "engine/Frame.h"
#include "engine/object/Scene.h"
#include "game/core/effects/OverlayFX.h"
#include "game/core/effects/RandomMovePoint.h"
#include "game/world/scenery/AdjustModel.h"

#include <gtest/gtest.h>

TEST(Details, AModelCarriesOneLightOfItsOwn) {
    Node& node = Node::Create("Foe");
    MeshRenderer& body = node.Add<MeshRenderer>();
    const auto skin = std::make_shared<Material>(), light = std::make_shared<Material>();
    light->name = light->shader = "Overlay";
    body.SetMaterials({skin, nullptr});
    // Off while it is put together, so that the effect has its material and renderer before it is
    // first switched on.
    node.SetActive(false);
    OverlayFX& effect = node.Add<OverlayFX>();
    effect.overlayMaterial = light, effect.targetRenderer = body;
    for (const bool isOn : {true, false, true}) node.SetActive(isOn);
    ASSERT_EQ(body.Materials().size(), 2u) << "the free place is used, once";
    EXPECT_EQ(body.Materials()[1]->name, "Overlay (Runtime)");
    EXPECT_TRUE(body.Materials()[1]->HasKeyword("_GRADIENT_AXIS_Y"));
    EXPECT_TRUE(light->keywords.empty()) << "the shared one stays as it was";
    Destroy(effect);
    // The removal is looked at after a frame has run. The second place must be empty again but
    // still there, as it was before the effect came.
    Frame::Run(0.1f);
    EXPECT_EQ(body.Materials(), (std::vector<std::shared_ptr<Material>>{skin, nullptr}));
    Scenes::UnloadAll();
}

TEST(Details, AHeapGrowsAndAPointDrifts) {
    AdjustModel& heap = Node::Create("Heap").Add<AdjustModel>();
    heap.NumList = {10, 20, 30};
    heap.ScaleList = {1, 2, 3};
    heap.PosList.resize(3);
    // A scale holds until its number is reached: 5 is below 10 and gets 1, 10 itself moves on to
    // 2, 25 is below 30 and gets 3. Past the last number, as with 99, the last scale stays.
    for (const auto& [count, scale] : {std::pair(5, 1), {10, 2}, {25, 3}, {99, 3}}) {
        heap.RefreshModel(count);
        EXPECT_EQ(heap.GetNode().LocalScale().x, float(scale)) << count;
    }
    RandomMovePoint& point = Node::Create("Point").Add<RandomMovePoint>();
    Vec3 last;
    for (int i = 0; i < 300; i++) {
        Frame::Run(1 / 30.f);
        EXPECT_LT(Distance(point.WorldPos(), last), 1) << "it never leaps";
        last = point.WorldPos();
        // The bound holds for each axis by itself, so towards a corner of the cube the point may
        // be farther from the middle than Value.
        EXPECT_LE(std::max({std::abs(last.x), std::abs(last.y), std::abs(last.z)}), point.Value);
    }
    EXPECT_GT(last.Length(), 0);
    Scenes::UnloadAll();
}
