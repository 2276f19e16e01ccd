// What the steps of baking share.
#pragma once

#include <filesystem>
#include <functional>
#include <string>

std::string ReadAll(const std::filesystem::path& file);                      // empty when there is none
// Calls it with 0 to count - 1, up to four at a time. The first error is raised when all have ended.
void InParallel(size_t count, const std::function<void(size_t)>& work);
