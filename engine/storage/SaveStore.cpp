#include "engine/storage/SaveStore.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <nlohmann/json.hpp>

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <fstream>

namespace fs = std::filesystem;

static std::string ReadAll(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// Bytes that were written are safe from the end of the program, but from a power cut only when the disk has them too.
static bool Flush(const fs::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    const bool isFlushed = fdatasync(file) == 0;
    return close(file) == 0 && isFlushed;
}

static bool WriteWhole(const fs::path& path, const std::string& text) {
    const int out = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (out < 0) return false;
    size_t done = 0;
    while (done < text.size()) {
        const ssize_t step = write(out, text.data() + done, text.size() - done);
        if (step < 0 && errno == EINTR) continue;
        if (step <= 0) break;
        done += size_t(step);
    }
    return close(out) == 0 && done == text.size();
}

SaveStore::SaveStore(fs::path path) : file(std::move(path)) { Open(); }

fs::path SaveStore::Beside(const char* ending) const {
    fs::path beside = file;
    return beside += ending;
}

void SaveStore::SetAside(const fs::path& broken) {
    fs::path place;
    for (int number = 1; fs::exists(place = Beside((".broken" + std::to_string(number)).c_str())); number++) {}
    std::error_code error;
    fs::rename(broken, place, error);
    Log::Error("[存档][失败] 存档无法读取，已另存为 " + place.filename().string());
}

void SaveStore::Open() {
    records.clear();
    // Stopped between its two renames, a write leaves no file, and the new text whole.
    for (const fs::path& candidate : {file, Beside(".new"), Beside(".previous")}) {
        if (!fs::exists(candidate)) continue;
        try {
            records = Read(ReadAll(candidate));
            if (candidate == file) return;
            Log::Warning("[存档] 使用 " + candidate.filename().string());
            std::error_code error;
            if (candidate == Beside(".new")) fs::rename(candidate, file, error);         // the next write begins with another one
            return;
        } catch (const FormatError&) {
            if (candidate != Beside(".new")) SetAside(candidate);            // that one was merely cut off
        }
    }
}

const std::string& SaveStore::Get(const std::string& name) const {
    const auto found = records.find(name);
    if (found == records.end()) throw InvalidOperation("存档缺少记录：" + name);
    return found->second;
}

bool SaveStore::Write() {
    std::error_code error;
    if (file.has_parent_path()) fs::create_directories(file.parent_path(), error);
    const fs::path fresh = Beside(".new");
    if (!WriteWhole(fresh, Text())) {
        Log::Error("[存档][失败] 无法写入 " + fresh.string() + "：" + std::strerror(errno));
        return false;
    }
    // The one before is always on the disk for good. Waiting for the disk with every save would hold up the frame.
    const auto now = std::chrono::steady_clock::now();
    if (now - flushed > std::chrono::seconds(20) && Flush(file)) {
        fs::rename(file, Beside(".previous"), error);
        flushed = now;
    }
    fs::rename(fresh, file, error);
    if (error) Log::Error("[存档][失败] 无法替换 " + file.string() + "：" + error.message());
    return !error;
}

std::string SaveStore::Text() const {
    std::string text = "{";
    for (const auto& [name, json] : records) text += (text.size() > 1 ? ",\n" : "\n") + nlohmann::json(name).dump() + ":" + json;
    return text + "\n}\n";
}

SaveStore::Records SaveStore::Read(const std::string& text) {
    try {
        Records records;
        const nlohmann::json whole = nlohmann::json::parse(text);
        for (const auto& [name, record] : whole.get_ref<const nlohmann::json::object_t&>()) records[name] = record.dump();
        return records;
    } catch (const nlohmann::json::exception& error) {
        throw FormatError(std::string("存档无法读取：") + error.what());
    }
}

bool SaveStore::KeepCopy() { return WriteWhole(Beside(".kept"), Text()) && Flush(Beside(".kept")); }
bool SaveStore::HasCopy() const { return fs::exists(Beside(".kept")); }

void SaveStore::DropCopy() {
    std::error_code error;
    fs::remove(Beside(".kept"), error);
}

void SaveStore::TakeCopyBack() {
    SetAside(file);
    fs::rename(Beside(".kept"), file);
    Open();
}
