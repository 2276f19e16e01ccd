/*
 * Draws real frames and judges them by draw counts, logged errors and single pixels read back from
 * the window. A Stage opens the renderer for one test and gathers errors until it ends; nodes made
 * in between are unloaded with it. The pattern is to set something up, call Render::DrawFrame and
 * then look, because pixels and statistics belong to the frame drawn last. The camera test at the
 * end needs no window, only a screen size.
 */
#include "engine/base/Log.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "tools/gallery/Gallery.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

namespace {

// Errors are logged where they happen; here they count.
struct Stage {
    // Declared before the sink, because members are initialised in that order and the sink writes
    // here as soon as it is registered.
    std::string errors;
    // Registered before the constructor's body runs, so errors from opening the renderer count
    // too. The lambda holds this, so a Stage must stay where it was made.
    int sink = Log::AddSink([this](LogLevel level, std::string_view text) {
        if (level == LogLevel::Error) errors += std::string(text) + "\n";
    });
    // Fatal assertions cannot be used in a constructor, so a failed opening is recorded and the
    // test goes on.
    explicit Stage(int width, int height) { EXPECT_TRUE(Render::Open(width, height, true)); }
    // The nodes go while the renderer is still open, and the sink goes last, so errors from
    // closing still find the string alive.
    ~Stage() {
        Scenes::UnloadAll();
        Render::Close();
        Log::RemoveSink(sink);
    }
};

// Gives the colour at a point of the world in the frame last drawn to the window. The screen place
// is handed to OpenGL as it is, since both count from the lower left. The point has to lie inside
// the window, and alpha is set to 1 whatever was read.
Colour PixelAt(const Camera& camera, Vec3 point) {
    const Vec3 place = camera.WorldToScreen(point);
    uint8_t pixel[4] = {};
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(int(place.x), int(place.y), 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, 1};
}

}

TEST(GalleryDrawn, ScenesAreDrawnInFewCalls) {
    for (const char* name : {"field", "village", "hell", "border", "effects", "panel", "machines"}) {
        // Each scene gets a stage of its own, so neither nodes nor errors carry over to the next.
        Stage stage(270, 585);
        Gallery::Show(std::string("tests/engine/gallery/") + name + ".tree", 0.1f);
        Render::DrawFrame();
        EXPECT_LE(Render::LastStats().drawCalls, 75) << name;                // the screens need as many again
        // Without a lower bound, a scene that failed to appear would pass with hardly any calls.
        EXPECT_GT(Render::LastStats().instances, 20) << name;
        EXPECT_EQ(stage.errors, "") << name;
    }
}

TEST(GalleryDrawn, WhatIsHiddenFadesOrFlashesShowsIt) {
    Stage stage(400, 400);
    Node& eye = Node::Create("Camera");
    eye.SetPose({0, 3, -6}, Quat::FromDegrees({20, 0, 0}));
    Camera& camera = eye.Add<Camera>();
    Node& node = Node::Create("Box");
    MeshRenderer& box = node.Add<MeshRenderer>();
    box.SetModel("village_crate");
    // Draws a new frame each time, so a change made just before is in the colour it returns.
    const auto seen = [&] {
        Render::DrawFrame();
        return PixelAt(camera, {0, 0.3f, 0});
    };
    // Adds up the differences of red, green and blue, so the result runs from 0 to 3.
    const auto differ = [](Colour a, Colour b) { return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b); };
    const Colour solid = seen();
    EXPECT_TRUE(box.IsVisible());

    box.SetOverride(Property("_EmissionColor"), Colour{0.3f, 0.3f, 0.3f, 1});
    EXPECT_GT(seen().b, solid.b + 0.1f);
    // Setting an empty collection takes the earlier overrides away, and the box looks as it did at
    // first.
    Properties none;
    box.SetOverrides(none);
    EXPECT_LT(differ(seen(), solid), 0.02f);
    EXPECT_EQ(Material::Find("Model")->properties.Float(Property("_BuildingFade")), 1);        // the shared one stays as it was

    // Faded to 0, the box must look like the bare background. That is checked by switching the
    // node off and comparing.
    box.SetOverride(Property("_BuildingFade"), 0.f);
    const Colour gone = seen();
    node.SetActive(false);
    EXPECT_LT(differ(seen(), gone), 0.05f);
    node.SetActive(true);
    node.SetLayer(15);
    // The camera now leaves out just the box's layer. The overrides are cleared next, so that only
    // the layer can be what hides it.
    camera.layers = ~Layers::Bit(15);
    box.SetOverrides(none);
    EXPECT_LT(differ(seen(), gone), 0.05f);
}

