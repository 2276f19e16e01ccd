/*
 * Checks layout, text, touches and controls by building small panels from template text and using
 * them as a player would. Panel sets up a screen of 1080 by 2340 and lays its content out; Place
 * reads back where a part ended up, while Tap and Drag send a finger through Touches and run the
 * frames it needs. Ear objects are bound to the controls' callbacks and note what they hear, in
 * order. Places are counted from the upper left corner, as in the templates, but touches from the
 * lower left, so a part near the top has a touch height near 2340.
 */
#include "engine/Frame.h"
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Font.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Touches.h"

#include <gtest/gtest.h>

namespace {
using Lines = std::vector<std::string>;

// At this size one unit is one pixel, which lets the tests use the templates' numbers as touch
// positions.
Node& ScreenOfReferenceSize() {
    Render::SetScreenSize(1080, 2340);
    return Canvas::MakeScreen("Screen");
}

// A screen with one panel on it.
struct Panel {
    // Has to be declared before panel: members are made in this order, and panel is put into
    // screen.
    Node& screen = ScreenOfReferenceSize();
    Node& panel;
    explicit Panel(const std::string& text) : panel(Instantiate(*Template::Parse(text, "Panel"), &screen)) { Layout::UpdateAll(); }
    // The panel goes with its screen, so nothing is left to catch the next test's touches.
    ~Panel() { DestroyNow(screen); }

    // Left, top, width and height on the screen, as the templates count.
    std::string Place(const std::string& path) const {
        const Node& node = panel.Get(path);
        const Rect2 area = node.GetRect()->Area();
        // The upper left corner, in units from the screen's middle with y upwards. For a part 100
        // wide, 20 from the right edge and 30 from the top, it is (420, 1140), which becomes 420 +
        // 540 = 960 and 1170 - 1140 = 30.
        const Vec3 corner = screen.ToLocal(node.World().Point({area.x, area.y + area.h, 0}));
        const Vec3 scale = node.Scale();
        const Vec2 half = screen.GetRect()->Size() * 0.5f;
        char text[100];
        // Rounded, as the places are compared as text. The size includes the scale: 100 by 80 at
        // scale 0.5 reads as 50 by 40.
        std::snprintf(text, sizeof text, "%g %g %g %g", std::round(corner.x + half.x), std::round(half.y - corner.y),
            std::round(area.w * scale.x), std::round(area.h * scale.y));
        return text;
    }
    // In pixels of the window, ready to be given to Touches.
    Vec2 Middle(const std::string& path) const { return Screen::FromWorld(panel.Get(path)); }
    // Press and release fall into different frames, as with a real finger.
    void Tap(Vec2 at) {
        Touches::Press(0, at);
        Frame::Run(0.02f);
        Touches::Release(0, at);
        Frame::Run(0.02f);
    }
    // Moves in ten steps with a frame after each, 0.2 seconds in all, so that the controls see a
    // path and a speed and not one jump.
    void Drag(Vec2 from, Vec2 to) {
        Touches::Press(0, from);
        for (int i = 1; i <= 10; i++) {
            Touches::Move(0, Lerp(from, to, float(i) / 10));
            Frame::Run(0.02f);
        }
        Touches::Release(0, to);
        Frame::Run(0.02f);
    }
};

// Notes the callbacks it is bound to. Close also switches victim off, if there is one, which lets
// a test take a panel away in the middle of its own click.
struct Ear : Object {
    Lines heard;
    Node* victim = nullptr;
    void Click() { heard.push_back("click"); }
    void Close() {
        heard.push_back("close");
        if (victim) victim->SetActive(false);
    }
    void Changed(bool on) { heard.push_back(on ? "on" : "off"); }
    void Told(const TouchEvent&) { heard.push_back("told"); }
};
}

