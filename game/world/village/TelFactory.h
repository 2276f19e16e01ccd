// A place to travel from. It does nothing by itself.
#pragma once

#include "game/world/village/BaseMachine.h"

class TelFactory : public BaseMachine {
    COMPONENT(TelFactory, BaseMachine)
public:
    bool IsUnlock() const override { return true; }
};
