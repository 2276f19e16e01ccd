#pragma once

#include "engine/base/Log.h"

// Runs a hook, handler or listener. An error is logged with the name of the place, and the caller goes on; false then.
template <class F>
bool Guarded(std::string_view where, F&& call) {
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        Log::Exception(where, error);
        return false;
    }
}