TEST(Layout, PlacesWhatIsHeldByEdgesAndWhatStandsInGroups) {
    // In Row, B gets what the others leave: 600 less the padding of 40, A's 100, C's 100 at half
    // scale and two gaps of 10, which is 390. Hidden is off and takes no room. Free holds on to
    // the edges itself and stands outside the row.
    const Panel p("Panel\n"
                  "  Corner | right 20 100, top 30 50\n"
                  "  Middle | centre 10 200, middle 40 60\n"
                  "  Inner | fill 10 30, fill 100 200\n"
                  "  Row | left 0 600, top 0 100 | Row gap=10 pad=[20, 5]\n"
                  "    A | size 100 40\n"
                  "    Hidden | off | size 300 40\n"
                  "    B | size fill 60\n"
                  "    C | size 100 80, scale 0.5\n"
                  "    Free | right 0 30, bottom 0 30\n"
                  "  Grid | left 0 400, top 200 fit | Grid columns=2 gap=[10, 20] align=left\n"
                  "    A | size 100 40\n"
                  "    B | size 100 80\n"
                  "    C | size 100 40\n"
                  "  Column | centre 0 fit, bottom 0 fit | Column gap=4 pad=6 align=right\n"
                  "    A | size 50 10\n"
                  "    B | size 80 fit | Row\n"
                  "      C | size 20 30\n");
    // Grid's first row is as high as its highest part, 80, so A is centred 20 lower and C starts
    // at 200 + 80 + 20 = 300. Column fits its content: 80 + 2 * 6 = 92 wide and 10 + 4 + 30 + 2 *
    // 6 = 56 high, so its top is at 2340 - 56 = 2284.
    const std::map<std::string, std::string> places{
        {"Corner", "960 30 100 50"}, {"Middle", "450 1100 200 60"}, {"Inner", "10 100 1040 2040"},
        {"Row/A", "20 30 100 40"}, {"Row/B", "130 20 390 60"}, {"Row/C", "530 30 50 40"}, {"Row/Free", "570 70 30 30"},
        {"Grid", "0 200 400 140"}, {"Grid/A", "0 220 100 40"}, {"Grid/B", "110 200 100 80"}, {"Grid/C", "0 300 100 40"},
        {"Column", "494 2284 92 56"}, {"Column/A", "530 2290 50 10"}, {"Column/B/C", "530 2304 20 30"}};
    for (const auto& [path, place] : places) EXPECT_EQ(p.Place(path), place) << path;

    // Hidden now stands first and takes 300 and a gap: B shrinks from 390 to 80 and starts at 20 +
    // 310 + 110 = 440.
    p.panel.Get("Row/Hidden").SetActive(true);
    p.panel.Get("Row/Hidden").SetSiblingIndex(0);
    // C is 20 higher, so Column grows from 56 to 76. Its width stays, as B's 80 still decides it.
    p.panel.Get("Column/B/C").GetRect()->SetSize({40, 50});
    Layout::UpdateAll();
    EXPECT_EQ(p.Place("Row/B"), "440 20 80 60");
    EXPECT_EQ(p.Place("Column"), "494 2264 92 76");                          // it grows away from the edge that holds it
    p.panel.Get("Row/C").SetLocalScale({0.2f, 0.2f, 1});                     // pressed: nobody else moves
    // The row is laid out anew without Hidden, yet still counts C with the scale it had before it
    // was pressed: B is back at 390.
    Destroy(p.panel.Get("Row/Hidden"));
    Frame::Run(0.01f);
    EXPECT_EQ(p.Place("Row/B"), "130 20 390 60");
    p.panel.Get("Row/C").SetLocalScale({0, 0, 1});                           // folded away
    Layout::RebuildNow(p.panel.Get("Row"));
    // A scale of 0 does count: C's 50 go to B, 390 + 50 = 440, while the gap beside C remains.
    EXPECT_EQ(p.Place("Row/B"), "130 20 440 60");
}

