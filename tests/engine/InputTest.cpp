/*
 * Feeds made-up SDL events through the real queue and checks what arrives as touches, keys and
 * notices. Each helper fills in one kind of event and hands it to Send, which pushes it, polls the
 * device and runs a frame, so the effect can be checked right after. The window of 300 by 650 is
 * what the expected points are worked out from.
 */
#include "engine/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/object/Node.h"
#include "engine/render/Render.h"
#include "engine/ui/Touches.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace {
// Writes down the notices in the order they come, so one comparison checks both which came and in
// what sequence.
class Notices : public Component {
    COMPONENT(Notices, Component)
public:
    std::string heard;
    void OnPause(bool isPaused) override { heard += isPaused ? "pause " : "resume "; }
    void OnFocus(bool hasFocus) override { heard += hasFocus ? "focus " : "away "; }
};
COMPONENT_TYPE(Notices)

void Send(SDL_Event event) {
    // SDL copies the event into its queue, so a local one is enough. It reaches the device only by
    // polling, and the frame after that lets the game react.
    SDL_PushEvent(&event);
    Device::PollEvents();
    Frame::Run(0.01f);
}
void SendWindow(int what) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = uint8_t(what);
    Send(event);
}
void SendKey(uint32_t type, SDL_Scancode code) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.scancode = code;
    Send(event);
}
// Finger places are fractions of the window counted from the upper left, unlike the pixels of the
// mouse.
void SendFinger(uint32_t type, SDL_FingerID finger, float x, float y) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = finger;
    event.tfinger.x = x;
    event.tfinger.y = y;
    Send(event);
}
}

TEST(Input, MouseFingersAndKeysReachTheGame) {
    ASSERT_TRUE(Render::Open(300, 650, true));
    SDL_Event press{};
    press.type = SDL_MOUSEBUTTONDOWN;
    press.button.button = SDL_BUTTON_LEFT;
    press.button.x = 100;
    press.button.y = 50;
    Send(press);
    EXPECT_TRUE(Touches::IsDown(0));
    EXPECT_EQ(Touches::Point(0), (Vec2{100, 600}));      // counted from the lower left
    press.type = SDL_MOUSEBUTTONUP;
    Send(press);
    EXPECT_FALSE(Touches::IsDown(0));

    SendFinger(SDL_FINGERDOWN, 77, 0.5f, 0.5f);
    SendFinger(SDL_FINGERDOWN, 78, 0, 1);
    // Half of 300 and half of 650. The second finger at (0, 1) is in the lower left corner and so
    // becomes (0, 0).
    EXPECT_EQ(Touches::Point(0), (Vec2{150, 325}));
    EXPECT_EQ(Touches::Point(1), (Vec2{0, 0}));
    SendFinger(SDL_FINGERUP, 77, 0.5f, 0.5f);
    SendFinger(SDL_FINGERDOWN, 79, 1, 0);
    EXPECT_EQ(Touches::Point(0), (Vec2{300, 650}));      // the next finger takes the free place

    SendKey(SDL_KEYDOWN, SDL_SCANCODE_W);
    EXPECT_TRUE(Device::IsKeyDown(Key::W));
    // The release of a held key may go to another window, so losing the focus has to let go of it
    // here.
    SendWindow(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_FALSE(Device::IsKeyDown(Key::W));
}

TEST(Input, OnlyMinimisingPutsTheGameAway) {
    ASSERT_TRUE(Render::Open(300, 650, true));
    Notices& notices = Node::Create("notices").Add<Notices>();
    // Empties the queue of whatever opening the window left in it before the first event is sent.
    Device::PollEvents();
    SendWindow(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_EQ(notices.heard, "");
    SendWindow(SDL_WINDOWEVENT_MINIMIZED);
    EXPECT_TRUE(Device::IsAway());
    SendWindow(SDL_WINDOWEVENT_RESTORED);
    // Losing the focus alone is not passed on. Minimising tells both at once, away before pause,
    // and coming back gives focus before resume.
    EXPECT_EQ(notices.heard, "away pause focus resume ");
}