// A companion behind a house is a dark outline; behind the hero it leaves no mark on him.
TEST(GalleryDrawn, SilhouettesShowThroughSceneryButNotThroughWhoMoves) {
    Stage stage(400, 400);
    Node& eye = Node::Create("Camera");
    eye.SetPose({0, 1, -6}, {});
    const Camera& camera = eye.Add<Camera>();
    Node& companion = Node::Create("Companion");
    companion.SetPosition({0, 0, 3});
    companion.SetLocalScale(Vec3::One() * 3);
    ModelRenderer& hidden = companion.Add<ModelRenderer>();
    hidden.SetModel("hero");
    // The second material draws the outline where something stands in front; the first draws the
    // companion as usual.
    hidden.SetMaterials({Material::Find("Model"), Material::Find("Hidden")});
    // Draws the same view with and without the companion and tells whether its presence takes more
    // than 0.1 off the green at one pixel. The order of the two draws does not matter, as each
    // sets the companion's state itself. Afterwards it hides what stood in front, so the house is
    // out of the way when the hero is tried.
    const auto darkens = [&](Node& before) {
        const auto seen = [&](bool isThere) {
            companion.SetActive(isThere);
            Render::DrawFrame();
            return PixelAt(camera, {0, 1, 0}).g;
        };
        const bool isDarker = seen(true) < seen(false) - 0.1f;
        before.SetActive(false);
        return isDarker;
    };
    Node& house = Node::Create("House");
    house.Add<MeshRenderer>().SetModel("hut");
    EXPECT_TRUE(darkens(house));
    Node& hero = Node::Create("Hero");
    hero.SetLocalScale(Vec3::One() * 1.5f);
    hero.Add<ModelRenderer>().SetModel("enemy_1006");
    EXPECT_FALSE(darkens(hero));
}

TEST(GalleryDrawn, APreviewStageIsDrawnIntoAPictureOfItsOwn) {
    Stage stage(300, 300);
    Node& node = Node::Create("Hero");
    node.SetLayer(15);
    node.Add<ModelRenderer>().SetModel("hero");
    Node& eye = Node::Create("Preview");
    // Stands at z = 4 and is turned by 180 degrees, so it looks back at the hero at the origin.
    eye.SetPose({0, 1, 4}, Quat::FromDegrees({4, 180, 0}));
    Camera& camera = eye.Add<Camera>();
    camera.layers = Layers::Bit(15);
    camera.target = std::make_shared<RenderTexture>("Show", 128, 128);
    Render::DrawFrame();
    ASSERT_TRUE(camera.target->picture);
    // 64 is half of the picture's 128, not of the window's 300: a camera with a target counts in
    // the target's pixels.
    EXPECT_NEAR(camera.WorldToScreen({0, 0.75f, 0}).x, 64, 1);
    // A camera that draws into a target is not taken for the main one, even when there is no
    // other.
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST(Camera, TheGamesOwnSeesTheHeroAndNorthIsUp) {
    Render::SetScreenSize(1080, 2340);
    Node& eye = Node::Create("Camera");
    eye.SetPose({0, 18.8f, -17.2f}, Quat::FromDegrees({45, 0, 0}));
    const Camera& camera = eye.Add<Camera>();
    const Vec3 hero = camera.WorldToViewport({0, 1, 0});
    const Vec3 north = camera.WorldToViewport({0, 1, 3}), east = camera.WorldToViewport({2, 1, 0});
    EXPECT_NEAR(hero.x, 0.5f, 1e-4f);
    // Looking down at 45 degrees from a height of 18.8, the middle ray falls 17.8 to reach height
    // 1 and meets it at z = -17.2 + 17.8 = 0.6. The hero at z = 0 is therefore a little below the
    // middle, which the tolerance allows for.
    EXPECT_NEAR(hero.y, 0.5f, 0.06f);
    EXPECT_GT(north.y, hero.y);
    EXPECT_GT(east.x, hero.x);
    EXPECT_LT(camera.WorldToViewport({0, 0, -40}).z, 0);                     // behind it
    EXPECT_TRUE(camera.Sees({{-1, 0, -1}, {1, 2, 1}}));
    EXPECT_FALSE(camera.Sees({{30, 0, -1}, {32, 2, 1}}));
    // Half of 1080 and half of 2340: the ray through the middle must run along the camera's own
    // direction.
    const Camera::Ray ray = camera.ScreenRay({540, 1170});
    EXPECT_LT(AngleBetween(ray.direction, eye.Forward()), 0.01f);
    Scenes::UnloadAll();
}
