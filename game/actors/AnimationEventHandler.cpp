#include "game/actors/AnimationEventHandler.h"

#include "game/core/AudioControl.h"

void AnimationEventHandler::OnClipEvent(std::string_view name, std::string_view) {
    if (name == "Footstep" && AudioControl::inst) AudioControl::inst->ShowRandomSFX("走路", 7, 0);
}