TEST(Layout, FollowsTextsAndTheWindow) {
    const Panel p("Panel\n"
                  "  Bag | left 0 fit, top 0 fit | Row gap=10\n"
                  "    Text | size fit fit | Label text=\"烬\" size=40 pad=[5, 0, 5, 0]\n"
                  "    Icon | size 30 30\n"
                  "  Long | left 0 210, top 100 fit | Label text=\"一二三四五，六七\" size=40 wrap\n");
    EXPECT_EQ(p.Place("Bag"), "0 0 90 52");
    EXPECT_EQ(p.Place("Long"), "0 100 210 104");
    Label& label = p.panel.Get("Bag/Text").Need<Label>();
    // The tags take no room. The second letter is 20 wide, so the text needs 40 + 20 + 10 = 70,
    // and the larger letter still sets the line's height.
    label.SetText("<color=#FF0000>烬<size=20>行</size></color>");
    Layout::RebuildNow(p.panel.Get("Bag"));
    EXPECT_EQ(p.Place("Bag"), "0 0 110 52");
    EXPECT_EQ(label.PreferredSize(), (Vec2{70, 52}));

    Render::SetScreenSize(2000, 2340);                   // wider: more room, the same sizes
    Layout::UpdateAll();
    EXPECT_EQ(p.screen.GetRect()->Size(), (Vec2{2000, 2340}));
    Render::SetScreenSize(540, 1170);
    Layout::UpdateAll();
    EXPECT_EQ(Screen::UnitScale(), 0.5f);
    Vec2 local;
    // The window's upper right corner: 270 and 585 pixels from the middle, at half a pixel for a
    // unit, are 540 and 1170 units.
    EXPECT_TRUE(Screen::ToLocal(p.panel, {540, 1170}, local));
    EXPECT_EQ(local, (Vec2{540, 1170}));
    Render::SetScreenSize(1080, 2340);
}

// A phone's screen has the stage above the sheet. The parts count on the whole screen, whatever they lie in.
TEST(Layout, AWideWindowHasTheSheetBesideTheStage) {
    // At 2000 by 1000 pixels the screen counts 3600 by 1800 units. The sheet takes the right 1080
    // of them and the stage the 2520 to the left, so Coins, 16 from the right edge of the stage,
    // start at 2520 - 16 - 200 = 2304.
    const Panel p("Panel\n"
                  "  Page | sheet 900\n"
                  "    Hero | fill, top 0 1060, wide fill 0 216, stage\n"
                  "      Seat | centre 0 100, middle 20 50\n"
                  "    Coins | right 16 200, top 64 88, stage\n"
                  "    List | fill 20, fill 1036 160 | Column wide=2 gap=10 align=top\n"
                  "      A | size 100 40\n"
                  "      B | size 100 40\n"
                  "      C | size 100 40\n"
                  "  Lamps | centre 0 1000, top 262 240, stage\n"
                  "    Count | right 70 380, top 918 84, sheet 820\n"
                  "  Book | centre 0 1000, middle -10 2000, wide centre 0 2000, wide middle -10 1600\n");
    // The number after sheet is taken off the height in the wide window: List's top of 1036
    // becomes 136, Count's 918 becomes 98. List then has two columns, filled one after the other,
    // so C stands beside A. Book belongs to neither side and is centred on the whole screen.
    const struct { const char *path, *phone, *wide; } places[]{
        {"Page/Hero", "0 0 1080 1060", "0 0 2520 1584"}, {"Page/Hero/Seat", "490 485 100 50", "1210 747 100 50"},
        {"Page/Coins", "864 64 200 88", "2304 64 200 88"}, {"Page/List", "20 1036 1040 1144", "2540 136 1040 1504"},
        {"Page/List/B", "490 1086 100 40", "2955 186 100 40"}, {"Page/List/C", "490 1136 100 40", "3065 136 100 40"},
        {"Lamps", "40 262 1000 240", "760 262 1000 240"}, {"Lamps/Count", "630 918 380 84", "3150 98 380 84"},
        {"Book", "40 180 1000 2000", "800 110 2000 1600"}};
    for (const auto& [path, phone, wide] : places) EXPECT_EQ(p.Place(path), phone) << path;
    Render::SetScreenSize(2000, 1000);                   // while it is open
    Layout::UpdateAll();
    for (const auto& [path, phone, wide] : places) EXPECT_EQ(p.Place(path), wide) << path;
    EXPECT_FLOAT_EQ(p.panel.Get("Page/Hero/Seat").GetRect()->Growth(), 1);
    // Growth is the height now against the one on the phone. Seat keeps its size and has 1.
    EXPECT_FLOAT_EQ(p.panel.Get("Page/Hero").GetRect()->Growth(), 1584 / 1060.f);
    // Back on the phone, nothing of the wide layout may remain.
    Render::SetScreenSize(1080, 2340);
    Layout::UpdateAll();
    for (const auto& [path, phone, wide] : places) EXPECT_EQ(p.Place(path), phone) << path;
}

