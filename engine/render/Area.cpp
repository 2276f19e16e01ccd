/*
 * Reads all areas from areas.txt on first use, hands them out by name and mixes two of them. A
 * named area starts as a copy of "all" and its own lines change that copy, so the order of the
 * text matters. Find gives references into one table that stays as it was built, and falls back on
 * the first area for an unknown name.
 */
#include "engine/render/Area.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"

class AreaFile {
public:
    std::map<std::string, Area> areas;
    std::string first;

    AreaFile() {
        for (const TextLine& line : ReadTextTree(Files::Read("areas.txt").value_or(""), "areas.txt").below) {
            const auto words = SplitOutside(line.name, ' ');
            if (words.size() != 2 || words[0] != "area") throw FormatError(line.where + ": an area begins with: area NAME");
            if (first.empty() && words[1] != "all") first = words[1];        // "all" is what the others begin with
            // This copies "all" as it is by now: settings given to it further down don't reach the
            // areas already read. Any other area that is named twice starts over.
            Area& area = areas[words[1]] = areas["all"];
            for (const TextLine& setting : line.below) Read(area, setting);
            // While only "all" has been read there is nothing to compare with.
            if (first.empty()) continue;
            for (const auto& [name, colour] : areas[first].paints)           // scenery of one land may stand in another
                if (!area.paints.contains(name)) throw FormatError(line.where + ": no paint " + name);
        }
        // Find relies on first naming an entry, so an area with the defaults is made when the text
        // gave none.
        if (first.empty()) areas[first = "plains"];
    }

private:
    static void Read(Area& area, const TextLine& line) {
        const auto words = SplitOutside(line.name, ' ');
        const auto word = [&](size_t at) {
            if (at >= words.size()) throw FormatError(line.where + ": the line ends too early");
            return Value{words[at], line.where};
        };
        const auto number = [&](size_t at) { return float(word(at).Number()); };
        const std::string& key = words[0];
        // ColourOf and NumberOf give null for a key they don't know, which passes it on to the
        // next branch. Light and ground colours become linear and take an optional strength as the
        // third word; a paint stays as it was read.
        if (key == "paint") area.paints[word(1).text] = ColourFromText(word(2));
        else if (key == "tosun") area.toSun = Vec3{number(1), number(2), number(3)}.Normalised();
        else if (key == "noground") area.hasGround = false;
        else if (Vec3* colour = ColourOf(area, key)) *colour = Linear(ColourFromText(word(1))) * (words.size() > 2 ? number(2) : 1);
        else if (float* value = NumberOf(area, key)) *value = number(1);
        else throw FormatError(line.where + ": unknown setting " + key);
    }

    static Vec3* ColourOf(Area& area, std::string_view key) {
        auto& ground = area.ground;
        const std::pair<std::string_view, Vec3*> known[] = {
            {"sun", &area.sun}, {"sky", &area.sky}, {"earth", &area.earth}, {"rim", &area.rim}, {"fog", &area.fog},
            {"grass", &ground[Area::Grass]}, {"grasslight", &ground[Area::GrassLight]}, {"grassdark", &ground[Area::GrassDark]},
            {"path", &ground[Area::Path]}, {"pathedge", &ground[Area::PathEdge]},
            {"pool", &ground[Area::Pool]}, {"pooledge", &ground[Area::PoolEdge]}, {"bank", &ground[Area::Bank]}};
        return Find(known, key);
    }

    static float* NumberOf(Area& area, std::string_view key) {
        const std::pair<std::string_view, float*> known[] = {
            {"fognear", &area.fogNear}, {"fogfar", &area.fogFar}, {"fogmost", &area.fogMost},
            {"line", &area.line}, {"poolglow", &area.poolGlow}};
        return Find(known, key);
    }

    template <class Known> static auto Find(const Known& known, std::string_view key) -> decltype(known[0].second) {
        for (const auto& [name, value] : known) if (name == key) return value;
        return nullptr;
    }
};

static const AreaFile& File() {
    // If the constructor throws, the next call builds it again.
    static const AreaFile file;
    return file;
}

const Area& Area::Find(const std::string& name) {
    const auto found = File().areas.find(name.empty() ? File().first : name);
    if (found != File().areas.end()) return found->second;
    static std::map<std::string, bool> told;
    // The exchange gives false only the first time a name is missed.
    if (!std::exchange(told[name], true)) Log::Error("[Area] there is no area " + name);
    return File().areas.at(File().first);
}

// The pointer leads into this area's own map and lasts no longer than the area.
const Colour* Area::Paint(const std::string& name) const {
    const auto found = paints.find(name);
    return found == paints.end() ? nullptr : &found->second;
}

Area Area::Between(const Area& from, const Area& to, float t) {
    if (t <= 0) return from;
    if (t >= 1) return to;
    // What isn't mixed below, such as ground colours, hasGround and paints, is that of "to" as
    // soon as t is above 0.
    Area area = to;
    // Mixing shortens a direction: halfway between two at right angles the length is 0.71.
    area.toSun = Lerp(from.toSun, to.toSun, t).Normalised();
    for (Vec3 Area::*colour : {&Area::sun, &Area::sky, &Area::earth, &Area::rim, &Area::fog})
        area.*colour = Lerp(from.*colour, to.*colour, t);
    for (float Area::*number : {&Area::fogNear, &Area::fogFar, &Area::fogMost, &Area::line, &Area::poolGlow})
        area.*number = Lerp(from.*number, to.*number, t);
    return area;
}
