/*
 * Plays at random for a given stretch of game time and stops with an exception once the game's
 * error count has changed. Each turn draws a number that chooses between leaving a screen, tapping
 * a control, tapping anywhere and dragging, notes the act, carries it out through the player or
 * Touches, and then waits a little. The notes become the story told with an error; a run without
 * one ends by printing how often each screen was met.
 */
#include "tools/playtest/Fingers.h"

#include "engine/base/Random.h"
#include "engine/object/Scene.h"
#include "engine/render/Render.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Touches.h"
#include "game/ui/BasePanel.h"
#include "game/ui/UIRoot.h"
#include "tools/playtest/Lessons.h"
#include "tools/playtest/Playtest.h"

#include <fmt/format.h>

#include <deque>
#include <iostream>
#include <map>

// As a script says it.
static std::string PlaceOf(Vec2 point) {
    // Pixels are divided by the unit scale: at a scale of 2, the pixel (200, 300) is told as (100,
    // 150).
    return fmt::format("({0:.0f}, {1:.0f})", point.x / Screen::UnitScale(), point.y / Screen::UnitScale());
}

static Vec2 AnyPoint() { return Vec2{Random().Unit(), Random().Unit()} * Render::ScreenSize(); }

// One that a finger would feel; none when it picks one that is covered.
static Node* AnyControl() {
    std::vector<Node*> controls;
    for (Scene* scene : {&Scenes::Surviving(), &Scenes::Current()})
        for (const auto& root : scene->roots)
            root->ForEachBelow([&](Node& node) {
                // The rectangle is asked for because MiddleOf reads it without a check of its own.
                const Selectable* const control = node.IsActive() && node.GetRect() ? node.Get<Selectable>() : nullptr;
                if (control && control->IsActive() && control->IsInteractable()) controls.push_back(&node);
            });
    // The upper bound must be exclusive, or the index could lie one past the end.
    Node* const chosen = controls.empty() ? nullptr : controls[size_t(Random().Int(0, int(controls.size())))];
    const std::vector<Node*> hits = chosen ? Touches::AllAt(MiddleOf(*chosen)) : std::vector<Node*>{};
    return !hits.empty() && hits[0]->IsBelow(*chosen) ? chosen : nullptr;
}

void Fumble(Playtest& player, double minutes) {
    constexpr size_t remembered = 12;
    const int errors = player.Here().errors;
    std::deque<std::string> done;
    std::map<std::string, int> screens;                  // how often he touched each
    const auto tell = [&](const std::string& what) {
        // Told before the touch is made, so that the touch which causes an error is in the story
        // too.
        done.push_back(fmt::format("{0:.1f} s  {1}", player.Played(), what));
        if (done.size() > remembered) done.pop_front();
    };
    for (const double end = player.Played() + minutes * 60; player.Played() < end;) {
        // One number decides both the act and its variant. Below 0.1 he leaves if there is a way
        // out, else he taps a control, as he does up to 0.7. From 0.7 to 0.8 he taps anywhere, and
        // above that he drags.
        const float kind = Random().Unit();
        // Who is asked whether he is sure says no: giving everything away on purpose is his right.
        if (Node* const question = Playtest::Find("ConfirmPanel/Root/Close"); question && question->IsActive()) {
            tell("no");
            player.Touch(MiddleOf(*question), 0.05);
        } else if (const auto out = kind < 0.1f ? FindWayOut() : std::nullopt) {             // or he would never leave a long list
            // There is a last panel to name here, since FindWayOut takes its point from that panel
            // alone.
            tell("leave " + UIRoot::Inst()->Panels().back()->GetNode().name);
            player.Touch(*out, 0.05);
        } else if (kind < 0.7f) {
            Node* const control = AnyControl();
            // No game time passes on this path; the next turn draws again.
            if (!control) continue;
            // The point is kept because the first tap may take the control away, and the second
            // one needs a place to go.
            const Vec2 point = MiddleOf(*control);
            tell("tap " + PathOf(*control));
            // Below 0.15 the finger stays for 1.5 seconds, and above 0.6 a second short tap
            // follows: 0.12 without a way out is a long press, 0.65 a double tap.
            player.Touch(point, kind < 0.15f ? 1.5 : 0.05);
            if (kind > 0.6f) player.Touch(point, 0.05);
        } else if (kind < 0.8f) {
            const Vec2 point = AnyPoint();
            tell("tap " + PlaceOf(point));
            player.Touch(point, 0.05);
        } else {                                         // over a list, a slider, or the joystick
            const Vec2 from = AnyPoint(), to = AnyPoint();
            tell("drag " + PlaceOf(from) + " to " + PlaceOf(to));
            Touches::Press(0, from);
            player.Pass(0.05);
            Touches::Move(0, to);
            // Below 0.9 the finger lets go soon after the move; otherwise it holds on for seconds,
            // as one does with a joystick.
            player.Pass(kind < 0.9f ? 0.2 : Random().Float(1, 6));
            Touches::Release(0, to);
            player.Pass(0);
        }
        player.Pass(Random().Unit() < 0.1f ? 4 : Random().Float(0, 0.8f));
        if (UIRoot::Inst() && !UIRoot::Inst()->Panels().empty())
            screens[UIRoot::Inst()->ChackIsMainPanel() ? "HUD" : UIRoot::Inst()->Panels().back()->GetNode().name]++;
        // Compared with the count at the start, so errors from before the fumbling don't end it.
        if (player.Here().errors == errors) continue;
        std::string story = "the game reports an error after";
        for (const std::string& each : done) story += "\n    " + each;
        throw InvalidOperation(story);
    }
    std::cout << " ";
    for (const auto& [screen, touches] : screens) std::cout << " " << screen << " " << touches;
    std::cout << std::endl;
}
