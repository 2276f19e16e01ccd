#include "engine/render/Area.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/object/Value.h"
#include "engine/resources/Files.h"

#include <sstream>

class AreaFile {
public:
    std::map<std::string, Area> areas;
    std::string first;

    AreaFile() {
        std::istringstream text(Files::Read("areas.txt").value_or(""));
        int number = 0;
        for (std::string line; std::getline(text, line);) {
            where = "areas.txt:" + std::to_string(++number);
            std::istringstream stream(line);
            std::vector<std::string> words;
            for (std::string word; stream >> word && word != "#";) words.push_back(word);
            if (words.size() > 1) Read(words);
        }
        if (first.empty()) areas[first = "plains"];
    }

private:
    template <class Known>
    auto& Find(const Known& known, const std::string& key) const {
        for (const auto& [name, value] : known) if (name == key) return *value;
        throw FormatError(where + ": unknown setting " + key);
    }

    float Number(const std::string& word) const { return float(Value{word, where}.Number()); }

    void Read(const std::vector<std::string>& words) {
        const std::string& key = words[0];
        if (key == "area") {                             // "all" is what the others begin with
            if (first.empty() && words[1] != "all") first = words[1];
            current = &(areas[words[1]] = areas["all"]);
            return;
        }
        if (!current) throw FormatError(where + ": no area yet");
        Area& area = *current;
        if (key == "paint") area.paints[words.at(1)] = ColourFromText({words.at(2), where});
        else if (key == "tosun") area.toSun = Vec3{Number(words.at(1)), Number(words.at(2)), Number(words.at(3))}.Normalised();
        else if (key == "noground") area.hasGround = false;
        else if (words[1][0] == '#') ColourOf(area, key) = Linear(ColourFromText({words[1], where})) * (words.size() > 2 ? Number(words[2]) : 1);
        else NumberOf(area, key) = Number(words[1]);
    }

    Vec3& ColourOf(Area& area, const std::string& key) const {
        const std::pair<std::string_view, Vec3*> known[] = {
            {"sun", &area.sun}, {"sky", &area.sky}, {"earth", &area.earth}, {"rim", &area.rim}, {"fog", &area.fog},
            {"grass", &area.ground[Area::Grass]}, {"grasslight", &area.ground[Area::GrassLight]}, {"grassdark", &area.ground[Area::GrassDark]},
            {"path", &area.ground[Area::Path]}, {"pathedge", &area.ground[Area::PathEdge]}, {"pool", &area.ground[Area::Pool]},
            {"pooledge", &area.ground[Area::PoolEdge]}, {"bank", &area.ground[Area::Bank]}};
        return Find(known, key);
    }

    float& NumberOf(Area& area, const std::string& key) const {
        const std::pair<std::string_view, float*> known[] = {{"fognear", &area.fogNear}, {"fogfar", &area.fogFar}, {"fogmost", &area.fogMost},
                                                             {"line", &area.line}, {"poolglow", &area.poolGlow}};
        return Find(known, key);
    }

    Area* current = nullptr;
    std::string where;
};

static const AreaFile& File() {
    static const AreaFile file;
    return file;
}

const Area& Area::Find(const std::string& name) {
    const auto found = File().areas.find(name.empty() ? File().first : name);
    if (found != File().areas.end()) return found->second;
    static std::map<std::string, bool> told;
    if (!std::exchange(told[name], true)) Log::Error("[Area] there is no area " + name);
    return File().areas.at(File().first);
}

const Colour* Area::Paint(const std::string& name) const {
    const auto found = paints.find(name);
    return found == paints.end() ? nullptr : &found->second;
}

Area Area::Between(const Area& from, const Area& to, float t) {
    if (t <= 0) return from;
    if (t >= 1) return to;
    Area area = to;
    area.toSun = Lerp(from.toSun, to.toSun, t).Normalised();
    for (Vec3 Area::*colour : {&Area::sun, &Area::sky, &Area::earth, &Area::rim, &Area::fog}) area.*colour = Lerp(from.*colour, to.*colour, t);
    for (float Area::*number : {&Area::fogNear, &Area::fogFar, &Area::fogMost, &Area::line, &Area::poolGlow}) area.*number = Lerp(from.*number, to.*number, t);
    return area;
}
