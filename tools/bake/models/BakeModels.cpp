/*
 * Turns model texts into meshes that end with a hash of their text, and leaves a mesh alone when
 * its hash still fits. Meshes whose text is gone are removed before the rest is baked in parallel.
 */
#include "tools/bake/models/BakeModels.h"

#include "engine/render/ModelData.h"
#include "tools/bake/Work.h"

#include <fstream>

namespace fs = std::filesystem;

// A baked model ends with a mark of the text that it was made from.
static std::string Mark(const std::string& text) {
    constexpr int shading = 3;                           // raise it when the same text gives other triangles
    // shading shifts the start of the hash, so raising it outdates the meshes already baked.
    uint64_t hash = 14695981039346656037u + shading;
    for (const char c : text) hash = (hash ^ uint8_t(c)) * 1099511628211u;
    return "#" + std::to_string(hash);
}

static void Bake(const fs::path& file, const fs::path& to) {
    const std::string text = ReadAll(file), mark = Mark(text);
    if (fs::exists(to) && ReadAll(to).ends_with(mark)) return;
    // Renamed only after writing, so a bake cut short leaves no half-written .mesh behind.
    const fs::path half = to.string() + ".new";
    std::ofstream(half, std::ios::binary) << ModelData::FromText(text, file.stem().string())->Baked() << mark;
    fs::rename(half, to);
}

void BakeModels(const fs::path& content, const fs::path& out) {
    const fs::path folder = out / "models";
    fs::create_directories(folder);
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(content / "models"))
        if (entry.path().extension() == ".txt") files.push_back(entry.path());
    // Listed in a vector first, as files are removed during the loop. A leftover "tree.mesh.new"
    // goes too, since it looks for "tree.mesh.txt".
    for (const auto& entry : std::vector(fs::directory_iterator(folder), {}))
        if (!fs::exists(content / "models" / entry.path().filename().replace_extension(".txt"))) fs::remove(entry.path());

    InParallel(files.size(), [&](size_t i) { Bake(files[i], folder / files[i].filename().replace_extension(".mesh")); });
}
