/*
 * Sums frame times over windows of at least two seconds and moves the level one step at a time.
 */
#include "engine/render/Pace.h"

#include <algorithm>
#include <utility>

void Pace::Count(float seconds) {
    constexpr float period = 2, longest = 600;
    frames++;
    slow += seconds > longestFrame;
    passed += seconds;
    if (passed < period) return;
    const bool isSlow = slow * 2 > frames;               // a few that stumble are no reason
    calm = isSlow ? 0 : calm + passed;
    Restart();
    if (isSlow) {
        simpler = std::min(simpler + 1, Simplest);
        // A failed try makes the wait five times longer: 10, 50, 250, then 600 seconds.
        if (std::exchange(isTrying, false)) patience = std::min(patience * 5, longest);
    } else if (simpler > 0 && calm >= patience) {
        simpler--;
        calm = 0;
        isTrying = true;
    }
}
