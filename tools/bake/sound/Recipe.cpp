/*
 * Reads a recipe into voices and the notes that play them. ReadRecipe first loads instruments.txt
 * from the same directory, then goes through the recipe line by line: hits become notes at once,
 * while parts, sections and scatters gather in a Score that is written out after the last line.
 * Notes refer to voices by index, so the entries of recipe.voices must keep their places.
 */
#include "tools/bake/sound/Recipe.h"

#include "tools/bake/sound/Line.h"
#include "tools/bake/sound/Score.h"
#include "tools/bake/sound/Voices.h"

#include <algorithm>

namespace sound {

// ReadSettings refuses a name without numbers, so front() exists.
float Voice::Get(std::string_view name, float otherwise) const {
    const auto found = settings.find(name);
    return found == settings.end() ? otherwise : found->second.front();
}

std::vector<float> Voice::List(std::string_view name, std::vector<float> otherwise) const {
    const auto found = settings.find(name);
    return found == settings.end() ? std::move(otherwise) : found->second;
}

namespace {

using Instruments = std::map<std::string, Voice, std::less<>>;

// gain and pan place a voice, hold is for how long it is blown, pitch is what it sounds without a tone,
// fall the end of its slide as a share of the start, vary how freely a part repeats itself, octave where it plays.
constexpr std::string_view common[] = {"gain", "pan", "loud", "hold", "pitch", "fall", "vary", "octave"};

// Words from `first` on: a name and its numbers, again and again.
void ReadSettings(const Line& line, size_t first, Voice& voice) {
    for (size_t i = first; i < line.words.size();) {
        const std::string& name = line.words[i++];
        if (std::ranges::find(common, name) == std::end(common)
            && std::ranges::find(voice.model->settings, name) == voice.model->settings.end())
            line.Fail(std::string(voice.model->name) + " has no setting " + name);
        // A list ends at the first word that isn't a number, and it replaces what the instrument
        // had under that name instead of adding to it.
        std::vector<float> values;
        for (; i < line.words.size() && IsNumber(line.words[i]); ++i) values.push_back(line.Number(i, name));
        if (values.empty()) line.Fail("no number after " + name);
        voice.settings[name] = std::move(values);
    }
}

// Instruments are searched before models, so one may take a model's name and hide it. The result
// is a copy, which a line can change without touching the instrument.
Voice FindVoice(const Line& line, const Instruments& instruments, const std::string& name) {
    if (const auto found = instruments.find(name); found != instruments.end()) return found->second;
    const Model* model = FindModel(name);
    if (!model) line.Fail("unknown instrument: " + name);
    return {model, {}};
}

// NAME LIKE settings: a new instrument from a model or from an earlier instrument.
void ReadInstrument(const Line& line, size_t first, Instruments& instruments) {
    // Asking for the later word first also proves that words[first] exists, which is used
    // unchecked below.
    Voice voice = FindVoice(line, instruments, line.Word(first + 1, "what the instrument is like"));
    ReadSettings(line, first + 2, voice);
    instruments[line.words[first]] = std::move(voice);
}

// TIME INSTRUMENT [PITCH or FROM>TO] settings
void ReadHit(const Line& line, const Instruments& instruments, Recipe& recipe) {
    Voice voice = FindVoice(line, instruments, line.Word(1, "instrument"));
    Note note;
    note.at = line.Number(0, "time");
    if (note.at < 0) line.Fail("a sound can't start before 0");
    note.from = note.to = voice.Get("pitch", voice.model->pitch);
    size_t next = 2;
    // Names of settings begin with a small letter, so another kind of third word is a pitch: D5,
    // 440 or 880>220.
    if (next < line.words.size() && !std::islower(line.words[next][0])) {
        const std::string& pitch = line.words[next++];
        const size_t slide = pitch.find('>');
        note.from = line.Pitch(pitch.substr(0, slide));
        note.to = slide == std::string::npos ? note.from : line.Pitch(pitch.substr(slide + 1));
    }
    ReadSettings(line, next, voice);
    // Read after the line's own settings, so that hold and loud given there count.
    note.seconds = voice.Get("hold", 0);
    note.loud = voice.Get("loud", 1);
    note.seed = uint32_t(line.number) * 977 + uint32_t(note.from);
    note.voice = recipe.voices.size();
    recipe.voices.push_back(std::move(voice));
    recipe.notes.push_back(note);
}

}

Recipe ReadRecipe(const std::filesystem::path& file) {
    Instruments instruments;
    for (const Line& line : ReadLines(file.parent_path() / "instruments.txt")) ReadInstrument(line, 0, instruments);

    Recipe recipe;
    Score score;
    // Returns an index because a reference into voices may break when the next voice is added.
    const auto addVoice = [&](const Line& line, const std::string& name, size_t settings) {
        recipe.voices.push_back(FindVoice(line, instruments, name));
        ReadSettings(line, settings, recipe.voices.back());
        return recipe.voices.size() - 1;
    };
    for (const Line& line : ReadLines(file)) {
        // These words, and those of Score::Read, are tested before names of parts, so the rows of
        // a part called room or play would not be read as rows.
        const std::string& word = line.words[0];
        if (IsNumber(word)) ReadHit(line, instruments, recipe);
        else if (word == "loudness") recipe.loudness = line.Number(1, "LUFS");
        else if (word == "room") recipe.roomMix = line.Number(1, "share"), recipe.roomSeconds = line.Number(2, "seconds");
        else if (word == "instrument") ReadInstrument(line, 1, instruments);
        else if (word == "part") {
            const size_t voice = addVoice(line, line.Word(2, "instrument"), 3);
            score.AddPart(line.words[1], voice, recipe.voices[voice]);
        } else if (word == "scatter") {
            // AddScatter reads the pitches; here they are stepped over to find where the settings
            // begin.
            size_t settings = 3;
            while (settings < line.words.size() && !std::islower(line.words[settings][0])) ++settings;
            score.AddScatter(line, addVoice(line, line.Word(1, "instrument"), settings));
        } else if (!score.Read(line)) line.Fail("unknown: " + word);
    }
    score.Write(recipe);
    if (recipe.notes.empty()) throw std::runtime_error(file.string() + ": nothing sounds");
    return recipe;
}

}
