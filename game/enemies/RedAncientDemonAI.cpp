/*
 * Plays a boss's death as a dissolve in two phases and, while he lives, turns him back to his
 * first facing when idle. OnCreate gives him his own copy of the dissolve material,
 * PlayDeathPresentation saves the renderer's overrides and starts the clock, and OnUpdate drives
 * it until DestroySelf. RestoreLivingMaterials undoes it all from any point, for Revive and
 * OnDisable.
 */
#include "game/enemies/RedAncientDemonAI.h"

#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "game/enemies/EnemySpawnArea.h"

COMPONENT_TYPE(RedAncientDemonAI)

namespace {
constexpr float LivingDissolveAmount = 1, MaterialSwitchAmount = 0.5f, IdleFacingReturnSpeed = 120;          // degrees a second
constexpr size_t DissolveMaterialIndex = 1;

PropertyId DissolveAmountId() {
    static const PropertyId id = Property("_DissolveAmount");
    return id;
}

// A duration of 0 or less counts as over, which also avoids dividing by it.
float Share(float elapsed, float duration) { return duration > 0 ? Clamp01(elapsed / duration) : 1; }
}

void RedAncientDemonAI::OnCreate() {
    AI::OnCreate();
    initialIdleRotation = GetNode().Rotation();
    InitializeDissolveMaterials();
}

void RedAncientDemonAI::InitializeDissolveMaterials() {
    // The renderer must sit on the model's node or below it, with two filled slots, the second
    // having the dissolve property; otherwise creation fails here rather than at his death.
    if (!dissolveRenderer || !Model || !(&dissolveRenderer->GetNode() == Model.Get() || dissolveRenderer->GetNode().IsBelow(*Model)))
        throw InvalidOperation("赤髯古魔必须配置模型内的消散渲染器。");
    livingMaterials = dissolveRenderer->Materials();
    const bool isComplete = livingMaterials.size() == 2 && livingMaterials[0] && livingMaterials[DissolveMaterialIndex];
    if (!isComplete || !livingMaterials[DissolveMaterialIndex]->HasProperty(DissolveAmountId()))
        throw InvalidOperation("赤髯古魔材质槽必须为 [原材质, 含 _DissolveAmount 的消散材质]。");
    // The copy keeps his dissolve from showing on others with the same material. It also goes into
    // livingMaterials, so that restoring brings back this copy.
    runtimeDissolveMaterial = livingMaterials[DissolveMaterialIndex]->Copy();
    livingMaterials[DissolveMaterialIndex] = runtimeDissolveMaterial;
    SetDissolveAmount(LivingDissolveAmount);
    dissolveRenderer->SetMaterials(livingMaterials);
}

void RedAncientDemonAI::OnUpdate() {
    AI::OnUpdate();
    RestoreIdleFacing(Time::Delta());
    // Comes last because it may end in DestroySelf.
    TickDeathPresentation(Time::Delta());
}

void RedAncientDemonAI::RestoreIdleFacing(float seconds) {
    if (IsDeath || CurrentState() != AIState::BossIdle) return;
    const Quat now = GetNode().Rotation();
    const float angle = AngleBetween(now, initialIdleRotation);
    // Turns at a steady 120 degrees a second: with 90 degrees left and a frame of 0.02 seconds,
    // the step is 2.4 degrees, a share of about 0.027. The cap of 1 prevents overshooting.
    if (angle > 0) GetNode().SetRotation(Slerp(now, initialIdleRotation, std::min(1.f, seconds * IdleFacingReturnSpeed / angle)));
}

// ---- his end

void RedAncientDemonAI::PlayDeathPresentation() {
    if (isDeathPresentationPlaying) return;
    // Before the overrides are saved, or a hit flash could be kept among them and come back with
    // him.
    ResetHitFlash();
    for (size_t slot = 0; slot < livingProperties.size(); slot++) livingProperties[slot] = dissolveRenderer->Overrides(int(slot));
    SetVisibilityTier(EnemyVisibilityTier::Visible, true);                   // also beyond the edge of the screen
    BeginSleep();                                        // whoever leaves while he still burns must not find him standing
    deathPresentationElapsed = 0;
    isDeathPresentationPlaying = true;
    TickDeathPresentation(0);
}

// With the default half seconds the amount falls from 1 to 0.5, the original material goes and the
// chains drop, then it climbs back to 1. There is no return between the phases, so spare time
// carries over: at 0.6 seconds the second phase has a share of 0.2 and the amount is 0.6.
void RedAncientDemonAI::TickDeathPresentation(float seconds) {
    if (!isDeathPresentationPlaying) return;
    deathPresentationElapsed += std::max(0.f, seconds);
    if (!isOriginalMaterialRemoved) {
        const float share = Share(deathPresentationElapsed, firstPhaseDuration);
        SetDissolveAmount(Lerp(LivingDissolveAmount, MaterialSwitchAmount, share));
        if (share < 1) return;
        RemoveOriginalMaterial();
        if (SpawnArea) SpawnArea->PlayBossChainFall(*this, chainFallDuration);
    }
    const float share = Share(deathPresentationElapsed - std::max(0.f, firstPhaseDuration), secondPhaseDuration);
    SetDissolveAmount(Lerp(MaterialSwitchAmount, LivingDissolveAmount, share));
    if (share < 1) return;
    isDeathPresentationPlaying = false;
    DestroySelf();
}

void RedAncientDemonAI::SetDissolveAmount(float value) { runtimeDissolveMaterial->properties.Set(DissolveAmountId(), value); }

void RedAncientDemonAI::RemoveOriginalMaterial() {
    // The dissolve material moves from slot 1 to slot 0, and its overrides have to move with it.
    // Slot 1 is cleared while it still exists.
    dissolveRenderer->SetOverrides({}, int(DissolveMaterialIndex));
    dissolveRenderer->SetMaterials({runtimeDissolveMaterial});
    dissolveRenderer->SetOverrides(livingProperties[DissolveMaterialIndex], 0);
    isOriginalMaterialRemoved = true;
}

void RedAncientDemonAI::RestoreLivingMaterials() {
    isDeathPresentationPlaying = false;
    deathPresentationElapsed = 0;
    if (!runtimeDissolveMaterial) return;
    // Slots and overrides are put back only if the switch took place. When cut short in the first
    // phase, resetting the amount is enough, and livingProperties may never have been filled.
    if (std::exchange(isOriginalMaterialRemoved, false) && dissolveRenderer) {
        dissolveRenderer->SetMaterials(livingMaterials);
        for (size_t slot = 0; slot < livingProperties.size(); slot++) dissolveRenderer->SetOverrides(livingProperties[slot], int(slot));
    }
    SetDissolveAmount(LivingDissolveAmount);
}

void RedAncientDemonAI::Revive(bool isRestorePos) {
    // First, so that the base revives him with both slots in place and no death still running.
    RestoreLivingMaterials();
    AI::Revive(isRestorePos);                            // his chains hang again with him
}

// However he is switched off, he is whole when he comes back.
void RedAncientDemonAI::OnDisable() {
    RestoreLivingMaterials();
    AI::OnDisable();
}
