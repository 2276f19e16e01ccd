// A node that is renamed in a template is missed by the code, and only once the game gets there.
#include "engine/object/Node.h"
#include "tools/bake/Checks.h"
#include "tools/bake/Work.h"

#include <fmt/format.h>
#include <map>
#include <regex>
#include <set>

namespace fs = std::filesystem;

namespace {
// Looked up below the node that carries the class; without a class, below some other one.
struct Lookup { std::string home, path, where; bool mayMiss; };

struct Code {
    std::vector<Lookup> lookups;
    std::set<std::string> made;                          // names of nodes that the code makes

    explicit Code(const fs::path& folder) {
        for (const fs::path& file : FilesBelow(folder, {".cpp", ".h"}))
            Read(file, file.lexically_relative(folder.parent_path()).generic_string());
    }

private:
    void Read(const fs::path& file, const std::string& name) {
        static const std::regex head(R"re(^(?:class (\w+) .*\{|(?=\S)[^(={]*?\b(\w+)::~?\w+\())re");
        static const std::regex lookup(
            R"re((^|\W)(?:At<[\w:]+>|In<(\w+)>|(GetNode\(\)|\w+)(?:\.|->)(Get|Find))\((?:"([^"]+)"|(\w+))\s*[,)])re");
        static const std::regex loop(R"re(for \(const char\* (?:const )?(\w+) : \{(.+?)\}\))re"), text(R"re("([^"]+)")re");
        static const std::regex naming(R"re((\w+) = (GetNode\(\)|\w+)(?:\.Get\("([^"]+)"\))?;)re");
        static const std::regex making(R"re(Create\("([^"]+)"\s*[,)])re");
        std::string home;
        std::map<std::string, std::string> places{{"GetNode()", ""}};        // of the nodes that a function has names for
        std::map<std::string, std::vector<std::string>> loops;               // what their variables stand for
        ForEachCodeLine(file, [&](const std::string& line, int number) {
            std::smatch found;
            if (std::regex_search(line, found, head)) {
                home = found.str(1) + found.str(2);
                places = {{"GetNode()", ""}};
                loops.clear();
            }
            if (std::regex_search(line, found, loop)) {
                const std::string list = found[2];
                loops[found[1]] = {std::sregex_token_iterator(list.begin(), list.end(), text, 1), {}};
            }
            for (auto at = std::sregex_iterator(line.begin(), line.end(), lookup); at != std::sregex_iterator(); ++at) {
                const std::string before = at->str(1), panel = at->str(2), below = at->str(3), where = fmt::format("{0}:{1}", name, number);
                const auto place = places.find(below.empty() ? "GetNode()" : below);
                const bool isOwn = place != places.end() && before != "." && before != ">";
                const std::string in = panel.empty() && isOwn ? home : panel, start = isOwn ? place->second : "";
                for (const std::string& path : at->str(5).empty() ? loops[at->str(6)] : std::vector{at->str(5)})
                    lookups.push_back({in, start + path, where, at->str(4) == "Find"});
            }
            if (std::regex_search(line, found, naming)) {
                const auto place = places.find(found[2]);
                if (place == places.end()) places.erase(found[1]);
                else places[found[1]] = place->second + (found[3].matched ? found.str(3) + "/" : "");
            }
            if (std::regex_search(line, found, making)) made.insert(found[1]);
        });
    }
};

struct Carrier { const Node* node; std::string file; };

class Templates {
public:
    explicit Templates(Faults& faults) : faults(faults) {
        areAllRead = ForEachTemplate(faults, [this](Node& root, const std::string& file) {
            root.ForEachBelow([&](const Node& node) { Add(node, file); });
        });
    }

    bool AreAllRead() const { return areAllRead; }

    void Check(const Lookup& lookup) const {
        if (lookup.home.empty()) return faults.Expect(paths.contains(lookup.path), lookup.where, "no template has a node " + lookup.path);
        const auto found = carriers.find(lookup.home);
        if (found == carriers.end()) return;             // a component that waits for its template
        const auto lacksIt = [&](const Carrier& each) { return !each.node->Find(lookup.path); };
        const bool isNowhere = std::ranges::all_of(found->second, lacksIt);
        for (const Carrier& each : found->second) {
            if (!isNowhere && (lookup.mayMiss || !lacksIt(each))) continue;
            const std::string slip = fmt::format("no node {0}, which {1} asks for in {2}", lookup.path, lookup.home, lookup.where);
            return faults.Add(faults.Place(each.file, each.node->name), slip);
        }
    }

private:
    void Add(const Node& node, const std::string& file) {
        for (const auto& component : node.Components())
            for (const ComponentType* type = &component->Type(); type; type = type->base)
                carriers[std::string(type->name)].push_back({&node, file});
        std::string path = node.name;
        for (const Node* above = node.Parent(); above; above = above->Parent()) {
            paths.insert(path);
            path = above->name + "/" + path;
        }
        paths.insert(path);
    }

    Faults& faults;
    std::map<std::string, std::vector<Carrier>> carriers;                    // by their class, and by those that it derives from
    std::set<std::string> paths;                         // from any node down
    bool areAllRead;
};
}

void CheckPaths(const fs::path& folder, Faults& faults) {
    const Templates templates(faults);
    if (!templates.AreAllRead()) return;                 // the others may have what the code asks for
    Code code(folder);
    for (Lookup& lookup : code.lookups)                  // what lies in something that may miss may miss, too
        lookup.mayMiss |= std::ranges::any_of(code.lookups, [&](const Lookup& each) {
            return each.mayMiss && each.home == lookup.home && lookup.path.starts_with(each.path + "/");
        });
    for (const Lookup& lookup : code.lookups)
        if (!code.made.contains(lookup.path.substr(lookup.path.rfind('/') + 1))) templates.Check(lookup);
}
