/*
 * Turns a score of sections and parts into timed notes that loop. Read collects the tempo, the
 * sections with their rows and the order of play; ReadRow and ReadBeat parse a row into tones
 * counted in beats. Write then walks the order, Play lays each row over the length of its section,
 * and AddNote converts beats to seconds. EndTones needs those notes complete and in order of time,
 * and scattered sounds come last. Parts have to be added before their rows are read, and the tempo
 * line has to precede rows with bars.
 */
#include "tools/bake/sound/Score.h"

#include "tools/bake/sound/Voices.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace sound {
namespace {

// Steps of the five-tone scale, 1 2 3 5 6, in semitones.
constexpr int scale[] = {0, 2, 4, 7, 9};

// 1 2 3 5 6 become 0 to 4, the index into scale; other characters must not come in.
int StepOf(char digit) {
    constexpr std::string_view digits = "12356";
    return int(digits.find(digit));
}

// A string stops when it is plucked again, a flute when its next tone begins.
void EndTones(Recipe& recipe) {
    std::ranges::stable_sort(recipe.notes, {}, &Note::at);
    // Strings are told apart by voice and pitch, a flute by voice alone. A string plucked at 1 s
    // and again at 2.5 s gets rings 1.5, and the last tone of each keeps its default. The pointers
    // hold because notes is neither sorted nor grown inside the loop.
    std::map<std::pair<size_t, float>, Note*> sounding;
    for (Note& note : recipe.notes) {
        const bool oneBreath = recipe.voices[note.voice].model->oneBreath;
        Note*& before = sounding[{note.voice, oneBreath ? 0 : note.to}];
        if (before) before->rings = float(note.at - before->at);
        before = &note;
    }
}

}

bool Score::Read(const Line& line) {
    const std::string& word = line.words[0];
    if (word == "tempo") {
        tempo = line.Number(1, "beats a minute");
        beatsInBar = line.Number(2, "beats in a bar");
        one = line.Pitch(line.Word(3, "pitch of 1"));
        if (tempo < 20 || tempo > 240 || beatsInBar < 1) line.Fail("tempo must be 20 to 240, a bar at least one beat");
    } else if (word == "section") {
        current = line.Word(1, "name of the section");
        if (!sections.try_emplace(current).second) line.Fail("section exists twice: " + current);
    } else if (word == "play") {
        // a-b-c plays section a without its parts b and c. Names used here can't contain a hyphen,
        // and sections and parts must be known by this line.
        for (size_t i = 1; i < line.words.size(); ++i) {
            std::vector<std::string> names(1);
            for (const char c : line.words[i]) c == '-' ? void(names.emplace_back()) : names.back().push_back(c);
            if (!sections.contains(names[0])) line.Fail("unknown section: " + names[0]);
            for (size_t p = 1; p < names.size(); ++p)
                if (!parts.contains(names[p])) line.Fail("unknown part: " + names[p]);
            order.push_back(std::move(names));
        }
    } else if (parts.contains(word)) {
        if (current.empty()) line.Fail("a part plays inside a section");
        if (!sections[current].emplace(word, ReadRow(line)).second) line.Fail("the part plays twice: " + word);
    } else {
        return false;
    }
    return true;
}

void Score::AddPart(const std::string& name, size_t voice, const Voice& how) {
    parts[name] = {voice, how.Get("vary", 0), how.Get("loud", 0.8f)};
}

void Score::AddScatter(const Line& line, size_t voice) {
    Scatter scatter{voice, line.Number(2, "seconds between two"), {}};
    // Write steps forward by multiples of this time, so 0 would keep its loop from ending.
    if (scatter.every < 0.05f) line.Fail("too many of them");
    for (size_t i = 3; i < line.words.size() && (IsNumber(line.words[i]) || std::isupper(line.words[i][0])); ++i)
        scatter.pitches.push_back(line.Pitch(line.words[i]));
    scatters.push_back(std::move(scatter));
}

