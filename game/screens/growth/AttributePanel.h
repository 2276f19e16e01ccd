// All that the hero is made of, in numbers.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/ui/BasePanel.h"

class AttributePanel : public PopUpPanel { COMPONENT(AttributePanel, PopUpPanel) };

// One row: the attribute's name on its own node, the value on the child "Value".
class AttributeUI : public Component {
    COMPONENT(AttributeUI, Component, Attribute)
public:
    int Attribute = 0;

    void OnCreate() override;

private:
    void OnAttributeRefresh(const EvtArgs& args) { if (args.Get<int>(0) == Attribute) RefreshValue(); }
    void RefreshValue();
};
