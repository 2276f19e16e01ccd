// The share of a building that is seen: 1 all of it, 0 nothing. One for everything that is drawn at and below a node.
#pragma once

#include "engine/time/Tween.h"

class Renderer;

class BuildingFade : public Object {
public:
    // The renderers below the target. False when there are none.
    bool Find(Node* target);
    const std::vector<Ref<Renderer>>& Renderers() const { return renderers; }

    float Value() const { return value; }
    bool IsRunning() const { return tween.IsActive(); }
    void Set(float fade);                                // at once
    void To(float fade, float secondsForAll);            // part of the way takes part of the time

private:
    void Show(bool isShown);                             // those that were off stay off
    std::vector<Ref<Renderer>> renderers;
    std::vector<bool> wasEnabled;
    Tween tween;
    float value = 1;
};
