#pragma once

#include <filesystem>

// What fights are made of: animation sets, what blows show and shoot, skills. Each file can be read, and they fit the tables.
void CheckSettings(const std::filesystem::path& content, const std::filesystem::path& out);
