/*
 * Guides the player with a forced press, optional hand hints, arrows in the world and a joystick
 * animation. Callers set targets by step. OnFrameEnd then places hands and arrows anew each frame,
 * so they follow targets that move, scroll or get covered. The forced press has a single target,
 * held by the EventPermeate, while hints and arrows live in maps whose entries own their nodes.
 * OnCreate has to run first, as it finds the parts the other methods use.
 */
#include "game/screens/goals/TutorialPanel.h"

#include "engine/object/Template.h"
#include "engine/render/Render.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Touches.h"
#include "game/core/EngineExtension.h"
#include "game/goals/EventPermeate.h"
#include "game/ui/AnimHelper.h"

COMPONENT_TYPE(TutorialPanel)

using EngineExtension::SetActiveBetter;

constexpr int Layer = 998;                               // above all panels but the money bar, loading and consent
constexpr float GlideDuration = 0.5f, ArrowHeight = 1.5f;

static Vec3 MiddleOf(const Node& control) {
    const Vec2 middle = control.GetRect()->Area().Middle();
    return control.World().Point({middle.x, middle.y, 0});
}

// Close to the window's lower edge it always comes from above.
static void TurnHand(Node& hand, const Node& target, float rotation) {
    constexpr float length = 270;                        // from what it points at to the end of its sleeve, in units
    // The length is in canvas units and the position in pixels: at a unit scale of 1.5 the target
    // must be at least 405 pixels above the lower edge for the hand to keep its rotation.
    const bool hasRoom = Screen::FromWorld(target, MiddleOf(target)).y >= length * Screen::UnitScale();
    hand.SetLocalDegrees({0, 0, hasRoom ? rotation : 180});
}

void TutorialPanel::OnCreate() {
    SetCurrentSortLayer(Layer);
    clickRoot = GetNode().Get("ClickRoot");
    moveRoot = GetNode().Get("MoveRoot");
    hand = clickRoot->Get("Hand");
    focus = At<Image>("ClickRoot/Focus");
    permeate = clickRoot->GetInChildren<EventPermeate>();
    joystickAnimation = At<AnimHelper>("MoveRoot/JoystickShow");
    for (const char* part : {"ClickRoot", "MoveRoot", "ArrowRoot", "InfoRoot", "Mask"}) GetNode().Get(part).SetActive(false);
}

// The glide writes into this panel, so it must stop first. Arrows aren't made under the panel's
// node, so clearing their map is what takes them out of the world.
void TutorialPanel::OnDestroy() {
    glide.Stop();
    hints.clear();
    arrows.clear();
}

// ---- whether a finger can get there

static bool IsOnTop(const Node& control, const Node* ignored) {
    // The test is made at the middle alone: a control covered there counts as covered, even if its
    // edges are free.
    const Node* const top = Touches::TopAt(Screen::FromWorld(control, MiddleOf(control)), ignored);
    return top && top->IsBelow(control);
}

bool TutorialPanel::BringToFinger(Node& control) const {
    Scroll* const list = control.GetInParents<Scroll>();
    // A control already inside its list's view is left where it is, so the list doesn't jump.
    if (list && !Screen::Contains(list->GetNode(), Screen::FromWorld(control, MiddleOf(control))))
        list->SetNormalisedPosition({0, ToolManager::GetScrollViewVerticalPosValue(control, *list, true)});
    // The panel's own parts are ignored, or its dark cover would count as lying over the control.
    return IsOnTop(control, &GetNode());
}

// ---- what has to be pressed

void TutorialPanel::ShowForced(Node& target, float handRotation) {
    TurnHand(*hand, target, handRotation);
    // Asking again for the same target just turns the hand. Without this, repeated calls would
    // restart the glide and the hand would never arrive.
    if (permeate->Target() == &target) return;
    clickRoot->SetActive(true);
    permeate->SetTarget(&target);
    glideStart = hand->Position();
    glide.Stop();
    glide = Tweens::Value(0, 1, GlideDuration, [this](float progress) { glideProgress = progress; }, this).SetRealTime();
    // Progress still holds the last glide's value. It has to be 0 before PlaceForced, or the hand
    // would jump to the target for a frame.
    glideProgress = 0;
    PlaceForced();
}

