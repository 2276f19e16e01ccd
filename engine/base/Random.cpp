/*
 * Makes integers, floats and points in a disc from one stream of 64-bit numbers. Seed fills two
 * words of state and Next advances them, so the same seed and the same order of calls repeat the
 * same results. Random() hands out one shared source, seeded by the system on first use.
 */
#include "engine/base/Random.h"

#include <random>

static uint64_t Mix(uint64_t& seed) {                    // splitmix64
    uint64_t z = seed += 0x9E3779B97F4A7C15;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return z ^ (z >> 31);
}

// Mix turns different counters into different words, so the two are never both 0, a state that
// Next couldn't leave.
void RandomSource::Seed(uint64_t seed) { state[0] = Mix(seed), state[1] = Mix(seed); }

uint64_t RandomSource::Next() {                          // xoroshiro128+
    const uint64_t a = state[0], b = state[1] ^ a, sum = a + state[1];
    state[0] = (a << 24 | a >> 40) ^ b ^ (b << 16);
    state[1] = b << 37 | b >> 27;
    return sum;
}

int64_t RandomSource::Between(int64_t low, int64_t high) {
    if (high <= low) return low;
    // Unsigned, so that no span overflows: -3 to 4 gives 8. The full range wraps to 0, and then
    // any draw fits as it is.
    const uint64_t count = uint64_t(high) - uint64_t(low) + 1;
    if (count == 0) return int64_t(Next());
    const uint64_t fair = ~uint64_t(0) - ~uint64_t(0) % count;       // above it the low numbers would come more often
    uint64_t drawn;
    do drawn = Next(); while (drawn >= fair);
    return int64_t(uint64_t(low) + drawn % count);
}

int RandomSource::Int(int low, int high) { return high <= low ? low : int(Between(low, int64_t(high) - 1)); }
float RandomSource::Float(float low, float high) { return low + (high - low) * (float(Next() >> 40) / float((1 << 24) - 1)); }
float RandomSource::Unit() { return float(Next() >> 40) / float(1 << 24); }

Vec2 RandomSource::InDisc() {
    // Half the disc's area lies beyond 0.71 of its radius; the root puts half the points there
    // instead of crowding the middle.
    const float angle = Unit() * 2 * std::numbers::pi_v<float>, distance = std::sqrt(Unit());
    return {distance * std::cos(angle), distance * std::sin(angle)};
}

RandomSource& Random() {
    static RandomSource shared{std::random_device{}()};
    return shared;
}
