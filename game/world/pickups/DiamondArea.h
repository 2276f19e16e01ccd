// What a DiamondMachine has made. While it is full, the machine rests.
#pragma once

#include "game/world/pickups/BaseArea.h"

class DiamondMachine;

class DiamondArea : public BaseArea {
    COMPONENT(DiamondArea, BaseArea)
public:
    int MaxNum() const override { return 32; }

protected:
    void CreatMove(Node&, Callback<> arrived) override { arrived(); }
    void ChackCapacity() override;
};
