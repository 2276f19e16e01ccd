// The inner fire has risen a stage: what it gives from now on.
#pragma once

#include "game/ui/BasePanel.h"

class EvolutionFinishPanel : public BasePanel {
    COMPONENT(EvolutionFinishPanel, BasePanel)
public:
    void Init() override;
};
