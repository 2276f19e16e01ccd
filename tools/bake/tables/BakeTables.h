// The tables: read as text, checked by every rule of the game, written as the one file that it loads.
#pragma once

#include <filesystem>

struct GameConfigurations;

// Raises an error that lists everything that is wrong, each with table, line and rule.
void BakeTables(const std::filesystem::path& content, const std::filesystem::path& out);
GameConfigurations ReadTables(const std::filesystem::path& content);
