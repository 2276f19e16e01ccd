// Where the game keeps its save. Said once, before the first load.
#pragma once

#include <filesystem>

void SetSaveFile(const std::filesystem::path& file);
