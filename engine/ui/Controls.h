// What answers to fingers. Listeners are called in the order they were added, to the end, even when one closes its owner.
#pragma once

#include "engine/object/Callback.h"
#include "engine/ui/Graphics.h"

enum class Transition { None, Tint, Swap };              // Swap: with the picture `disabled`
DESCRIBE_WORDS(Transition, None, Tint, Swap)

class Selectable : public Component {
    COMPONENT(Selectable, Component, interactable, deliberate, transition, disabled)
public:
    enum class State { Normal, Pressed, Selected, Disabled };
    bool IsInteractable() const;                         // by itself, and by all canvas groups above
    void SetInteractable(bool value);
    State GetState() const { return state; }
    Transition transition = Transition::Tint;
    std::string disabled;
    bool interactable = true;
    bool deliberate = false;                             // not for fingers that go on tapping what lay there
    Listeners<State> onState{"Selectable"};
    Colour Tint() const;                                 // multiplies its own picture
    void Refresh();                                      // its state, after something around it was switched on or off
    static void RefreshChanged();                        // once a frame: those whose flag was set by hand
    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override { if (IsActive()) Refresh(); }

protected:
    friend class Touches;
    virtual void Press(Vec2) {}                          // where, in pixels
    virtual void Drag(Vec2) {}
    virtual bool TakesDrags() const { return false; }
    virtual void Click() {}
    virtual void OnStateChange(State) {}
    void SetState(State value);
    State state = State::Normal;

private:
    SpriteRef enabledPicture;                            // while the other one shows
};

class Button : public Selectable {
    COMPONENT(Button, Selectable)
public:
    Listeners<> onClick{"Button"};
private:
    void Click() override { onClick(); }
};

class ToggleGroup : public Component { COMPONENT(ToggleGroup, Component) };

// One of its toggles is on; a tap on that one leaves it on.
class Toggle : public Selectable {
    COMPONENT(Toggle, Selectable, isOn, group)
public:
    bool IsOn() const { return isOn; }
    void SetOn(bool on);                                 // turns the others of its group off before its own notice
    void SetOnWithoutNotice(bool on);
    Listeners<bool> onChange{"Toggle"};
    Listeners<bool> onLook{"Toggle"};                    // also without notice: for what only shows its state
    Ref<Node> group;
protected:
    void Click() override;
private:
    void TurnOthersOff(bool notify);
    void Turn(bool on);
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
    void OnSettings() override;
private:
    void Press(Vec2 point) override { Drag(point); }
    void Drag(Vec2 point) override;
    bool TakesDrags() const override { return true; }
    void Show();
    float value = 0;
};

class Input : public Selectable {
    COMPONENT(Input, Selectable, text, placeholder, limit)
public:
    const std::string& GetText() const { return typed; }
    void SetText(std::string value);
    void SetTextWithoutNotice(std::string value);
    Listeners<const std::string&> onChange{"Input"}, onSubmit{"Input"};
    Ref<Node> text, placeholder;                         // two labels
    int limit = 0;                                       // letters that may be typed; 0: any number
    void Type(std::string_view letters);                 // "\b" deletes, "\n" submits
    void OnSettings() override;
private:
    void Show();
    std::string typed;
};

class Scroll : public Component {
    COMPONENT(Scroll, Component, content, across, down)
public:
    Ref<Node> content;
    bool across = false, down = true;
    Vec2 NormalisedPosition() const;                     // y: 1 = top, also when everything fits
    void SetNormalisedPosition(Vec2 position);
    void StopMoving();
    void OnFrame() override;
    void OnDisable() override { StopMoving(); }
private:
    friend class Touches;
    void Drag(Vec2 pixels);
    // How far the content reaches beyond the view, and how much of that lies hidden at the left and above.
    struct Reach { Vec2 room, hidden; };
    Reach Measure() const;
    void MoveBy(Vec2 units);
    void KeepPlace();
    Vec2 view, place;                                    // its size and its position in the last frame
    Vec2 velocity, recent;                               // units a second; since the last frame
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
    void OnDisable() override { Reset(); }
private:
    friend class Touches;
    void Press(Vec2 point);
    void Drag(Vec2 point);
    void Tell(Vec2 value);
    Vec2 direction, start;                               // where the finger went down, in pixels
    Vec2 baseHome, knobHome;
    bool isHeld = false;
};
