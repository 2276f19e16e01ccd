// A node that is renamed in a template is missed by the code, and only once the game gets there.
#include "engine/object/Node.h"
#include "tools/bake/Checks.h"
#include "tools/bake/Scope.h"
#include "tools/bake/Work.h"

#include <fmt/format.h>
#include <map>
#include <regex>
#include <set>

namespace fs = std::filesystem;

namespace {
// Looked up below the node that carries the class; without a class, below some other one.
struct Lookup { std::string home, path, where, below; fs::path file; bool mayMiss; };

// Reads the sources as plain text with regular expressions, and joins each path from its pieces
// before it is kept.
struct Code {
    std::vector<Lookup> lookups;
    std::set<std::string> made;                          // names of nodes that the code makes, or gives them

    explicit Code(const fs::path& folder) {
        for (const fs::path& file : FilesBelow(folder, {".cpp", ".h"}))
            Read(file, file.lexically_relative(folder.parent_path()).generic_string());
    }

private:
    // Goes down the file once, carrying the current class, the places of variables and the lists
    // of loops. In a class Shop, row = GetNode().Get("List/Row"); puts row at List/Row/, so a
    // later row.Get("Icon") is kept as List/Row/Icon with Shop as its home.
    void Read(const fs::path& file, const std::string& name) {
        // Only one of the two groups can match, so joining them gives the class. Indented lines
        // don't count, or a call within a body would change the class.
        static const std::regex head(R"re(^(?:class (\w+) .*\{|(?=\S)[^(={]*?\b(\w+)::~?\w+\())re");
        // Groups: the character before, the class of In, the object, Get or Find, a quoted path, a
        // variable. The comma or bracket at the end leaves out paths that are glued together, as
        // their full text can't be read here.
        static const std::regex lookup(
            R"re((^|\W)(?:At<[\w:]+>|In<(\w+)>|(GetNode\(\)|\w+)(?:\.|->)(Get|Find))\((?:"([^"]+)"|(\w+))\s*[,)])re");
        static const std::regex loop(R"re(for \(const char\* (?:const )?(\w+) : \{(.+?)\}\))re"), text(R"re("([^"]+)")re");
        static const std::regex naming(R"re((?:^|[^.>\w])(\w+) = (GetNode\(\)|\w+)(?:\.Get\("([^"]+)"\))?;)re");
        static const std::regex making(R"re((?:Create\(|name = )"([^"]+)"\s*[,;)])re");
        std::string home;
        Scope<std::string> places;                       // of nodes, from the one that carries the class
        Scope<std::vector<std::string>> loops;           // what their variables stand for
        const std::string own;
        const auto placeOf = [&](const std::string& node) { return node.empty() || node == "GetNode()" ? &own : places.Find(node); };
        ForEachCodeLine(file, [&](const std::string& line, int number) {
            std::smatch found;
            places.Pass(line);
            loops.Pass(line);
            if (std::regex_search(line, found, head)) home = found.str(1) + found.str(2);
            // Comes before the lookups, as the loop's body may stand on the same line.
            if (std::regex_search(line, found, loop)) {
                const std::string list = found[2];
                loops.Set(found[1], found.position(1), {std::sregex_token_iterator(list.begin(), list.end(), text, 1), {}});
            }
            for (auto at = std::sregex_iterator(line.begin(), line.end(), lookup); at != std::sregex_iterator(); ++at) {
                const std::string before = at->str(1), panel = at->str(2), below = at->str(3), where = fmt::format("{0}:{1}", name, number);
                // In shop.row.Get, row belongs to something else, so a local variable called row
                // mustn't lend its place. Such a lookup has no home.
                const std::string* const place = before == "." || before == ">" ? nullptr : placeOf(below);
                const std::string in = panel.empty() && place ? home : panel, start = place ? *place : "";
                const std::vector<std::string>* const list = loops.Find(at->str(6));
                // A name that is neither quoted nor the variable of a known loop yields an empty
                // path, which is dropped.
                for (const std::string& path : list ? *list : std::vector{at->str(5)})
                    if (!path.empty()) lookups.push_back({in, start + path, where, below, file, at->str(4) == "Find"});
            }
            // Comes after the lookups: node = node.Get("A"); has to be looked up from the old
            // place, or it would ask for A/A.
            if (std::regex_search(line, found, naming))
                if (const std::string* const place = placeOf(found[2]))
                    places.Set(found[1], found.position(1), *place + (found[3].matched ? found.str(3) + "/" : ""));
            if (std::regex_search(line, found, making)) made.insert(found[1]);
        });
    }
};

// Maps and the like have a Find of their own: their keys are small, or they are declared as something else than a node.
bool IsNode(const Lookup& lookup) {
    if (lookup.below.empty() || lookup.below == "GetNode()") return true;
    if (std::islower(static_cast<unsigned char>(lookup.path[0]))) return false;
    const std::regex declaration("([\\w>]+)[&*]* [&*]?(?:const )?" + lookup.below + "(?= ?[,;:)({=])");
    bool isDeclared = false;
    // A member used in one file of the pair may be declared in the other. One declaration as a
    // Node settles it, and a variable declared in neither counts as a node.
    for (const char* ending : {".h", ".cpp"}) {
        const std::string text = ReadAll(fs::path(lookup.file).replace_extension(ending));
        for (auto at = std::sregex_iterator(text.begin(), text.end(), declaration); at != std::sregex_iterator(); ++at) {
            if (at->str(1).starts_with("Node")) return true;
            isDeclared = true;
        }
    }
    return !isDeclared;
}

struct Carrier { const Node* node; std::string file; };

class Templates {
public:
    explicit Templates(Faults& faults) : faults(faults) {
        areAllRead = ForEachTemplate(faults, [this](Node& root, const std::string& file) {
            root.ForEachBelow([&](const Node& node) { Add(node, file); });
        });
    }

    bool AreAllRead() const { return areAllRead; }

    // Without a home, the path may lie anywhere. With one, a Get must succeed below each carrier
    // of the class, a Find below at least one: if one of three carriers lacks the node, only Get
    // raises a fault. The first slip ends the search, so a lookup adds one fault at most.
    void Check(const Lookup& lookup) const {
        if (lookup.home.empty())
            return faults.Expect(paths.contains(lookup.path) || !IsNode(lookup), lookup.where, "no template has a node " + lookup.path);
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
    // Lookups written in a base class are tried on carriers of derived classes, too. For C in B in
    // A, the paths are C, B/C and A/B/C.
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
    // The added slash lets Badge cover Badge/Text but not BadgeBig. One pass is enough in any
    // order, as what lies below a covered path also lies below the one that covers it.
    for (Lookup& lookup : code.lookups)                  // what lies in something that may miss may miss, too
        lookup.mayMiss |= std::ranges::any_of(code.lookups, [&](const Lookup& each) {
            return each.mayMiss && each.home == lookup.home && (lookup.path + "/").starts_with(each.path + "/");
        });
    // List/Row gives Row. Without a slash, rfind returns npos, which wraps to 0 when 1 is added
    // and so keeps the whole path.
    for (const Lookup& lookup : code.lookups)
        if (!code.made.contains(lookup.path.substr(lookup.path.rfind('/') + 1))) templates.Check(lookup);
}
