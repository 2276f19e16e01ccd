// What all buttons have in common: they give way under the finger, and the word on a disabled one gets a black outline.
#pragma once

#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"

class ButtonHelper : public Component {
    COMPONENT(ButtonHelper, Component, IsChangeSize)
public:
    bool IsChangeSize = true;

    void Show();                                         // it is pressed
    void OnCreate() override;
    void OnDisable() override;

private:
    void OnState(Selectable::State state);
    Ref<Label> text;
    Colour textOutlineColor;
    Tween squash;
};

// Stands once among the screens: every button clicks when it is touched.
class UITool : public Component {
    COMPONENT(UITool, Component)
public:
    static void ShowPress(Node& control);                // nothing for what isn't a button
    void OnFrame() override;
};
