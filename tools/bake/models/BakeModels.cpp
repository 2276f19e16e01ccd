#include "tools/bake/models/BakeModels.h"

#include "engine/render/ModelData.h"

#include <atomic>
#include <exception>
#include <fstream>
#include <mutex>
#include <sstream>
#include <thread>

namespace fs = std::filesystem;

static std::string Read(const fs::path& file) {
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return std::move(text).str();
}

// A baked model ends with a mark of the text that it was made from.
static std::string Mark(const std::string& text) {
    constexpr int shading = 1;                           // raise it when the same text gives other triangles
    uint64_t hash = 14695981039346656037u + shading;
    for (const char c : text) hash = (hash ^ uint8_t(c)) * 1099511628211u;
    return "#" + std::to_string(hash);
}

static void Bake(const fs::path& file, const fs::path& to) {
    const std::string text = Read(file), mark = Mark(text);
    if (fs::exists(to) && Read(to).ends_with(mark)) return;
    const fs::path half = to.string() + ".new";
    std::ofstream(half, std::ios::binary) << ModelData::FromText(text, file.stem().string())->Baked() << mark;
    fs::rename(half, to);
}

void BakeModels(const fs::path& content, const fs::path& out) {
    const fs::path folder = out / "models";
    fs::create_directories(folder);
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(content / "models")) if (entry.path().extension() == ".txt") files.push_back(entry.path());
    for (const auto& entry : std::vector(fs::directory_iterator(folder), {}))
        if (!fs::exists(content / "models" / entry.path().filename().replace_extension(".txt"))) fs::remove(entry.path());

    std::atomic<size_t> next = 0;
    std::mutex guard;
    std::exception_ptr error;
    const auto work = [&] {
        for (size_t i; (i = next++) < files.size();) {
            try {
                Bake(files[i], folder / files[i].filename().replace_extension(".mesh"));
            } catch (...) {
                const std::lock_guard lock(guard);
                if (!error) error = std::current_exception();
            }
        }
    };
    {
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 4u); i++) threads.emplace_back(work);
    }
    if (error) std::rethrow_exception(error);
}
