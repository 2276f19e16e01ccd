/*
 * Finds the place in the content that a fault is told with, and turns the collected faults into
 * one error.
 */
#include "tools/bake/Faults.h"

#include "game/core/tables/DataTable.h"
#include "tools/bake/Work.h"

#include <fmt/ranges.h>
#include <sstream>

void Faults::AddOnce(const std::string& where, const std::string& rule) {
    // The colon and blank keep "a.txt:1" from matching a fault at "a.txt:12".
    const auto isThere = [&](const std::string& fault) { return fault.starts_with(where + ": "); };
    if (std::ranges::none_of(list, isThere)) Add(where, rule);
}

std::string Faults::Place(const std::string& file, std::string_view words) const {
    constexpr std::string_view Around = " \t\"=,[]|";
    std::istringstream lines(ReadAll(content / file));
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        number++;
        // Goes on one character after a hit inside a longer word: in "darkred=red" the hit at 4
        // follows a k, while the one at 8 stands alone.
        for (size_t at = 0; (at = line.find(words, at)) != std::string::npos; at++) {
            const size_t end = at + words.size();
            if ((at == 0 || Around.find(line[at - 1]) != Around.npos) && (end >= line.size() || Around.find(line[end]) != Around.npos))
                return file + ":" + std::to_string(number);
        }
    }
    return file;
}

std::string Faults::PlaceOfRow(std::string_view table, size_t index) const {
    const std::string file = "tables/" + std::string(table) + ".tsv";
    const DataTable rows(ReadAll(content / file));
    // An index past the last row gives the file without a line.
    return index < rows.size() ? file + ":" + std::to_string(rows[index].line) : file;
}

void Faults::RaiseAll() const {
    if (!list.empty()) throw FormatError(fmt::format("{0}", fmt::join(list, "\n")));
}
