/*
 * Checks the player that carries out written commands such as tapping, waiting, expecting and
 * walking. The first test writes a small content folder of its own, loads a scene from it and
 * compares the exact message of each command that has to fail. The second one walks the hero of
 * FightTest's world past a house. A command reports failure by throwing, so one that just returns
 * has succeeded.
 */
#include "engine/navigation/Navigation.h"
#include "engine/object/Scene.h"
#include "engine/resources/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "tests/actors/FightTest.h"
#include "tools/playtest/Playtest.h"

#include <gmock/gmock.h>

#include <fstream>

#include <unistd.h>

TEST(Playtest, ActsLikeAFingerAndFailsWhereItWouldMiss) {
    // The process number keeps test runs that go on at the same time out of each other's folder.
    const auto folder = std::filesystem::path(testing::TempDir()) / ("playtest" + std::to_string(getpid()));
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder / "scenes");
    std::filesystem::create_directories(folder / "templates");
    // The stream is a temporary: it is closed at the end of this statement, so the file is
    // complete before the scene is loaded. Lid has the same place as B and comes after it, which
    // puts it on top.
    std::ofstream(folder / "scenes/S0.tree") << "S0\n"
                                                "  Screen | fill | Canvas isScreen\n"
                                                "    Sign | centre 0 400, top 100 100 | Label text=\"等级 3\"\n"
                                                "    A | centre 0 400, middle 0 100 | Button | Image\n"
                                                "    B | centre 0 400, middle 300 100 | Button | Image\n"
                                                "    Lid | centre 0 400, middle 300 100 | Image touch\n"
                                                "    Far | centre 2000 400, middle 0 100 | Button | Image\n"
                                                "    Hidden | off\n";
    for (const char* file : {"styles.txt", "palette.txt"})
        std::filesystem::copy_file(std::filesystem::path("content") / file, folder / file);
    Files::SetRoot(folder);
    {
        // Lives in a block of its own, so that it is gone before its folder is removed.
        Playtest play({});
        Scenes::Load("S0");
        play.Do("wait for Screen/A");
        // Makes the tap visible: Hidden is shown only once A's click has been heard.
        Playtest::Find("Screen/A")->Need<Button>().onClick.Add([] { Playtest::Find("Hidden")->SetActive(true); });
        play.Do("expect text Sign has 等级");
        play.Do("expect shown Hidden is no");
        play.Do("tap A");
        play.Do("expect shown Hidden is yes");
        // The messages must match word for word, as whoever reads a failed run has nothing else to
        // go by.
        const std::pair<const char*, const char*> misses[]{
            {"tap B", "B is covered by Lid"}, {"tap Far", "Far lies outside the screen"}, {"tap None", "there is no None"},
            {"expect text Sign is 4", "it is 等级 3"}, {"wait for None up to 1", "after 1 seconds still not"},
            {"jump", "unknown command jump"}};
        for (const auto& [command, reason] : misses)
            EXPECT_THAT([&] { play.Do(command); }, testing::ThrowsMessage<std::exception>(testing::StrEq(reason)));
    }
    std::filesystem::remove_all(folder);
}

// Adds nothing to FightTest but a suite name for this test.
class PlaytestWalk : public FightTest {};

TEST_F(PlaytestWalk, SteersTheHeroAroundAHouse) {
    Node& screen = Canvas::MakeScreen("Screen");
    Node::Create("Joystick", &screen).Add<Joystick>();
    Node::Create("ground").Add<NavGround>().size = {60, 0, 60};
    Node& house = Node::Create("house");
    house.SetPosition({0, 0, 5});
    // The obstacle is for finding the way, the collider below stops the body. Both have the same
    // size, x from -3 to 3 and z from 3.5 to 6.5, so the path found can also be walked.
    house.Add<NavObstacle>().size = {6, 3, 3};
    auto& walls = house.Add<BoxCollider>();
    walls.SetSize({6, 3, 3});
    Playtest play({});
    play.Pass(0.1);
    play.Do("walk to (0, 10) up to 12");
    EXPECT_LT(Distance(hero->Pos().XZ(), {0, 10}), 0.6f);
    EXPECT_EQ(hero->Pos().y, 0);
    // The middle of the house can't be reached, so the command has to give up with an error.
    EXPECT_THROW(play.Do("walk to (0, 5) up to 3"), InvalidOperation);       // into the house
}