// The template's first line gives no place. The screen must still get the window's size, which
// leaves Paper 1080 - 80 by 2340 - 80.
TEST(Layout, AScreenWithoutAPlaceIsAsLargeAsTheWindow) {
    Render::SetScreenSize(1080, 2340);
    Node& screen = Instantiate(*Template::Parse("Screen | Canvas isScreen\n  Paper | fill 40\n", "Screen"));
    EXPECT_EQ(screen.Get("Paper").GetRect()->Size(), (Vec2{1000, 2260}));
    DestroyNow(screen);
}

TEST(Text, TagsAndLineBreaks) {
    const FontAsset& font = *FontAsset::Find("bold");
    // Width 0 means no wrapping. At size 30 a Chinese letter is 30 wide: three fit into 90, but a
    // comma mustn't begin a line, so it takes the letter before it along. An opening bracket
    // mustn't end one. Unknown tags stay as text, the space at a break is dropped, and a broken
    // byte becomes U+FFFD.
    const struct { std::string text; float width; Lines lines; } cases[]{
        {"<color=#516e26> >", 0, {" >"}}, {"a<b>c", 0, {"a<b>c"}}, {"<size=60>大", 0, {"大"}},
        {"", 0, {""}}, {"一\n\n二", 0, {"一", "", "二"}}, {"一二三，四", 90, {"一二", "三，四"}},
        {"abc def", 60, {"abc", "def"}}, {"一（二", 60, {"一", "（二"}}, {"\xff一", 0, {"\uFFFD一"}}};
    for (const auto& each : cases) {
        const TextArrangement made = ArrangeText(each.text, font, 30, each.width);
        Lines lines;
        for (const auto& line : made.lines) {
            lines.emplace_back();
            // A line holds no text of its own, only the range of its letters; end is one past the
            // last.
            for (size_t i = line.first; i < line.end; i++) lines.back() += ToUtf8(made.letters[i].code);
        }
        EXPECT_EQ(lines, each.lines) << each.text;
    }
    // The line's height follows the size in the tag, 60 * 1.3, and not the 30 given to the call.
    EXPECT_FLOAT_EQ(ArrangeText("<size=60>大", font, 30, 0).height, 78);
}

