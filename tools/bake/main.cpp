// bake CONTENT OUT: makes what the game reads out of what people write. Only what has changed is done again.
#include "tools/bake/Checks.h"
#include "tools/bake/Work.h"
#include "tools/bake/models/BakeModels.h"
#include "tools/bake/pictures/Pictures.h"
#include "tools/bake/sound/Synth.h"
#include "tools/bake/tables/BakeTables.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace fs = std::filesystem;

namespace {
// A step bakes the folder of its name. What no step bakes is copied as it stands. What breaks a rule is raised as an error that
// begins with "file:line: ".
struct Step {
    std::string name;
    std::function<void(const fs::path&, const fs::path&)> bake;
    std::vector<std::string> sources{name};
};

const std::vector<Step> steps{
    {"models", BakeModels},
    {"sounds", sound::BakeSounds},
    {"pictures", BakePictures},
    {"tables", BakeTables},
    {"rules", CheckContent, {"", "../game"}},            // whatever changes may break one
};

// Path, size and time of everything that a step depends on, this program included.
std::string StateOf(const std::vector<fs::path>& files) {
    std::string state;
    for (const fs::path& file : files) {
        const auto time = fs::last_write_time(file).time_since_epoch().count();
        state += file.string() + " " + std::to_string(fs::file_size(file)) + " " + std::to_string(time) + "\n";
    }
    return state;
}

void RunSteps(const fs::path& content, const fs::path& out) {
    for (const Step& step : steps) {
        std::vector<fs::path> files{fs::canonical("/proc/self/exe")};
        for (const std::string& source : step.sources) for (const fs::path& file : FilesBelow(content / source)) files.push_back(file);
        const fs::path stamp = out / ".baked" / step.name;
        const std::string state = StateOf(files);
        if (ReadAll(stamp) == state) continue;
        std::printf("  %s\n", step.name.c_str());
        fs::remove(stamp);
        step.bake(content, out);
        WriteAll(stamp, state);
    }
}

void CopyTexts(const fs::path& content, const fs::path& out) {
    std::string copied;
    int changed = 0;
    for (const fs::path& file : FilesBelow(content)) {
        const std::string path = fs::relative(file, content).generic_string();
        const bool isBaked = std::ranges::any_of(steps, [&](const Step& step) { return path.starts_with(step.name + "/"); });
        if (isBaked || file.extension() == ".md") continue;
        copied += path + "\n";
        const fs::path to = out / path;
        if (fs::exists(to) && fs::file_size(to) == fs::file_size(file) && fs::last_write_time(to) == fs::last_write_time(file)) continue;
        fs::create_directories(to.parent_path());
        fs::copy_file(file, to, fs::copy_options::overwrite_existing);
        fs::last_write_time(to, fs::last_write_time(file));
        changed++;
    }
    const fs::path list = out / ".baked" / "copied";
    const std::string before = ReadAll(list);
    for (size_t at = 0, end; (end = before.find('\n', at)) != std::string::npos; at = end + 1)
        if (const std::string line = before.substr(at, end - at + 1); ("\n" + copied).find("\n" + line) == std::string::npos)
            fs::remove(out / line.substr(0, line.size() - 1));
    if (copied != before) WriteAll(list, copied);
    if (changed > 0) std::printf("  %d texts\n", changed);
}
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::fprintf(stderr, "Use: bake CONTENT OUT, as in bake content build/content\n");
        return 2;
    }
    try {
        const fs::path content = arguments[1], out = arguments[2];
        if (!fs::is_directory(content)) throw std::runtime_error(content.string() + ": no such folder");
        fs::create_directories(out);
        CopyTexts(content, out);
        RunSteps(content, out);
        BakeFonts(content, out);                         // looks itself whether any text has a new letter
        if (const std::string doubts = ReadAll(out / ".baked" / "doubts"); !doubts.empty())
            std::fprintf(stderr, "The code seems to ask for what isn't there, and ./check fails on it:\n%s\n", doubts.c_str());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
