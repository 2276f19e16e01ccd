// The HUD's sign that the hero fights by himself.
#pragma once

#include "game/core/EngineExtension.h"

class AutoAttackUI : public Component {
    COMPONENT(AutoAttackUI, Component)
public:
    void SetState(bool isAutoAttacking) { EngineExtension::SetActiveBetter(&GetNode(), isAutoAttacking); }
};