TEST(Touches, ClickWhatIsPressedAndReleasedAndInteractableThen) {
    // Buy lies on Card, so a tap on it could reach both. Cover is a plain picture on top of Buy
    // and lets touches through. Wall would lie over everything, but its group doesn't block
    // touches.
    Panel p("Panel\n"
            "  Card | left 0 400, top 0 400 | Image | Button\n"
            "    Buy | left 0 200, top 0 200 | Image | Button\n"
            "      Cover | Image\n"
            "  Veil | left 600 200, top 0 200 | Image touch\n"
            "  Under | left 600 200, top 300 200 | Image | Button\n"
            "  Ghost | CanvasGroup blocksTouches=false\n"
            "    Wall | Image touch\n");
    Ear card, buy;
    Button& cardButton = p.panel.Get("Card").Need<Button>();
    Button& buyButton = p.panel.Get("Card/Buy").Need<Button>();
    // Buy's first listener switches the panel off while the click is still being told; the second
    // one must hear it all the same.
    buy.victim = &p.panel;
    cardButton.onClick.Add(Bind<&Ear::Click>(&card));
    buyButton.onClick.Add(Bind<&Ear::Close>(&buy));
    buyButton.onClick.Add(Bind<&Ear::Click>(&buy));
    p.Tap(p.Middle("Card/Buy"));                                             // everybody hears, though the first one closes the panel
    EXPECT_EQ(buy.heard, (Lines{"close", "click"}));
    EXPECT_TRUE(card.heard.empty());
    p.panel.SetActive(true);

    buy.heard.clear();
    // A button that can't be used still takes the touch: Card beneath it hears nothing and nothing
    // gets selected.
    buyButton.SetInteractable(false);                                        // swallows the tap
    p.Tap(p.Middle("Card/Buy"));
    EXPECT_EQ(Touches::Selected(), nullptr);
    // On Card, but beside Buy, which ends at 200 from the left.
    p.Tap({300, 2000});
    EXPECT_EQ(card.heard, Lines{"click"});
    EXPECT_EQ(Touches::Selected(), &p.panel.Get("Card"));
    // Veil takes this one. It is no button, so the selection is cleared.
    p.Tap({700, 2200});
    EXPECT_EQ(Touches::Selected(), nullptr);

    Touches::Press(0, {300, 2000});
    Frame::Run(0.02f);
    // What counts is whether the button can be used when the finger is lifted, not when it came
    // down.
    cardButton.SetInteractable(false);                                       // can't be paid any more
    Touches::Release(0, {300, 2000});
    Frame::Run(0.02f);
    cardButton.SetInteractable(true);
    // Pressed on Card but released elsewhere, which is no click either.
    Touches::Press(0, {300, 2000});
    Touches::Release(0, {700, 300});
    Frame::Run(0.02f);
    EXPECT_EQ(card.heard, Lines{"click"});
    EXPECT_TRUE(buy.heard.empty());

    const auto hits = Touches::AllAt(p.Middle("Card/Buy"));
    // From the front to the back. Cover isn't among them, as it takes no touches.
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0]->name + hits[1]->name, "BuyCard");
    // Reaches the node directly, without a finger or a position.
    Touches::Deliver(p.panel.Get("Card"), Touches::Kind::Click, {});
    EXPECT_EQ(card.heard.size(), 2u);
}

TEST(Touches, ASecondTapDoesntHitWhatTheFirstOneHasBroughtThere) {
    // Result has the same place as Merge and comes later, so once shown it lies on top.
    Panel p("Panel\n"
            "  Merge | left 0 400, top 0 400 | Image | Button\n"
            "  Result | left 0 400, top 0 400 | off | Image | Button\n");
    Ear merge, result;
    p.panel.Get("Merge").Need<Button>().onClick.Add(Bind<&Ear::Click>(&merge));
    p.panel.Get("Result").Need<Button>().onClick.Add(Bind<&Ear::Click>(&result));
    for (int i = 0; i < 3; i++) p.Tap(p.Middle("Merge"));
    EXPECT_EQ(merge.heard.size(), 3u);                   // quick taps on one button all count
    p.panel.Get("Result").SetActive(true);
    // Comes right after the taps on Merge and at the same spot, so it is taken as one of them and
    // Result stays silent.
    p.Tap(p.Middle("Merge"));
    EXPECT_TRUE(result.heard.empty());
    // Still on Result, but 100 units from the last tap: far enough to be a new aim.
    p.Tap(p.Middle("Merge") + Vec2{100, 0});             // meant for this one
    EXPECT_EQ(result.heard.size(), 1u);
}

