/*
 * Runs coroutines from wait to wait. A co_await stores its wait in the promise, and Routine::Step
 * resumes the innermost routine once IsOver says so. Started routines are kept as RoutineStates in
 * one shared list: Start gives them their first step, StepAll the later ones, and only StepAll
 * removes those that ended. Waits compare frame numbers and clocks, so Time has to advance between
 * the rounds.
 */
#include "engine/time/Routine.h"

#include "engine/base/Log.h"
#include "engine/object/Component.h"
#include "engine/time/RoutineState.h"
#include "engine/time/Time.h"

// The inner call only records the wait; the suspending is done by Joined, which looks for a
// failure on resuming. An empty handle counts as ended.
Routine::promise_type::Joined Routine::promise_type::await_transform(const RoutineHandle& other) {
    Wait next;
    next.kind = Wait::Other;
    next.other = other.state;
    await_transform(std::move(next));
    return {other.state};
}

// A routine that was merely stopped has not failed, so whoever waited for it goes on normally.
void Routine::promise_type::Joined::await_resume() const {
    if (other && other->hasFailed) throw InvalidOperation("The routine that was waited for has failed.");
}

std::suspend_always Routine::promise_type::await_transform(Wait next) {
    wait.kind = next.kind;
    if (next.condition) wait.condition = std::move(next.condition);          // most waits have neither, and are many
    if (next.other) wait.other = std::move(next.other);
    isWaiting = true;
    frame = Time::Frame();
    if (wait.kind == Wait::Game) until = Time::Now() + next.seconds;
    if (wait.kind == Wait::Real) until = Time::RealNow() + next.seconds;
    return {};
}

static bool IsOver(const Routine::promise_type& promise, bool atFrameEnd) {
    constexpr double rounding = 1e-5;                    // ninety frames of 1/90 are one second
    const Wait& wait = promise.wait;
    if (wait.kind == Wait::FrameEnd) return atFrameEnd;
    // Tested before the frame check, so that a waiting routine can go on in the same frame in
    // which the other one ends, also at the frame's end.
    if (wait.kind == Wait::Other && !(wait.other && wait.other->isRunning)) return true;
    // The remaining waits last at least until the next frame and end only in a normal round:
    // Seconds(0) is over one frame later.
    if (atFrameEnd || promise.frame == Time::Frame()) return false;
    switch (wait.kind) {
    case Wait::Game: return Time::Now() + rounding >= promise.until;
    case Wait::Real: return Time::RealNow() + rounding >= promise.until;
    case Wait::Condition: return wait.condition();
    case Wait::Other: return false;
    default: return true;
    }
}

bool Routine::Step(bool atFrameEnd) {
    while (!IsDone()) {
        Handle outer, leaf = handle;
        while (leaf.promise().inner) {
            outer = leaf;
            leaf = leaf.promise().inner;
        }
        if (leaf.done()) {                               // a nested one: the routine that waited for it goes on
            // Cleared before resuming, because the outer routine destroys the nested one then and
            // may wait for a new one at once. An error of the nested one is raised inside the
            // outer, which can catch it.
            outer.promise().inner = nullptr;
            outer.resume();
            continue;
        }
        if (leaf.promise().isWaiting && !IsOver(leaf.promise(), atFrameEnd)) return true;
        // If the flag is still off after resuming, the routine has ended or entered a nested one,
        // which the next round of the loop starts without losing a frame.
        leaf.promise().isWaiting = false;
        leaf.resume();
        // No new wait is over at once, except for a routine that has ended already.
        if (leaf.promise().isWaiting && leaf.promise().wait.kind != Wait::Other) return true;
    }
    // Taken out of the promise, so that it is raised once.
    if (handle && handle.promise().error) std::rethrow_exception(std::exchange(handle.promise().error, nullptr));
    return false;
}

// ---------------------------------------------------------------------------------------------------- started ones

static std::vector<std::shared_ptr<RoutineState>> running;

bool RoutineHandle::IsRunning() const { return state && state->isRunning; }
void RoutineHandle::Stop() { if (state) state->Stop(); }

void RoutineState::Stop() {
    isRunning = false;
    if (!isStepping) routine = {};                       // one that stops itself is cleaned up when its step returns
}

void RoutineState::Step(bool atFrameEnd) {
    if (!isRunning || isStepping) return;
    isStepping = true;
    bool goesOn = false;
    try {
        goesOn = routine.Step(atFrameEnd);
    } catch (const std::exception& error) {
        Log::Exception(name, error);
        hasFailed = true;
    }
    isStepping = false;
    // After an error goesOn is still false. A routine that stopped itself comes here too, now that
    // its frame can be destroyed.
    if (!goesOn || !isRunning) Stop();
}

RoutineHandle RoutineState::Start(Routine routine, const Component& host) {
    RoutineHandle handle;
    handle.state = std::make_shared<RoutineState>();
    handle.state->routine = std::move(routine);
    handle.state->host = &host;
    handle.state->name = host.Type().name;
    // Listed before its first step, so that StopAllOf finds it even during that step.
    running.push_back(handle.state);
    handle.state->Step(false);
    return handle;
}

void RoutineState::StopAllOf(const Component& host) {
    // Cleaning up locals may start routines and move the list: hence the index, the copied pointer
    // and the size read anew.
    for (size_t i = 0; i < running.size(); i++)
        if (const std::shared_ptr<RoutineState> state = running[i]; state->host == &host) state->Stop();
}

void RoutineState::StepAll(bool atFrameEnd) {
    // The count is taken first: routines started in this round have had their first step already.
    for (size_t i = 0, count = running.size(); i < count; i++) running[i]->Step(atFrameEnd);           // nobody leaves the list meanwhile
    std::erase_if(running, [](const auto& state) { return !state->isRunning; });
}
