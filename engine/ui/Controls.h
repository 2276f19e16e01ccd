// What answers to fingers. Listeners are called in the order they were added, to the end, even when one closes its owner.
#pragma once

#include "engine/object/Callback.h"
#include "engine/ui/Graphics.h"

class Selectable : public Component {
    COMPONENT(Selectable, Component, interactable, transition, disabled)
public:
    enum class State { Normal, Pressed, Selected, Disabled };
    bool IsInteractable() const;                         // by itself, and by all canvas groups above
    void SetInteractable(bool value);
    State GetState() const { return state; }
    std::string transition = "tint";                     // "none", "tint", or "swap" with the picture `disabled`
    std::string disabled;
    bool interactable = true;
    Listeners<State> onState{"Selectable"};
    void OnEnable() override;
    void OnSettings() override;

protected:
    friend class Touches;
    virtual void Press() {}
    virtual void Click() {}
    void SetState(State value);
    State state = State::Normal;
};

class Button : public Selectable {
    COMPONENT(Button, Selectable)
public:
    Listeners<> onClick{"Button"};
private:
    void Click() override { onClick(); }
};

class ToggleGroup : public Component { COMPONENT(ToggleGroup, Component) };

class Toggle : public Selectable {
    COMPONENT(Toggle, Selectable, isOn, group)
public:
    bool IsOn() const { return isOn; }
    void SetOn(bool on);                                 // turns the others of its group off before its own notice
    void SetOnWithoutNotice(bool on);
    Listeners<bool> onChange{"Toggle"};
    Ref<Node> group;
private:
    void Click() override;
    bool isOn = false;
};

class Slider : public Selectable {
    COMPONENT(Slider, Selectable, value, fill, knob)
public:
    float GetValue() const { return value; }
    void SetValue(float v);
    void SetValueWithoutNotice(float v);
    Listeners<float> onChange{"Slider"};
    Ref<Node> fill, knob;
private:
    friend class Touches;
    float value = 0;
};

class Input : public Selectable {
    COMPONENT(Input, Selectable, text, placeholder)
public:
    const std::string& GetText() const { return typed; }
    void SetText(std::string value);
    void SetTextWithoutNotice(std::string value);
    Listeners<const std::string&> onChange{"Input"}, onSubmit{"Input"};
    Ref<Node> text, placeholder;                         // two labels
private:
    friend class Touches;
    std::string typed;
};

class Scroll : public Component {
    COMPONENT(Scroll, Component, content, across, down)
public:
    Ref<Node> content;
    bool across = false, down = true;
    Vec2 NormalisedPosition() const;                     // y: 1 = top; 0 when everything fits
    void SetNormalisedPosition(Vec2 position);
    void StopMoving();
    void OnFrame() override;
private:
    friend class Touches;
    Vec2 velocity;
    bool isDragged = false;
};

class Joystick : public Component {
    COMPONENT(Joystick, Component, base, knob, reach)
public:
    Ref<Node> base, knob;                                // shown where the finger went down
    float reach = 130;                                   // units to full speed
    Vec2 Direction() const { return direction; }         // length 0 to 1
    bool IsHeld() const { return isHeld; }
    void Reset();
    Listeners<Vec2> onChange{"Joystick"};
private:
    friend class Touches;
    Vec2 direction;
    bool isHeld = false;
};

// Shows a number with pictures of digits.
class DigitImages : public Component {
    COMPONENT(DigitImages, Component, gap)
public:
    float gap = 0;
    void Show(const std::string& digits);
};