TEST(Touches, ADeliberateButtonAnswersNobodyWhoGoesOnTappingSomethingElse) {
    // Free has the same place as Price, as with an offer that appears under a finger that goes on
    // tapping.
    Panel p("Panel\n"
            "  Price | left 0 400, top 0 400 | Image | Button\n"
            "  Free | left 0 400, top 0 400 | off | Image | Button deliberate\n");
    Ear free;
    p.panel.Get("Free").Need<Button>().onClick.Add(Bind<&Ear::Click>(&free));
    // Waits 0.7 seconds after each tap, so these are calm taps and not a quick double one.
    const auto tap = [&](Vec2 beside = {}) {
        p.Tap(p.Middle("Free") + beside);
        Frame::Run(0.7f);
    };
    // Lands on Price, as Free is still off. The tapping of something else begins here.
    tap();
    p.panel.Get("Free").SetActive(true);
    for (int i = 0; i < 5; i++) tap();
    EXPECT_TRUE(free.heard.empty());
    DestroyNow(p.panel.Get("Price"));                    // its screen was closed
    // The first of the three is still held to be meant for Price; the next two count.
    for (int i = 0; i < 3; i++) tap();
    EXPECT_EQ(free.heard.size(), 2u);
    Frame::Run(2);
    // Free reaches 200 units to each side of its middle: 230 is beside it, 180 is on it. A miss
    // mustn't make the button deaf to the next try.
    tap({230, 0});                                       // missed it, and tries again
    tap({180, 0});
    EXPECT_EQ(free.heard.size(), 3u);
}

TEST(Touches, CanvasesMasksAndGroupsDecideWhoIsHit) {
    Panel p("Panel\n"
            "  Raised | left 0 100, top 0 100 | Canvas order=1 | Image | Button\n"
            "  Later | left 0 100, top 0 100 | Image | Button\n"
            "  View | left 200 100, top 0 100 | Mask\n"
            "    Long | left 0 100, top 0 500 | Image | Button\n"
            "  Off | CanvasGroup interactable=false\n"
            "    Dead | left 400 100, top 0 100 | Image | Button\n");
    // Later comes after Raised in the tree, but the canvas with the higher order goes first.
    EXPECT_EQ(Touches::AllAt({50, 2300}).front()->name, "Raised");
    EXPECT_EQ(Touches::AllAt({250, 2300}).size(), 1u);
    // 240 units below the top: Long reaches that far, but its mask ends at 100.
    EXPECT_TRUE(Touches::AllAt({250, 2100}).empty());
    // Buttons take over the state of the groups above them during a frame, so one has to pass
    // after each change.
    Frame::Run(0.01f);
    const Button& dead = p.panel.Get("Off/Dead").Need<Button>();
    EXPECT_EQ(dead.GetState(), Selectable::State::Disabled);
    p.panel.Get("Off").Need<CanvasGroup>().interactable = true;
    Frame::Run(0.01f);
    EXPECT_EQ(dead.GetState(), Selectable::State::Normal);
}

TEST(Touches, ReachTheWorldThroughTheMainCameraAlsoUnderTheJoystick) {
    Panel p("Panel\n"
            "  Stick | Joystick\n");
    Camera& camera = Node::Create("Camera").Add<Camera>();
    camera.GetNode().SetPose({0, 18.8f, -17.2f}, Quat::FromDegrees({45, 0, 0}));
    // A canvas that stands in the world and not on the screen, so it is hit through the camera.
    Node& sign = Instantiate(*Template::Parse("Sign | Canvas\n"
                                              "  Get | centre 0 200, middle 100 100 | Image | Button\n", "Sign"), {1, 0, 2}, {});
    Ear ear;
    sign.Get("Get").Need<Button>().onClick.Add(Bind<&Ear::Click>(&ear));
    Layout::UpdateAll();
    const Vec2 at = Screen::FromWorld(sign.Get("Get"));
    EXPECT_NEAR(at.y - Screen::FromWorld(sign, sign.Position()).y, 100, 12);  // a unit is a unit, at the hero's distance
    // The joystick lies over the whole panel, yet a tap goes on to the button behind it.
    p.Tap(at);
    EXPECT_EQ(ear.heard, Lines{"click"});
    // A finger that moves 60 units steers and doesn't click, though it came down on the button.
    p.Drag(at, at + Vec2{0, 60});                                            // that was the joystick
    EXPECT_EQ(ear.heard, Lines{"click"});
    sign.SetPosition({500, 0, 0});                       // one canvas may hold signs from all over the map
    sign.Get("Get").SetPosition({0, 0, 2});
    // The sign's own place is out of sight, but its button was brought back into view. The button
    // and the joystick are both found.
    EXPECT_EQ(Touches::AllAt(Screen::FromWorld(sign.Get("Get"))).size(), 2u);
    // Neither the sign nor the camera lies in Panel's screen, so they have to be removed here.
    DestroyNow(sign);
    DestroyNow(camera.GetNode());
}

