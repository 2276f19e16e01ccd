#include "game/ui/ButtonHelper.h"

#include "engine/time/Tween.h"
#include "engine/ui/Touches.h"
#include "game/core/AudioControl.h"

COMPONENT_TYPE(ButtonHelper)
COMPONENT_TYPE(UITool)

static constexpr Colour DisabledOutlineColor{0.05f, 0.05f, 0.05f, 1};

void ButtonHelper::OnCreate() {
    Button* const button = GetNode().Get<Button>();
    for (int i = 0; i < GetNode().ChildCount() && !text; i++) text = GetNode().Child(i).Get<Label>();
    if (!button || !text || button->transition != "swap") return;
    textOutlineColor = text->outlineColour;
    button->onState.Add(Bind<&ButtonHelper::OnState>(this));
    OnState(button->GetState());
}

void ButtonHelper::OnState(Selectable::State state) {
    if (text) text->outlineColour = state == Selectable::State::Disabled ? DisabledOutlineColor : textOutlineColor;
}

void ButtonHelper::Show() {
    if (!IsChangeSize) return;
    Tweens::FinishAll(GetNode());
    Tweens::PunchScale(GetNode(), {-0.2f, -0.2f, -0.2f}, 0.15f, 1, 0).SetRealTime();
}

void UITool::OnFrame() {
    Node* const pressed = Touches::WentDown() ? Touches::Selected() : nullptr;
    if (!pressed || !pressed->Get<Button>()) return;
    AudioControl::ShowSFX("按钮点击");
    if (ButtonHelper* helper = pressed->Get<ButtonHelper>()) helper->Show();
}
