// What the renderer and the input need of the window beside Device.h.
#pragma once

#include "engine/base/Maths.h"

struct SDL_Window;

namespace Device {
Vec2 FirstWindowSize();                                  // as high as fits the display, and a little wider where it can be
void CloseWindow();
Vec2 WindowPixels();                                     // 0 without a window
bool HasFocus();                                         // the player's keys reach it
float DisplayRate();                                     // frames a second that its display can show
SDL_Window* Window();                                    // none without one
}
