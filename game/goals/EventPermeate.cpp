/*
 * Passes touches on this node to another control, the target, as if that had been touched. Press
 * takes hold of the target, and Follow and OnFrame let go once it can't be pressed any more.
 * Release moves it from `pressed` to `released`, where Click picks it up, so a click must come
 * after a release that wasn't cancelled.
 */
#include "game/goals/EventPermeate.h"

#include "engine/ui/Controls.h"
#include "game/ui/ButtonHelper.h"

COMPONENT_TYPE(EventPermeate)

using Kind = Touches::Kind;

void EventPermeate::OnCreate() {
    onDown.Add(Bind<&EventPermeate::Press>(this));
    onMove.Add(Bind<&EventPermeate::Follow>(this));
    onUp.Add(Bind<&EventPermeate::Release>(this));
    onClick.Add(Bind<&EventPermeate::Click>(this));
}

void EventPermeate::SetTarget(Node* value) {
    if (target == value) return;
    // Cancel comes first, so that the old target still gets its Exit and Up.
    Cancel();
    target = value;
}

bool EventPermeate::CanInteract(const Node* control) {
    const Selectable* const found = control ? control->Get<Selectable>() : nullptr;
    return found && found->IsActive() && found->IsInteractable();
}

bool EventPermeate::CanPress(const Node* control, Vec2 point) {
    return CanInteract(control) && std::ranges::any_of(Touches::AllAt(point), [&](const Node* hit) { return hit->IsBelow(*control); });
}

void EventPermeate::Press(const TouchEvent& event) {
    if (pressed) return;                                 // a second finger
    released = nullptr;
    // CanPress is false without a target, so the target is used only when there is one.
    if (!CanPress(target.Get(), event.point) || Touches::IsSecondTap(*target, event.point)) return;
    pressed = target;
    press = event;
    UITool::ShowPress(*pressed);
    Touches::Deliver(*pressed, Kind::Enter, event);
    // Handling Enter may have cancelled the press, hence the second look.
    if (pressed) Touches::Deliver(*pressed, Kind::Down, event);
}

void EventPermeate::Follow(const TouchEvent& event) {
    if (!pressed || event.pointer != press.pointer) return;
    // Kept for OnFrame and Cancel, which have no event of their own and need the last point.
    press = event;
    if (!CanPress(pressed.Get(), event.point)) Cancel();
}

// It may have been covered or switched off under the finger.
void EventPermeate::OnFrame() { if (pressed && !CanPress(pressed.Get(), press.point)) Cancel(); }

void EventPermeate::Release(const TouchEvent& event) {
    if (!pressed || event.pointer != press.pointer) return;
    if (!CanPress(pressed.Get(), event.point)) return Cancel();
    // Cleared before anything is delivered, so a Cancel during Up can't end the same press twice.
    released = std::exchange(pressed, nullptr);
    Touches::Deliver(*released, Kind::Up, event);
    if (released) Touches::Deliver(*released, Kind::Exit, event);
}

void EventPermeate::Click(const TouchEvent& event) {
    if (event.pointer != press.pointer) return;
    const Ref<Node> control = std::exchange(released, nullptr);
    // No click if the target was changed or became unusable since the release.
    if (control && control == target && CanPress(control.Get(), event.point)) Touches::Deliver(*control, Kind::Click, event);
}

void EventPermeate::Cancel() {
    released = nullptr;
    const Ref<Node> held = std::exchange(pressed, nullptr);
    // Here the control sees the finger leave before it lifts, whereas Release sends Up first.
    if (held) Touches::Deliver(*held, Kind::Exit, press);
    if (held) Touches::Deliver(*held, Kind::Up, press);
}
