/*
 * Reads clips from text files and works out a track's value at a given time. Clip::Find splits a
 * path into file and name, and ClipsOf reads that file on first use and keeps the result.
 * ReadClips goes down through ReadTrack and ReadKey to ReadKeyValue, and a FormatError from any of
 * them ends up in ClipsOf, which logs it and leaves the file without clips.
 */
#include "engine/animation/ClipTrack.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/object/TextTree.h"
#include "engine/object/Value.h"
#include "engine/resources/Files.h"

Clip::Clip() = default;
Clip::~Clip() = default;

// Turns the share of time passed between two keys into the share of the way to the later one.
static float Spread(ClipTrack::Reach reach, float t) {
    switch (reach) {
    case ClipTrack::Reach::InOut: return Eased(Ease::InOutQuad, t);
    case ClipTrack::Reach::In: return Eased(Ease::InQuad, t);
    case ClipTrack::Reach::Out: return Eased(Ease::OutQuad, t);
    case ClipTrack::Reach::Linear: return t;
    case ClipTrack::Reach::Back: return Eased(Ease::OutBack, t);
    // Holds the earlier value until the later key's time has come.
    case ClipTrack::Reach::Step: return t < 1 ? 0.f : 1.f;
    }
    return t;
}

// Needs at least one key, which ReadTrack makes sure of. Before the first key its value holds, and
// after the last key that one's does.
Vec3 ClipTrack::At(float time) const {
    size_t next = 0;
    while (next < keys.size() && keys[next].time <= time) next++;
    if (next == 0) return keys.front().value;
    if (next == keys.size()) return keys.back().value;
    const Key& from = keys[next - 1];
    const Key& to = keys[next];
    // The later key says how it is reached. With linear keys of 0 at 0 s and 10 at 0.5 s, time 0.2
    // is 0.4 of the way and gives 4. The divisor can't be 0, since the search stopped at a key
    // later than the time and the one before it is not.
    return Lerp(from.value, to.value, Spread(to.reach, (time - from.time) / (to.time - from.time)));
}

// ---------------------------------------------------------------------------------------------------- reading

