/*
 * Checks what a tutorial step lets the player touch and where its hand points. The first test
 * builds a small screen from text with a filter over two buttons, then presses, moves and releases
 * frame by frame: the filter passes a press on to its target and swallows the rest. The second
 * uses the game's own panels and follows the hand at one button while another panel, a forced step
 * and a second hint come and go.
 */
#include "engine/Frame.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"
#include "game/goals/EventPermeate.h"
#include "game/screens/ItemInfoPanel.h"
#include "game/screens/goals/TutorialPanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "tests/ui/ScreenTest.h"

// What a forced step lets through: the whole of a press on its one control, and nothing else.
TEST(EventPermeate, OneControlFeelsTheFinger) {
    static const auto screen = Template::Parse("UI | centre 0 1080, middle 0 2340 | Canvas isScreen\n"
                                               "  Wanted | centre 0 400, middle 0 100 | Button | Image\n"
                                               "  Other | centre 0 400, middle 300 100 | Button | Image\n"
                                               "  Lid | EventPermeate | Image touch\n", "filter");
    Node& root = Instantiate(*screen);
    Button &wanted = root.Get("Wanted").Need<Button>(), &other = root.Get("Other").Need<Button>();
    int clicks = 0, otherClicks = 0;
    wanted.onClick.Add([&] { clicks++; });
    other.onClick.Add([&] { otherClicks++; });
    EventPermeate& filter = root.Get("Lid").Need<EventPermeate>();
    Frame::Run(0.1f);
    const Vec2 on = Screen::FromWorld(wanted.GetNode()), off = Screen::FromWorld(other.GetNode());
    // meanwhile runs while the finger is down, after the frame of the press and before the move,
    // so a test can look at or change things in mid-press.
    const auto press = [](Vec2 from, Vec2 to, const std::function<void()>& meanwhile = {}) {
        Touches::Press(0, from);
        Frame::Run(0.1f);
        if (meanwhile) meanwhile();
        Touches::Move(0, to);
        Frame::Run(0.1f);
        Touches::Release(0, to);
        Frame::Run(0.1f);
    };

    press(on, on);
    EXPECT_EQ(clicks, 0);                                // nothing is asked for yet
    filter.SetTarget(&wanted.GetNode());
    press(on, on, [&] { EXPECT_EQ(wanted.GetState(), Selectable::State::Pressed); });
    EXPECT_EQ(clicks, 1);
    // A click needs both ends of the press on the target, so these three count nothing; after the
    // slide the button must also go back to Normal.
    press(off, off);
    press(off, on);
    press(on, off);                                      // slid away
    EXPECT_EQ(wanted.GetState(), Selectable::State::Normal);
    press(on, on, [&] { wanted.SetInteractable(false); });
    wanted.SetInteractable(true);
    // The target changes under the finger: the old button is let go without a click, and the new
    // one gets none from a press that did not start on it.
    press(on, on, [&] { filter.SetTarget(&other.GetNode()); });
    EXPECT_EQ(wanted.GetState(), Selectable::State::Normal);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(otherClicks, 0);
    Scenes::UnloadAll();
}

TEST_F(ScreenTest, AHandShowsOnlyWhereAFingerCouldPress) {
    UIRoot::Add<MainPanel>();
    TutorialPanel& lessons = UIRoot::Add<TutorialPanel>();
    Node& door = UIRoot::MainPanel->EquipBtn->GetNode();
    const std::string hand = "TutorialPanel/非强制手指";
    const auto isPointedAt = [&] {
        Wait(0.1);
        return IsShown(hand) && Distance(Screen::FromWorld(*Playtest::Find(hand)), Screen::FromWorld(door)) < 1;
    };
    lessons.SetHint(1, &door, 180);
    EXPECT_TRUE(isPointedAt());
    EXPECT_TRUE(UIRoot::Inst()->ChackIsMainPanel());     // the hero goes on
    // The panel lies over the button, so the hand hides and BringToFinger() reports that a finger
    // could not get there.
    UIRoot::Add<ItemInfoPanel>();
    EXPECT_FALSE(isPointedAt());
    EXPECT_FALSE(lessons.BringToFinger(door));
    UIRoot::Close<ItemInfoPanel>();
    Wait(0.5);
    EXPECT_TRUE(isPointedAt());

    lessons.ShowForced(UIRoot::MainPanel->ShopBtn->GetNode(), 0);
    EXPECT_FALSE(isPointedAt());                         // only one thing at a time
    const Node& forced = *Playtest::Find("TutorialPanel/ClickRoot/Hand");
    // A negative y means that the hand has been turned upside down.
    EXPECT_LT(forced.World().Direction(Vec3::Up()).y, 0) << "below the bar there is no room for a hand";
    EXPECT_TRUE(lessons.BringToFinger(door));            // what the tutorial itself covers it can let through
    lessons.HideForced();
    EXPECT_TRUE(isPointedAt());
    lessons.SetHint(2, &door, 0);                        // two steps may ask for the same
    EXPECT_TRUE(isPointedAt());
    EXPECT_FALSE(IsShown(hand + "#2"));
    // Both hints share one hand, which stays until the last of them is hidden.
    lessons.HideHint(1);
    EXPECT_TRUE(isPointedAt());
    lessons.HideHint(2);
    EXPECT_FALSE(isPointedAt());
}
