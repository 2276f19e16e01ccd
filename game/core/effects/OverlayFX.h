// A light that lies over a model, fitted to its size, with sparks that rise from its surface. The light is this model's own: its
// materials are shared with all others of its kind.
#pragma once

#include "engine/render/Particles.h"

class OverlayFX : public Component {
    COMPONENT(OverlayFX, Component, overlayMaterial, targetRenderer, particleSystems, particleSizeMultiplier)
public:
    enum class GradientAxis { X, Y, Z };                 // along which the light fades

    std::shared_ptr<Material> overlayMaterial;
    Ref<Renderer> targetRenderer;
    std::vector<Ref<ParticleSystem>> particleSystems;
    float particleSizeMultiplier = 0.15f;                // of the model's longest side

    void OnEnable() override;
    void OnDestroy() override { ReleaseRuntimeOverlay(); }

private:
    void EnsureRuntimeOverlay();
    void ReleaseRuntimeOverlay();
    void UpdateBounds();
    void SyncParticleSystems();
    bool IsOverlayMatch(const Material* material) const;

    std::shared_ptr<Material> runtimeMaterial, runtimeSource;                // the copy, and what it was made from
    Ref<Renderer> runtimeRenderer;
};
