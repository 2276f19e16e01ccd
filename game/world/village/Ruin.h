// What is left of a building, until it is built anew.
#pragma once

#include "engine/object/Component.h"
#include "game/core/GameTypes.h"

class EvtArgs;

class Ruin : public Component {
    COMPONENT(Ruin, Component, BuildType)
public:
    void OnStart() override;

private:
    void OnBuildUnlock(const EvtArgs& args);
    UnlockBuildType BuildType = UnlockBuildType::HomeArea;
};
