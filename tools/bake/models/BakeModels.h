#pragma once

#include <filesystem>

// Works out the triangles of content/models/*.txt and writes each as out/models/NAME.mesh. Only what has changed, on all
// processors. An error names file and line.
void BakeModels(const std::filesystem::path& content, const std::filesystem::path& out);
