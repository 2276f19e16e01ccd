// What the player does with the window: fingers, mouse, keys, and putting the game away.
#include "engine/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/render/Render.h"
#include "engine/ui/Touches.h"

#include <SDL.h>

#include <array>
#include <optional>

// Shared by real key events and SetKey; the whole array is cleared when the game goes away or
// loses focus, so nothing stays pressed.
static std::array<bool, size_t(Key::Count)> keys{};
static std::vector<SDL_FingerID> fingers;                // at their pointer's number; free places hold NoFinger
static constexpr SDL_FingerID NoFinger = -1;
static bool isAway = false;

bool Device::IsKeyDown(Key key) { return keys[size_t(key)]; }
void Device::SetKey(Key key, bool isDown) { keys[size_t(key)] = isDown; }
bool Device::IsAway() { return isAway; }

static std::optional<Key> KeyOf(SDL_Scancode code) {     // by place, so that W A S D lie together on every keyboard
    switch (code) {
    case SDL_SCANCODE_W: return Key::W;
    case SDL_SCANCODE_A: return Key::A;
    case SDL_SCANCODE_S: return Key::S;
    case SDL_SCANCODE_D: return Key::D;
    default: return {};
    }
}

static void Type(const SDL_KeyboardEvent& event) {
    // SDL sends none of these as text input, so they are turned into characters here: backspace
    // and return as one each, Ctrl+V as the whole clipboard.
    if (event.keysym.sym == SDLK_BACKSPACE) Touches::Type("\b");
    if (event.keysym.sym == SDLK_RETURN) Touches::Type("\n");
    if (event.keysym.sym == SDLK_v && (event.keysym.mod & KMOD_CTRL)) Touches::Type(Device::Clipboard());
}

// Window points count from the upper left, ours from the lower left, in pixels.
static Vec2 MousePoint(int x, int y) {
    // 1 and not 0, so that the division below holds even if SDL leaves them unset.
    int width = 1, height = 1;
    SDL_GetWindowSize(Device::Window(), &width, &height);
    const Vec2 pixels = Device::WindowPixels();
    // Scales points to pixels and flips y: in a window of 800 x 600 points with 1600 x 1200
    // pixels, (200, 150) becomes (400, 900).
    return {float(x) * pixels.x / float(width), pixels.y - float(y) * pixels.y / float(height)};
}

static Vec2 FingerPoint(const SDL_TouchFingerEvent& event) {
    const Vec2 pixels = Device::WindowPixels();
    // SDL gives fingers as fractions of the window, 0 to 1 from the upper left, so only the pixels
    // are needed.
    return {event.x * pixels.x, (1 - event.y) * pixels.y};
}

// Gives each finger a small number that it keeps while it is down. With 7 and 9 down as pointers 0
// and 1, lifting 7 leaves 9 at 1, and the next finger takes 0. The list grows only when no place
// is free.
static int PointerOf(SDL_FingerID finger) {
    auto place = std::find(fingers.begin(), fingers.end(), finger);
    if (place == fingers.end()) place = std::find(fingers.begin(), fingers.end(), NoFinger);
    if (place == fingers.end()) place = fingers.insert(place, finger);
    *place = finger;
    return int(place - fingers.begin());
}

// Minimised, or behind another application on a phone. Another window in front is no reason to stop.
static void SetAway(bool away) {
    // Being minimised and hidden can both be reported for one event, so only a real change reaches
    // Frame.
    if (std::exchange(isAway, away) == away) return;
    keys.fill(false);
    Frame::Focus(!away);
    Frame::Pause(away);
}

static void Take(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT: return Device::Quit();
    case SDL_APP_DIDENTERBACKGROUND: return SetAway(true);
    case SDL_APP_WILLENTERFOREGROUND: return SetAway(false);
    case SDL_WINDOWEVENT: {
        const auto what = event.window.event;
        if (what == SDL_WINDOWEVENT_MINIMIZED || what == SDL_WINDOWEVENT_HIDDEN) SetAway(true);
        if (what == SDL_WINDOWEVENT_RESTORED || what == SDL_WINDOWEVENT_SHOWN) SetAway(false);
        if (what == SDL_WINDOWEVENT_FOCUS_LOST) keys.fill(false);            // nobody tells us that they were let go
        // Asks for pixels, as the event's own size is in window points, which are fewer on a dense
        // display.
        if (what == SDL_WINDOWEVENT_SIZE_CHANGED) Render::SetScreenSize(int(Device::WindowPixels().x), int(Device::WindowPixels().y));
        return;
    }
    case SDL_MOUSEBUTTONDOWN:
        // SDL also makes mouse events out of touches. Without the check for their source a tap
        // would press twice, once as mouse and once as finger.
        if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
            Touches::Press(0, MousePoint(event.button.x, event.button.y));
        return;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
            Touches::Release(0, MousePoint(event.button.x, event.button.y));
        return;
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID) Touches::Move(0, MousePoint(event.motion.x, event.motion.y));
        return;
    case SDL_MOUSEWHEEL: return Touches::Wheel(event.wheel.preciseY);
    case SDL_FINGERDOWN: return Touches::Press(PointerOf(event.tfinger.fingerId), FingerPoint(event.tfinger));
    case SDL_FINGERMOTION: return Touches::Move(PointerOf(event.tfinger.fingerId), FingerPoint(event.tfinger));
    case SDL_FINGERUP: {
        // The number has to be found before the place is freed. Afterwards PointerOf would take
        // the first free place, perhaps a lower one, and the wrong pointer would be released.
        const int pointer = PointerOf(event.tfinger.fingerId);
        fingers[pointer] = NoFinger;
        return Touches::Release(pointer, FingerPoint(event.tfinger));
    }
    case SDL_TEXTINPUT: return Touches::Type(event.text.text);
    case SDL_KEYDOWN:
        // While text is wanted, W A S D are letters and must not steer. Their text comes as
        // SDL_TEXTINPUT; Type handles just the keys that bring none.
        if (Touches::WantsText()) return Type(event.key);
        if (const auto key = KeyOf(event.key.keysym.scancode)) Device::SetKey(*key, true);
        return;
    case SDL_KEYUP:
        // Releases count even while text is wanted, or a key held when typing began would stay
        // down.
        if (const auto key = KeyOf(event.key.keysym.scancode)) Device::SetKey(*key, false);
        return;
    default: return;
    }
}

bool Device::PollEvents() {
    // Empties the whole queue, so that no input waits for a later frame.
    for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
    if (!Window()) return !WantsQuit();
    // SDL sends text only between start and stop, and on phones these show and hide the keyboard.
    // Comparing first calls them just when the wish changes.
    if (Touches::WantsText() != bool(SDL_IsTextInputActive())) Touches::WantsText() ? SDL_StartTextInput() : SDL_StopTextInput();
    return !WantsQuit();
}
