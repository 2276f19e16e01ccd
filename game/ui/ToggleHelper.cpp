/*
 * While enabled, it listens to the toggle's onLook and applies the colours and visibility set for
 * the new state. Enabling also applies the present state, as changes made while it was disabled
 * went unheard.
 */
#include "game/ui/ToggleHelper.h"

COMPONENT_TYPE(ToggleHelper)

void ToggleHelper::OnEnable() {
    GetNode().Need<Toggle>().onLook.Add(Bind<&ToggleHelper::Show>(this));
    Refresh();
}

void ToggleHelper::OnDisable() { if (Toggle* toggle = GetNode().Get<Toggle>()) toggle->onLook.Remove(Bind<&ToggleHelper::Show>(this)); }

void ToggleHelper::Show(bool isOn) {
    for (const std::vector<ColorState>* states : {&textColorStates, &graphicColorStates})
        for (const ColorState& each : *states)
            if (Graphic* graphic = each.target ? each.target->Get<Graphic>() : nullptr)
                graphic->colour = isOn ? each.onColor : each.offColor;
    // With showWhenOn false the node shows while the toggle is off.
    for (const ActiveState& each : activeStates) if (each.target) each.target->SetActive(isOn == each.showWhenOn);
}
