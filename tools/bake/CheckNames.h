#pragma once

#include <filesystem>

// Whatever content or code asks for by name must exist: pictures, models, clips, sounds, templates, materials, layers, data assets.
// All that is missing is raised at once. What nobody asks for is listed in OUT/.baked/unused.
void CheckNames(const std::filesystem::path& content, const std::filesystem::path& out);
