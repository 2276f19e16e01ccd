// The hero's body, raised for coins.
#pragma once

#include "engine/object/Node.h"

class Button;
class EvolveModel;

class BasicUpgradeRoot : public Component {
    COMPONENT(BasicUpgradeRoot, Component)
public:
    void Init(EvolveModel& evolveModel);
    Button* GetUpgradeButton(int itemId) const;          // none when no row shows it
};
