// Records as JSON texts in one local file. A write is all or nothing: whenever the program stops, a whole save is left.
//
// When the machine loses its power, the newest file may be torn. So one of the last half minute lies beside it, "previous",
// which the disk has for good. A checksum ends the file, which tells a damaged one from a whole one: who changes a save by hand
// takes that line out.
#pragma once

#include "engine/base/Errors.h"

#include <chrono>
#include <filesystem>
#include <future>
#include <map>
#include <string>

struct SaveInUse : GameError { using GameError::GameError; };                // by a game that runs
struct SaveUnreadable : GameError { using GameError::GameError; };           // it is there, but the disk or its rights refuse

class SaveStore {
public:
    using Records = std::map<std::string, std::string>;                      // name -> JSON

    // Opens the newest save that is whole, and keeps other games from it. Raises SaveInUse or SaveUnreadable. Nothing is written.
    explicit SaveStore(std::filesystem::path file);

    bool Has(const std::string& name) const { return records.contains(name); }
    const std::string& Get(const std::string& name) const;                   // raises InvalidOperation when there is none
    void Put(const std::string& name, std::string json) { records[name] = std::move(json); }
    // All records at once. False, with a log line, when the disk refuses; the file is then as before.
    bool Write();
    // Waits until the disk has it for good: some milliseconds, for moments when nobody watches.
    bool Settle();

    // ---- whoever uses the records may find them useless
    bool IsLost() const { return records.empty() && !refused.empty(); }      // saves lie there, and none of them is whole
    bool GoBack();                                       // to the save before this one; false when there is none
    void BeginAnew();                                    // without any record
    // These records are the ones: the saves that were refused are set aside, whole ones as "aside1", damaged ones as "broken1", and
    // a kept copy is dropped as soon as another save holds them for good.
    void Accept();

    std::string Text() const;                                                // the whole file
    static Records Read(const std::string& text);                            // raises FormatError

    // Keeps a copy of the file as it is now, until newer records are accepted: GoBack finds it.
    bool KeepCopy();
    void DropCopy();
    // Leaves a copy beside the file for good, as "aside1" or the next number that is free. Returns its place; empty: the disk refuses.
    std::filesystem::path SetAside() const;

private:
    struct Lock {
        explicit Lock(const std::filesystem::path& path);
        ~Lock();
        int file;
    };
    bool IsCopied(std::chrono::seconds patience);        // no copy is under way any more
    std::filesystem::path Beside(const char* ending) const;
    std::filesystem::path FreePlace(const char* state) const;
    void MoveAside(const std::filesystem::path& save, const char* state) const;

    std::filesystem::path file;
    Lock lock;
    std::vector<std::filesystem::path> older;            // saves that weren't looked at yet, the newest first
    std::vector<std::pair<std::filesystem::path, const char*>> refused;      // and as what they are set aside
    std::filesystem::path opened;                        // empty: none
    Records records;
    std::future<bool> copying;                           // "previous" is being written
    std::chrono::steady_clock::time_point nextCopy{};
};
