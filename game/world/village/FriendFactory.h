// The companions' hut.
#pragma once

#include "game/world/village/BaseMachine.h"

class FriendFactory : public BaseMachine {
    COMPONENT(FriendFactory, BaseMachine)
public:
    // Unlocked from the start, so the base Init adds no listener for experience gains.
    bool IsUnlock() const override { return true; }

protected:
    void ClickBtnCB() override;
    void ContactEnterCB() override { EvtDispatcher::Trigger(Events::OnArriveFriendFactory); }
};