namespace {
float Number(const std::string& word, const std::string& where) { return float(Value{word, where}.Number()); }

Vec3 ReadKeyValue(const std::vector<std::string>& words, ClipTrack::What what, const std::string& where) {
    std::vector<float> n;
    for (const std::string& word : words) n.push_back(Number(word, where));
    if (what == ClipTrack::Move && (n.size() == 2 || n.size() == 3)) return {n[0], n[1], n.size() == 3 ? n[2] : 0};
    // Relies on Move, Turn and Scale being the first three values of the enum.
    if (n.size() == 3 && what <= ClipTrack::Scale) return {n[0], n[1], n[2]};
    if (n.size() != 1) throw FormatError(where + ": a key has the wrong number of values");
    // A single number for a turn goes round the z axis.
    if (what == ClipTrack::Turn) return {0, 0, n[0]};
    // One number scales all axes alike; for alpha and on, Blend reads only x.
    return {n[0], n[0], n[0]};
}

// "0.12 out: 0 -44 0"
ClipTrack::Key ReadKey(const std::string& section, ClipTrack::What what, const std::string& where) {
    using Reach = ClipTrack::Reach;
    static constexpr std::pair<std::string_view, Reach> reaches[] = {
        {"inout", Reach::InOut}, {"in", Reach::In}, {"out", Reach::Out},
        {"linear", Reach::Linear}, {"back", Reach::Back}, {"step", Reach::Step}};
    const size_t colon = section.find(':');
    if (colon == std::string::npos) throw FormatError(where + ": a key is written \"time: value\", not " + section);
    const std::vector<std::string> head = SplitOutside(section.substr(0, colon), ' ');
    if (head.empty() || head.size() > 2) throw FormatError(where + ": a key is written \"time: value\", not " + section);
    const Vec3 value = ReadKeyValue(SplitOutside(section.substr(colon + 1), ' '), what, where);
    // Without a word for it, a key is reached by InOut. In "0.12 out: 0 -44 0" the head has two
    // words, so the loop below replaces that with Out.
    ClipTrack::Key key{Number(head[0], where), Reach::InOut, value};
    if (head.size() == 1) return key;
    for (const auto& [name, reach] : reaches) if (name == head[1]) {
        key.reach = reach;
        return key;
    }
    throw FormatError(where + ": a key can't be reached \"" + head[1] + "\"");
}

ClipTrack ReadTrack(const TextLine& line, const std::vector<std::string>& head) {
    // Must stay in the order of ClipTrack::What, because the position found here is cast to it.
    static constexpr std::string_view whats[] = {"move", "turn", "scale", "alpha", "on"};
    if (head.size() != 2 || line.sections.empty()) throw FormatError(line.where + ": a track is a node, what changes, and its keys");
    const auto* what = std::find(std::begin(whats), std::end(whats), head[1]);
    if (what == std::end(whats)) throw FormatError(line.where + ": a clip can't change \"" + head[1] + "\"");
    ClipTrack track{Value{head[0], line.where}.Text(), ClipTrack::What(what - whats), {}};
    for (const std::string& section : line.sections) {
        const ClipTrack::Key key = ReadKey(section, track.what, line.where);
        // Equal times are allowed and make a jump: At passes both keys and goes on from the
        // second. Times that go back would break its search.
        if (!track.keys.empty() && key.time < track.keys.back().time)
            throw FormatError(line.where + ": the keys are not in the order of their times");
        track.keys.push_back(key);
    }
    return track;
}

std::vector<std::shared_ptr<const Clip>> ReadClips(const std::string& text, const std::string& file) {
    std::vector<std::shared_ptr<const Clip>> clips;
    for (const TextLine& top : ReadTextTree(text, "clips/" + file + ".clip").below) {
        const std::vector<std::string> head = SplitOutside(top.name, ' ');
        // A fourth word other than "loop" leaves this false, and the check below then rejects the
        // line.
        const bool isLoop = head.size() == 4 && head[3] == "loop";
        if ((head.size() != 3 && !isLoop) || head[0] != "clip") throw FormatError(top.where + ": clip NAME SECONDS [loop]");
        const auto clip = std::make_shared<Clip>();
        clips.push_back(clip);
        clip->name = head[1];
        clip->length = Number(head[2], top.where);
        clip->isLoop = isLoop;
        for (const TextLine& line : top.below) {
            const std::vector<std::string> words = SplitOutside(line.name, ' ');
            // Any line that doesn't begin with this word is read as a track.
            if (words[0] != "event") {
                clip->tracks.push_back(ReadTrack(line, words));
                continue;
            }
            if (words.size() < 3 || words.size() > 4) throw FormatError(line.where + ": event TIME NAME [text]");
            const std::string text = words.size() > 3 ? Value{words[3], line.where}.Text() : "";
            clip->events.push_back({Number(words[1], line.where), words[2], text});
        }
    }
    return clips;
}
}

// The reference stays valid when more files are read, since a map doesn't move its entries.
static const std::vector<std::shared_ptr<const Clip>>& ClipsOf(const std::string& file) {
    static std::map<std::string, std::vector<std::shared_ptr<const Clip>>> files;
    // The empty entry is made before reading, so a missing or faulty file isn't tried again at
    // each call. ReadClips must finish before its result is stored, so one bad line leaves out all
    // clips of the file.
    const auto [entry, isNew] = files.try_emplace(file);
    if (!isNew) return entry->second;
    try {
        if (const auto text = Files::Read("clips/" + file + ".clip")) entry->second = ReadClips(*text, file);
    } catch (const std::exception& error) {
        Log::Exception("Animation " + file, error);
    }
    return entry->second;
}

std::vector<std::shared_ptr<const Clip>> Clip::AllOf(const std::string& file) { return ClipsOf(file); }

std::shared_ptr<const Clip> Clip::Find(const std::string& path) {
    // Splits at the last slash: "a/b/walk" is the clip "walk" in clips/a/b.clip. Without a slash
    // there is no file to look in, and the result is null.
    const size_t slash = path.rfind('/');
    if (slash == std::string::npos) return nullptr;
    const std::string file = path.substr(0, slash), name = path.substr(slash + 1);
    for (const auto& clip : ClipsOf(file)) if (clip->name == name) return clip;
    return nullptr;
}

void ReadValue(const Value& value, ClipRef& out, TemplateScope&) {
    out = Clip::Find(value.Text());
    if (!out) value.Fail("no clip " + value.text);
}
