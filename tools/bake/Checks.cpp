/*
 * Runs the rules that tie the content's files together and tells all breaks in one go.
 * CheckContent lets the readers work on the baked output, hands the tables and two collectors to
 * the separate checks and raises what was found at the end. Errors that a reader only logs reach
 * the same collector through a log sink, so the sink has to be in place before the first reader
 * runs. Faults end the step with an error; doubts alone are just written down.
 */
#include "tools/bake/Checks.h"

#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/object/TextTree.h"
#include "engine/render/Area.h"
#include "engine/render/Material.h"
#include "engine/render/ModelData.h"
#include "engine/resources/AssetPackage.h"
#include "engine/resources/Files.h"
#include "engine/ui/Text.h"
#include "game/core/ToolManager.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/core/tables/TableFile.h"
#include "tools/bake/Work.h"

#include <fmt/ranges.h>
#include <sstream>

const TextLine& LineOf(const Node& node, const TextLine& file) {
    // The root stands for the file's first line, so the file must have at least one.
    if (!node.Parent()) return file.below[0];
    const TextLine& above = LineOf(*node.Parent(), file);
    // A node without a line of its own gets its parent's, and its children are then searched below
    // that same line.
    const auto found = std::ranges::find(above.below, node.name, &TextLine::name);
    return found == above.below.end() ? above : *found;
}

void ForEachCodeLine(const std::filesystem::path& file, const std::function<void(const std::string& line, int number)>& visit) {
    std::istringstream lines(ReadAll(file));
    std::string whole;
    int number = 0, first = 1;
    for (std::string line; std::getline(lines, line);) {
        number++;
        size_t end = line.find("//");
        while (end != line.npos && end > 0 && line[end - 1] == ':') end = line.find("//", end + 2);          // an address
        line.resize(std::min(end, line.size()));
        // On a blank line the search gives npos, and npos + 1 is 0, so the line becomes empty.
        line.resize(line.find_last_not_of(' ') + 1);
        const std::string_view words = std::string_view(line).substr(std::min(line.find_first_not_of(' '), line.size()));
        if (whole.ends_with('(') || words.starts_with('.') || words.starts_with("->")) {
            whole += words;
            continue;
        }
        visit(whole, first);
        whole = line;
        first = number;
    }
    visit(whole, first);
}

void CheckTexts(Faults& faults) {
    // One Try for each, since Try gives up at the first error and the others would go unseen.
    faults.Try([] { ColourFromText({"white", "palette.txt"}); });
    faults.Try([] { TextStyle::Find("body"); });
    faults.Try([] { Area::Find(""); });
    faults.Try([] { Layers::Find("Default"); });
    faults.Try([] { Material::Find("Model"); });
    faults.Try([] { AudioMixer::Groups(); });
}

static void CheckModels(const std::filesystem::path& content, Faults& faults) {
    for (const auto& entry : std::filesystem::directory_iterator(content / "models"))
        if (entry.path().extension() == ".txt")
            faults.Try([&] { ModelData::FromText(ReadAll(entry.path()), entry.path().stem().string())->Palette(0, "", {}); });
}

// A group that no sound is called after would leave its sounds to Master.
static void CheckMixer(const std::filesystem::path& content, Faults& faults) {
    std::set<std::string> groups{"Master"};
    for (const auto& sound : std::filesystem::directory_iterator(content / "sounds"))
        groups.insert(ToolManager::RemoveNumbers(sound.path().stem().string()));
    for (const auto& group : AudioMixer::Groups())
        faults.Expect(groups.contains(group->name), faults.Place("mixer.txt", group->name), "no sound is called " + group->name);
}

static void CheckPackage(Faults& faults) {
    const std::string settings = "AssetPackageRuntimeSettings.json";
    const auto loadMode = [] { return AssetPackageManager::LoadRuntimeResourceSettings().loadMode; };
    // The settings are read inside Try, so an error there becomes a fault with the file's name in
    // front and the search for missing files still runs.
    faults.Try([&] { faults.Expect(loadMode() == 0, settings, "loadMode is 0, the package that comes with the game"); }, settings);
    const std::string file = "config/GameResources.txt";
    for (const std::string& name : AssetPackage("GameResources").MissingFiles())
        if (name != "fonts/regular.otf" && name != "fonts/bold.otf")         // they are made last
            faults.Add(faults.Place(file, name), "no file " + name);
}

void CheckContent(const std::filesystem::path& content, const std::filesystem::path& out) {
    Files::SetRoot(out);
    Faults faults(content), doubts(content);
    // Where the game would log and go on, something is missing or broken.
    Log::SetConsole(false);
    const int sink = Log::AddSink([&](LogLevel level, std::string_view line) {
        if (level == LogLevel::Error) faults.Add(std::string(line));
    });
    // Not under Try: the later checks need the tables, so an error here ends them all.
    const GameConfigurations tables = TableFile::Read(*Files::Read("ExcleData/GameConfigurations"));
    CheckTexts(faults);
    CheckModels(content, faults);
    faults.Try([&] { CheckMixer(content, faults); });
    faults.Try([&] { CheckPackage(faults); });
    faults.Try([&] { CheckTemplates(tables, faults); });
    faults.Try([&] { CheckSettings(tables, faults); });
    faults.Try([&] { CheckFoes(tables, faults); });
    faults.Try([&] { CheckVillage(tables, faults); });
    doubts.Try([&] { CheckPaths(content / "../game", doubts); });
    faults.Try([&] { CheckNames(content, out, faults, doubts); });
    Log::RemoveSink(sink);
    Log::SetConsole(true);
    if (!faults.List().empty()) for (const std::string& doubt : doubts.List()) faults.Add(doubt);            // told together
    faults.RaiseAll();
    // Reached only without faults. An empty list is written too, which clears the doubts of an
    // earlier run.
    WriteAll(out / ".baked" / "doubts", fmt::format("{0}", fmt::join(doubts.List(), "\n")));
}
