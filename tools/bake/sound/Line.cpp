/*
 * Splits recipe files into lines of words and turns words into numbers and pitches. ReadLines
 * keeps the file and line number with the words, so that Word, Number and Pitch can throw through
 * Fail with the place in front.
 */
#include "tools/bake/sound/Line.h"

#include <charconv>
#include <cmath>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace sound {
namespace {

// The whole word must be a finite number: 12a, nan and inf are refused.
bool Parse(std::string_view word, float& value) {
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    return error == std::errc() && end == word.data() + word.size() && std::isfinite(value);
}

}

bool IsNumber(std::string_view word) {
    float value;
    return Parse(word, value);
}

void Line::Fail(const std::string& why) const {
    throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + why);
}

const std::string& Line::Word(size_t index, std::string_view what) const {
    if (index >= words.size()) Fail("missing " + std::string(what));
    return words[index];
}

float Line::Number(size_t index, std::string_view what) const {
    float value;
    if (!Parse(Word(index, what), value)) Fail(std::string(what) + " is no number: " + words[index]);
    return value;
}

float Line::Pitch(std::string_view text) const {
    float value = 0;
    if (!Parse(text, value)) {
        // The place of a letter in this string is its distance from C in semitones, with A at 9.
        // F#4 gives 5 + 1 - 9 = -3, so 440 * 2^(-3/12), about 370 Hz.
        constexpr std::string_view letters = "C D EF G A B";
        const size_t tone = text.empty() ? std::string_view::npos : letters.find(text[0]);
        const size_t sharp = text.size() > 1 && text[1] == '#';
        float octave;
        // An empty text has to be caught before substr, which throws beyond the end.
        if (tone == std::string_view::npos || text[0] == ' ' || !Parse(text.substr(1 + sharp), octave))
            Fail("neither Hz nor a tone such as D5: " + std::string(text));
        value = 440 * std::exp2((float(tone + sharp) - 9) / 12 + octave - 4);
    }
    if (value < 15 || value > 20000) Fail("pitch is outside 15 to 20000 Hz: " + std::string(text));
    return value;
}

std::vector<Line> ReadLines(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error(file.string() + ": can't be read");
    std::vector<Line> lines;
    std::string text;
    for (int number = 1; std::getline(in, text); ++number) {
        std::istringstream words(text);
        Line line{file, number, {}};
        // Only a # standing alone begins a remark, so F#4 stays whole.
        for (std::string word; words >> word && word != "#";) line.words.push_back(word);
        // Lines without words are dropped, so words[0] exists in each Line returned.
        if (!line.words.empty()) lines.push_back(std::move(line));
    }
    return lines;
}

}
