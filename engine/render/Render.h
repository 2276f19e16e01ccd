// Draws a frame: all cameras, then the screens.
#pragma once

#include "engine/base/Maths.h"

#include <string>
#include <vector>

namespace Render {
// Without it nothing is drawn and everything else works. `offscreen` needs no display.
bool Open(int width, int height, bool offscreen);
void Close();
bool IsOpen();
Vec2 ScreenSize();                                       // pixels; also right without drawing
void SetScreenSize(int width, int height);
void DrawFrame();
bool SavePicture(const std::string& pngPath);            // of the last frame

// Light and ground of the area that the main camera stands in; blends over when it changes.
void SetArea(const std::string& name, float seconds = 0);

struct Stats { int drawCalls = 0, triangles = 0, instances = 0; };
Stats LastStats();
}

// For developers: shows for a moment where something is.
namespace DebugDraw {
void Line(Vec3 from, Vec3 to, Colour colour = {1, 0, 1, 1}, float seconds = 0);
void Circle(Vec3 centre, float radius, Colour colour = {1, 0, 1, 1}, float seconds = 0);

struct Mark { Vec3 from, to; Colour colour; double until; };
const std::vector<Mark>& Marks();                        // those still shown
}
