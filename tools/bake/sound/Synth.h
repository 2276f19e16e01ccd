#pragma once

#include <filesystem>
#include <string_view>
#include <vector>

namespace sound {

struct Samples {
    int rate = 44100;
    int channels = 1;
    std::vector<float> data;  // interleaved
};

// Turns a recipe into sound. Throws with file, line and rule where the recipe is wrong.
Samples Synthesise(const std::filesystem::path& recipe);

// The mark is kept in the file, so that a later run can tell what it was made from.
void WriteOgg(const Samples& samples, const std::filesystem::path& file, std::string_view mark = {});

// Makes out/Music/NAME.ogg of every content/sounds/NAME.sound that changed and removes those without a recipe.
void BakeSounds(const std::filesystem::path& content, const std::filesystem::path& out);

}