Score::Row Score::ReadRow(const Line& line) const {
    Row row;
    const bool barred = std::ranges::find(line.words, "|") != line.words.end();  // without bars a row runs across them
    // With four beats in a bar, 1 2 3 5 | passes, while 1 2 3 | fails, as 3 isn't a multiple of 4.
    for (size_t i = 1; i < line.words.size(); ++i) {
        if (line.words[i] != "|")
            ReadBeat(line, line.words[i], row);
        else if (std::fmod(row.beats, beatsInBar) != 0)
            line.Fail("the bar before word " + std::to_string(i + 1) + " has a wrong number of beats");
    }
    if (row.beats == 0) line.Fail("the part has nothing to play");
    if (barred && std::fmod(row.beats, beatsInBar) != 0) line.Fail("the last bar has a wrong number of beats");
    return row;
}

// A word is one beat; the tones, holds and rests in it share it evenly.
void Score::ReadBeat(const Line& line, const std::string& text, Row& row) const {
    const auto isSlot = [](char c) { return std::string_view("012356x-").find(c) != std::string_view::npos; };
    // 1-23 has four slots of a quarter beat each, and its 1 lasts two of them. Other signs take no
    // slot; max avoids a division by zero in a word made of those alone.
    const float slot = 1 / float(std::max<long>(1, std::ranges::count_if(text, isSlot)));
    Tone next;
    float beat = row.beats;
    // A hyphen at the start of a word lengthens the last tone of an earlier word if that tone
    // reaches up to here. The tolerance covers rounding, as with slots of a third.
    bool sounding = !row.tones.empty() && row.tones.back().beat + row.tones.back().beats >= beat - 0.001f;
    for (const char c : text) {
        // Fetched anew for each sign, since push_back may move the tones. Signs before a tone
        // gather in next, those after it change last; five steps make an octave.
        Tone* last = row.tones.empty() ? nullptr : &row.tones.back();
        if (c == '-') {
            if (sounding) last->beats += slot;
        } else if (c == '0') {
            sounding = false;
        } else if (isSlot(c)) {
            next.step = c == 'x' ? ownPitch : StepOf(c);
            next.beat = beat;
            next.beats = slot;
            row.tones.push_back(next);
            next = {};
            sounding = true;
        } else if (c == '!') next.accent = true;
        else if (c == '~') next.slide = true;
        else if (c == '<') next.run = -1;
        else if (c == '>') next.run = 1;
        else if (last && c == '\'') last->step += 5;
        else if (last && c == ',') last->step -= 5;
        else if (last && c == '%') last->roll = true;
        else line.Fail(std::string("unknown sign ") + c + " in " + text);
        if (isSlot(c)) beat += slot;
    }
    row.beats += 1;
}

float Score::Beats(const Section& section) const {
    float beats = 0;
    for (const auto& [name, row] : section) beats = std::max(beats, row.beats);
    return beats;
}

float Score::Pitch(int step, const Voice& voice) const {
    if (step > ownPitch / 2) return voice.Get("pitch", voice.model->pitch);
    // floor, not integer division, so that negative steps work: step -1 gives octave -1 and
    // scale[4], 9 - 12 = -3 semitones. Step 7 gives octave 1 and scale[2], 16 semitones.
    const int octave = int(std::floor(float(step) / 5));
    return one * std::exp2(float(scale[step - octave * 5]) / 12 + float(octave) + voice.Get("octave", 0));
}

