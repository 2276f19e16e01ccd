/*
 * Restarts particle effects, lets them run out before removal, and feeds the coin rhythm to
 * shaders. ShaderGlobalTime publishes cycle and interval when enabled or when settings change,
 * then the cycle alone on each frame.
 */
#include "game/core/effects/EffectHelper.h"

#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/time/Time.h"
#include "engine/ui/Graphics.h"

COMPONENT_TYPE(EffectHelper)
COMPONENT_TYPE(ShaderGlobalTime)

constexpr float ShortestInterval = 0.1f;

void EffectHelper::Play() {
    if (ParticleSystem* const particles = GetNode().Get<ParticleSystem>()) particles->Play();
}

void EffectHelper::PlayUI() {
    if (Particles* const particles = GetNode().Get<Particles>()) {
        // Stopped first, so that an effect still running begins anew.
        particles->Stop();
        particles->Play();
    }
}

Routine EffectHelper::StopAndDrain(Ref<Node> effect) {
    if (!effect) co_return;
    // Held as references, because systems may vanish during the wait; those gone count as
    // finished.
    std::vector<Ref<ParticleSystem>> systems;
    for (ParticleSystem* const each : effect->GetAllInChildren<ParticleSystem>()) {
        each->Stop(false);
        systems.push_back(each);
    }
    const auto isAlive = [](const Ref<ParticleSystem>& each) { return each && each->IsAlive(false); };
    while (std::ranges::any_of(systems, isAlive)) co_await NextFrame();
    // The effect itself may have been removed while this waited.
    if (effect) Destroy(*effect);
}

void ShaderGlobalTime::OnSettings() {
    coinFlowInterval = std::max(coinFlowInterval, ShortestInterval);
    ApplyCoinFlowGlobals();
}

void ShaderGlobalTime::OnFrame() {
    // With an interval of 1.6, a frame of 0.4 seconds adds 0.25. The lower bound keeps the divisor
    // above zero.
    coinFlowCycle += Time::Delta() / std::max(coinFlowInterval, ShortestInterval);
    // Drops whole turns but keeps the rest, so 1.1 goes on at 0.1 even after a long frame.
    coinFlowCycle -= std::floor(coinFlowCycle);
    SetGlobalProperty(Property("_CoinFlowCycle"), {coinFlowCycle, 0, 0, 0});
}

void ShaderGlobalTime::ApplyCoinFlowGlobals() const {
    SetGlobalProperty(Property("_CoinFlowCycle"), {coinFlowCycle, 0, 0, 0});
    SetGlobalProperty(Property("_CoinFlowInterval"), {coinFlowInterval, 0, 0, 0});
}
