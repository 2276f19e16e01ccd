// A routine that was started: the engine steps it until it ends.
#pragma once

#include "engine/time/Routine.h"

#include <string_view>

class Component;

struct RoutineState {
    Routine routine;
    const Component* host = nullptr;                     // stops its routines before it goes
    std::string_view name;                               // of its component's type, for the log
    bool isRunning = true, isStepping = false, hasFailed = false;

    void Step(bool atFrameEnd);
    void Stop();

    static RoutineHandle Start(Routine routine, const Component& host);
    static void StopAllOf(const Component& host);
    static void StepAll(bool atFrameEnd);
};