// Each time a section comes back its parts breathe elsewhere, add a turn or leave a tone out.
void Score::Play(const Part& part, const Row& row, float start, float length, bool again, uint32_t seed, Recipe& recipe) const {
    Random random(seed);
    // With vary at 0 the first time, no tone is left out or adorned by chance.
    const float vary = again ? part.vary : 0;
    const auto play = [&](int step, float beat, float beats, float loud) {
        AddNote(part, step, step, start + beat, beats, loud, random, recipe);
    };
    int before = ownPitch;
    for (float offset = 0; offset < length; offset += row.beats) {
        for (const Tone& tone : row.tones) {
            const float beat = offset + tone.beat, beats = tone.beats;
            if (beat >= length) break;
            const bool strong = std::fmod(beat, beatsInBar) == 0;
            const float omitted = random.Next(), adorned = random.Next();
            const float loud = part.loud * (tone.accent ? 1.2f : strong ? 1 : 0.86f) * (0.92f + 0.16f * random.Next());
            // Only short, weak, unaccented tones may drop out. before isn't updated then, so a
            // later slide starts from the last tone that was played.
            if (!strong && !tone.accent && beats <= 0.5f && omitted < vary / 2) continue;

            const int step = tone.step;
            const bool tuned = step != ownPitch;
            if (tone.roll) {
                // beats * 60 / tempo is seconds, so there are about 11 strokes a second: 2 beats
                // at tempo 120 last 1 s and get 11. The sine makes them swell towards the middle.
                const int strokes = std::max(2, int(beats * 60 / tempo * 11));
                for (int i = 0; i < strokes; ++i) {
                    const float share = float(i) / float(strokes);
                    play(step, beat + beats * share, beats / float(strokes), loud * (0.45f + 0.4f * std::sin(share * 3.1f)));
                }
            } else if (tone.run != 0 && tuned) {
                // 0.06 s in beats. Four quick tones, growing louder, lead to the main one, from
                // above for > and from below for <; they come before the beat so that the main
                // tone stays in time.
                const float quick = 0.06f * tempo / 60;
                for (int i = 4; i > 0; --i) play(step + tone.run * i, beat - float(i) * quick, quick, loud * (0.7f - 0.09f * float(i)));
                play(step, beat, beats, loud);
            } else if (tuned && beats >= 2 && adorned < vary) {  // a turn to the neighbour before it ends
                // A tone of 3 beats sounds for 2, then its neighbour and itself for half a beat
                // each, so the length stays the same.
                play(step, beat, beats - 1, loud);
                play(step + (omitted < 0.6f ? 1 : -1), beat + beats - 1, 0.5f, loud * 0.75f);
                play(step, beat + beats - 0.5f, 0.5f, loud * 0.8f);
            } else if (tuned && beats >= 1 && adorned < vary * 1.6f) {  // a short tone in front of it
                // 0.08 s in beats, taken from the tone itself so that the whole keeps its length.
                const float grace = 0.08f * tempo / 60;
                play(step + 1, beat, grace, loud * 0.7f);
                play(step, beat + grace, beats - grace, loud);
            } else {
                AddNote(part, tone.slide && before != ownPitch ? before : step, step, start + beat, beats, loud, random, recipe);
            }
            before = step;
        }
    }
}

void Score::AddNote(const Part& part, int from, int to, float beat, float beats, float loud, Random& random, Recipe& recipe) const {
    const float beatSeconds = 60 / tempo;
    const Voice& voice = recipe.voices[part.voice];
    Note note{part.voice, beat * beatSeconds, beats * beatSeconds, Pitch(from, voice), Pitch(to, voice), loud, random.Seed()};
    // Hands aren't clocks. Only the first tone is exact: its attack covers the place where the loop closes.
    if (note.at > 0) note.at += random.Next() * 0.014;
    recipe.notes.push_back(note);
}

void Score::Write(Recipe& recipe) const {
    if (order.empty()) return;
    float beat = 0;
    std::set<std::string> played;
    uint32_t seed = 7;
    for (const auto& names : order) {
        const Section& section = sections.at(names[0]);
        // Measured over all rows, so leaving a part out doesn't shorten the section.
        const float length = Beats(section);
        const bool again = !played.insert(names[0]).second;
        for (const auto& [name, row] : section) {
            // Counted up even for a part left out, so that the others keep their seeds.
            ++seed;
            if (std::find(names.begin() + 1, names.end(), name) == names.end())
                Play(parts.at(name), row, beat, length, again, seed, recipe);
        }
        beat += length;
    }
    recipe.loopSeconds = beat * 60 / tempo;
    // Done before the scattered sounds are added, so those keep the default for rings.
    EndTones(recipe);

    for (const Scatter& scatter : scatters) {
        Random random(++seed);
        for (double at = random.Next() * scatter.every; at < recipe.loopSeconds; at += scatter.every * (0.4f + 1.2f * random.Next())) {
            const Voice& voice = recipe.voices[scatter.voice];
            // The index stays inside the list only while Next is below 1. Without pitches it is 0
            // and goes unused.
            const size_t choice = size_t(random.Next() * float(scatter.pitches.size()));
            const float pitch = scatter.pitches.empty() ? voice.Get("pitch", voice.model->pitch) : scatter.pitches[choice];
            const float bend = voice.Get("fall", 1);
            recipe.notes.push_back({scatter.voice, at, 0, pitch, pitch * bend, 0.5f + 0.5f * random.Next(), random.Seed()});
        }
    }
}

}