TEST(Controls, ListsScrollUnderButtons) {
    // The view shows 1000 of 1500 units, so there are 500 to scroll. Position 1 is the beginning
    // and 0 the end.
    Panel p("Panel\n"
            "  List | left 0 400, top 0 1000 | Scroll content=@List/View/Content\n"
            "    View | Mask\n"
            "      Content | fill, top 0 fit | Column\n"
            "        Item | size 400 1500 | Image | Button\n");
    Ear ear;
    Scroll& scroll = p.panel.Get("List").Need<Scroll>();
    p.panel.Get("List/View/Content/Item").Need<Button>().onClick.Add(Bind<&Ear::Click>(&ear));
    EXPECT_FLOAT_EQ(scroll.NormalisedPosition().y, 1);
    p.Drag({200, 1500}, {200, 1700});
    // The finger went down on Item's button, but became a scroll and must not click.
    EXPECT_TRUE(ear.heard.empty());
    const float after = scroll.NormalisedPosition().y;
    EXPECT_NEAR(after, 1 - 200 / 500.f, 0.05f);
    Frame::Run(0.02f);
    EXPECT_LT(scroll.NormalisedPosition().y, after);                         // runs on
    scroll.SetNormalisedPosition({0, 0.5f});
    Touches::Wheel(1);                                                       // the mouse was last over it
    // One step of the wheel is 120 units.
    EXPECT_NEAR(scroll.NormalisedPosition().y, 0.5f + 120 / 500.f, 1e-4f);
    scroll.SetNormalisedPosition({0, 0});
    EXPECT_NEAR(scroll.NormalisedPosition().y, 0, 1e-5f);
    // Already at its end and pulled 400 further. In the two seconds that follow it has to come
    // back by itself.
    p.Drag({200, 1500}, {200, 1900});                                        // pulled too far
    for (int i = 0; i < 100; i++) Frame::Run(0.02f);
    EXPECT_NEAR(scroll.NormalisedPosition().y, 0, 1e-4f);
    // A finger that stays where it is still clicks, also after scrolling.
    p.Tap({200, 1500});
    EXPECT_EQ(ear.heard, Lines{"click"});
    p.panel.Get("List").GetRect()->SetSize({400, 600});                      // the window got lower: its end still shows
    Frame::Run(0.02f);
    EXPECT_NEAR(scroll.NormalisedPosition().y, 0, 1e-4f);
    // 300 units of content in a view of 600: nothing can be scrolled, which counts as being at the
    // beginning.
    p.panel.Get("List/View/Content/Item").GetRect()->SetSize({400, 300});
    Layout::RebuildNow(scroll.GetNode());
    EXPECT_EQ(scroll.NormalisedPosition().y, 1);                             // everything fits
    Frame::Run(0.02f);
    p.panel.Get("List").GetRect()->SetSize({400, 200});
    Frame::Run(0.02f);
    EXPECT_EQ(scroll.NormalisedPosition().y, 1);                             // still its beginning
}

