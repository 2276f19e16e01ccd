// Shows what belongs to each state of a toggle where the game's own ToggleHelper isn't linked in.
#include "engine/ui/Controls.h"
#include "tools/uishot/Sample.h"

namespace {
struct ActiveLook { Ref<Node> target; bool showWhenOn = true; };
DESCRIBE(ActiveLook, (), (target, showWhenOn))
struct TextLook { Ref<Node> target; Colour onColor, offColor; };
DESCRIBE(TextLook, (), (target, onColor, offColor))

class ToggleLook : public Component {
    COMPONENT(ToggleLook, Component, activeStates, textColorStates)
public:
    std::vector<ActiveLook> activeStates;
    std::vector<TextLook> textColorStates;

    // Show is called once by hand, so the look fits the toggle before its first change.
    void OnEnable() override {
        Toggle& toggle = GetNode().Need<Toggle>();
        toggle.onChange.Add(Bind<&ToggleLook::Show>(this));
        Show(toggle.IsOn());
    }
    // Takes back the binding that OnEnable added, or each turn off and on would add another.
    // Without a toggle there is nothing to take back.
    void OnDisable() override { if (Toggle* toggle = GetNode().Get<Toggle>()) toggle->onChange.Remove(Bind<&ToggleLook::Show>(this)); }
    void Show(bool isOn) {
        // A target with showWhenOn false is active while the toggle is off, as false == false.
        for (const ActiveLook& each : activeStates) if (each.target) each.target->SetActive(isOn == each.showWhenOn);
        for (const TextLook& each : textColorStates)
            if (Label* label = each.target ? each.target->Get<Label>() : nullptr) label->colour = isOn ? each.onColor : each.offColor;
    }
};
}

// Registers a renamed copy of the type, unless the name is already taken. The copy is static, so
// it lives until the program ends.
void StandInForToggleHelper() {
    static ComponentType type = ToggleLook::StaticType();
    type.name = "ToggleHelper";
    if (!ComponentType::Find(type.name)) ComponentType::Register(type);
}
