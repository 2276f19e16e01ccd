/*
 * Five ways to make a sound, found by name through FindModel and called through its play pointer.
 * They take a voice's settings and one note and return a single channel whose length follows from
 * both. Slow values such as pitch, level and filter tuning are worked out at most once in
 * controlStep samples, with cheap steps in between. Noise comes from a Random seeded by the note,
 * so the same note gives the same sound. Each model ends in FadeEnd, so that cutting it off makes
 * no click.
 */
#include "tools/bake/sound/Voices.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

namespace sound {
namespace {

constexpr float tau = 2 * std::numbers::pi_v<float>;
constexpr int controlStep = 32;  // samples between two looks at pitch and other slow things

float Cents(float cents) { return std::exp2(cents / 1200); }

// Pitch slides evenly to the ear, so by ratio.
float Slide(const Note& note, float progress) {
    // Halfway from 200 to 800 is 400, not 500. Progress outside 0 to 1 is held at the ends, so
    // callers may pass a time before the slide starts. Both pitches must be above 0.
    return note.from * std::pow(note.to / note.from, std::clamp(progress, 0.0f, 1.0f));
}

// Swells, stays, then falls by 60 dB.
struct Envelope {
    float attack, hold, decay;

    Envelope(const Voice& voice, const Note& note, float attack, float decay)
        : attack(voice.Get("attack", attack)), hold(voice.Get("hold", note.seconds)), decay(voice.Get("decay", decay)) {}
    float Seconds() const { return attack + hold + decay; }
    float At(float t) const {
        if (t < attack) return std::sin(t / attack * tau / 4);
        if (t < attack + hold) return 1;
        // With a decay of 0.2 the level is 0.032 after half of it and 0.001 at the end, where
        // Seconds stops the sound.
        return std::pow(10.0f, -3 * (t - attack - hold) / decay);
    }
};

// Passes a band around a pitch that may move. Gain 1 at its centre.
struct Band {
    float low = 0, band = 0, g = 0, damping = 1;

