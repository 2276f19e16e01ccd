// A room that draws the hero in while the camera comes closer.
#pragma once

#include "game/world/village/BaseMachine.h"

class GeneModificationRoom : public BaseMachine {
    COMPONENT(GeneModificationRoom, BaseMachine)
public:
    Routine IReleaseResources() override;
    void OnMade() override;

private:
    Ref<Node> TargetPoint;
};
