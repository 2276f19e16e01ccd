/*
 * Turns what fingers do into presses, drags and clicks on controls, listeners, joysticks and
 * scroll views. Press, Move, Release and Cancel just fill a queue; Run empties it in order and
 * passes each step to Begin, Drag or End, which keep a finger's state in its Pointer. Begin
 * settles who gets the press, Drag settles once per press who gets the movement, and End decides
 * on the click by looking again at what lies under the finger. Handlers may remove what they
 * belong to, so targets are held as Ref and tested again between calls.
 */
#include "engine/ui/Touches.h"

#include "engine/base/Guard.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Shown.h"

COMPONENT_TYPE(TouchListener)

static constexpr float DragThreshold = 24;               // units: a thumb is never quite still
static constexpr float SecondTapDistance = 48;           // units
static constexpr double SecondTapDelay = 0.3;            // real seconds
static constexpr double TappingDelay = 1.2;              // between two taps of somebody who goes on tapping

// A finger's state, which stays in the map after the release: its last point can still be asked
// for, and the next press sets the targets anew.
struct Touches::Pointer {
    int id = 0;
    // `isDragging` stays set until the next press. `wentDown` lasts from the Run that handled the
    // press to the start of the next, even if the finger was lifted in between.
    bool isDown = false, isDragging = false, wentDown = false;
    Vec2 at, start;
    Ref<Node> hit;                                       // the topmost thing where it went down
    Ref<Selectable> control;                             // what it presses
    Ref<TouchListener> listener;
    Ref<Joystick> joystick;
    bool steers = false;                                 // the first finger on the joystick; another one only taps
    Ref<Scroll> scroll;                                  // what it drags, or who hears of that
    Ref<TouchListener> dragged;
    bool isInside = false;                               // still over the listener
};

namespace {
enum class Step { Press, Move, Release, Cancel };
struct Waiting { Step step; int pointer; Vec2 point; };
std::vector<Waiting> waiting;
Ref<Node> selected;
// The time lies far back, so that the first tap of the program is not taken for a second one.
struct { Ref<Node> control; Vec2 point; double time = -1e9; } lastClick;
struct Tapping { Vec2 point; double time; Ref<Selectable> meant; };          // its last tap, and what its first one hit
std::vector<Tapping> tappings;                           // that go on

// The result points into `tappings`, so it must be used before the next call or push_back, either
// of which can move the elements.
Tapping* TappingAt(Vec2 point) {
    constexpr float distance = SecondTapDistance * 2;    // a thumb in a hurry strays
    std::erase_if(tappings, [](const Tapping& each) { return Time::RealNow() >= each.time + TappingDelay; });
    const auto isNear = [&](const Tapping& each) { return Distance(point, each.point) < distance * Screen::UnitScale(); };
    const auto found = std::ranges::find_if(tappings, isNear);
    return found == tappings.end() ? nullptr : &*found;
}
// Once what he meant is gone, as its screen is, who still goes on means what he sees.
void RememberTap(Vec2 point, Selectable* control) {
    // A series begins with a tap that has a control, and later taps move its place and time but
    // keep that control. When the control is gone the series is no longer renewed, and runs out
    // 1.2 seconds after its last tap.
    Tapping* const tapping = TappingAt(point);
    if (!tapping && control) tappings.push_back({point, Time::RealNow(), control});
    else if (tapping && tapping->meant) tapping->point = point, tapping->time = Time::RealNow();
}
void RememberClick(Node& control, Vec2 point) { lastClick = {control, point, Time::RealNow()}; }
}

std::map<int, Touches::Pointer>& Touches::All() {
    static std::map<int, Pointer> pointers;
    return pointers;
}

Touches::Pointer& Touches::Find(int id) {
    // Creates the entry at the first question. Elements of a std::map stay where they are, so a
    // reference held by Run survives when a handler asks for a new finger.
    Pointer& pointer = All()[id];
    pointer.id = id;
    return pointer;
}

void Touches::Press(int pointer, Vec2 point) { waiting.push_back({Step::Press, pointer, point}); }
void Touches::Move(int pointer, Vec2 point) {            // only the last place counts
    // Joined only with a Move directly before it. If another finger's step lies between, both
    // stay, which keeps the order among fingers.
    if (!waiting.empty() && waiting.back().step == Step::Move && waiting.back().pointer == pointer) waiting.back().point = point;
    else waiting.push_back({Step::Move, pointer, point});
}
void Touches::Release(int pointer, Vec2 point) { waiting.push_back({Step::Release, pointer, point}); }
void Touches::Cancel(int pointer) { waiting.push_back({Step::Cancel, pointer, {}}); }

