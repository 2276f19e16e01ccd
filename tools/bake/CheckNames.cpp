/*
 * Finds names that lead nowhere: it first collects the pictures, models, sounds, templates and
 * other things the content has, then the names that tables, texts and code ask for, each with its
 * file and line. A name asked for in content and not found is a fault, while one from the code is
 * a doubt, as the code is read by patterns and not compiled. Names is filled first and answers
 * both the search and the closing list of things nobody mentions. That list is loose on purpose of
 * the matching rules: one shared word is enough to count as used.
 */
#include "engine/object/TextTree.h"
#include "game/core/tables/DataTable.h"
#include "game/core/tables/TableList.h"
#include "tools/bake/Checks.h"
#include "tools/bake/Scope.h"
#include "tools/bake/Work.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <utility>

namespace fs = std::filesystem;

namespace {

enum class Kind { Picture, Model, Clip, Sound, Template, Asset, Material, Style, Layer, Area };
// A name somebody uses, with the file and line that a fault will show.
struct Asked { Kind kind; std::string name, where; };
// With an ending, folder is a folder and each file in it a name. With an empty ending it is a
// single file that lists the names, one a line.
struct Place { const char* folder; const char* ending; const char* called; };
const std::map<Kind, Place> places{
    {Kind::Picture, {"pictures", ".svg", "picture"}},    {Kind::Model, {"models", ".txt", "model"}},
    {Kind::Clip, {"clips", ".clip", "clip"}},            {Kind::Sound, {"sounds", ".sound", "sound"}},
    {Kind::Template, {"templates", ".tree", "template"}}, {Kind::Asset, {"config", ".txt", "data asset"}},
    {Kind::Material, {"materials.txt", "", "material"}}, {Kind::Style, {"styles.txt", "", "text style"}},
    {Kind::Layer, {"layers.txt", "", "layer"}},          {Kind::Area, {"areas.txt", "", "area"}}};

// Settings of templates and data assets that are names. Those of other types are checked when a template is read.
const std::map<std::string, Kind, std::less<>> settings{
    {"picture", Kind::Picture}, {"disabled", Kind::Picture}, {"Icon", Kind::Picture}, {"ManyIcon", Kind::Picture},
    {"digitSprites", Kind::Picture}, {"model", Kind::Model}, {"models", Kind::Model}, {"clips", Kind::Clip}, {"SkillAnimation", Kind::Clip},
    {"SfxName", Kind::Sound}, {"SoundKey", Kind::Sound}, {"ProjectileSet", Kind::Asset}, {"style", Kind::Style}, {"area", Kind::Area},
    {"templates", Kind::Template}, {"EffectTemplate", Kind::Template}, {"ProjectileTemplate", Kind::Template},
    {"HitEffectTemplate", Kind::Template}, {"ActorTemplate", Kind::Template}, {"CastVfx", Kind::Template},
    {"AreaLoopVfx", Kind::Template}, {"HitVfx", Kind::Template}, {"ImpactVfx", Kind::Template}};

// Functions of the code whose first text is a name.
const std::map<std::string, Kind, std::less<>> functions{
    {"Sprite::Find", Kind::Picture}, {"Clip::Find", Kind::Clip}, {"ModelData::Find", Kind::Model}, {"SetModel", Kind::Model},
    {"Material::Find", Kind::Material}, {"Layers::Find", Kind::Layer}, {"ShowSFX", Kind::Sound}, {"PlaySFXOnce", Kind::Sound},
    {"ShowRandomSFX", Kind::Sound}, {"ShowSingleSFX", Kind::Sound}, {"ShowLoopSFX", Kind::Sound}, {"ShowChangeSFX", Kind::Sound},
    {"PreloadSFX", Kind::Sound}, {"ShowMusic", Kind::Sound}, {"FadeToMusic", Kind::Sound}, {"Template::Load", Kind::Template},
    {"Pool_Effect::GetResources", Kind::Template}, {"Pool_OBJ::GetResources", Kind::Template}, {"UIRoot::Add", Kind::Template}};

// Columns of tables, with what stands before the name in its file.
struct NameColumn { const char* table; const char* name; Kind kind; const char* before; };
// A column may stand here several times, as one value can name several things: the foe with ID 7
// asks for the model enemy_7, the template enemy/7 and the data asset Enemy/7.
const NameColumn columns[] = {
    {"AIData", "AssetName", Kind::Picture, ""},              {"AIData", "ID", Kind::Model, "enemy_"},
    {"AIData", "ID", Kind::Template, "enemy/"},              {"AIData", "ID", Kind::Asset, "Enemy/"},
    {"WeaponItemData", "Image", Kind::Picture, ""},          {"WeaponItemData", "Image", Kind::Model, ""},
    {"SceneBoxData", "Image", Kind::Picture, ""},            {"SceneBoxData", "Image", Kind::Model, ""},
    {"SkinItemData", "Key", Kind::Picture, "skin_"},         {"SkinItemData", "Key", Kind::Model, ""},
    {"FriendItemData", "Image", Kind::Picture, "friend_"},   {"FriendItemData", "Image", Kind::Model, ""},
    {"SkillData", "ImageName", Kind::Picture, ""},           {"SkillData", "SkillConfigID", Kind::Sound, "skill_"},
    {"SkillData", "CastVfxName", Kind::Template, "Pool/"},   {"UpgradeItemData", "ImageName", Kind::Picture, ""}};

// Hands each line to visit together with its place as "file:line", counted from 1.
template <class Visit> void ForEachLine(const fs::path& file, Visit&& visit) {
    std::istringstream lines(ReadAll(file));
    int number = 0;
    for (std::string line; std::getline(lines, line);) visit(line, file.generic_string() + ":" + std::to_string(++number));
}

// "[a, "b"]" and "a" as a list.
std::vector<std::string> Words(const std::string& value) {
    // Begins with one empty word so that back() has something to add to. The comma and the space
    // in "a, b" each open a word, which leaves an empty one between them; these go at the end.
    std::vector<std::string> words{""};
    for (const char c : value)
        if (c == ',' || c == ' ') words.emplace_back();
        else if (c != '[' && c != ']' && c != '"') words.back() += c;
    std::erase(words, "");
    return words;
}

// What the content has, by kind, under the names by which others ask for it.
class Names {
public:
    explicit Names(const fs::path& content) {
        for (const auto& [kind, place] : places) {
            if (!*place.ending) {
                // The name is the first word of a line, except for layers and areas, where it is
                // the second; at throws if a line has no such word.
                const bool isSecond = kind == Kind::Layer || kind == Kind::Area;             // after its number, after "area"
                for (const TextLine& line : ReadTextTree(ReadAll(content / place.folder), place.folder).below)
                    known[kind].insert(SplitOutside(line.name, ' ').at(isSecond ? 1 : 0));
                continue;
            }
            // The name is the path below the folder without its ending, so templates/enemy/7.tree
            // is known as enemy/7.
            for (const fs::path& file : FilesBelow(content / place.folder, {place.ending}))
                known[kind].insert(fs::relative(file, content / place.folder).replace_extension().generic_string());
        }
        known[Kind::Picture].insert("light");            // the renderer's own
        // A clip file holds several clips. A line "clip Run" in hero.clip makes both hero/Run and
        // Run known, beside hero for the file itself.
        for (const fs::path& file : FilesBelow(content / "clips", {".clip"}))
            ForEachLine(file, [&](const std::string& line, const std::string&) {
                std::istringstream words(line);
                std::string word, name;
                if (words >> word >> name && word == "clip") known[Kind::Clip].insert({file.stem().string() + "/" + name, name});
            });
    }