    // The state in low and band is kept, so the pitch can move while sound runs through. The pitch
    // stops at 0.45 of the rate because the tangent grows without bound towards half of it. A
    // higher q makes the band narrower.
    void Tune(float pitch, float q) {
        g = std::tan(tau / 2 * std::min(pitch, rate * 0.45f) / rate);
        damping = 1 / q;
    }
    float operator()(float in) {
        const float high = (in - (damping + g) * band - low) / (1 + g * (g + damping));
        const float middle = g * high + band;
        band = g * high + middle;
        const float lowest = g * middle + low;
        low = g * middle + lowest;
        passedLow = lowest;
        return middle * damping;
    }
    float passedLow = 0;
};

void FadeEnd(std::vector<float>& out) {
    const size_t length = std::min<size_t>(out.size(), rate / 50);
    for (size_t i = 0; i < length; ++i) out[out.size() - 1 - i] *= float(i) / float(length);
}

// How the string moves at the moment that it is let go, one time along its length.
std::vector<float> PluckedShape(const Voice& voice, const Note& note, float bright) {
    Random random(note.seed);
    const float place = voice.Get("place", 0.14f);
    std::vector<float> shape(size_t(rate / note.from));
    float soft = 0, mean = 0;
    for (size_t i = 0; i < shape.size(); ++i) {
        const float along = float(i) / float(shape.size());
        const float speed = along < place ? 1 / place : -1 / (1 - place);  // drawn to a triangle
        soft += (0.25f + 0.7f * bright) * (speed * 0.3f + random.Noise() * 0.5f - soft);
        shape[i] = soft;
        mean += soft / float(shape.size());
    }
    // A constant offset would pass the smoothing in AddString and circle on with the tone.
    for (float& value : shape) value -= mean;
    return shape;
}

// The shape runs along the string and back for ever, and loses its edges first.
void AddString(const Voice& voice, const Note& note, const std::vector<float>& shape, float bright, float decay, float cents,
    std::vector<float>& out) {
    const float vibrato = voice.Get("vibrato", 4), slide = voice.Get("slide", 0.09f);
    const float smoothing = 0.5f * (1 - bright);
    constexpr size_t size = 4096;
    std::vector<float> line(size, 0.0f);
    float before = 0, keep = 0;
    float w0 = 0, w1 = 0, w2 = 0, w3 = 0;  // weights of four neighbours, to read between them
    size_t whole = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        if (i % controlStep == 0) {
            const float t = float(i) / rate;
            const float sway = vibrato * std::clamp((t - 0.2f) * 3, 0.0f, 1.0f) * std::sin(tau * 5.1f * t);
            const float pitch = Slide(note, (t - 0.03f) / slide) * Cents(sway + cents);
            // Smoothing delays the sound by that part of a sample, so the line is shortened by it
            // to stay in tune. The lower limit keeps the four neighbours among samples already
            // written, the upper one among those not yet overwritten.
            const float delay = std::clamp(rate / pitch - smoothing, 3.0f, float(size - 4));
            // The loss of one round: 440 Hz with a decay of 3 makes 1320 rounds, each keeping
            // 10^(-3 / 1320), about 0.995, which adds up to 60 dB.
            keep = std::pow(10.0f, -3 / (pitch * decay));
            whole = size_t(delay);
            // A delay of 100.3 gives whole 100 and d 1.3, with weights -0.060, 0.774, 0.332 and
            // -0.046 that add up to 1. Rounding to whole samples instead would put high notes out
            // of tune.
            const float d = delay - float(whole) + 1;
            w0 = (d - 1) * (d - 2) * (d - 3) / -6;
            w1 = d * (d - 2) * (d - 3) / 2;
            w2 = d * (d - 1) * (d - 3) / -2;
            w3 = d * (d - 1) * (d - 2) / 6;
        }
        const size_t at = i + size - whole;
        const float read = w0 * line[(at + 1) % size] + w1 * line[at % size] + w2 * line[(at - 1) % size] + w3 * line[(at - 2) % size];
        const float worn = keep * ((1 - smoothing) * read + smoothing * before);
        before = read;
        line[i % size] = worn + (i < shape.size() ? shape[i] : 0);
        out[i] += line[i % size];
    }
}

// A string swings up and down as well as sideways; the second dies later and beats softly against the first.
std::vector<float> Pluck(const Voice& voice, const Note& note) {
    // Higher strings die sooner: at 1760 the root gives one half, so 3 seconds become 1.5.
    const float decay = voice.Get("decay", 3) * std::sqrt(440 / note.to);
    const float bright = voice.Get("bright", 0.5f) * (0.55f + 0.45f * note.loud);
    std::vector<float> shape = PluckedShape(voice, note, bright);
    std::vector<float> out(size_t(rate * std::min({decay, voice.Get("ring", 4.5f), note.rings + 0.02f})), 0.0f);
    AddString(voice, note, shape, bright, decay * 0.75f, -0.7f, out);
    for (float& value : shape) value *= 0.35f;
    // The second string runs at 35% and 1.6 cents above the first. At 440 that is about 0.4 Hz, so
    // one beat takes some 2.5 seconds.
    AddString(voice, note, shape, bright, decay * 1.4f, 0.9f, out);

    const auto body = voice.List("body", {190, 0.5f, 410, 0.35f});
    // The bands read out and collect in wood, so that one resonance doesn't feed the next.
    std::vector<float> wood(out.size(), 0.0f);
    for (size_t b = 0; b + 1 < body.size(); b += 2) {
        Band band;
        band.Tune(body[b], 5);
        for (size_t i = 0; i < out.size(); ++i) wood[i] += band(out[i]) * body[b + 1] * 2;
    }
    for (size_t i = 0; i < out.size(); ++i) out[i] = (out[i] + wood[i]) * 0.42f * note.loud;
    FadeEnd(out);
    return out;
}

// A bamboo flute: a few harmonics that grow with the breath, wind around them, vibrato that comes late.
std::vector<float> Blow(const Voice& voice, const Note& note) {
    Random random(note.seed);
    const auto harmonics = voice.List("tone", {1, 0.42f, 0.2f, 0.07f, 0.03f});
    const float breath = voice.Get("breath", 0.12f), vibrato = voice.Get("vibrato", 22);
    const float attack = voice.Get("attack", 0.07f);
    const float speed = 4.6f + random.Next() * 0.7f;
    const float held = std::max(note.seconds, attack);
    const float release = std::clamp(note.rings - held + 0.04f, 0.04f, voice.Get("release", 0.16f));

    std::vector<float> out(size_t((held + release) * rate));
    std::vector<float> levels(harmonics.size());
    std::complex<float> turn = 1, step = 1;
    Band wind, edge;
    float level = 0, levelStep = 0, chiff = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        if (i % controlStep == 0) {
            const float t = float(i) / rate;
            const float late = std::clamp((t - 0.3f) * 2.2f, 0.0f, 1.0f);
            const float sway = std::sin(tau * speed * t) * late;
            // A fresh tone starts 35 cents low and closes in within about a tenth of a second; a
            // slide already has its own way in.
            const float scoop = note.from == note.to ? -35 * std::exp(-t / 0.035f) : 0;
            const float pitch = Slide(note, t / 0.12f) * Cents(sway * vibrato + scoop);
            step = std::polar(1.0f, tau * pitch / rate);
            // Thousands of multiplications let the length drift from 1, which would change the
            // loudness.
            turn /= std::abs(turn);
            const float swell = 0.82f + 0.18f * std::sin(std::min(t / held, 1.0f) * tau / 2);
            const float ending = t > held ? std::pow(std::max(0.0f, 1 - (t - held) / release), 2.0f) : 1;
            const float target = std::sin(std::min(t / attack, 1.0f) * tau / 4) * swell * ending * (1 + 0.1f * sway);
            // Spread over the next 32 samples, since jumps at a steady pace would buzz.
            levelStep = (target - level) / controlStep;
            chiff = std::exp(-t / 0.03f) * 1.5f;
            // Harmonic h + 1 is scaled by h powers of the breath: at half strength 0.675 for the
            // second and 0.46 for the third, so soft notes are plainer. The comparison yields 0 or
            // 1 and silences what reaches 15000 Hz, before it could fold back at half the rate.
            for (size_t h = 0; h < levels.size(); ++h)
                levels[h] = harmonics[h] * std::pow(0.35f + 0.65f * note.loud * target, float(h)) * (pitch * float(h + 1) < 15000);
            wind.Tune(pitch * 2, 1.5f);
            edge.Tune(pitch, 12);
        }
        level += levelStep;
        turn *= step;
        std::complex<float> harmonic = turn;
        float sum = 0;
        for (const float amount : levels) {
            sum += harmonic.imag() * amount;
            harmonic *= turn;
        }
        const float noise = random.Noise();
        const float air = (wind(noise) * 0.5f + edge(noise) * 1.2f) * breath * (1 + chiff);
        out[i] = (sum + air * 2) * level * note.loud * 0.4f;
    }
    FadeEnd(out);
    return out;
}