void Touches::Wheel(float notches) {
    const std::vector<Node*> hits = AllAt(Point());
    Scroll* const scroll = hits.empty() ? nullptr : hits.front()->GetInParents<Scroll>();
    if (!scroll || !scroll->IsActive()) return;
    scroll->StopMoving();
    // Scroll::Drag divides by the unit scale, so it is multiplied in here: a notch asks for 120
    // units at any window size.
    scroll->Drag({0, -notches * 120 * Screen::UnitScale()});
}

std::vector<Touches::Down> Touches::NewDowns() {
    std::vector<Down> downs;
    for (const auto& [id, pointer] : All()) {
        // A press on nothing, or on a control that can't be used, is still reported, with a null
        // node.
        const bool presses = pointer.control && pointer.control->IsInteractable();
        if (pointer.wentDown) downs.push_back({pointer.at, presses ? &pointer.control->GetNode() : nullptr});
    }
    return downs;
}
bool Touches::IsDown(int pointer) { return Find(pointer).isDown; }
Vec2 Touches::Point(int pointer) { return Find(pointer).at; }

Node* Touches::Selected() { return selected.Get(); }
void Touches::Select(Node* node) { selected = node; }

bool Touches::IsSecondTap(const Node& control, Vec2 point) {
    const Selectable* const pressed = control.Get<Selectable>();
    // Two cases refuse a tap. A deliberate control refuses it while a series goes on here that
    // began on something else. Other than that, a click at 10.0 makes a tap at 10.2 close by count
    // as its second if it meets another control; at 10.4 it would be a new one. The same control
    // may be clicked as fast as one likes.
    const Tapping* const tapping = pressed && pressed->deliberate ? TappingAt(point) : nullptr;
    if (tapping && tapping->meant != pressed) return true;
    return Time::RealNow() < lastClick.time + SecondTapDelay && Distance(point, lastClick.point) < SecondTapDistance * Screen::UnitScale()
        && lastClick.control != &control;
}

bool Touches::WantsText() { return selected && selected->Get<Input>(); }
void Touches::Type(const std::string& text) {
    Input* const input = selected ? selected->Get<Input>() : nullptr;
    if (input && input->IsInteractable()) input->Type(text);
}

// ---------------------------------------------------------------------------------------------------- what lies under a finger

static bool IsTouchable(const Node& node) {
    for (const auto& component : node.Components()) {
        const bool isGraphic = component->IsActive() && component->Type().Is(Graphic::StaticType());
        if (isGraphic && static_cast<const Graphic&>(*component).StopsTouches()) return true;
    }
    return node.Get<Scroll>() || node.Get<Joystick>();   // they answer everywhere in their node
}

template <class Visitor> static void VisitAt(Vec2 point, Visitor&& isLast) {
    // Before the collecting, because masks and hits are worked out from the rects.
    Layout::UpdateAll();
    const std::vector<Shown>& all = Shown::Collect();
    // From the end, as later entries lie in front. `all` is the shared list, so a visitor must not
    // cause another Collect while this runs.
    for (size_t i = all.size(); i-- > 0;) {
        const Shown& shown = all[i];
        if (!shown.takesTouches || !shown.mask.Contains(point) || !IsTouchable(*shown.node)) continue;
        if (Screen::Contains(*shown.node, point) && isLast(*shown.node)) return;
    }
}

std::vector<Node*> Touches::AllAt(Vec2 point) {
    std::vector<Node*> hits;
    VisitAt(point, [&](Node& hit) {
        hits.push_back(&hit);
        return false;
    });
    return hits;
}

Node* Touches::TopAt(Vec2 point, const Node* except) {
    Node* top = nullptr;
    VisitAt(point, [&](Node& hit) {
        // What hangs below `except` is passed over, and the search goes on behind it.
        if (!except || !hit.IsBelow(*except)) top = &hit;
        return top != nullptr;
    });
    return top;
}

// ---------------------------------------------------------------------------------------------------- from press to click

// The joystick covers the world: a tap on it also reaches a button that stands there.
static Selectable* WorldControl(const std::vector<Node*>& hits) {
    // The hits come from front to back, so the foremost control in the world wins.
    for (const Node* hit : hits) {
        const Canvas* canvas = Canvas::Of(*hit);
        if (!canvas || !canvas->IsInWorld()) continue;
        if (Selectable* control = hit->GetInParents<Selectable>()) return control;
    }
    return nullptr;
}

static bool Presses(const TouchListener& listener) {
    // One that hears only of entering, leaving or dragging doesn't take the press, and Begin looks
    // further up.
    return !listener.onDown.IsEmpty() || !listener.onUp.IsEmpty() || !listener.onClick.IsEmpty() || !listener.onMove.IsEmpty();
}

