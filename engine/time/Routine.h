// Routines: functions that wait. Write them as members of a component, with arguments taken by value.
//
//     Routine TowerRuin::Rise() {
//         PauseHold hold(PlayerPauseSource::Presentation);      // undone however the routine ends
//         co_await Seconds(sinkTime);
//         co_await camera->Focus(altar);
//     }
#pragma once

#include "engine/object/Ref.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

struct Wait {
    enum Kind { Frame, Game, Real, Condition, FrameEnd, Other } kind = Frame;
    double seconds = 0;                                  // counted from the moment the wait begins
    std::function<bool()> condition;
    std::shared_ptr<struct RoutineState> other;
};

class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    struct promise_type {
        Wait wait;
        bool isWaiting = false;
        double until = 0;                                // when a timed wait is over
        int frame = 0;                                   // in which the wait began
        Handle inner;                                    // the nested routine that this one waits for
        std::exception_ptr error;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
        std::suspend_always await_transform(Wait next);
        struct Nested {
            Handle handle;
            bool await_ready() const noexcept { return false; }
            void await_suspend(Handle outer) noexcept { outer.promise().inner = handle; }
            void await_resume() const { if (handle.promise().error) std::rethrow_exception(handle.promise().error); }
            ~Nested() { if (handle) handle.destroy(); }
        };
        Nested await_transform(Routine nested) { return {std::exchange(nested.handle, nullptr)}; }
        struct Joined {
            std::shared_ptr<RoutineState> other;
            bool await_ready() const noexcept { return false; }
            void await_suspend(Handle) const noexcept {}
            void await_resume() const;                   // raises when the other one failed
        };
        Joined await_transform(const class RoutineHandle& other);
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() { if (handle) handle.destroy(); }

    // By hand, for those who own a routine themselves: runs it to its next wait. False when it has ended; errors are raised.
    bool Step(bool atFrameEnd = false);
    bool IsDone() const { return !handle || handle.done(); }

private:
    friend struct RoutineState;
    explicit Routine(Handle handle) : handle(handle) {}
    Handle handle;
};

// A started routine. It may have ended before the start call returned.
class RoutineHandle {
public:
    bool IsRunning() const;
    void Stop();                                         // it does not go on; its locals are cleaned up

private:
    friend class Component;
    friend struct Routine::promise_type;
    friend struct RoutineState;
    std::shared_ptr<struct RoutineState> state;
};

inline Wait NextFrame() { return {Wait::Frame, 0, {}, {}}; }
// Tested once a frame, and never over in the frame in which they begin, also for 0.
inline Wait Seconds(double seconds) { return {Wait::Game, seconds, {}, {}}; }
inline Wait RealSeconds(double seconds) { return {Wait::Real, seconds, {}, {}}; }
inline Wait Until(std::function<bool()> condition) { return {Wait::Condition, 0, std::move(condition), {}}; }
inline Wait FrameEnd() { return {Wait::FrameEnd, 0, {}, {}}; }               // after everything was drawn
