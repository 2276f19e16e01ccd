// The stall: what the shop on the HUD sells too.
#pragma once

#include "game/world/village/BaseMachine.h"

class ShopFactory : public BaseMachine {
    COMPONENT(ShopFactory, BaseMachine)
public:
    bool IsUnlock() const override { return true; }

protected:
    void ClickBtnCB() override;
};
