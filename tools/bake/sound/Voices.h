#pragma once

#include "tools/bake/sound/Recipe.h"

#include <string_view>

namespace sound {

constexpr int rate = 44100;

// The same numbers on every machine, unlike the standard distributions.
struct Random {
    uint32_t state;

    explicit Random(uint32_t seed) : state(seed * 2654435761u + 0x9e3779b9u) { Next(); }
    float Next() {  // 0 to 1
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return float(state >> 8) / float(1 << 24);
    }
    float Noise() { return Next() * 2 - 1; }
    uint32_t Seed() { return uint32_t(Next() * 1e6f); }  // for another one
};

struct Model {
    std::string_view name;
    std::vector<std::string_view> settings;
    float pitch;       // when a note names none
    bool oneBreath;    // can't sound two tones at once
    std::vector<float> (*play)(const Voice& voice, const Note& note);
};

const Model* FindModel(std::string_view name);

}
