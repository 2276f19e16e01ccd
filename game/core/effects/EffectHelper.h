// Small helpers of effects.
#pragma once

#include "engine/object/Component.h"

class EffectHelper : public Component {
    COMPONENT(EffectHelper, Component)
public:
    void Play();                                         // its particles, from the start
    void PlayUI();                                       // the same for an effect of a screen
    // Lets what is in the air end by itself, then removes the effect.
    static Routine StopAndDrain(Ref<Node> effect);
};

// The rhythm in which coins seem to flow over a surface: shaders read "_CoinFlowCycle", from 0 to 1, and "_CoinFlowInterval".
class ShaderGlobalTime : public Component {
    COMPONENT(ShaderGlobalTime, Component, coinFlowInterval)
public:
    void OnSettings() override;
    void OnEnable() override { ApplyCoinFlowGlobals(); }
    void OnFrame() override;

private:
    void ApplyCoinFlowGlobals() const;
    float coinFlowInterval = 1.6f, coinFlowCycle = 0;
};
