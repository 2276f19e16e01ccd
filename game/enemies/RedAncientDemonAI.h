// The last king. He doesn't fall: embers creep over him until he is all fire, his chains drop, and the fire burns out.
#pragma once

#include "game/enemies/AI.h"

class RedAncientDemonAI : public AI {
    COMPONENT(RedAncientDemonAI, AI, dissolveRenderer, firstPhaseDuration, secondPhaseDuration, chainFallDuration)
public:
    Ref<Renderer> dissolveRenderer;                      // of his model, with two materials: his own, and the embers over it
    float firstPhaseDuration = 0.5f, secondPhaseDuration = 0.5f, chainFallDuration = 0.4f;          // seconds

    Vec3 GetCurrencyDropPosition() const override { return CenterPos() + Vec3{0, 0, -7}; }         // before his feet, not under them

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;
    void Revive(bool isRestorePos) override;
    void PlayDeathPresentation() override;

private:
    using Materials = std::vector<std::shared_ptr<Material>>;
    void InitializeDissolveMaterials();
    void TickDeathPresentation(float seconds);
    void RestoreIdleFacing(float seconds);
    void SetDissolveAmount(float value);
    void RemoveOriginalMaterial();
    void RestoreLivingMaterials();

    std::shared_ptr<Material> runtimeDissolveMaterial;   // his alone
    Materials livingMaterials;
    std::array<Properties, 2> livingProperties;
    bool isDeathPresentationPlaying = false, isOriginalMaterialRemoved = false;
    float deathPresentationElapsed = 0;
    Quat initialIdleRotation;
};
