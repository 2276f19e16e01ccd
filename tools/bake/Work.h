// What the steps of baking share.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

std::string ReadAll(const std::filesystem::path& file);                      // empty when there is none
void WriteAll(const std::filesystem::path& file, const std::string& text);   // makes its folder, too
// Sorted; the place itself when it is a file. No endings: all.
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& place, std::initializer_list<std::string_view> endings = {});
// Calls it with 0 to count - 1, up to four at a time. The first error is raised when all have ended.
void InParallel(size_t count, const std::function<void(size_t)>& work);
