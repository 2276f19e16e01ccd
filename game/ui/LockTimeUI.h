// How long it is until midnight, for what opens again with the next day.
#pragma once

#include "engine/object/Component.h"

class LockTimeUI : public Component {
    COMPONENT(LockTimeUI, Component)
public:
    void OnCreate() override;

private:
    void FreeUpdate();
};