    // The exact name comes first, then the short forms that a kind allows. The kind must have at
    // least one known name, or at throws.
    bool Has(Kind kind, const std::string& name) const {
        const std::set<std::string>& names = known.at(kind);
        if (names.contains(name)) return true;
        // Where sounds are numbered, the name without a number will do: hit is found if hit1
        // exists.
        if (kind == Kind::Sound) return names.contains(name + "1");                       // one of several
        // The first seven letters, "Config/", are dropped, since the names are kept relative to
        // the config folder.
        if (kind == Kind::Asset && name.starts_with("Config/")) return names.contains(name.substr(7));
        if (kind == Kind::Template && name.find('/') == std::string::npos)                // of a pool, or a panel
            return names.contains("Pool/" + name) || names.contains("world/" + name) || names.contains("panels/" + name);
        return false;
    }
    const std::map<Kind, std::set<std::string>>& All() const { return known; }

private:
    std::map<Kind, std::set<std::string>> known;
};

void AskTables(const fs::path& content, std::vector<Asked>& asked) {
    for (const NameColumn& column : columns) {
        const std::vector<Column>& all = TableByName(column.table).Columns();
        // Finds the column by its heading. The index is then used for each row of the table, so it
        // has to be one of its columns.
        const auto index = size_t(std::ranges::find(all, column.name, &Column::name) - all.begin());
        const fs::path file = content / "tables" / (std::string(column.table) + ".tsv");
        // An empty cell asks for nothing. The text in before completes the name as its file has
        // it.
        for (const DataRow& row : DataTable(ReadAll(file)))
            if (const std::string& name = row.at(index); !name.empty())
                asked.push_back({column.kind, column.before + name, file.generic_string() + ":" + std::to_string(row.line)});
    }
}

void AskTexts(const fs::path& content, std::vector<Asked>& asked) {
    // The order of the choices matters: a list in brackets and a text in quotes are tried before a
    // bare word, which would end "[a, b]" at the comma. The second pattern takes a whole line of a
    // data asset, a word and its value.
    static const std::regex setting(R"re(([A-Za-z]+)=(\[[^\]]*\]|"[^"]*"|[^\s,|}\]]+))re"), field(R"re(^([A-Za-z]+) (\S+)$)re");
    // A Scenery node without a model setting takes its own name as the model, so that name is
    // asked for. The other pattern joins a clip file with the clip it starts: clips=hero
    // playOnStart=Run asks for hero/Run.
    static const std::regex scenery(R"re(^\s*([a-z0-9_]+) \| Scenery\b)re"), playing(R"re(clips=(\S+)[^|]* playOnStart=(\S+))re");
    static const std::regex sound(R"re(^\s*event \S+ Sound (\S+))re");
    for (const char* folder : {"templates", "scenes", "config", "clips"})
        for (const fs::path& file : FilesBelow(content / folder, {".tree", ".txt", ".clip"}))
            ForEachLine(file, [&](const std::string& whole, const std::string& where) {
                // Comments are cut off first, or a name mentioned in one would be asked for.
                const std::string line = whole.substr(0, CommentIn(whole));
                std::smatch found;
                if (std::regex_search(line, found, scenery) && line.find(" model=") == std::string::npos)
                    asked.push_back({Kind::Model, found[1], where});
                if (std::regex_search(line, found, sound)) asked.push_back({Kind::Sound, found[1], where});
                if (std::regex_search(line, found, playing)) asked.push_back({Kind::Clip, found.str(1) + "/" + found.str(2), where});
                // Shared by both forms of a setting: the first group is its name, the second its
                // value. Settings that are not in the list above hold no names and are passed
                // over.
                const auto ask = [&](const std::smatch& match) {
                    const auto kind = settings.find(match[1].str());
                    if (kind == settings.end()) return;
                    if (kind->second == Kind::Area && std::isdigit(match.str(2)[0])) return;     // those of a NavGround have numbers
                    // A list asks for each of its words; the word none stands for nothing.
                    for (const std::string& name : Words(match[2])) if (name != "none") asked.push_back({kind->second, name, where});
                };
                if (std::regex_search(line, found, field)) ask(found);
                for (auto at = std::sregex_iterator(line.begin(), line.end(), setting); at != std::sregex_iterator(); ++at) ask(*at);
            });
}

