/*
 * Drives one step of the game in a fixed order and keeps the lists of components that take part.
 * Time moves first; new components are started before physics and again after it; then come the
 * frame hooks, routines, navigation, tweens and animation. Layout and drawing follow once the
 * doomed nodes are removed, so they see the final state of the step. Pausing, focus and quitting
 * go to the components of all scenes instead of the hook lists.
 */
#include "engine/Frame.h"

#include "engine/animation/Animation.h"
#include "engine/audio/Audio.h"
#include "engine/base/Guard.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Scene.h"
#include "engine/physics/Physics.h"
#include "engine/render/Render.h"
#include "engine/time/RoutineState.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Touches.h"

Frame::Steps Frame::steps{&Component::stepSlot, {}}, Frame::endSteps{&Component::endStepSlot, {}};
std::vector<Component*> Frame::fresh;
bool Frame::isDrawing = true;

void Frame::SetDrawing(bool on) { isDrawing = on; }

void Frame::Run(float realSeconds) {
    Time::Advance(realSeconds);
    Touches::Run();
    StartNew();                                          // so that nobody hears of a contact before it has started
    Guarded("Physics", [] { Physics::Step(Time::Delta()); });
    // Physics may have led to new components; they are started here, so that OnFrame finds them
    // ready in this same step.
    StartNew();
    steps.Run(&Component::OnFrame);
    RoutineState::StepAll(false);
    Guarded("Navigation", [] { Navigation::Step(Time::Delta()); });
    Tweens::Step();
    Animation::Step();
    endSteps.Run(&Component::OnFrameEnd);
    Node::RemoveDoomed();
    Guarded("Scenes", [] { Scenes::EndFrame(); });
    Guarded("Layout", [] { Layout::UpdateAll(); });
    CanvasesWillDraw()();
    if (isDrawing) Guarded("Render", [] { Render::DrawFrame(); });
    Guarded("Audio", [] { AudioMixer::Step(); });
    RoutineState::StepAll(true);
}

void Frame::StartNew() {
    for (size_t i = 0; i < fresh.size(); i++) {          // starting one may create others
        Component* component = fresh[i];
        if (!component) continue;
        // Marked and taken off the list before OnStart, so both hold however that call ends.
        component->isStarted = true;
        fresh[i] = nullptr;
        Guarded(component->Type().name, [&] { component->OnStart(); });
    }
    fresh.clear();
}

void Frame::Steps::Add(Component& component) {
    component.*slot = int(components.size());
    components.push_back(&component);
}

void Frame::Steps::Remove(Component& component) {
    // Erasing would shift the others under a Run in progress and make their kept places wrong, so
    // a gap is left.
    components[component.*slot] = nullptr;
    gaps++;
}

void Frame::Steps::Run(void (Component::*hook)()) {
    if (gaps > 0) {
        std::erase(components, nullptr);
        // Closing gaps moves components: in A, gap, C the place of C goes from 2 to 1, and Remove
        // needs the new number.
        for (size_t i = 0; i < components.size(); i++) components[i]->*slot = int(i);
        gaps = 0;
    }
    for (size_t i = 0, count = components.size(); i < count; i++) {          // who starts running now begins with the next frame
        Component* component = components[i];
        if (component && component->isStarted) Guarded(component->Type().name, [&] { (component->*hook)(); });
    }
}

static void TellAll(const std::function<void(Component&)>& tell) {
    for (Component* each : Scenes::FindAll<Component>(false)) {
        const Ref<Component> component = each;           // an earlier one may have destroyed it
        if (component) Guarded(component->Type().name, [&] { tell(*component); });
    }
}

void Frame::Pause(bool isPaused) { TellAll([&](Component& each) { each.OnPause(isPaused); }); }
void Frame::Focus(bool hasFocus) { TellAll([&](Component& each) { each.OnFocus(hasFocus); }); }

void Frame::Quit() {
    // Everybody hears of it while all scenes still stand; unloading comes after.
    TellAll([](Component& each) { each.OnQuit(); });
    Scenes::UnloadAll();
}
