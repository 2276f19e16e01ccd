// Draws what stands on canvases: the world's first, then the screens. Pictures and texts of all of them go into few draw calls.
#pragma once

class ScreenRender {
public:
    // Whether a screen without holes covers the window. Ask in each frame, before the main camera draws.
    static bool HidesWorld();
    // At the end of a frame, into the window.
    static void Draw();
    // Canvases that lie on the ground: after the ground, before everything that stands. Seen by the main camera.
    static void DrawGround();
};
