// Everything that is seen, side by side and at the size of the game: to judge it, and to find what doesn't belong.
#pragma once

#include <filesystem>
#include <string>

namespace Sheets {
// Draws those whose name begins like that, each into a picture named after it. Raises an error when there is none.
void Draw(const std::string& name, const std::filesystem::path& folder);
}
