/*
 * Gives buttons their feedback. UITool goes through the new touches of each frame and passes a
 * touched control to ShowPress, which plays the click and lets a ButtonHelper, if there is one,
 * squash the button. Apart from that, the helper follows the button's state to recolour the
 * outline of its label.
 */
#include "game/ui/ButtonHelper.h"

#include "engine/ui/Touches.h"
#include "game/core/AudioControl.h"

COMPONENT_TYPE(ButtonHelper)
COMPONENT_TYPE(UITool)

static constexpr Colour DisabledOutlineColor{0.05f, 0.05f, 0.05f, 1};

void ButtonHelper::OnCreate() {
    Button* const button = GetNode().Get<Button>();
    for (int i = 0; i < GetNode().ChildCount() && !text; i++) text = GetNode().Child(i).Get<Label>();
    if (!button || !text || button->transition != Transition::Swap) return;
    textOutlineColor = text->outlineColour;
    button->onState.Add(Bind<&ButtonHelper::OnState>(this));
    // Applied once by hand, so that a button which starts disabled has its dark outline without
    // waiting for a change.
    OnState(button->GetState());
}

void ButtonHelper::OnState(Selectable::State state) {
    if (text) text->outlineColour = state == Selectable::State::Disabled ? DisabledOutlineColor : textOutlineColor;
}

void ButtonHelper::Show() {
    if (!IsChangeSize) return;
    Tweens::FinishAll(GetNode());
    squash = Tweens::PunchScale(GetNode(), {-0.2f, -0.2f, -0.2f}, 0.15f, 1, 0).SetRealTime();
}

void ButtonHelper::OnDisable() { squash.Stop(true); }

void UITool::ShowPress(Node& control) {
    if (!control.Get<Button>()) return;
    AudioControl::ShowSFX("按钮点击");
    if (ButtonHelper* helper = control.Get<ButtonHelper>()) helper->Show();
}

void UITool::OnFrame() { for (const Touches::Down& each : Touches::NewDowns()) if (each.control) ShowPress(*each.control); }
