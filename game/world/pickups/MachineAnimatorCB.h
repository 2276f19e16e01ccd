// Stands where a DiamondMachine's clip plays and hands its moments on.
#pragma once

#include "engine/object/Component.h"

class MachineAnimatorCB : public Component {
    COMPONENT(MachineAnimatorCB, Component)
public:
    void OnClipEvent(std::string_view name, std::string_view) override;
};
