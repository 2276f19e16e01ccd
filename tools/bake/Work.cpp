/*
 * Reads and writes whole files, lists the files below a folder and spreads numbered work over a
 * few threads.
 */
#include "tools/bake/Work.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <fstream>
#include <mutex>
#include <sstream>
#include <thread>

std::string ReadAll(const std::filesystem::path& file) {
    std::ostringstream text;
    // A missing file leaves the text empty, so callers can't tell it from an empty one.
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return std::move(text).str();
}

void WriteAll(const std::filesystem::path& file, const std::string& text) {
    std::filesystem::create_directories(file.parent_path());
    std::ofstream out(file, std::ios::binary);
    out << text;
    // The destructor would swallow a failed write, so it is flushed and tested here.
    if (!out.flush()) throw std::runtime_error(file.string() + ": can't be written");
}

std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& place, std::initializer_list<std::string_view> endings) {
    if (std::filesystem::is_regular_file(place)) return {place};
    std::vector<std::filesystem::path> files;
    if (std::filesystem::is_directory(place))
        for (const auto& entry : std::filesystem::recursive_directory_iterator(place))
            if (entry.is_regular_file() && (endings.size() == 0 || std::ranges::count(endings, entry.path().extension().string()) > 0))
                files.push_back(entry.path());
    // The order of a directory isn't fixed; sorted lists can be compared from run to run.
    std::ranges::sort(files);
    return files;
}

void InParallel(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    std::mutex guard;
    std::exception_ptr error;
    const auto run = [&] {
        // Each index is taken by one thread only. After an error the remaining ones are still
        // worked off.
        for (size_t i; (i = next++) < count;)
            try { work(i); } catch (...) {
                const std::lock_guard lock(guard);
                if (!error) error = std::current_exception();
            }
    };
    {
        // Leaving this block joins the threads, so error can be read below without the lock.
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 4u); i++) threads.emplace_back(run);
    }
    if (error) std::rethrow_exception(error);
}
