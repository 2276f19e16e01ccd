/*
 * Makes one Ogg file in Music for each .sound recipe and skips those whose ingredients haven't
 * changed. The hash of voicing and instruments.txt seeds the hash of each recipe, so a change in
 * either remakes all sounds, while a change in one recipe remakes only its own. That number
 * travels inside the Ogg as the comment RECIPE, where IsMadeFrom finds it on the next run.
 */
#include "tools/bake/Work.h"
#include "tools/bake/sound/Synth.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <set>
#include <string>

namespace sound {
namespace {

constexpr int voicing = 4;  // raise it when the synthesiser itself sounds different

// FNV-1a in 64 bits; taking the start value from outside lets one file's hash continue into the
// next.
uint64_t Hash(const std::filesystem::path& file, uint64_t hash) {
    std::ifstream in(file, std::ios::binary);
    for (auto c = std::istreambuf_iterator<char>(in); c != std::istreambuf_iterator<char>(); ++c)
        hash = (hash ^ uint8_t(*c)) * 1099511628211u;
    return hash;
}

bool IsMadeFrom(const std::filesystem::path& ogg, const std::string& mark) {
    OggVorbis_File file;
    if (ov_fopen(ogg.string().c_str(), &file) != 0) return false;
    const char* const found = vorbis_comment_query(ov_comment(&file, -1), "RECIPE", 0);
    const bool same = found && mark == found;
    ov_clear(&file);
    return same;
}

}

void BakeSounds(const std::filesystem::path& content, const std::filesystem::path& out) {
    const std::filesystem::path recipes = content / "sounds", music = out / "Music";
    std::filesystem::create_directories(music);
    const uint64_t instruments = Hash(recipes / "instruments.txt", 14695981039346656037u + voicing);

    std::vector<std::filesystem::path> files;
    std::set<std::filesystem::path> wanted;
    for (const auto& entry : std::filesystem::directory_iterator(recipes)) {
        if (entry.path().extension() != ".sound") continue;
        files.push_back(entry.path());
        wanted.insert(entry.path().stem());
    }
    // The listing is copied first, so that removing files can't disturb the iteration. Leftovers
    // such as a.ogg.part go too: their stem is a.ogg, not a.
    for (const auto& entry : std::vector(std::filesystem::directory_iterator(music), {}))
        if (!wanted.contains(entry.path().stem())) std::filesystem::remove(entry.path());

    // Music takes longest, so it goes first.
    std::ranges::sort(files, std::greater(), [](const auto& file) { return std::pair(std::filesystem::file_size(file), file); });
    InParallel(files.size(), [&](size_t i) {
        const std::string mark = std::to_string(Hash(files[i], instruments));
        const auto ogg = music / (files[i].stem().string() + ".ogg");
        if (!IsMadeFrom(ogg, mark)) WriteOgg(Synthesise(files[i]), ogg, mark);
    });
}

}
