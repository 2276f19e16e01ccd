#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace sound {

struct Model;

// An instrument: what makes the sound, and how it is built.
struct Voice {
    const Model* model = nullptr;
    std::map<std::string, std::vector<float>, std::less<>> settings;

    float Get(std::string_view name, float otherwise) const;
    std::vector<float> List(std::string_view name, std::vector<float> otherwise) const;
};

struct Note {
    size_t voice = 0;    // index in Recipe::voices
    double at = 0;       // seconds
    float seconds = 0;   // how long it is held
    float from = 440;    // Hz; a slide when the two differ
    float to = 440;
    float loud = 1;
    uint32_t seed = 1;
    float rings = 60;    // seconds until the same string, or the same flute, is needed again
};

struct Recipe {
    float loudness = -14;   // LUFS
    float roomMix = 0;
    float roomSeconds = 0;
    double loopSeconds = 0; // 0 for a sound that ends
    std::vector<Voice> voices;
    std::vector<Note> notes;
};

Recipe ReadRecipe(const std::filesystem::path& file);

}
