/*
 * Keeps the state of the controls on a screen, changes it on input and tells listeners. Running
 * controls and canvas groups stand in lists that are walked to notice when `interactable` was
 * written directly; Refresh then works out the state and SetState shows and reports it. Toggles,
 * sliders and texts have two ways to change: one is silent, the other compares first and calls
 * `onChange` only for a real change. The joystick expects Press, then Drag, then Reset, which puts
 * its parts back where Press found them.
 */
#include "engine/ui/Controls.h"

#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"

COMPONENT_TYPE(CanvasGroup)
COMPONENT_TYPE(Selectable)
COMPONENT_TYPE(Button)
COMPONENT_TYPE(ToggleGroup)
COMPONENT_TYPE(Toggle)
COMPONENT_TYPE(Slider)
COMPONENT_TYPE(Input)
COMPONENT_TYPE(Joystick)

// ---------------------------------------------------------------------------------------------------- what all share

static std::vector<Selectable*>& Running() {
    static std::vector<Selectable*> controls;
    return controls;
}

// One switched-off group anywhere above, or on the node itself, is enough to say no. Groups that
// aren't enabled don't count.
bool Selectable::IsInteractable() const {
    if (!interactable) return false;
    for (const Node* node = &GetNode(); node; node = node->Parent())
        if (const CanvasGroup* group = node->Get<CanvasGroup>(); group && group->IsEnabled() && !group->interactable) return false;
    return true;
}

void Selectable::SetInteractable(bool value) {
    interactable = value;
    Refresh();
}

// Leaves only Disabled for Normal, so a control that is pressed or selected stays so when it is
// refreshed.
void Selectable::Refresh() {
    if (!IsInteractable()) SetState(State::Disabled);
    else if (state == State::Disabled) SetState(State::Normal);
}

void Selectable::RefreshChanged() {
    for (size_t i = 0; i < Running().size(); i++)        // listeners may switch others off
        if (Selectable& each = *Running()[i]; each.interactable == (each.state == State::Disabled)) each.Refresh();
}

// All below a node, for who tells them something: any of them may end another.
template <class T>
static std::vector<Ref<T>> RefsBelow(Node& node, bool withInactive) {
    const std::vector<T*> all = node.GetAllInChildren<T>(withInactive);
    return {all.begin(), all.end()};
}

static std::vector<CanvasGroup*>& Groups() {
    static std::vector<CanvasGroup*> groups;
    return groups;
}

void CanvasGroup::OnEnable() {
    Groups().push_back(this);
    // Controls are taken to be on, so a group that starts with `interactable` false counts as
    // changed at the next FollowChanges and its controls are told.
    wasInteractable = true;
}

void CanvasGroup::OnDisable() {
    std::erase(Groups(), this);
    // Only a group that was last seen switched off can have been holding controls back.
    if (!wasInteractable) for (Selectable* each : GetNode().GetAllInChildren<Selectable>(false)) each->Refresh();
}

void CanvasGroup::FollowChanges() {
    for (size_t i = 0; i < Groups().size(); i++) {
        CanvasGroup& group = *Groups()[i];
        // Stores the new value and compares the old one with it, so each change is passed on once.
        if (std::exchange(group.wasInteractable, group.interactable) == group.interactable) continue;
        // The controls are gathered before the first is told, and `group` isn't touched after
        // that, as a listener may end it or any of them.
        for (const Ref<Selectable>& each : RefsBelow<Selectable>(group.GetNode(), false)) if (each) each->Refresh();
    }
}

void Selectable::SetState(State value) {
    if (state == value) return;
    state = value;
    Image* image = GetNode().Get<Image>();
    if (image && transition == Transition::Swap) {
        const SpriteRef other = Sprite::Find(disabled.empty() ? "btn_disabled" : disabled);
        const bool isShown = image->picture == other;
        // Remembers the normal picture only if the disabled one isn't showing yet. Otherwise the
        // disabled picture would be kept as the normal one and never go away.
        if (state == State::Disabled && !isShown) enabledPicture = std::exchange(image->picture, other);
        else if (state != State::Disabled && isShown && enabledPicture) image->picture = std::exchange(enabledPicture, nullptr);
    }
    // By now the state and the picture are both new, so whoever is told sees the finished change.
    OnStateChange(state);
    onState(state);
}

Colour Selectable::Tint() const {
    if (transition == Transition::None) return {};
    if (state == State::Pressed) return {0.86f, 0.84f, 0.9f, 1};
    // With Swap the other picture already shows that it is disabled, so only Tint darkens it.
    if (state == State::Disabled && transition == Transition::Tint) return {0.62f, 0.6f, 0.7f, 1};
    return {};
}

void Selectable::OnEnable() {
    Running().push_back(this);
    // Groups above may have changed while the control was off and out of the list.
    Refresh();
}

void Selectable::OnDisable() {
    std::erase(Running(), this);
    // A control switched off while held would otherwise come back still pressed.
    if (state == State::Pressed || state == State::Selected) SetState(State::Normal);
}

// ---------------------------------------------------------------------------------------------------- toggles

void Toggle::Click() { if (!isOn || !group) SetOn(!isOn); }

void Toggle::TurnOthersOff(bool notify) {
    if (!group) return;
    for (const Ref<Toggle>& other : RefsBelow<Toggle>(*group, true)) {
        // The reference is tested each time because a listener of an earlier toggle may have ended
        // this one. Toggles below that name a different group are left alone.
        if (!other || other == this || !other->isOn || other->group != group) continue;
        if (notify) other->SetOn(false);
        else other->Turn(false);
    }
}

