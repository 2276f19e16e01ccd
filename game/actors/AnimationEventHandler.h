// Gives whoever walks the sound of his feet: the clips tell when one touches the ground.
#pragma once

#include "engine/object/Component.h"

class AnimationEventHandler : public Component {
    COMPONENT(AnimationEventHandler, Component)
public:
    void OnClipEvent(std::string_view name, std::string_view text) override;
};
