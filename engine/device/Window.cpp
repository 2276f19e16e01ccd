// The window and its graphics context.
#include "engine/device/Window.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"

#include <SDL.h>

static SDL_Window* window = nullptr;
static SDL_GLContext context = nullptr;

// Reads SDL's error before closing, since the closing calls may overwrite it. CloseWindow then
// clears whatever was already made, so OpenWindow can be tried again.
static bool Fail(const char* what) {
    Log::Error("[Device] " + std::string(what) + ": " + SDL_GetError());
    Device::CloseWindow();
    return false;
}

bool Device::OpenWindow(const std::string& title, int width, int height) {
    if (window) return true;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Fail("no display");
    // These attributes count only for windows and contexts made after them, so they come before
    // SDL_CreateWindow.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);           // worlds are drawn into a picture of their own
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) return Fail("no window");
    context = SDL_GL_CreateContext(window);
    if (!context) return Fail("no OpenGL ES 3.0");
    // Lets ShowFrame wait for the display's refresh, where the driver allows it.
    SDL_GL_SetSwapInterval(1);
    return true;
}

Vec2 Device::FirstWindowSize() {
    constexpr float wide = 1.2f;
    // Used when there is no display to ask.
    SDL_Rect room{0, 0, 1280, 1000};
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) SDL_GetDisplayUsableBounds(0, &room);
    const float height = float(room.h) * 0.92f;          // leaves room for the title bar
    // A room of 1920 x 1040 gives about 1148 x 957; a narrow one of 800 x 1200 gives 800 x 1104.
    return {std::min(height * wide, float(room.w)), height};
}

void Device::CloseWindow() {
    // The context goes before the window it was made for. Clearing both pointers makes a second
    // call harmless.
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    context = nullptr;
    window = nullptr;
}

Vec2 Device::WindowPixels() {
    int width = 0, height = 0;
    // On a dense display this is larger than the window's size in points, which the mouse uses.
    if (window) SDL_GL_GetDrawableSize(window, &width, &height);
    return {float(width), float(height)};
}

bool Device::HasFocus() { return window && SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS; }
float Device::DisplayRate() {
    SDL_DisplayMode mode{};
    // SDL reports a rate of 0 when it doesn't know it; 60 stands in then.
    const bool isKnown = window && SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0 && mode.refresh_rate > 0;
    return isKnown ? float(mode.refresh_rate) : 60;
}
SDL_Window* Device::Window() { return window; }

void Device::ShowFrame() { if (window) SDL_GL_SwapWindow(window); }
