#pragma once

#include "tools/bake/sound/Line.h"
#include "tools/bake/sound/Recipe.h"

#include <map>

namespace sound {

struct Random;

// Music in numbered notation: parts that play, sections that they share, and the order of the sections.
class Score {
public:
    bool Read(const Line& line);  // false when the line isn't about music
    void AddPart(const std::string& name, size_t voice, const Voice& how);
    void AddScatter(const Line& line, size_t voice);
    void Write(Recipe& recipe) const;

private:
    struct Tone {
        int step = 0;  // of the scale; ownPitch when the instrument has only one
        float beat = 0, beats = 0;
        bool accent = false, slide = false, roll = false;
        int run = 0;   // -1 runs up to the tone, 1 down
    };
    struct Part {
        size_t voice;
        float vary, loud;
    };
    struct Row {
        std::vector<Tone> tones;
        float beats = 0;
    };
    using Section = std::map<std::string, Row>;
    struct Scatter {
        size_t voice;
        float every;
        std::vector<float> pitches;
    };
    static constexpr int ownPitch = 999;

    Row ReadRow(const Line& line) const;
    void ReadBeat(const Line& line, const std::string& text, Row& row) const;
    float Beats(const Section& section) const;
    void Play(const Part& part, const Row& row, float start, float length, bool again, uint32_t seed, Recipe& recipe) const;
    void AddNote(const Part& part, int from, int to, float beat, float beats, float loud, Random& random, Recipe& recipe) const;
    float Pitch(int step, const Voice& voice) const;

    float tempo = 66, beatsInBar = 4, one = 293.66f;
    std::map<std::string, Part> parts;
    std::map<std::string, Section> sections;
    std::string current;
    std::vector<std::vector<std::string>> order;  // name of the section, then the parts that rest
    std::vector<Scatter> scatters;
};

}
