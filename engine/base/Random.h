// The random numbers that the whole game shares; a test seeds them.
#pragma once

#include "engine/base/Maths.h"

#include <cstdint>

class RandomSource {
public:
    explicit RandomSource(uint64_t seed) { Seed(seed); }
    void Seed(uint64_t seed);

    int Int(int low, int high);                          // low <= n < high
    int64_t Between(int64_t low, int64_t high);          // both ends included
    float Float(float low, float high);                  // both ends included
    float Unit();                                        // 0 <= n < 1, so that a chance of 1 always holds
    Vec2 InDisc();                                       // anywhere in the unit disc

private:
    uint64_t Next();
    uint64_t state[2];
};

RandomSource& Random();
