// Colours and shows what belongs to each state of the toggle on the same node.
#pragma once

#include "engine/ui/Controls.h"

class ToggleHelper : public Component {
    COMPONENT(ToggleHelper, Component, textColorStates, graphicColorStates, activeStates)
public:
    struct ColorState { Ref<Node> target; Colour onColor, offColor; };
    struct ActiveState { Ref<Node> target; bool showWhenOn = true; };

    void Refresh() { Show(GetNode().Need<Toggle>().IsOn()); }
    void OnEnable() override;
    void OnDisable() override;

private:
    void Show(bool isOn);
    std::vector<ColorState> textColorStates, graphicColorStates;
    std::vector<ActiveState> activeStates;
};
DESCRIBE(ToggleHelper::ColorState, (), (target, onColor, offColor))
DESCRIBE(ToggleHelper::ActiveState, (), (target, showWhenOn))
