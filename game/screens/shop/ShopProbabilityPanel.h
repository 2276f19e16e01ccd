// The odds of one draw box, as its draws go by them.
#pragma once

#include "game/ui/BasePanel.h"

class ShopBoxModel;

class ShopProbabilityPanel : public BasePanel {
    COMPONENT(ShopProbabilityPanel, BasePanel)
public:
    using BasePanel::Init;
    void Init(const ShopBoxModel& boxModel);
    static const char* NounOf(const ShopBoxModel& boxModel);                 // what it yields
};