TEST(Controls, TogglesSlidersInputsAndTheJoystick) {
    Panel p("Panel\n"
            "  Tabs | ToggleGroup\n"
            "    A | left 0 100, top 0 100 | Image | Toggle isOn group=@Tabs\n"
            "    B | left 100 100, top 0 100 | Image | Toggle group=@Tabs\n"
            "  Slider | left 0 200, top 200 40 | Image | Slider value=0.5 fill=@Slider/Fill knob=@Slider/Knob\n"
            "    Fill | Image\n"
            "    Knob | left 0 20, middle 0 20 | Image\n"
            "  Input | left 0 200, top 300 40 | Image | Input text=@Input/Text placeholder=@Input/Hint\n"
            "    Text | Label\n"
            "    Hint | \"?\"\n"
            "  Stick | fill, bottom 0 1000 | Joystick reach=100\n");
    Ear ear;
    Toggle &a = p.panel.Get("Tabs/A").Need<Toggle>(), &b = p.panel.Get("Tabs/B").Need<Toggle>();
    a.onChange.Add(Bind<&Ear::Changed>(&ear));
    b.onChange.Add(Bind<&Ear::Changed>(&ear));
    // The second tap on the toggle that is already on changes nothing, so only the first one is
    // heard.
    p.Tap(p.Middle("Tabs/B"));
    p.Tap(p.Middle("Tabs/B"));
    EXPECT_EQ(ear.heard, (Lines{"off", "on"}));                              // the other one first, and the active one stays on
    a.onLook.Add(Bind<&Ear::Changed>(&ear));
    b.onLook.Add(Bind<&Ear::Changed>(&ear));
    // Tells onLook but not onChange: a change made by code must show, yet not act like a tap.
    a.SetOnWithoutNotice(true);
    EXPECT_FALSE(b.IsOn());
    EXPECT_EQ(ear.heard, (Lines{"off", "on", "on", "off"}));                 // only those that show it

    EXPECT_EQ(p.Place("Slider/Knob"), "90 210 20 20");
    // 150 of 200 units is 0.75. The knob is 20 wide and centred on that, so its left edge is at
    // 140.
    p.Drag({100, 2120}, {150, 2120});
    EXPECT_FLOAT_EQ(p.panel.Get("Slider").Need<Slider>().GetValue(), 0.75f);
    EXPECT_EQ(p.Place("Slider/Knob"), "140 210 20 20");

    p.Tap(p.Middle("Input"));
    EXPECT_TRUE(Touches::WantsText());
    // The backspace takes the second letter away again. As there is text now, the hint hides.
    Touches::Type("烬行\b火");
    EXPECT_EQ(p.panel.Get("Input/Text").Need<Label>().Text(), "烬火");
    EXPECT_FALSE(p.panel.Get("Input/Hint").IsActive());

    Joystick& stick = p.panel.Get("Stick").Need<Joystick>();
    Touches::Press(1, {500, 500});
    // 50 units of a reach of 100: half strength, measured from where the finger came down.
    Touches::Move(1, {500, 550});
    Frame::Run(0.01f);
    EXPECT_EQ(stick.Direction(), (Vec2{0, 0.5f}));
    stick.Reset();                                                           // a popup opened: the finger counts no more
    Touches::Move(1, {500, 900});
    Frame::Run(0.01f);
    EXPECT_EQ(stick.Direction(), Vec2{});
    // The finger is still down, now 400 units from its start. It counts again without a new press,
    // and the strength stops at 1.
    Touches::TakeUp(stick);                                                  // until the popup is gone
    EXPECT_EQ(stick.Direction(), (Vec2{0, 1}));
    Touches::Release(1, {500, 900});

    Touches::Press(1, {500, 500});
    Touches::Move(1, {500, 550});
    // The stick belongs to the finger that took it; another one coming and going mustn't turn or
    // release it.
    Touches::Press(2, {700, 500});                       // another finger taps meanwhile
    Touches::Release(2, {700, 500});
    Frame::Run(0.01f);
    EXPECT_EQ(stick.Direction(), (Vec2{0, 0.5f}));
    Touches::Release(1, {500, 550});
}
