// The place of one teleport building: it costs nothing, and each keeps its own counter.
#pragma once

#include "game/world/village/Unlock.h"

class Unlcok_TelFactory : public Unlock {
    COMPONENT(Unlcok_TelFactory, Unlock)
public:
    std::string SaveKey() const override { return Unlock::SaveKey() + std::to_string(index); }
    void OnCreate() override;

protected:
    bool CanBeBuilt() const override { return false; }

private:
    int index = 0;                                       // among its siblings
};