// Anything that is struck: each of its ways to swing sounds and dies by itself.
std::vector<float> Strike(const Voice& voice, const Note& note) {
    Random random(note.seed);
    const auto modes = voice.List("modes", {1, 1, 1});  // ratio, level, share of the decay
    const float decay = voice.Get("decay", 0.3f);
    const float hard = voice.Get("hard", 5000) * (0.4f + 0.6f * note.loud);  // softer blows wake fewer high ones
    const float beat = voice.Get("beat", 0) / 2, bend = voice.Get("bend", 0), bloom = voice.Get("bloom", 0);
    const float click = voice.Get("click", 0.15f);

    float longest = 0.02f;
    for (size_t m = 0; m + 2 < modes.size(); m += 3) longest = std::max(longest, decay * modes[m + 2]);
    std::vector<float> out(size_t(longest * rate * 1.05f), 0.0f);
    for (size_t m = 0; m + 2 < modes.size(); m += 3) {
        const float fall = decay * modes[m + 2];
        const size_t end = std::min(out.size(), size_t(fall * rate * 1.05f));
        // With a beat, a mode becomes two swings of half the level that throb against each other:
        // a setting of 4 puts them at -2 and +2 Hz, so 4 throbs a second. Without one, the first
        // side sounds alone at full level.
        for (const float side : {-1.0f, 1.0f}) {
            if (beat == 0 && side > 0) continue;
            const float own = note.to * modes[m] * (1 + 0.002f * random.Noise()) + side * beat;
            if (own > rate * 0.42f) continue;
            const float amount = modes[m + 1] * std::exp(-own / hard) * (beat == 0 ? 1 : 0.5f);
            // Only the imaginary part is heard, so a swing starts at 0 without a jump.
            std::complex<float> swing = amount, step = 0;
            for (size_t i = 0; i < end; ++i) {
                if (i % controlStep == 0 && (i == 0 || bend != 0 || note.from != note.to)) {
                    const float t = float(i) / rate;
                    const float moved = Cents(bend * 100 * std::exp(-t / 0.04f)) * Slide(note, t / decay) / note.to;
                    // The length of the step carries the decay and its angle the pitch, so one
                    // multiplication does both. With a steady pitch the step from sample 0 holds
                    // to the end.
                    step = std::polar(std::pow(10.0f, -3 / (fall * rate)), tau * own * moved / rate);
                }
                swing *= step;
                const float grown = bloom > 0 && m > 0 ? 1 - std::exp(-float(i) / (bloom * rate)) : 1;
                out[i] += swing.imag() * grown;
            }
        }
    }
    Band contact;
    contact.Tune(std::min(hard, 9000.0f), 0.7f);
    for (size_t i = 0; i < std::min<size_t>(out.size(), rate / 80); ++i)
        out[i] += contact(random.Noise()) * click * 2 * std::exp(-float(i) / (rate * 0.0015f));
    for (float& value : out) value *= note.loud * 0.6f;
    FadeEnd(out);
    return out;
}