void Touches::Begin(Pointer& pointer) {
    const std::vector<Node*> hits = AllAt(pointer.at);
    pointer.isDown = pointer.wentDown = true, pointer.isDragging = false;
    pointer.start = pointer.at;
    pointer.hit = hits.empty() ? nullptr : hits.front();
    pointer.control = nullptr, pointer.listener = nullptr, pointer.joystick = nullptr, pointer.scroll = nullptr, pointer.dragged = nullptr;
    for (Node* node = pointer.hit.Get(); node; node = node->Parent()) {      // the nearest that takes presses
        if (Joystick* joystick = node->Get<Joystick>(); joystick && joystick->IsActive()) {
            pointer.joystick = joystick, pointer.control = WorldControl(hits);
            break;
        }
        // A control and a listener on the same node both get the press; the walk ends at the first
        // node that has either.
        Selectable* const control = node->Get<Selectable>();
        TouchListener* const listener = node->Get<TouchListener>();
        if (control && control->IsActive()) pointer.control = control;
        if (listener && listener->IsActive() && Presses(*listener)) pointer.listener = listener;
        if (pointer.control || pointer.listener) break;
    }
    // Only the control is dropped. A listener or joystick still gets this press.
    if (pointer.control && IsSecondTap(pointer.control->GetNode(), pointer.at)) pointer.control = nullptr;
    Selectable* const control = pointer.control.Get();
    // Pressing anything else takes the selection away, and with it the target of typed text.
    Select(control && control->IsInteractable() ? &control->GetNode() : nullptr);
    // Has to be asked before Press below, while the joystick can still be free.
    pointer.steers = pointer.joystick && !pointer.joystick->IsHeld();
    if (pointer.steers) pointer.joystick->Press(pointer.at);
    const TouchEvent event{pointer.id, pointer.at, {}};
    pointer.isInside = bool(pointer.listener);
    if (pointer.listener) pointer.listener->onEnter(event);
    // Tested once more, since onEnter may have removed the listener; the same goes for the control
    // after SetState.
    if (pointer.listener) pointer.listener->onDown(event);
    if (!pointer.control || !pointer.control->IsInteractable()) return;
    pointer.control->SetState(Selectable::State::Pressed);
    if (pointer.control) pointer.control->Press(pointer.at);
}

void Touches::LetGo(Pointer& pointer) {                  // without a click
    // Another state that was set in the meantime is left as it is.
    if (pointer.control && pointer.control->GetState() == Selectable::State::Pressed) pointer.control->SetState(Selectable::State::Normal);
    pointer.control = nullptr;
}

void Touches::Drag(Pointer& pointer, Vec2 from) {
    const TouchEvent event{pointer.id, pointer.at, pointer.at - from};
    if (pointer.listener) {
        const bool isInside = Screen::Contains(pointer.listener->GetNode(), pointer.at);
        // The exchange gives the old value: a finger that was inside has left, one that was
        // outside has entered.
        if (isInside != pointer.isInside)
            (std::exchange(pointer.isInside, isInside) ? pointer.listener->onExit : pointer.listener->onEnter)(event);
        if (pointer.listener) pointer.listener->onMove(event);
    }
    if (!pointer.isDragging) {
        // At a unit scale of 2 these are 48 pixels. The way up to there is not made up for: a
        // scroll view gets the latest step alone.
        if (Distance(pointer.at, pointer.start) < DragThreshold * Screen::UnitScale()) return;
        pointer.isDragging = true;
        // The nearest that takes drags.
        for (Node* node = pointer.joystick ? nullptr : pointer.hit.Get(); node; node = node->Parent()) {
            Selectable* const control = node->Get<Selectable>();
            // Such a control keeps the drag from a scroll view around it, and is served at the end
            // of this method.
            if (control && control->TakesDrags()) break;
            if (TouchListener* listener = node->Get<TouchListener>(); listener && listener->IsActive() && !listener->onDrag.IsEmpty()) {
                pointer.dragged = listener;
                break;
            }
            if (Scroll* scroll = node->Get<Scroll>(); scroll && scroll->IsActive()) {
                pointer.scroll = scroll;
                scroll->isDragged = true;
                scroll->StopMoving();
                break;
            }
        }
        // The control must not click when the finger is lifted after scrolling or steering. A drag
        // that a listener took leaves it pressed, so a click is still possible.
        if (pointer.scroll || pointer.joystick) LetGo(pointer);
    }
    if (pointer.joystick && !pointer.steers) return;
    if (pointer.joystick) pointer.joystick->Drag(pointer.at);
    else if (pointer.scroll) pointer.scroll->Drag(event.moved);
    else if (pointer.dragged) pointer.dragged->onDrag(event);
    else if (pointer.control && pointer.control->IsInteractable()) pointer.control->Drag(pointer.at);
}

