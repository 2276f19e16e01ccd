/*
 * OnFrame adds up the time while playing, and Show turns it into a value between startValue and
 * endValue on the image's own material.
 */
#include "game/ui/UIShaderFloatAnimator.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/time/Time.h"
#include "engine/ui/Graphics.h"

COMPONENT_TYPE(UIShaderFloatAnimator)

void UIShaderFloatAnimator::Play() {
    // Only a start from zero is scattered; after Pause the run goes on where it stood.
    if (!isPlaying && elapsed == 0 && loop && randomStartProgress) elapsed = Random().Float(0, duration + interval);
    isPlaying = true;
    Show();
}

void UIShaderFloatAnimator::Restart() {
    elapsed = 0;
    isPlaying = false;
    Play();
}

void UIShaderFloatAnimator::Stop() {
    elapsed = 0;
    isPlaying = false;
    Show();
}

void UIShaderFloatAnimator::OnFrame() {
    if (!isPlaying) return;
    elapsed += useUnscaledTime ? Time::RealDelta() : Time::Delta();
    Show();
    if (!loop && elapsed >= duration) isPlaying = false;
}

void UIShaderFloatAnimator::Show() {
    const Image* const image = (targetImage ? *targetImage : GetNode()).Get<Image>();
    const PropertyId property = Property(propertyName);
    if (!image || !image->ownMaterial || !image->ownMaterial->HasProperty(property)) {
        Log::Error("UIShaderFloatAnimator：" + GetNode().name + " 未找到有效的 Image 材质。");
        // Disabled, so the error isn't logged again frame after frame.
        return SetEnabled(false);
    }
    // With 0.7 and 1.5 seconds a round lasts 2.2: at 2.55 the time is 0.35, halfway, and from 0.7
    // on the clamp holds endValue.
    const float time = loop ? std::fmod(elapsed, duration + interval) : elapsed;
    image->ownMaterial->properties.Set(property, startValue + Clamp01(time / std::max(duration, 0.01f)) * (endValue - startValue));
}
