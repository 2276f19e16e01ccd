// Draws what the cameras see: shadows first, then what stands, the ground, and what is flat and see-through.
#pragma once

#include "engine/render/FlatBatch.h"
#include "engine/render/GroundPainter.h"
#include "engine/render/ModelPass.h"

struct Area;
class Camera;

class WorldPainter {
public:
    WorldPainter();
    // All cameras; those without a target end up in the window, as simple as Pace says. False when a screen hides all of that.
    bool Draw(int width, int height, const Area& area, int simpler);

private:
    void Draw(const Camera& camera, const Area& area, const Target& canvas, bool isFirst);
    void DrawShadows(const CameraView& view);
    void DrawModels(const CameraView& view, const Target& canvas, ModelPass::When when);
    void SetLight(const Shader& shader, const CameraView& view, const Target& canvas) const;
    const Target& CanvasOf(int width, int height, int samples);
    void Finish(const Target& canvas, int width, int height);
    bool IsCoarse() const;

    // What the sun shines on. Shadows that are partly there need more looks at the shadow map.
    struct Sunlit {
        explicit Sunlit(std::string_view shadows);
        Shader model, fadingModel, ground, groundWithPools;
    };
    const Sunlit& Lit() const { return models.HasFadingShadows() ? soft : usual; }

    Sunlit usual{"CRISP"}, soft{"SOFT"};
    Shader shadow, fadingShadow, hidden, finish;
    int simpler = -1;
    std::unique_ptr<Texture> shadows;
    std::unique_ptr<Target> shadowTarget;
    Shape whole;                                         // one triangle over all of the window
    std::vector<std::unique_ptr<Target>> canvases;       // one for each size and smoothness
    std::unique_ptr<Texture> picture;
    std::vector<const Camera*> order;
    ModelPass models;
    GroundPainter groundPainter;
    FlatBatch flat;
};