void Toggle::Turn(bool on) {
    // Set before anyone is told, so a listener that asks finds the new value. `onLook` is called
    // for silent changes too.
    isOn = on;
    onLook(on);
}

void Toggle::SetOn(bool on) {
    if (isOn == on) return;
    Turn(on);
    // The others go off before `onChange` reports this one, so its listeners find a single toggle
    // on. Switching off doesn't come back here, so it can't go round in circles.
    if (on) TurnOthersOff(true);
    onChange(on);
}

void Toggle::SetOnWithoutNotice(bool on) {
    Turn(on);
    if (on) TurnOthersOff(false);
}

// ---------------------------------------------------------------------------------------------------- sliders

void Slider::OnSettings() {
    value = Clamp01(value);
    Show();
}

void Slider::Show() {
    if (Image* image = fill ? fill->Get<Image>() : nullptr) {
        if (image->fill.kind == FillKind::None) image->fill.kind = FillKind::Across;
        image->SetFillAmount(value);
    }
    if (Rect* rect = GetNode().GetRect()) rect->MarkArrangement();           // the knob follows
}

void Slider::SetValueWithoutNotice(float v) {
    value = Clamp01(v);
    Show();
}

void Slider::SetValue(float v) {
    const float before = value;
    SetValueWithoutNotice(v);
    // Compared after clamping: dragging on past the end, from 1 to 1.5, gives 1 again and tells
    // nobody.
    if (value != before) onChange(value);
}

void Slider::Drag(Vec2 point) {
    const Node& track = fill ? *fill : GetNode();
    Vec2 local;
    if (!Screen::ToLocal(track, point, local)) return;
    const Rect2 area = track.GetRect()->Area();
    // The share of the width from the left edge: in an area from -100 and 200 wide, 50 gives 150 /
    // 200 = 0.75. Points beyond the edges are clamped by SetValue.
    if (area.w > 0) SetValue((local.x - area.x) / area.w);
}

// ---------------------------------------------------------------------------------------------------- typed texts

void Input::OnSettings() { Show(); }

void Input::Show() {
    if (Label* label = text ? text->Get<Label>() : nullptr) {
        // Set before measuring, since the width that counts is that of the new text.
        label->SetText(typed);
        const bool isTooLong = label->PreferredSize().x > text->GetRect()->Size().x;
        label->align = isTooLong ? Align::Right : Align::Left;               // the end of a long one shows
    }
    if (placeholder) placeholder->SetActive(typed.empty());
}

void Input::SetTextWithoutNotice(std::string value) {
    typed = std::move(value);
    Show();
}

void Input::SetText(std::string value) {
    if (typed == value) return;
    SetTextWithoutNotice(std::move(value));
    onChange(std::string(typed));                        // a copy: a listener may write another text
}

void Input::Type(std::string_view letters) {
    // Letters are gathered in a copy, so several typed at once make one change and one call of
    // `onChange`.
    std::string value = typed;
    // In UTF-8 the further bytes of a character begin with the bits 10. Counting the others counts
    // characters, so `limit` isn't in bytes; 0 or less means no limit.
    const auto begins = [](char byte) { return (byte & 0xC0) != 0x80; };     // a character
    const auto isFull = [&] { return limit > 0 && std::ranges::count_if(value, begins) >= limit; };
    while (!letters.empty()) {
        const char32_t letter = NextLetter(letters);
        if (letter == '\n' || letter == '\r') {
            // The text is stored before it is submitted, and letters after the line break are
            // dropped.
            SetText(value);
            return onSubmit(std::string(typed));
        }
        // Takes off the further bytes first, then the one that begins the character: é, C3 A9,
        // loses both.
        if (letter == '\b') {                            // a whole character
            while (!value.empty() && !begins(value.back())) value.pop_back();
            if (!value.empty()) value.pop_back();
        } else if (letter >= ' ' && letter != 0x7F && !isFull()) value += ToUtf8(letter);
    }
    SetText(value);
}

// ---------------------------------------------------------------------------------------------------- the joystick

void Joystick::Tell(Vec2 value) {
    if (direction == value) return;
    direction = value;
    onChange(value);
}

void Joystick::Press(Vec2 point) {
    start = point;
    // Set before the checks below, so a joystick without a base still gives directions.
    isHeld = true;
    Vec2 local;
    if (!base || !base->GetRect() || !Screen::ToLocal(GetNode(), point, local)) return;
    // Read before the base jumps to the finger, for Reset to bring it back.
    baseHome = base->GetRect()->AnchoredPosition();
    if (knob && knob->GetRect()) knobHome = knob->GetRect()->AnchoredPosition();
    base->SetPosition(GetNode().World().Point({local.x, local.y, 0}));
}

void Joystick::Drag(Vec2 point) {
    if (!isHeld) return;
    // Turns window pixels into a share of `reach`: at a scale of 2 and a reach of 50, 30 pixels
    // make 0.3. The minimum of 1 prevents a division by zero.
    Vec2 pull = (point - start) / (Screen::UnitScale() * std::max(reach, 1.f));
    if (pull.Length() > 1) pull = pull.Normalised();
    if (knob && knob->GetRect()) knob->GetRect()->SetAnchoredPosition(knobHome + pull * reach);
    Tell(pull);
}

void Joystick::Reset() {
    // The homes are only used after a Press, and only once. Tell runs in either case but stays
    // silent if the direction was already at rest.
    if (std::exchange(isHeld, false)) {
        if (base && base->GetRect()) base->GetRect()->SetAnchoredPosition(baseHome);
        if (knob && knob->GetRect()) knob->GetRect()->SetAnchoredPosition(knobHome);
    }
    Tell({});
}

// ---------------------------------------------------------------------------------------------------- digits
