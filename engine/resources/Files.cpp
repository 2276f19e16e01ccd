/*
 * Reads and lists files below one root folder that all these functions share. It is "content" in
 * the working directory until SetRoot or SetBakedRoot changes it, so they have to come before the
 * first read.
 */
#include "engine/resources/Files.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <fstream>
#include <sstream>

static std::filesystem::path& RootFolder() {
    static std::filesystem::path root = "content";
    return root;
}

void Files::SetRoot(const std::filesystem::path& folder) { RootFolder() = folder; }

void Files::SetBakedRoot(const std::filesystem::path& folder) {
    // Checked before the root changes, so that after an error the old one still holds.
    if (!std::filesystem::exists(folder / "scenes"))
        throw ArgumentError("There is no baked content in " + folder.string() + ". Make it with  build/release/bake content build/content");
    SetRoot(folder);
}

const std::filesystem::path& Files::Root() { return RootFolder(); }

std::optional<std::string> Files::Read(const std::string& path) {
    std::ifstream file(RootFolder() / path, std::ios::binary);
    if (!file) return {};
    std::ostringstream text;
    text << file.rdbuf();
    return std::move(text).str();
}

bool Files::Exists(const std::string& path) { return std::filesystem::is_regular_file(RootFolder() / path); }

std::vector<std::string> Files::List(const std::string& folder, const std::string& ending) {
    std::vector<std::string> found;
    std::error_code none;
    // With the error code a folder that isn't there gives an empty list instead of an exception.
    // Folders inside it aren't searched.
    for (const auto& entry : std::filesystem::directory_iterator(RootFolder() / folder, none))
        if (entry.path().string().ends_with(ending)) found.push_back(folder + "/" + entry.path().filename().string());
    // The system lists a folder in no certain order.
    std::sort(found.begin(), found.end());
    return found;
}
