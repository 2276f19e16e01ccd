/*
 * Plays a rising, fading number once for each time its node is enabled. Init sets text, colour and
 * perhaps height; OnEnable then draws the goals of this run, and OnFrame moves towards them until
 * the time is over. A height must be set before enabling, because the goal is fixed there.
 */
#include "game/ui/world/Tip.h"

#include "engine/base/Random.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(Tip)

// From -1 to 1, as evenly as chance would have it, but never near the last few: blows at the same moment fan out.
static float NextAside() {
    static float place = Random().Unit();
    // Steps by the golden ratio's fraction and wraps at 1: after 0.1 come 0.718, 0.336 and 0.954,
    // returned as 0.436, -0.328 and 0.908.
    place = std::fmod(place + 0.618034f, 1.f);
    return place * 2 - 1;
}

void Tip::OnCreate() {
    tipTra = GetNode().Get("Tip");
    mainText = tipTra->Child(0).Get<Label>();
    if (mainText) {
        initColor = mainText->colour;
        initRim = mainText->outlineColour;
    }
    fadeCanvasGroup = tipTra->GetOrAdd<CanvasGroup>();
}

void Tip::Init(const std::string& text) { Init(text, initColor); }

void Tip::Init(const std::string& text, Colour colour) {
    if (mainText) mainText->SetText(text);
    SetColor(colour);
}

void Tip::Init(const std::string& text, float height, Colour colour) {
    Init(text, colour);
    LocalH = height;
}

// Init passes through here too, so a rim of one's own has to be set after it.
void Tip::SetColor(Colour colour) { if (mainText) mainText->colour = colour, mainText->outlineColour = initRim; }
void Tip::SetRim(Colour colour) { if (mainText) mainText->outlineColour = colour; }

void Tip::SetFollow(Vec3 worldPos) {
    targetWorldPos = worldPos;
    isFollow = true;
}

void Tip::OnEnable() {
    elapsed = 0;
    targetHeight = LocalH * Random().Float(0.8f, 1.2f);
    targetScale = TargetScale * Random().Float(0.8f, 1.2f);
    targetX = NextAside() * XOffset;
    // Undoes what the last run left behind: a faded, moved and scaled tip.
    fadeCanvasGroup->alpha = 1;
    tipTra->SetLocalPosition({});
    tipTra->SetLocalScale(Vec3::One());
    isPlaying = true;
}

// The place is forgotten as well; a tip that is used again needs a new SetFollow.
void Tip::OnDisable() { isPlaying = isFollow = false; }

void Tip::OnFrame() {
    // Worked out anew each frame, so that the tip stays over its place while the camera moves.
    if (isFollow && UIRoot::Inst()) GetNode().SetPosition(UIRoot::Inst()->GetUIPos(targetWorldPos));
    if (isPlaying) Advance(::Time::Delta());
}

void Tip::Advance(float seconds) {
    if (seconds <= 0) return;
    // Capped, so that the last step lands exactly on the end of the curves.
    elapsed = std::min(elapsed + seconds, Time);
    const float life = Time > 0 ? elapsed / Time : 1;
    tipTra->SetLocalPosition({life * targetX, UseH ? targetHeight * ease.At(life * ease.Length()) : 0, 0});
    if (UseScale) tipTra->SetLocalScale(Vec3::One() * ((targetScale - 1) * Scaleease.At(life * Scaleease.Length()) + 1));

    // With 0.4 seconds and a share of 0.8 the fade begins at 0.32 and lasts 0.08; at 0.36 half is
    // left, which squared gives an alpha of 0.25.
    const float fadeDelay = Time * HideTimeScale, fadeDuration = Time - fadeDelay;
    if (IsHide && elapsed >= fadeDelay) {
        const float left = fadeDuration > 0 ? 1 - Clamp01((elapsed - fadeDelay) / fadeDuration) : 0;
        fadeCanvasGroup->alpha = left * left;
    }
    if (elapsed >= Time) isPlaying = false;
}
