// Runs one property of an image's material from start to end, again and again: the light that passes over a button.
#pragma once

#include "engine/object/Component.h"

#include <string>

class UIShaderFloatAnimator : public Component {
    COMPONENT(UIShaderFloatAnimator, Component, targetImage, propertyName, startValue, endValue, duration, interval, loop, playWhenEnabled,
              useUnscaledTime, randomStartProgress)
public:
    Ref<Node> targetImage;                               // none: its own node
    std::string propertyName = "_ShineLocation";
    float startValue = 0, endValue = 1;
    float duration = 0.7f, interval = 1.5f;              // seconds of a run, and of rest at its end
    bool loop = true, playWhenEnabled = true, useUnscaledTime = true, randomStartProgress = false;

    void Play();
    void Pause() { isPlaying = false; }
    void Restart();
    void Stop();

    void OnEnable() override { if (playWhenEnabled) Play(); }
    void OnFrame() override;

private:
    void Show();
    float elapsed = 0;
    bool isPlaying = false;
};
