/*
 * Checks models on three levels: the geometry of a real one, the way from text to baked bytes and
 * back, and the whole content folder. FromText and FromBaked must give the same meshes and
 * palettes, since either may be the source of a model. The last test turns to renderers and what a
 * copied node takes along.
 */
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/render/ModelData.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Files.h"

#include <gmock/gmock.h>

TEST(Model, TheRightHandIsAtTheRightAndTrianglesFaceOutwards) {
    const auto hero = ModelData::Find("hero");
    ASSERT_TRUE(hero);
    const ModelMesh& mesh = hero->Mesh(0);
    EXPECT_NEAR(mesh.bounds.high.y, 1.5f, 0.25f);
    int wrong = 0;
    const auto at = [&](uint16_t i) {
        const auto& p = mesh.vertices[i].point;
        return Vec3{float(p[0]), float(p[1]), float(p[2])};
    };
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        // The cross product of two edges tells which way the triangle faces. Only the sign of its
        // product with the stored normal counts, so the whole numbers need no scaling.
        const Vec3 a = at(mesh.triangles[i]), face = Cross(at(mesh.triangles[i + 1]) - a, at(mesh.triangles[i + 2]) - a);
        const auto& n = mesh.vertices[mesh.triangles[i]].normal;
        wrong += Dot(face, {float(n[0]), float(n[1]), float(n[2])}) < 0;
    }
    // Up to one in a hundred may disagree: with 1000 triangles the count has to stay below 10.
    EXPECT_LT(wrong, int(mesh.triangles.size() / 3 / 100));
}

TEST(Model, BakedIsTheSameAsFromText) {
    const std::string text =
        "color coat #FF0000\nnode body root 0 1 0\nbox 1 c coat to g.a mirror at 0.2 0 0\nball 0.4 at 0 1 0 min 4 c leaf1 noline";
    const auto model = ModelData::FromText(text, "test");
    const auto baked = ModelData::FromBaked(model->Baked(), "test");
    // The text declares one node, and the root it hangs from makes the second.
    EXPECT_EQ(baked->nodes.size(), 2u);
    for (const int grade : {0, 2, 3, 5}) {
        // Compared grade by grade, because each grade may build a different mesh from the same
        // text.
        EXPECT_EQ(baked->Mesh(grade).triangles, model->Mesh(grade).triangles);
        EXPECT_EQ(baked->Palette(grade, "dunes", {"coat=#00FF00"}), model->Palette(grade, "dunes", {"coat=#00FF00"}));
    }
    EXPECT_GT(baked->Mesh(3).triangles.size(), baked->Mesh(2).triangles.size());
    // Data cut short must throw instead of giving half a model.
    EXPECT_THROW(ModelData::FromBaked(model->Baked().substr(0, 500), "test"), std::exception);
}

TEST(Model, ErrorsNameTheLine) {
    // Each slip stands on the second line, below a comment, so the reported number shows that
    // comment lines are counted too.
    for (const std::string text : {"blob 1", "box 1 colour red", "node a b 0 0 0", "poly 1 1 1 p 0,0 1,1", "box"})
        EXPECT_THAT([&] { ModelData::FromText("# first\n" + text, "broken"); },
                    testing::ThrowsMessage<std::exception>(testing::StartsWith("models/broken.txt:2: "))) << text;
}

TEST(Model, AllOfTheContentCanBeRead) {
    for (const std::string& path : Files::List("models", ".txt")) {
        // Takes off the 7 characters of the folder with its slash and the 4 of the ending:
        // models/hero.txt has 15, and the 15 - 11 = 4 from place 7 on are hero.
        const auto model = ModelData::Find(path.substr(7, path.size() - 11));
        ASSERT_TRUE(model) << path;
        EXPECT_NO_THROW(model->Palette(0, "plains", {})) << path;
    }
}

TEST(Model, ACopyKeepsItsMeshAndWhatWasChanged) {
    Node& node = Node::Create("Mark");
    MeshRenderer& mark = node.Add<MeshRenderer>();
    // This mesh has no model name from which it could be loaded again, so the copy has to share
    // the pointer.
    mark.SetMesh(std::make_shared<MeshData>());
    mark.SetOverride(Property("_Progress"), 0.5f);
    const MeshRenderer& copy = *Instantiate(node).Get<MeshRenderer>();
    EXPECT_EQ(copy.Mesh(), mark.Mesh());
    // The fallback is 0, so 0.5 can only come from the copied override.
    EXPECT_EQ(copy.PropertyValue(Property("_Progress"), 0).x, 0.5f);
    Scenes::UnloadAll();
}
