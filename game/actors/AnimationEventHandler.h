// Hears the clips: gives whoever walks the sound of his feet, plays the sounds that they name, and tells a character its own events.
#pragma once

#include "engine/object/Component.h"

class AnimationEventHandler : public Component {
    COMPONENT(AnimationEventHandler, Component)
public:
    void OnClipEvent(std::string_view name, std::string_view text) override;
};
