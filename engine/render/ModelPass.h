// Gathers all models that a camera shows or that throw shadows into its picture, and draws each kind in one go.
#pragma once

#include "engine/render/Gpu.h"
#include "engine/render/ModelShape.h"

struct CameraView;
class GroundPaint;
class MeshRenderer;
class ModelRenderer;
class ParticleSystem;
class Renderer;
class Scatter;

class ModelPass {
public:
    void Collect(const CameraView& view);
    // Each with its own shader in use.
    void DrawShadows(bool isFading) const;
    bool HasFadingShadows() const;
    enum When { BeforeHidden, AfterHidden };             // silhouettes show through scenery, but not through who moves
    void DrawSeen(When when, bool isFading) const;
    bool HasHidden() const;
    void DrawHidden() const;

private:
    void Add(ModelRenderer& renderer, const CameraView& view);
    void Add(MeshRenderer& renderer, const CameraView& view);
    void Add(Scatter& scatter, const CameraView& view);
    void Add(const ParticleSystem& system, const CameraView& view);
    int AddNode(const Affine& pose);
    void AddSurfaces(ModelShape& shape, Renderer& renderer, ModelInstance instance, bool isSeen, bool hasShadow);
    void Send();

    std::vector<float> nodes;                            // three rows of four each
    std::unique_ptr<Texture> poses;
    std::map<std::string, std::shared_ptr<ModelShape>, std::less<>> particles;
};
