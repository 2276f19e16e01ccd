// The stages behind the pictures of screens.
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Screen.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"
#include "game/world/PreviewStages.h"
#include "tests/ui/ScreenTest.h"

TEST_F(ScreenTest, StagesAreDrawnForTheirPictureAndNeverOverTheGame) {
    Node& game = Node::Create("Camera");
    game.Add<Camera>();
    // The first stage is written as off and the second as on, so that the checks see one being
    // switched on and the other being put away unasked.
    Node& stages = Instantiate(*Template::Parse("ShowList | PreviewStages\n"
                                                "  Show_Player | off\n    Camera | Camera\n"
                                                "  Show_Tower\n    Camera | Camera\n", "stages"));
    Node& panel = Instantiate(*Template::Parse("Panel | Canvas\n"
                                               "  Player | centre 0 400, middle 0 500 | off | RawImage zoom=2\n"
                                               "  Other | centre 0 400, middle 0 500 | RawImage\n", "panel"), UIRoot::Inst()->Root());
    // Player has a stage that bears its name and Other has none, so Other must be left without a
    // texture.
    FreeControl::RegisterShowOutlineViews(panel);
    EXPECT_FALSE(panel.Get("Other").Need<RawImage>().texture);
    EXPECT_FALSE(stages.Child(1).IsActive()) << "a stage that nobody asked for";

    EXPECT_EQ(FreeControl::ShowScene({"Show_Player"}), &stages.Child(0));
    const Camera& camera = stages.Get("Show_Player/Camera").Need<Camera>();
    Wait(0.1);
    // The target must be there even before the picture is shown: a camera without one would draw
    // over the game.
    EXPECT_TRUE(camera.target) << "while its picture is hidden";
    EXPECT_EQ(Camera::Main(), game.Get<Camera>());

    const RawImage& view = panel.Get("Player").Need<RawImage>();
    panel.Get("Player").SetActive(true);
    Wait(0.1);
    // Only now that the picture is on does it have to carry what the stage's camera draws.
    ASSERT_EQ(view.texture, camera.target);
    // The picture is 400 units wide and its zoom of 2 makes that 800, which the scale turns into
    // pixels.
    EXPECT_EQ(view.texture->width, std::lround(800 * Screen::UnitScale())) << "as many pixels as are seen of it";

    // A stage can be asked for by its place as well as by name. Showing the second puts the first
    // away, so the two are never on together.
    FreeControl::ShowScene({1});
    EXPECT_FALSE(stages.Child(0).IsActive());
    EXPECT_TRUE(stages.Child(1).IsActive());
    FreeControl::HideScene();
    EXPECT_FALSE(stages.Child(1).IsActive());
}
