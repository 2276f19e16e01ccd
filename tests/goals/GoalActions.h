// What a player may do for his goals and in the shop, each time with other choices: for tests that play at random.
// True when something happened. Each checks that what was paid and what was given fit.
#pragma once

#include "engine/base/Random.h"

namespace GoalActions {
template <class List> auto& Any(const List& list) { return list[size_t(Random().Int(0, int(std::size(list))))]; }
struct Action { const char* name; bool (*act)(); };
inline constexpr int Count = 24;
extern const Action All[Count];

void Begin();                                            // first: opens the daily tasks, and reads counters, which come into being by that
}
