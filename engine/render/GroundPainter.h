// Paints the ground's maps when they change, and draws the pieces of ground.
#pragma once

#include "engine/render/Gpu.h"

struct CameraView;

class GroundPainter {
public:
    GroundPainter();
    void PaintWhatChanged();                             // before a camera begins: it draws into pictures of its own
    void Draw(const CameraView& view, bool hasPools) const;                  // pieces with a pool in view, or the others

private:
    void Paint(class GroundPaint& ground);
    void Spread(GroundPaint& ground);
    Shader paint;
    Shape strokes;
    size_t thingCount = 0;
    int quietFrames = 0;
};
