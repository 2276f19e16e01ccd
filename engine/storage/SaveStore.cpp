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

// Bytes that were written are safe from the end of the program, but from a power cut only when the disk has them too.
static bool Flush(const fs::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    const bool isFlushed = fsync(file) == 0;
    return close(file) == 0 && isFlushed;
}

// The file is there for good when this returns, or as it was. Takes the disk's time: some milliseconds, on a bad day far more.
static bool WriteForGood(const fs::path& path, const std::string& text) {
    fs::path fresh = path;
    fresh += ".new";
    if (!WriteWhole(fresh, text) || !Flush(fresh) || std::rename(fresh.c_str(), path.c_str()) != 0) return false;
    Flush(path.has_parent_path() ? path.parent_path() : ".");                // its name too, where the system can
    return true;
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
    for (const fs::path& candidate : {file, Beside(".previous")}) {
        if (!fs::exists(candidate)) continue;
        try {
            records = Read(ReadAll(candidate));
            if (candidate != file) Log::Warning("[存档] 使用 " + candidate.filename().string());
            return;
        } catch (const FormatError&) {
            SetAside(candidate);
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
    std::string text = Text();
    if (!WriteWhole(fresh, text)) {
        Log::Error("[存档][失败] 无法写入 " + fresh.string() + "：" + std::strerror(errno));
        return false;
    }
    fs::rename(fresh, file, error);
    if (error) Log::Error("[存档][失败] 无法替换 " + file.string() + "：" + error.message());
    // Only now and then, and beside the game: no frame waits for the disk.
    const auto now = std::chrono::steady_clock::now();
    if (now >= nextCopy && IsCopied(std::chrono::seconds(0))) {
        nextCopy = now + std::chrono::seconds(20);
        copying = std::async(std::launch::async, WriteForGood, Beside(".previous"), std::move(text));
    }
    return !error;
}

bool SaveStore::IsCopied(std::chrono::seconds patience) {
    if (!copying.valid()) return true;
    if (copying.wait_for(patience) != std::future_status::ready) return false;
    if (!copying.get()) Log::Error("[存档][失败] 无法写入 " + Beside(".previous").string());
    return true;
}

void SaveStore::Settle() {
    if (IsCopied(std::chrono::seconds(5)) && !WriteForGood(Beside(".previous"), Text())) Log::Error("[存档][失败] 无法写入 " + Beside(".previous").string());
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

bool SaveStore::KeepCopy() { return WriteForGood(Beside(".kept"), Text()); }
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