void TutorialPanel::HideForced() {
    // Clearing the target also lets a later ShowForced for the same control start afresh.
    permeate->SetTarget(nullptr);
    clickRoot->SetActive(false);
}

void TutorialPanel::PlaceForced() {
    const Node* const target = permeate->Target();
    if (!target) return;
    const Vec3 place = MiddleOf(*target);
    // The end point is measured anew each time, so the hand stays on a target that moves, during
    // the glide and after it.
    hand->SetPosition(Lerp(glideStart, place, glideProgress));
    // The focus wants its centre in canvas units from the middle of the screen. On a 1080 by 1920
    // screen with a unit scale of 1.5, a target at (540, 1200) gives (0, 160).
    const Vec2 fromMiddle = (Screen::FromWorld(*target, place) - Render::ScreenSize() * 0.5f) / Screen::UnitScale();
    static const PropertyId centre = Property("_Center");
    focus->ownMaterial->properties.SetVector(centre, {fromMiddle.x, fromMiddle.y, 0, 0});
}

void TutorialPanel::OnFrameEnd() {
    PlaceForced();
    for (auto hint = hints.begin(); hint != hints.end(); ++hint) {
        // The map is sorted by step, so among hints for the same control the lowest step keeps its
        // hand: with steps 4 and 7 on one button, 7 stays hidden.
        const auto pointsThere = [&](const auto& other) { return other.second.target == hint->second.target; };
        PlaceHint(hint->second, std::any_of(hints.begin(), hint, pointsThere));
    }
    for (auto& [step, arrow] : arrows) {
        SetActiveBetter(arrow.node, arrow.target && arrow.target->IsActive());
        if (arrow.target) arrow.node->SetPosition(arrow.target->Position() + Vec3::Up() * ArrowHeight);
    }
}

// ---- what may be pressed

void TutorialPanel::SetHint(int step, Node* target, float handRotation) {
    // Calling this again for a step changes its target and keeps the hand already made.
    Hint& hint = hints[step];
    hint.target = target;
    hint.handRotation = handRotation;
}

void TutorialPanel::PlaceHint(Hint& hint, bool isPointedAt) {
    const Node* const target = hint.target.Get();
    // Nothing is ignored here, unlike in BringToFinger: a control under the forced press's cover
    // gets no hint.
    const bool isShown = target && !isPointedAt && EventPermeate::CanInteract(target) && IsOnTop(*target, nullptr);
    if (!isShown) return SetActiveBetter(hint.node, false);
    if (!hint.node) {
        // The hand is cloned when first needed, and under the panel itself, because ClickRoot is
        // switched off when no press is forced.
        hint.node = Instantiate(*hand, &GetNode());
        hint.node->name = "非强制手指";
        Canvas& canvas = hint.node->Add<Canvas>();
        canvas.overridesSorting = true, canvas.takesTouches = false;
    }
    // The order is set again each frame, as the target or the order of its panel may have changed.
    hint.node->Need<Canvas>().order = Canvas::Of(*target)->TotalOrder() + 1; // above its panel, below the next
    TurnHand(*hint.node, *target, hint.handRotation);
    hint.node->SetPosition(MiddleOf(*target));
    SetActiveBetter(hint.node, true);
}

// ---- in the world

void TutorialPanel::ShowWorld(int step, Node* target) {
    if (!target) return;
    Arrow& arrow = arrows[step];
    arrow.target = target;
    // A step keeps its one arrow. With a new target, OnFrameEnd moves it there.
    if (arrow.node) return;
    const TemplateRef source = Template::Load("world/TutorialArrow");
    if (!source) throw MissingReference("缺少 Resources/Other/TutorialArrow 教程3D箭头模板。");
    arrow.node = Instantiate(*source, target->Position() + Vec3::Up() * ArrowHeight, {});
}

// ---- how to walk

void TutorialPanel::ShowOpeningMoveGuide() {
    moveRoot->SetActive(true);
    if (!joystickAnimation->PlayFirst()) throw InvalidOperation("开局摇杆引导动画未配置或无法播放。");
}

void TutorialPanel::HideOpeningMoveGuide() { moveRoot->SetActive(false); }
