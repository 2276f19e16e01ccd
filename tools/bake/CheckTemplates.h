#pragma once

#include <filesystem>

// Reads every template and scene as the game will. All that is wrong is raised at once.
void CheckTemplates(const std::filesystem::path& content, const std::filesystem::path& out);
