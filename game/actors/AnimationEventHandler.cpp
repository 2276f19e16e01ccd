/*
 * Answers clip events by name: two play sounds, and a custom one passes its text to the
 * BaseCharacter that GetInParents finds, if there is one.
 */
#include "game/actors/AnimationEventHandler.h"

#include "game/actors/BaseCharacter.h"
#include "game/core/AudioControl.h"

COMPONENT_TYPE(AnimationEventHandler)

void AnimationEventHandler::OnClipEvent(std::string_view name, std::string_view text) {
    if (name == "Footstep") AudioControl::ShowRandomSFX("走路", 7, 0);
    if (name == "Sound") AudioControl::ShowSFX(std::string(text));
    if (name != "CustomAnimationEvent") return;
    if (BaseCharacter* const character = GetNode().GetInParents<BaseCharacter>()) character->CustomAnimationEvent(text);
}