void Touches::End(Pointer& pointer, bool isCancelled) {
    // Makes a second end harmless, such as a release after a cancel, and lets Run call this before
    // each press.
    if (!std::exchange(pointer.isDown, false)) return;
    const TouchEvent event{pointer.id, pointer.at, {}};
    if (pointer.scroll) pointer.scroll->isDragged = false;
    if (pointer.joystick && pointer.steers) pointer.joystick->Reset();
    const Ref<Selectable> control = pointer.control;
    const Ref<TouchListener> listener = pointer.listener;
    const bool wasScrolled = bool(pointer.scroll), wasJoystick = bool(pointer.joystick);
    // Before LetGo, which forgets the control. Movement that scrolled or went to a joystick is no
    // tap.
    if (!pointer.isDragging || !(wasScrolled || wasJoystick)) RememberTap(pointer.at, pointer.control.Get());
    LetGo(pointer);
    pointer.listener = nullptr, pointer.scroll = nullptr, pointer.joystick = nullptr;
    // Over the same control? Something else may have come to lie above it.
    const auto isOver = [&](const Node& node) {
        const std::vector<Node*> hits = AllAt(pointer.at);
        // The joystick itself may be the foremost hit, so for a control behind it any hit will do.
        if (wasJoystick) return std::any_of(hits.begin(), hits.end(), [&](const Node* hit) { return hit->IsBelow(node); });
        return !hits.empty() && hits.front()->IsBelow(node);
    };
    const bool mayClick = !isCancelled && !wasScrolled;
    // Both clicks are decided before onUp runs, because that may change what lies under the
    // finger. Afterwards only the targets' existence and state are tested again.
    const bool clicksListener = mayClick && listener && !listener->onClick.IsEmpty() && isOver(listener->GetNode());
    const bool clicksControl = mayClick && control && control->IsActive() && isOver(control->GetNode());
    if (listener) listener->onUp(event);
    if (clicksControl && control && control->IsInteractable()) {
        // Before the click, which may remove the control.
        RememberClick(control->GetNode(), pointer.at);
        control->Click();
    }
    if (clicksListener && listener) listener->onClick(event);
    // Last, and only if it is still inside, so that each onEnter is followed by one onExit.
    if (listener && pointer.isInside) listener->onExit(event);
}

void Touches::Deliver(Node& to, Kind kind, const TouchEvent& event) {
    const Ref<Selectable> control = to.Get<Selectable>();
    const Ref<TouchListener> listener = to.Get<TouchListener>();
    // Settled before anything is called. No place is tested and no second tap refused here: the
    // node gets the event as it is given.
    const bool answers = control && control->IsActive() && control->IsInteractable();
    using State = Selectable::State;
    if (answers && kind == Kind::Down) {
        Select(&to);
        control->SetState(State::Pressed);
        if (control) control->Press(event.point);
    }
    // Also for a control that can't be used any more, which would otherwise stay pressed.
    if (control && (kind == Kind::Up || kind == Kind::Exit) && control->GetState() == State::Pressed) control->SetState(State::Normal);
    if (answers && kind == Kind::Click && control) {
        RememberClick(to, event.point);
        control->Click();
    }
    if (!listener || !listener->IsActive()) return;
    // Indexed by the value of `kind`, so the order here must match that of Kind.
    Listeners<const TouchEvent&>* const lists[] = {
        &listener->onEnter, &listener->onDown, &listener->onUp, &listener->onExit, &listener->onClick};
    (*lists[int(kind)])(event);
}

void Touches::TakeUp(Joystick& joystick) {
    for (auto& [id, pointer] : All()) {
        if (!pointer.isDown || !pointer.steers || pointer.joystick != &joystick || joystick.IsHeld()) continue;
        // Pressed where the finger first went down and then dragged to where it is now, so
        // steering goes on with the same direction and no new touch.
        joystick.Press(pointer.start);
        joystick.Drag(pointer.at);
    }
}

void Touches::Run() {
    for (auto& [id, pointer] : All()) pointer.wentDown = false;
    CanvasGroup::FollowChanges();
    Selectable::RefreshChanged();
    // The queue is emptied before the first step runs. What a handler adds goes into the fresh one
    // and waits for the next Run, and the loop's own list doesn't change under it.
    for (const Waiting& each : std::exchange(waiting, {})) {
        Pointer& pointer = Find(each.pointer);
        const Vec2 from = pointer.at;
        // A cancel carries no place, so the finger keeps its last one.
        if (each.step != Step::Cancel) pointer.at = each.point;
        Guarded("Touches", [&] {
            if (each.step == Step::Press) {
                // If the release of an earlier press got lost, that press ends here without a
                // click; otherwise its scroll view would stay marked as dragged.
                End(pointer, true);
                Begin(pointer);
            } else if (each.step == Step::Move) {
                if (pointer.isDown) Drag(pointer, from);
            } else End(pointer, each.step == Step::Cancel);
        });
    }
}
