// The files that the game is given, read only. In play they lie in the baked content folder.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Files {
void SetRoot(const std::filesystem::path& folder);
void SetBakedRoot(const std::filesystem::path& folder);  // raises an error that says how to get it when nothing is there
const std::filesystem::path& Root();
std::optional<std::string> Read(const std::string& path);                    // none when there is no such file
bool Exists(const std::string& path);
std::vector<std::string> List(const std::string& folder, const std::string& ending);   // paths, sorted by name
}
