// Draws what stands on canvases: the world's first, then the screens. Pictures and texts of all of them go into few draw calls.
#pragma once

class Texture;

class ScreenRender {
public:
    // Whether a screen without holes covers the window. Ask in each frame, before the main camera draws.
    static bool HidesWorld();
    // At the end of a frame, into the window.
    static void Draw();
    // Canvases that lie on the ground: after the ground, before everything that is see-through. Seen by the main camera. Or onto the
    // finished picture of a world that was drawn smaller, with its depths.
    static void DrawGround(const Texture* depths = nullptr);
};