void AskCode(const fs::path& code, std::vector<Asked>& asked) {
    // Takes texts that are given a name, as in Name = "text"; and passes over members set through
    // a dot or an arrow, which are no constants.
    static const std::regex constant(R"re((?:^|[^.>\w])(\w+) = "([^"]+)"[,;])re");
    // The groups are the function with its class, the function alone, a text as first argument,
    // and a word as first argument. Text that is put together with + does not match, since a comma
    // or a bracket must follow.
    static const std::regex call(R"re(((?:\w+::)?(\w+))\((?:"([^"]+)"|(\w+))\s*[,)])re");
    for (const fs::path& file : FilesBelow(code, {".cpp", ".h"})) {
        // Begun anew for each file, so a constant of one file is not taken for one of the same
        // name in another.
        Scope<std::string> constants;
        ForEachCodeLine(file, [&](const std::string& line, int number) {
            constants.Pass(line);
            for (auto at = std::sregex_iterator(line.begin(), line.end(), constant); at != std::sregex_iterator(); ++at)
                constants.Set(at->str(1), at->position(1), at->str(2));
            for (auto at = std::sregex_iterator(line.begin(), line.end(), call); at != std::sregex_iterator(); ++at) {
                // The name with its class goes first, because a bare Find could belong to
                // anything: Sprite::Find is in the list, Find is not.
                auto kind = functions.find(at->str(1));
                if (kind == functions.end()) kind = functions.find(at->str(2));          // with its class, as in AudioControl::ShowSFX
                if (kind == functions.end()) continue;
                // A word may be a constant seen earlier in the file, and then its text is the
                // name. Any other word leaves the name empty, and the call is passed over: what a
                // variable holds can't be told here.
                const std::string* const named = constants.Find(at->str(4));
                const std::string name = named ? *named : at->str(3);
                if (!name.empty()) asked.push_back({kind->second, name, file.generic_string() + ":" + std::to_string(number)});
            }
        });
    }
}

// Words of all texts.
std::set<std::string> Mentioned(const fs::path& content, std::vector<fs::path> files) {
    // A set of the words in the given files and in the content's own texts. The list of files is
    // taken by value, since it grows here.
    std::set<std::string> words;
    for (const char* folder : {"templates", "scenes", "config", "tables", "models", "clips"})
        for (const fs::path& file : FilesBelow(content / folder, {".tree", ".txt", ".tsv", ".clip"})) files.push_back(file);
    for (const fs::path& file : files) {
        std::string word;
        // The added line end closes the last word of a file. Negative characters are bytes beyond
        // ASCII where char is signed; they count as letters, so names in other scripts stay whole.
        for (const char c : ReadAll(file) + "\n")
            if (std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c < 0) word += c;
            else if (!word.empty()) words.insert(std::exchange(word, ""));
    }
    return words;
}

// Names may be put together from a word and a number, a kind ("Hit_" and "Sword"), or be found by their folder.
bool IsMentioned(const std::string& name, const std::set<std::string>& words) {
    // Without a slash, rfind gives npos, and npos + 1 is 0, so word is the whole name; folder is
    // then the whole name as well.
    const std::string word = name.substr(name.rfind('/') + 1), folder = name.substr(0, name.find('/'));
    // For Pool/Hit_Sword2 the word is Hit_Sword2, without its number Hit_Sword, and its kind Hit_.
    // A name made of digits alone leaves an empty text, which is skipped below.
    const std::string unnumbered = word.substr(0, word.find_last_not_of("0123456789-") + 1), kind = word.substr(0, word.rfind('_') + 1);
    for (const std::string& part : {name, word, unnumbered, kind, folder})
        if (!part.empty() && words.contains(part)) return true;
    return false;
}

// Writes what neither the words of code and content nor the names asked for lead to, one a line
// with its kind. It reports no fault. The names asked for are added because words from the texts
// hold no slash, so a path such as enemy/7 can match as a whole only through them.
void ListUnused(const fs::path& content, const fs::path& out, const Names& names, const std::vector<Asked>& asked) {
    std::set<std::string> used = Mentioned(content, FilesBelow(content / "../game", {".cpp", ".h"}));
    for (const Asked& each : asked) used.insert(each.name);
    std::string list;
    for (const auto& [kind, all] : names.All())
        for (const std::string& name : all)
            if (!IsMentioned(name, used)) list += std::string(places.at(kind).called) + " " + name + "\n";
    WriteAll(out / ".baked" / "unused", list);
}

}

// Names is complete before anything is compared, and the list of what was asked for is used twice:
// for the faults and for the unused things.
void CheckNames(const fs::path& content, const fs::path& out, Faults& faults, Faults& doubts) {
    const Names names(content);
    std::vector<Asked> asked;
    AskTables(content, asked);
    AskTexts(content, asked);
    AskCode(content / "../game", asked);
    // Code is reached through content/../game, and that path is not shortened, so its places begin
    // with code. They begin with root too, which is why code is tested first.
    const std::string root = content.generic_string() + "/", code = root + "../";
    for (const Asked& each : asked)
        if (!names.Has(each.kind, each.name)) {
            const bool isCode = each.where.starts_with(code);
            // Cuts the place down to what a reader knows: content/../game/ui/Hud.cpp:12 becomes
            // game/ui/Hud.cpp:12, and content/templates/a.tree:3 becomes templates/a.tree:3.
            const std::string where = each.where.substr(isCode ? code.size() : root.size());
            (isCode ? doubts : faults).Add(where, "no " + std::string(places.at(each.kind).called) + " " + each.name);
        }
    ListUnused(content, out, names, asked);
}
