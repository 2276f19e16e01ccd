#include "engine/storage/SaveStore.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>

namespace fs = std::filesystem;

constexpr std::string_view ChecksumName = "Checksum";
constexpr const char* Whole = ".aside";                  // as what a save is set aside
constexpr const char* Damaged = ".broken";
constexpr int DeepestNesting = 100;                      // a record has less than ten; thousands exhaust the stack

// None when there is no such file. One that is there and can't be read is no reason to begin a new game.
static std::optional<std::string> ReadAll(const fs::path& path) {
    const int in = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (in < 0 && errno == ENOENT) return {};
    std::string text;
    std::array<char, 1 << 16> part;
    ssize_t step = in;                                   // below 0 from the first error on
    while (step >= 0 && (step = read(in, part.data(), part.size())) > 0) text.append(part.data(), size_t(step));
    const std::string reason = std::strerror(errno);
    if (in >= 0) close(in);
    if (step < 0) throw SaveUnreadable(path.string() + "：" + reason);
    return text;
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
    const bool isWhole = close(out) == 0 && done == text.size();
    if (!isWhole) unlink(path.c_str());                  // on a full disk half a file takes the room of the next save
    return isWhole;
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

static bool Rename(const fs::path& from, const fs::path& to) {
    std::error_code error;
    fs::rename(from, to, error);
    if (error) Log::Error("[存档][失败] " + from.filename().string() + " 无法改名为 " + to.filename().string() + "：" + error.message());
    return !error;
}

// Where locks can't be had, in a folder that can't be written for one, the game goes on without.
SaveStore::Lock::Lock(const fs::path& path) : file(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    if (file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    close(file);
    throw SaveInUse("存档正由另一个游戏使用：" + path.string());
}

SaveStore::Lock::~Lock() { if (file >= 0) close(file); }

SaveStore::SaveStore(fs::path path)
    : file(std::move(path)), lock(Beside(".lock")), older{file, Beside(".kept"), Beside(".previous")} { GoBack(); }

fs::path SaveStore::Beside(const char* ending) const {
    fs::path beside = file;
    return beside += ending;
}

// ---- which save it is

bool SaveStore::GoBack() {
    if (!opened.empty()) refused.emplace_back(std::exchange(opened, {}), Whole);
    records.clear();
    while (!older.empty()) {
        const std::optional<std::string> text = ReadAll(older.front());
        const fs::path candidate = older.front();
        older.erase(older.begin());
        if (!text) continue;
        try {
            records = Read(*text);
            opened = candidate;
            return true;
        } catch (const FormatError& error) {
            Log::Error("[存档][失败] " + candidate.filename().string() + " 已损坏：" + error.what());
            refused.emplace_back(candidate, Damaged);
        }
    }
    return false;
}

void SaveStore::BeginAnew() {
    while (GoBack()) {}
}

// The program may end after each of these steps: what was opened lies there whole, and is the next to be opened.
void SaveStore::Accept() {
    for (const auto& [save, state] : std::exchange(refused, {})) MoveAside(save, state);
    if (records.empty()) return;                         // a new game: its first save is still to come
    const fs::path kept = Beside(".kept");
    if (opened != file) {
        Log::Warning("[存档] 使用 " + opened.filename().string());
        if (opened == kept) Rename(kept, Beside(".previous"));               // stays there until the disk has a newer one
        Write();
    } else if (std::error_code error; fs::exists(kept, error)) {
        if (Settle()) DropCopy();
        else MoveAside(kept, Whole);                     // where it comes before no newer one
    }
}

void SaveStore::MoveAside(const fs::path& save, const char* state) const {
    const fs::path place = FreePlace(state);
    if (Rename(save, place)) Log::Warning("[存档] " + save.filename().string() + " 已另存为 " + place.filename().string());
}

fs::path SaveStore::FreePlace(const char* state) const {
    std::error_code error;
    fs::path place;
    for (int number = 1; fs::exists(place = Beside((state + std::to_string(number)).c_str()), error); number++) {}
    return place;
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
    const bool isWritten = Rename(fresh, file);
    // Only now and then, and beside the game: no frame waits for the disk.
    const auto now = std::chrono::steady_clock::now();
    if (now >= nextCopy && IsCopied(std::chrono::seconds(0))) {
        nextCopy = now + std::chrono::seconds(20);
        copying = std::async(std::launch::async, WriteForGood, Beside(".previous"), std::move(text));
    }
    return isWritten;
}

bool SaveStore::IsCopied(std::chrono::seconds patience) {
    if (!copying.valid()) return true;
    if (copying.wait_for(patience) != std::future_status::ready) return false;
    if (!copying.get()) Log::Error("[存档][失败] 无法写入 " + Beside(".previous").string());
    return true;
}

bool SaveStore::Settle() {
    if (!IsCopied(std::chrono::seconds(5))) return false;
    const bool isDone = WriteForGood(Beside(".previous"), Text());
    if (!isDone) Log::Error("[存档][失败] 无法写入 " + Beside(".previous").string());
    return isDone;
}

// ---- the file

// FNV-1a: any single changed byte changes it.
static std::string ChecksumOf(std::string_view text) {
    uint64_t sum = 0xcbf29ce484222325;
    for (const char byte : text) sum = (sum ^ uint8_t(byte)) * 0x100000001b3;
    return fmt::format("{:016x}", sum);
}

static std::string ChecksumLine(std::string_view text) { return fmt::format(",\n\"{}\":\"{}\"\n}}\n", ChecksumName, ChecksumOf(text)); }

static bool IsNestedTooDeep(std::string_view text) {
    int depth = 0;
    bool isQuoted = false;
    for (size_t i = 0; i < text.size(); i++) {
        const char c = text[i];
        if (c == '"') isQuoted = !isQuoted;
        else if (isQuoted) i += c == '\\';
        else if (c == '[' || c == '{') depth++;
        else if (c == ']' || c == '}') depth--;
        if (depth > DeepestNesting) return true;
    }
    return false;
}

std::string SaveStore::Text() const {
    std::string text = "{";
    for (const auto& [name, json] : records) text += (text.size() > 1 ? ",\n" : "\n") + nlohmann::json(name).dump() + ":" + json;
    return records.empty() ? "{}\n" : text + ChecksumLine(text);
}

SaveStore::Records SaveStore::Read(const std::string& text) {
    if (IsNestedTooDeep(text)) throw FormatError("存档无法读取：嵌套过深");
    try {
        Records records;
        const nlohmann::json whole = nlohmann::json::parse(text);
        for (const auto& [name, record] : whole.get_ref<const nlohmann::json::object_t&>()) records[name] = record.dump();
        // Saves from before there was one have none.
        if (records.erase(std::string(ChecksumName)) > 0) {
            const size_t end = text.rfind(",\n\"");
            if (end == std::string::npos || text.substr(end) != ChecksumLine(std::string_view(text).substr(0, end)))
                throw FormatError("存档无法读取：校验和不符");
        }
        return records;
    } catch (const nlohmann::json::exception& error) {
        throw FormatError(std::string("存档无法读取：") + error.what());
    }
}

bool SaveStore::KeepCopy() { return WriteForGood(Beside(".kept"), Text()); }

fs::path SaveStore::SetAside() const {
    const fs::path place = FreePlace(Whole);
    return WriteForGood(place, Text()) ? place : fs::path();
}

void SaveStore::DropCopy() {
    std::error_code error;
    fs::remove(Beside(".kept"), error);
}
