// What the names in a source file stand for while its lines pass by: each until its block ends, which the indentation tells, or
// until something else takes the name.
#pragma once

#include <map>
#include <regex>
#include <string>

template <class T>
class Scope {
public:
    void Pass(const std::string& line) {
        static const std::regex taken(R"re([\w>][&*]* [&*]?(\w+)(?= ?[,;:)({=])|(?:^|[^.>\w])(\w+) \+?= )re");
        if (line.empty()) return;
        depth = line.find_first_not_of(' ');
        inner = line.find_first_of("({");
        std::erase_if(known, [&](const auto& each) { return each.second.depth > depth; });
        if (known.empty()) return;
        for (auto at = std::sregex_iterator(line.begin(), line.end(), taken); at != std::sregex_iterator(); ++at)
            known.erase(at->str(1) + at->str(2));
    }
    // `at`: where in the line. What is named behind a bracket belongs to the block that begins there.
    void Set(const std::string& name, std::ptrdiff_t at, T value) { known[name] = {depth + (size_t(at) > inner), std::move(value)}; }
    const T* Find(const std::string& name) const {
        const auto found = known.find(name);
        return found == known.end() ? nullptr : &found->second.value;
    }

private:
    struct Meaning { size_t depth; T value; };
    std::map<std::string, Meaning> known;
    size_t depth = 0, inner = 0;
};
