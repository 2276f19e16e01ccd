/*
 * Turns short recipes into samples and measures what comes out: loudness, peak, length, and how
 * the end of a piece meets its beginning. Each test writes its recipe through Make into a folder
 * of its own, beside a small list of instruments, and works on the samples returned. Recipes with
 * a fault must throw an error that names the line.
 */
#include "tools/bake/sound/Level.h"
#include "tools/bake/sound/Synth.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <stdexcept>

namespace {

using sound::Samples;

class SoundTest : public testing::Test {
protected:
    // Of this process alone: tests run side by side.
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("recipes" + std::to_string(getpid()));

    // The recipes can use just these two instruments, which is why trumpet is unknown further
    // down.
    void SetUp() override {
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "instruments.txt") << "string pluck decay 3\nreed blow vibrato 10\n";
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    // The recipe has the same file name each time, overwriting the last one; the messages expected
    // below begin with it.
    Samples Make(const std::string& recipe) const {
        std::ofstream(folder / "Sample.sound") << recipe;
        return sound::Synthesise(folder / "Sample.sound");
    }
};

// Summed as double, since float would lose small values over so many samples. It needs at least
// one sample.
float Mean(const Samples& samples) {
    double sum = 0;
    for (const float value : samples.data) sum += value;
    return float(sum / double(samples.data.size()));
}

TEST_F(SoundTest, AnEffectStartsAtOnceIsAsLoudAsAskedAndNeverClips) {
    // The first tone is written at 0.2, and the gain of 30 would drive the second far beyond full
    // scale.
    const Samples samples = Make("loudness -16\nroom 0.2 0.5\n0.2 string D5\n0.3 string A5 gain 30\n");
    ASSERT_EQ(samples.channels, 1);
    EXPECT_LT(sound::Peak(samples), 0.9f);
    EXPECT_NEAR(sound::LoudestMoment(samples), -16, 1);
    EXPECT_NEAR(Mean(samples), 0, 0.001f);
    const auto first = std::ranges::find_if(samples.data, [](float value) { return std::abs(value) > 0.005f; });
    // Within 5 ms, so the silence before the first tone has to be cut: at a rate of 44100 that is
    // 220 samples.
    EXPECT_LT(first - samples.data.begin(), samples.rate / 200);
}

// The last string is plucked half a beat before the end, so it must go on ringing at the start.
TEST_F(SoundTest, MusicLoopsWithoutASeam) {
    const Samples samples = Make("loudness -18\nroom 0.3 1.5\ntempo 90 4 D4\n"
                                 "part a string\n"
                                 "part b reed octave 1\n"
                                 "section one\n"
                                 "a | 0 0 0 0 | 0 0 0 01 |\n"
                                 "b | 0 0 3 5 | 6 - - - |\n"
                                 "play one one-b\n");
    ASSERT_EQ(samples.channels, 2);
    // Two bars of four beats, played twice, are 16 beats: 10.67 seconds at 90 a minute. What rings
    // on after that may not lengthen the piece.
    EXPECT_NEAR(double(samples.data.size()) / 2 / samples.rate, 16 * 60.0 / 90, 0.01);
    EXPECT_LT(sound::Peak(samples), 0.9f);
    EXPECT_NEAR(sound::Loudness(samples), -18, 0.5);

    const size_t frames = samples.data.size() / 2;
    // Left and right take turns in the data, so frame 3 is at index 6. The remainder leads from
    // the last frame on to the first, as a loop does.
    const auto left = [&](size_t frame) { return samples.data[frame % frames * 2]; };
    const auto level = [&](size_t from) {
        float most = 0;
        for (size_t i = 0; i < 2000; ++i) most = std::max(most, std::abs(left(from + i)));
        return most;
    };
    EXPECT_GT(level(0), level(frames - 2000) / 2);

    // A seam is a sudden bend: compare it with the bends around it.
    const auto bend = [&](size_t frame) { return std::abs(left(frame) - 2 * left(frame + 1) + left(frame + 2)); };
    float around = 0;
    // Stops ten frames before the end, so the seam doesn't raise its own measure.
    for (size_t i = frames - 1000; i < frames - 10; ++i) around = std::max(around, bend(i));
    // Each bend spans three frames, so these four starts cover the step from the last frame to the
    // first from both sides.
    for (size_t i = frames - 3; i < frames + 1; ++i) EXPECT_LE(bend(i), around * 1.5f);
}

TEST_F(SoundTest, AWrongLineIsNamed) {
    const std::pair<const char*, const char*> cases[] = {
        {"0 string D5\n0 trumpet D5\n", "Sample.sound:2: unknown instrument: trumpet"},
        {"0 string D5 breath 1\n", "Sample.sound:1: pluck has no setting breath"},
        {"0 string H5\n", "Sample.sound:1: neither Hz nor a tone"},
        {"tempo 60 4 D4\npart a string\nsection x\na | 1 2 3 |\nplay x\n",
            "Sample.sound:4: the bar before word 6 has a wrong number of beats"},
        {"loudness -14\n", "Sample.sound: nothing sounds"},
    };
    for (const auto& [recipe, message] : cases)
        EXPECT_THAT([&] { Make(recipe); }, testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(message)));
}

}
