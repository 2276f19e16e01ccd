// Collects what is wrong with the content, so that all of it is told at once.
#pragma once

#include "engine/base/Errors.h"

#include <filesystem>
#include <set>
#include <string>
#include <vector>

class Faults {
public:
    explicit Faults(std::filesystem::path content) : content(std::move(content)) {}

    void Add(const std::string& fault) { if (told.insert(fault).second) list.push_back(fault); }
    void Add(const std::string& where, const std::string& rule) { Add(where + ": " + rule); }
    void AddOnce(const std::string& where, const std::string& rule);         // unless something else is wrong there
    void Expect(bool isSound, const std::string& where, const std::string& rule) { if (!isSound) Add(where, rule); }
    // Work that stops at its first error. `where`: when the error doesn't say it itself.
    template <class Work> void Try(Work&& work, const std::string& where = {}) {
        try { work(); } catch (const std::exception& error) { Add((where.empty() ? "" : where + ": ") + error.what()); }
    }

    // "file:line": the first line of a file of the content that has this word or words.
    std::string Place(const std::string& file, std::string_view words) const;
    std::string PlaceOfRow(std::string_view table, size_t index) const;

    const std::vector<std::string>& List() const { return list; }
    void RaiseAll() const;                               // nothing when there are none

private:
    std::filesystem::path content;
    std::vector<std::string> list;
    std::set<std::string> told;
};
