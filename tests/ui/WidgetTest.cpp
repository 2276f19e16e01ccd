/*
 * Drives single widgets, each parsed from a short tree text, and checks what they show after a new
 * number, a finger, a moving target, a change of clock or some taps. Show puts such a tree under
 * the UI root and hands back its top node, from which the tests fetch components and children by
 * name. Screen scale and the debug flag are shared state that outlives a test, so the tests that
 * change them set them again as their last step.
 */
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Touches.h"
#include "game/screens/DebugBtn.h"
#include "game/ui/ImageNumList.h"
#include "game/ui/UIArrow.h"
#include "game/ui/UIRoot.h"
#include "game/ui/UITouchRotate.h"
#include "tests/ui/ScreenTest.h"

namespace {
Node& Show(const std::string& tree) { return Instantiate(*Template::Parse(tree, "widget"), UIRoot::Inst()->Root()); }
}

TEST_F(ScreenTest, ANumberIsDrawnInPicturesOfDigits) {
    Node& list = Show("Floor | size 200 60 | ImageNumList\n  Digit | Image");
    ImageNumList& number = list.Need<ImageNumList>();
    number.digitTemplate = list.Get("Digit");
    for (int digit = 0; digit < 10; digit++) {
        const auto picture = std::make_shared<Sprite>();
        picture->name = std::to_string(digit);
        number.digitSprites.push_back(picture);
    }
    // The row grows from one digit to three and shrinks again, so a picture left over from 120
    // would turn up in the string read for -5. A negative number is drawn as a single 0.
    for (const auto& [value, shown] : {std::pair{7, "7"}, {120, "120"}, {-5, "0"}, {36, "36"}}) {
        number.SetNumber(value);
        std::string digits;
        for (const Image* digit : list.GetAllInChildren<Image>(false)) digits += digit->picture->name;
        EXPECT_EQ(digits, shown);
    }
}

TEST_F(ScreenTest, OneFingerTurnsThePreview) {
    Node &preview = Show("Player | size 400 400 | Image touch | UITouchRotate"), &model = Node::Create("Model");
    preview.Need<UITouchRotate>().SetTarget(&model);
    TouchListener& touches = preview.Need<TouchListener>();
    // With the scale doubled, 50 units cover twice as many pixels. The angles below come out only
    // if the turn is reckoned in units.
    Screen::SetUnitScale(2 * Screen::UnitScale());
    const float unit = Screen::UnitScale();
    const auto drag = [&](int finger, float units) { touches.onDrag({.pointer = finger, .moved = {units * unit, 0}}); };
    drag(3, 50);
    drag(4, 500);
    // 50 units at 0.35 degrees each make 17.5. The second finger's 500 would have added another
    // 175, so it must count for nothing while the first is down.
    EXPECT_NEAR(model.LocalRotation().Degrees().y, 180 - 17.5f, 0.01f);
    touches.onUp({.pointer = 3});
    drag(4, -50);
    EXPECT_NEAR(model.LocalRotation().Degrees().y, 180, 0.01f);
    Screen::SetUnitScale(1);
}

TEST_F(ScreenTest, ASignAtTheEdgePointsBeyondIt) {
    Node::Create("Camera").Add<Camera>();
    Node &sign = Show("Sign | centre 0 180, middle 0 180 | UIArrow\n  Root\n    Pointer\n    Icon | Image"), &target = Node::Create("Gift");
    sign.Need<UIArrow>().SetTarget(&target);
    // The last two targets lie behind the camera, where a plain projection would swap the sides:
    // -50 must still lead to the left edge. Degrees run from right (0) over up (90) and left (180)
    // to down (270).
    struct { Vec3 target; bool isShown; float across, up, degrees; } cases[]{                // of the way to the edge
        {{0, 0, 10}, false, 0, 0, 0}, {{50, 0, 10}, true, 1, 0, 0}, {{0, -50, 10}, true, 0, -1, 270}, {{0, 50, 10}, true, 0, 1, 90},
        {{-50, 0, -10}, true, -1, 0, 180}, {{0.1f, 0, -10}, true, 1, 0, 0}};
    // Positions count from the middle and the sign is 180 wide, so on a root 1080 wide its centre
    // may move (1080 - 180) / 2 = 450 to either side.
    const Vec2 room = (UIRoot::Inst()->Root()->GetRect()->Size() - Vec2{180, 180}) / 2;
    for (const auto& each : cases) {
        target.SetPosition(each.target);
        Wait(0.02);
        EXPECT_EQ(IsShown("Sign/Root"), each.isShown) << each.target.x << " " << each.target.y;
        if (!each.isShown) continue;
        const Vec2 place = sign.GetRect()->AnchoredPosition();
        EXPECT_NEAR(place.x, each.across * room.x, 1);
        EXPECT_NEAR(place.y, each.up * room.y, 1);
        EXPECT_NEAR(sign.Get("Root/Pointer").LocalRotation().Degrees().z, each.degrees, 0.1f);
    }
}

TEST_F(ScreenTest, ALockCountsDownToMidnight) {
    player.Do("clock 2026-01-05 22:54:59");
    Show("Lock | size 200 60 | LockTimeUI\n  TimeValue | Label");
    EXPECT_EQ(Text("Lock/TimeValue"), "01:05:01");
    player.Do("clock 2026-01-05 23:59:30");
    Wait(0.2);
    EXPECT_EQ(Text("Lock/TimeValue"), "00:30");
}

TEST_F(ScreenTest, OnlyTestersGetPresentsForTapping) {
    Node& corner = Show(
        "Corner | centre 0 200, middle 0 200 | Image | Button | DebugBtn Key=Gift IsReward RewardType=Diamond RewardNum=50");
    const auto diamondsAfterTaps = [&] {
        for (int i = 0; i < 5; i++) corner.Need<Button>().onClick();
        return Money(CurrencyType::Diamond);
    };
    // A present given already here would use up the key, and the first try with the flag set would
    // then bring no 50 more.
    const float before = diamondsAfterTaps();
    DataContral::IsDebug = true;
    EXPECT_EQ(diamondsAfterTaps(), before + 50);
    EXPECT_EQ(diamondsAfterTaps(), before + 50) << "one for each key";
    DataContral::IsDebug = false;
}
