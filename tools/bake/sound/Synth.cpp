/*
 * Renders a recipe to samples. Each note is played by its voice's model as a single channel and
 * panned into a left and right mix, then the room and a filter against rumble run over that mix. A
 * recipe with a loop length becomes stereo of that length, with whatever overhangs wrapped round.
 * One without becomes mono, grows to fit its notes and is trimmed at both ends. Loudness is set
 * last, on the samples that are kept.
 */
#include "tools/bake/sound/Synth.h"

#include "tools/bake/sound/Level.h"
#include "tools/bake/sound/Recipe.h"
#include "tools/bake/sound/Voices.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace sound {
namespace {

// Eight delays that feed each other: a room that darkens as it dies.
class Room {
public:
    // A trip through a line weakens low tones so that they have lost 60 dB after the given
    // seconds. With 1 second, the line of 1031 samples keeps 10^(-3 * 1031 / 44100), about 0.85.
    explicit Room(float seconds) {
        for (size_t i = 0; i < lines.size(); ++i) {
            lines[i].assign(lengths[i], 0.0f);
            keep[i] = std::pow(10.0f, -3 * float(lengths[i]) / (rate * std::max(seconds, 0.05f)));
        }
    }

    void Add(float left, float right, float& outLeft, float& outRight) {
        std::array<float, 8> heard;
        float sum = 0;
        for (size_t i = 0; i < 8; ++i) {
            dark[i] += 0.55f * (lines[i][at[i]] * keep[i] - dark[i]);
            heard[i] = dark[i];
            sum += dark[i];
        }
        // Taking a quarter of the sum from eight lines mixes them without adding energy, so the
        // room can't build up. The slot was read above before it is written here, which makes the
        // delay the full length of the line.
        for (size_t i = 0; i < 8; ++i) {
            lines[i][at[i]] = heard[i] - sum / 4 + (i % 2 ? right : left);
            at[i] = at[i] + 1 == lengths[i] ? 0 : at[i] + 1;
        }
        outLeft = (heard[0] - heard[2] + heard[4] - heard[6]) * 0.5f;
        outRight = (heard[1] - heard[3] + heard[5] - heard[7]) * 0.5f;
    }

private:
    static constexpr std::array<size_t, 8> lengths{1031, 1187, 1327, 1511, 1693, 1847, 2069, 2281};
    std::array<std::vector<float>, 8> lines;
    std::array<float, 8> keep{}, dark{};
    std::array<size_t, 8> at{};
};

struct Mix {
    std::vector<float> left, right;
};

// What still sounds at the end of a loop goes on at its start.
Mix AddNotes(const Recipe& recipe) {
    const bool loops = recipe.loopSeconds > 0;
    Mix mix;
    mix.left.resize(size_t(recipe.loopSeconds * rate));
    mix.right.resize(mix.left.size());
    for (const Note& note : recipe.notes) {
        const Voice& voice = recipe.voices[note.voice];
        const auto sound = voice.model->play(voice, note);
        // Pan -1 to 1 becomes an angle of 0 to a quarter turn, so the power stays even from side
        // to side. At the centre both factors are cos(45°) * sqrt(2) = 1.
        const float side = (voice.Get("pan", 0) + 1) * std::numbers::pi_v<float> / 4;
        const float gain = voice.Get("gain", 1) * std::numbers::sqrt2_v<float>;
        const float toLeft = std::cos(side) * gain, toRight = std::sin(side) * gain;
        // Adding a loop length lets a note begin just before the loop: in 10 seconds, -0.01 lands
        // on 9.99, while 2 becomes 12 and the modulo brings it back to 2. Without a loop a
        // negative time starts at 0.
        size_t frame = size_t(std::max(0.0, note.at + recipe.loopSeconds) * rate);
        if (!loops && mix.left.size() < frame + sound.size()) {
            mix.left.resize(frame + sound.size());
            mix.right.resize(mix.left.size());
        }
        if (loops) frame %= mix.left.size();
        for (const float value : sound) {
            mix.left[frame] += value * toLeft;
            mix.right[frame] += value * toRight;
            if (++frame == mix.left.size()) frame = 0;
        }
    }
    return mix;
}

// Adds the room and takes away what is too low to hear. A loop is entered with its own end still in the room.
void Finish(const Recipe& recipe, Mix& mix) {
    const long tail = long(recipe.roomMix > 0 ? recipe.roomSeconds * rate : 0);
    if (recipe.loopSeconds == 0) {
        mix.left.resize(mix.left.size() + size_t(tail));
        mix.right.resize(mix.left.size());
    }
    const long frames = long(mix.left.size());
    // The lead plays the loop's end, at most one whole loop, into the room and the filter without
    // storing anything. It must come first, since the pass from 0 overwrites the mix that it
    // reads.
    const long lead = recipe.loopSeconds > 0 ? std::min(frames, tail + rate) : 0;
    Room room(recipe.roomSeconds);
    const float slow = 1 - std::exp(-2 * std::numbers::pi_v<float> * 28 / rate);
    float restLeft = 0, restRight = 0;
    for (long i = -lead; i < frames; ++i) {
        const size_t frame = size_t(i < 0 ? i + frames : i);
        float left = mix.left[frame], right = mix.right[frame];
        if (recipe.roomMix > 0) {
            float roomLeft, roomRight;
            room.Add(left, right, roomLeft, roomRight);
            left += roomLeft * recipe.roomMix;
            right += roomRight * recipe.roomMix;
        }
        restLeft += slow * (left - restLeft);
        restRight += slow * (right - restRight);
        if (i >= 0) {
            mix.left[frame] = left - restLeft;
            mix.right[frame] = right - restRight;
        }
    }
}

// An effect answers the player's hand: it starts at once and ends when it can't be heard any more.
void Trim(std::vector<float>& data) {
    float peak = 0;
    for (const float value : data) peak = std::max(peak, std::abs(value));
    const auto heard = [&](float level) { return [=](float value) { return std::abs(value) > peak * level; }; };
    // In silence nothing exceeds the peak of 0, so everything is erased and the steps below have
    // nothing to do.
    const auto first = std::ranges::find_if(data, heard(0.03f));
    data.erase(data.begin(), first);
    constexpr size_t rise = 20;
    for (size_t i = 0; i < std::min(rise, data.size()); ++i) data[i] *= float(i) / float(rise);
    const auto last = std::find_if(data.rbegin(), data.rend(), heard(0.0015f)).base();
    data.erase(last, data.end());
    const size_t fade = std::min<size_t>(data.size(), rate / 100);
    for (size_t i = 0; i < fade; ++i) data[data.size() - 1 - i] *= float(i) / float(fade);
}

// Bends the highest peaks instead of cutting them; nothing passes -1 dB.
float Soften(float value) {
    // The bend joins the straight part at 0.62 with the same slope. 0.8 becomes about 0.78, and
    // 1.4 about 0.879.
    constexpr float free = 0.62f, most = 0.88f;
    const float size = std::abs(value);
    return size <= free ? value : std::copysign(free + (most - free) * std::tanh((size - free) / (most - free)), value);
}

void SetLoudness(Samples& samples, float loudness, bool loops) {
    constexpr float highestPeak = 1.4f;  // before softening: a sharp sound stays below its loudness rather than distort
    const float now = loops ? Loudness(samples) : LoudestMoment(samples);
    // The cap wins where the peak is high: going from -26 to -20 asks for a gain of 2, but a peak
    // of 0.9 allows 1.4 / 0.9 = 1.56. The 1e-6 keeps silence from dividing by zero.
    const float gain = std::min(std::pow(10.0f, (loudness - now) / 20), highestPeak / std::max(Peak(samples), 1e-6f));
    for (float& value : samples.data) value = Soften(value * gain);
}

}

Samples Synthesise(const std::filesystem::path& file) {
    const Recipe recipe = ReadRecipe(file);
    const bool loops = recipe.loopSeconds > 0;
    Mix mix = AddNotes(recipe);
    Finish(recipe, mix);

    Samples samples{rate, loops ? 2 : 1, {}};
    samples.data.reserve(mix.left.size() * size_t(samples.channels));
    for (size_t i = 0; i < mix.left.size(); ++i) {
        if (loops) samples.data.insert(samples.data.end(), {mix.left[i], mix.right[i]});
        else samples.data.push_back((mix.left[i] + mix.right[i]) / 2);
    }
    // Trimming would change the length of a loop and break its seam.
    if (!loops) Trim(samples.data);
    SetLoudness(samples, recipe.loudness, loops);
    return samples;
}

}
