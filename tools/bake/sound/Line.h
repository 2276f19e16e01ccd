#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace sound {

// One line of a recipe as words; knows where it stands, so that errors can say so.
struct Line {
    std::filesystem::path file;
    int number = 0;
    std::vector<std::string> words;

    [[noreturn]] void Fail(const std::string& why) const;
    const std::string& Word(size_t index, std::string_view what) const;
    float Number(size_t index, std::string_view what) const;
    float Pitch(std::string_view text) const;  // Hz, or a name such as D5 or F#4
};

std::vector<Line> ReadLines(const std::filesystem::path& file);
bool IsNumber(std::string_view word);

}
