#include "engine/render/Pace.h"

#include <gtest/gtest.h>

#include <functional>

// Plays on a machine that needs so many seconds for a frame of the picture. Tells how often that changed.
static int Play(Pace& pace, float minutes, const std::function<float(int simpler)>& frame) {
    int changes = 0;
    for (float played = 0; played < minutes * 60;) {
        const int before = pace.Simpler();
        const float seconds = frame(before);
        pace.Count(seconds);
        played += seconds;
        changes += pace.Simpler() != before;
    }
    return changes;
}

TEST(Pace, SimplifiesWhatIsTooSlowAndRarelyTriesMore) {
    Pace pace(40);
    int frames = 0;
    EXPECT_EQ(Play(pace, 5, [&](int) { return ++frames % 10 == 0 ? 0.25f : 1 / 60.f; }), 0) << "one frame of ten stumbles";
    Play(pace, 0.5f, [](int) { return 0.1f; });
    EXPECT_EQ(pace.Simpler(), Pace::Simplest);
    Play(pace, 1, [](int) { return 1 / 60.f; });
    EXPECT_EQ(pace.Simpler(), 0) << "something else had kept the machine busy";
    // Each frame waits for the display: nothing shows that there is no room for more.
    EXPECT_LT(Play(pace, 60, [](int simpler) { return simpler < 2 ? 0.03f : 1 / 60.f; }), 20);
    EXPECT_EQ(pace.Simpler(), 2);
}