// Air, cloth and sand: noise in a band. With grains it is fire, paper or gravel.
std::vector<float> Rush(const Voice& voice, const Note& note) {
    Random random(note.seed);
    const Envelope envelope(voice, note, 0.004f, 0.2f);
    const float q = voice.Get("q", 1), grains = voice.Get("grains", 0), low = voice.Get("low", 0);
    std::vector<float> out(size_t(envelope.Seconds() * rate));
    Band band;
    float level = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        const float t = float(i) / rate;
        if (i % controlStep == 0) {
            band.Tune(Slide(note, t / envelope.Seconds()), q);
            level = envelope.At(t);
        }
        float in = random.Noise();
        if (grains > 0) {
            // At 441 grains a second a sample has a chance of 1 in 100 and is 10 times as large,
            // which leaves the mean power as it was.
            const float size = std::sqrt(rate / grains);  // few grains are as loud together as many
            in = random.Next() < grains / rate ? in * size : 0;
        }
        // The band has to run in either case, because passedLow is filled by it.
        const float passed = band(in);
        out[i] = (low > 0 ? band.passedLow : passed) * level * note.loud * 1.2f;
    }
    FadeEnd(out);
    return out;
}

// A plain voice that slides, trills and stutters: birds, frogs, thumps and sparks.
std::vector<float> Sing(const Voice& voice, const Note& note) {
    const Envelope envelope(voice, note, 0.003f, 0.2f);
    const auto harmonics = voice.List("tone", {1});
    const auto trill = voice.List("trill", {0, 1});  // cents, times a second
    const auto pulse = voice.List("pulse", {0, 1});  // depth, times a second
    const float slide = voice.Get("slide", envelope.Seconds());
    std::vector<float> out(size_t(envelope.Seconds() * rate));
    float turn = 0, pitch = 0, level = 0, target = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        const float t = float(i) / rate;
        if (i % controlStep == 0) {
            pitch = Slide(note, t / slide) * Cents(trill[0] * std::sin(tau * trill[1] * t));
            // The pulse begins at full level; a depth of 1 falls to 0 halfway through each.
            target = envelope.At(t) * (1 - pulse[0] * (0.5f - 0.5f * std::cos(tau * pulse[1] * t)));
        }
        // Evens out the steps of target: about 80% of a change is made within 32 samples.
        level += (target - level) * 0.05f;
        // The phase is summed rather than computed from t, so a moving pitch makes no jumps, and
        // it is kept below 1 so that float loses no precision.
        turn = std::fmod(turn + pitch / rate, 1.0f);
        float sum = 0;
        for (size_t h = 0; h < harmonics.size(); ++h) sum += harmonics[h] * std::sin(tau * turn * float(h + 1));
        out[i] = sum * level * note.loud * 0.5f;
    }
    FadeEnd(out);
    return out;
}

}

const Model* FindModel(std::string_view name) {
    // Built at the first call and kept, so the pointers handed out stay valid. An unknown name
    // gives null, which the caller has to check. Settings, usual pitch and the one-breath mark
    // stand beside the function that they describe.
    static const std::vector<Model> models = {
        {"pluck", {"decay", "bright", "place", "vibrato", "slide", "ring", "body"}, 440, false, Pluck},
        {"blow", {"tone", "breath", "vibrato", "attack", "release"}, 587, true, Blow},
        {"strike", {"modes", "decay", "hard", "beat", "bend", "bloom", "click"}, 600, false, Strike},
        {"rush", {"attack", "decay", "q", "grains", "low"}, 2000, false, Rush},
        {"sing", {"attack", "decay", "tone", "trill", "pulse", "slide"}, 440, false, Sing},
    };
    const auto found = std::ranges::find(models, name, &Model::name);
    return found == models.end() ? nullptr : &*found;
}

}
