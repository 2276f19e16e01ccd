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
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return std::move(text).str();
}

void InParallel(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    std::mutex guard;
    std::exception_ptr error;
    const auto run = [&] {
        for (size_t i; (i = next++) < count;)
            try { work(i); } catch (...) {
                const std::lock_guard lock(guard);
                if (!error) error = std::current_exception();
            }
    };
    {
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 4u); i++) threads.emplace_back(run);
    }
    if (error) std::rethrow_exception(error);
}
