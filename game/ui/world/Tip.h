// A number that rises from somebody and fades: damage, healing, experience. Pooled; each time it is switched on it plays once.
#pragma once

#include "engine/object/Component.h"
#include "engine/time/Ease.h"

class CanvasGroup;
class Label;

class Tip : public Component {
    COMPONENT(Tip, Component, UseH, ease, LocalH, UseScale, Scaleease, TargetScale, XOffset, Time, IsHide, HideTimeScale)
public:
    void Init(const std::string& text);                  // in the template's colour
    void Init(const std::string& text, Colour colour);
    void Init(const std::string& text, float height, Colour colour);
    void SetColor(Colour colour);
    void SetRim(Colour colour);                          // around its letters; until the colour is set again
    void SetFollow(Vec3 worldPos);                       // stands over this place of the world from now on
    bool IsPlaying() const { return isPlaying; }
    float Duration() const { return Time; }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Advance(float seconds);

    bool UseH = true, UseScale = false, IsHide = true;
    Curve ease, Scaleease;                               // height and size over the life
    float LocalH = 100, TargetScale = 1, XOffset = 0;
    float Time = 0.4f, HideTimeScale = 0.8f;             // seconds; share of them before it fades

    Ref<Node> tipTra;
    Ref<Label> mainText;
    Ref<CanvasGroup> fadeCanvasGroup;
    Colour initColor, initRim;
    Vec3 targetWorldPos;
    bool isFollow = false, isPlaying = false;
    float elapsed = 0, targetX = 0, targetHeight = 0, targetScale = 1;
};
