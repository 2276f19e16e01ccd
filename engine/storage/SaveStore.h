// Records as JSON texts in one local file. A write is all or nothing: whenever the program stops, a whole save is left.
//
// When the machine loses its power, the newest file may be torn. So one of the last half minute lies beside it, "previous",
// which the disk has for good.
#pragma once

#include <chrono>
#include <filesystem>
#include <future>
#include <map>
#include <string>

class SaveStore {
public:
    using Records = std::map<std::string, std::string>;                      // name -> JSON

    // Opens what is there. A file that can't be read is set aside under another name, and the previous one is used.
    explicit SaveStore(std::filesystem::path file);

    bool Has(const std::string& name) const { return records.contains(name); }
    const std::string& Get(const std::string& name) const;                   // raises InvalidOperation when there is none
    void Put(const std::string& name, std::string json) { records[name] = std::move(json); }
    // All records at once. False, with a log line, when the disk refuses; the file is then as before.
    bool Write();
    // Waits until the disk has it for good: some milliseconds, for moments when nobody watches.
    void Settle();

    std::string Text() const;                                                // the whole file
    static Records Read(const std::string& text);                            // raises FormatError

    // Keeps a copy of the file as it is now, until it is dropped or taken back. Taking it back sets the current file aside.
    bool KeepCopy();
    bool HasCopy() const;
    void DropCopy();
    void TakeCopyBack();

private:
    void Open();
    bool IsCopied(std::chrono::seconds patience);        // no copy is under way any more
    std::filesystem::path Beside(const char* ending) const;
    void SetAside(const std::filesystem::path& broken);
    std::filesystem::path file;
    Records records;
    std::future<bool> copying;                           // "previous" is being written
    std::chrono::steady_clock::time_point nextCopy{};
};
