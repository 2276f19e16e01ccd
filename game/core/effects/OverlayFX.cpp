/*
 * Lays a private copy of overlayMaterial over the target renderer when enabled, and gives the
 * sparks that renderer as their source. The copy is made once; later enables take over
 * overlayMaterial's properties again and measure the bounds anew. It goes into the renderer's
 * material slots, so it has to be taken out of the same renderer again, which is why
 * runtimeRenderer is remembered beside it. Destroying the component, or enabling it with another
 * material or target, takes the copy out.
 */
#include "game/core/effects/OverlayFX.h"

COMPONENT_TYPE(OverlayFX)

static void SetGradientAxis(Material& material, OverlayFX::GradientAxis axis) {
    // Stands in the order of GradientAxis, whose value is the index. One keyword is switched on
    // and the other two off, so an axis set earlier doesn't linger.
    constexpr const char* keywords[]{"_GRADIENT_AXIS_X", "_GRADIENT_AXIS_Y", "_GRADIENT_AXIS_Z"};
    for (int i = 0; i < 3; i++) material.SetKeyword(keywords[i], i == int(axis));
}

void OverlayFX::OnEnable() {
    EnsureRuntimeOverlay();
    SyncParticleSystems();
}

// Compares by the start of the name, so that a copy called "Glow (Runtime)" still counts as
// "Glow". Reads overlayMaterial unchecked: call it only when that is set.
bool OverlayFX::IsOverlayMatch(const Material* material) const {
    return material && material->shader == overlayMaterial->shader && material->name.starts_with(overlayMaterial->name);
}

void OverlayFX::EnsureRuntimeOverlay() {
    // Comes before the check for null, so that clearing either field and enabling again also
    // removes the old copy.
    if (runtimeMaterial && (runtimeSource != overlayMaterial || runtimeRenderer != targetRenderer)) ReleaseRuntimeOverlay();
    if (!overlayMaterial || !targetRenderer) return;
    std::vector<std::shared_ptr<Material>> slots = targetRenderer->Materials();
    if (!runtimeMaterial) {
        // Leaves without a copy of its own, so the overlay found there gets no bounds or axis from
        // here.
        if (std::ranges::any_of(slots, [this](const auto& slot) { return IsOverlayMatch(slot.get()); })) return;           // one is enough
        runtimeMaterial = overlayMaterial->Copy();
        runtimeMaterial->name += " (Runtime)";
        runtimeSource = overlayMaterial;
        runtimeRenderer = targetRenderer;
    } else runtimeMaterial->properties = overlayMaterial->properties;
    // Has to follow both branches: taking over overlayMaterial's properties replaces the bounds
    // that were written the last time.
    UpdateBounds();
    if (std::ranges::count(slots, runtimeMaterial) > 0) return;
    // An empty slot is filled before the list grows; ReleaseRuntimeOverlay leaves such a one
    // behind.
    const auto free = std::ranges::find(slots, nullptr);
    if (free != slots.end()) *free = runtimeMaterial;
    else slots.push_back(runtimeMaterial);
    targetRenderer->SetMaterials(std::move(slots));
}

void OverlayFX::ReleaseRuntimeOverlay() {
    if (runtimeMaterial && runtimeRenderer) {
        std::vector<std::shared_ptr<Material>> slots = runtimeRenderer->Materials();
        // Emptied, not erased, so that the other materials keep their index.
        std::ranges::replace(slots, runtimeMaterial, nullptr);
        runtimeRenderer->SetMaterials(std::move(slots));
    }
    runtimeMaterial = runtimeSource = nullptr;
    runtimeRenderer = nullptr;
}

// A model that was built lying down has its height along z, and what circles it turns with it.
void OverlayFX::UpdateBounds() {
    const Box3 box = targetRenderer->LocalBounds();
    runtimeMaterial->properties.SetVector(Property("_LocalBoundsMinimum"), {box.low.x, box.low.y, box.low.z, 0});
    runtimeMaterial->properties.SetVector(Property("_LocalBoundsMaximum"), {box.high.x, box.high.y, box.high.z, 0});
    const auto* const model = dynamic_cast<const ModelRenderer*>(targetRenderer.Get());
    const float tilt = model && !model->Parts().empty() ? model->Parts().front()->Rotation().Degrees().x : 0;
    // A tilt of 0 or 90 gives Y, 270 goes on to Z, and 180 leaves the keywords as they are.
    if (tilt <= 90) return SetGradientAxis(*runtimeMaterial, GradientAxis::Y);
    if (tilt < 270) return;
    SetGradientAxis(*runtimeMaterial, GradientAxis::Z);
    // The largest part of the orbit moves to z: {0, 2, 0} becomes {0, 0, 2}, and stays so when
    // this runs again.
    for (const Ref<ParticleSystem>& sparks : particleSystems)
        if (sparks) sparks->orbit = {0, 0, std::max({sparks->orbit.x, sparks->orbit.y, sparks->orbit.z})};
}

void OverlayFX::SyncParticleSystems() {
    if (!targetRenderer) return;
    const Vec3 size = targetRenderer->LocalBounds().Size(), scale = targetRenderer->GetNode().Scale();
    // A size of {1, 2, 1} at a scale of {1, 1.5, 1} gives 3; with the multiplier 0.15 the factor
    // is 0.45.
    const float longest = std::max({size.x * scale.x, size.y * scale.y, size.z * scale.z});
    for (const Ref<ParticleSystem>& sparks : particleSystems) {
        if (!sparks) continue;
        sparks->source = targetRenderer;
        sparks->sizeFactor = longest * particleSizeMultiplier;
    }
}
