/*
 * Turns a manifest of file patterns into a flat list of entries, and each request for some of them
 * into a job that loads one asset at a time. Begin makes the job, keeps it in `running` and
 * returns a handle to the same Work, so the handle shows what Step, called once a frame, has done.
 * RequestVersion has to come first: it fills the list that the lookups search and the version that
 * LoadManifest compares. A request that can't be met still gets a handle, and its error shows once
 * Step has ended the job.
 */
#include "engine/resources/AssetPackage.h"

#include "engine/resources/DataAsset.h"
#include "engine/resources/Files.h"
#include "engine/time/Time.h"
#include "engine/ui/Font.h"
#include "engine/ui/Graphics.h"

#include <chrono>
#include <sstream>

namespace {
// A line of the manifest: files of one kind that lie in one bundle. In `Files` a # is any digit and a * anything.
struct FileGroup {
    std::string Bundle, Tag, Path, Address;              // Path and Address get the file's name behind a last /
    AssetType Type = AssetType::Template;
    // Except is compared with the name behind the last / as it stands: # and * mean nothing there.
    std::vector<std::string> Files, Except;
};
DESCRIBE(FileGroup, (), (Bundle, Tag, Path, Address, Type, Files, Except))

struct Manifest { std::string Version; std::vector<FileGroup> Groups; };
DESCRIBE(Manifest, (), (Version, Groups))

std::map<std::string, AssetPackage::Fault>& Faults() {
    // One table for all packages, kept until ClearFaults empties it.
    static std::map<std::string, AssetPackage::Fault> faults;
    return faults;
}

// Works from the front and has to use up the whole name: "a_#" fits "a_7", but neither "a_" nor
// "a_75".
bool Matches(std::string_view pattern, std::string_view name) {
    if (pattern.empty()) return name.empty();
    // A * first stands for nothing, then swallows one character and stays in place. Every further
    // * multiplies the ways to try.
    if (pattern[0] == '*') return Matches(pattern.substr(1), name) || (!name.empty() && Matches(pattern, name.substr(1)));
    const bool fits = !name.empty() && (pattern[0] == '#' ? name[0] >= '0' && name[0] <= '9' : pattern[0] == name[0]);
    return fits && Matches(pattern.substr(1), name.substr(1));
}

std::string WithoutEnding(const std::string& path) { return path.substr(0, path.rfind('.')); }
// Without a / rfind gives npos, and npos + 1 is 0, so the whole text stays.
std::string LastPart(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// What the content has of a type: "panels/MainPanel", "weapon_101", "fonts/bold.otf".
std::vector<std::string> SourcesLike(const std::string& pattern, AssetType type) {
    std::vector<std::string> found;
    if (type == AssetType::Template) {
        // The folder is listed as it is written, so wildcards work only behind the last /.
        const std::string folder = pattern.substr(0, pattern.rfind('/'));
        // Cuts off "templates/", ten characters: "templates/panels/MainPanel.tree" becomes
        // "panels/MainPanel".
        for (const std::string& file : Files::List("templates/" + folder, ".tree")) found.push_back(WithoutEnding(file.substr(10)));
    } else if (type == AssetType::Font) {
        // The pattern itself is looked up as a file, so a font has to be written out, ending
        // included.
        if (Files::Exists(pattern)) found.push_back(pattern);
    } else if (const auto baked = Files::Read("pictures/pictures.txt")) {
        // Where this list exists it alone says which sprites there are, and no .svg is looked for.
        // The name is the first word of a line.
        std::istringstream lines(*baked);
        for (std::string line; std::getline(lines, line);) found.push_back(line.substr(0, line.find(' ')));
    } else {
        for (const std::string& file : Files::List("pictures", ".svg")) found.push_back(WithoutEnding(LastPart(file)));
    }
    std::erase_if(found, [&](const std::string& source) { return !Matches(pattern, source); });
    return found;
}

std::vector<AssetEntry> ReadManifest(const std::string& package, std::string& version) {
    // Indexed by AssetType, so the order has to stay that of the enum.
    static constexpr const char* endings[]{".tree", ".png", ".otf"};
    const auto manifest = LoadDataAsset<Manifest>("Config/" + package);
    version = manifest->Version;
    std::vector<AssetEntry> entries;
    for (const FileGroup& group : manifest->Groups)
        for (const std::string& pattern : group.Files)
            for (const std::string& source : SourcesLike(pattern, group.Type)) {
                const std::string name = WithoutEnding(LastPart(source) + ".");
                if (std::ranges::count(group.Except, name) > 0) continue;
                // "Assets/Icons/" becomes "Assets/Icons/weapon_101", but "Assets/Icons/main" stays
                // as it is and so suits a group of one file.
                const auto named = [&](const std::string& place) { return place.ends_with('/') ? place + name : place; };
                const std::string path = named(group.Path) + endings[int(group.Type)];
                entries.push_back({path, named(group.Address), group.Tag, group.Bundle, group.Type, source});
            }
    return entries;
}

// What a loader throws goes through to Work::Step, which makes it the error of the job.
LoadedAsset LoadNow(const AssetEntry& entry) {
    LoadedAsset loaded{WithoutEnding(LastPart(entry.path)), {}};
    if (entry.type == AssetType::Template) loaded.object = Template::Load(entry.source);
    if (entry.type == AssetType::Sprite) loaded.object = Sprite::Find(entry.source);
    if (entry.type == AssetType::Font) loaded.object = SourceFont::Load(entry.source);
    return loaded;
}
}

// ---- handles

struct AssetHandle::Work {
    // assets[i] comes from entries[i], so the number of assets is also the index of the entry to
    // load next.
    std::vector<AssetEntry> entries;
    AssetPackage::Fault fault;
    // Counted from the request, not from the first step. A timeout of 0 means none.
    double begun = Time::RealNow(), timeout = 0;
    std::vector<LoadedAsset> assets;
    std::string error;
    bool isDone = false, isReleased = false;

    // An empty reason means success. It returns false so that Step can end the job and answer in
    // one line.
    bool End(const std::string& why = {}) {
        isDone = true;
        error = why;
        return false;
    }
    // Loads the next one. False when there is nothing more to do in this frame.
    bool Step() {
        const double waited = Time::RealNow() - begun;
        // The timeout counts only during a delay that was set as a fault: with a delay of 10 and a
        // timeout of 3 the job fails at the first step from 3 on. Without a delay it never
        // strikes, and loading isn't cut short by it.
        if (timeout > 0 && waited >= timeout && waited < fault.delay) return End("timeout");
        if (waited < fault.delay) return false;
        // A set error comes before any loading. A job without entries succeeds here, which is how
        // Initialise gets done.
        if (!fault.error.empty() || assets.size() == entries.size()) return End(fault.error);
        try {
            assets.push_back(LoadNow(entries[assets.size()]));
        } catch (const std::exception& why) {
            // What was loaded before the failure stays in assets; the entries behind it aren't
            // tried.
            End(why.what());
        }
        // True even after the last asset: the job ends in a step of its own.
        return !isDone;
    }
};

bool AssetHandle::IsValid() const { return work && !work->isReleased; }
bool AssetHandle::IsDone() const { return work && work->isDone; }
bool AssetHandle::HasSucceeded() const { return IsDone() && work->error.empty(); }
std::string AssetHandle::Error() const { return work ? work->error : ""; }
// Acts on the shared Work, so every copy of the handle loses the assets. A job released halfway is
// stepped no more and never becomes done.
void AssetHandle::Release() {
    if (!work) return;
    work->isReleased = true;
    work->assets.clear();
}

// 3 of 4 assets give 0.75. A failed job tells 1 as well, so ask HasSucceeded for the outcome.
float AssetHandle::Progress() const {
    if (!work) return 0;
    return work->isDone ? 1 : work->entries.empty() ? 0 : float(work->assets.size()) / float(work->entries.size());
}

// The reference leads into the shared Work: the list grows while the job runs, and Release empties
// it.
const std::vector<LoadedAsset>& AssetHandle::Assets() const {
    static const std::vector<LoadedAsset> none;
    return work ? work->assets : none;
}

// ---- the package

void AssetPackage::SetFault(const std::string& stageOrBundle, const Fault& fault) { Faults()[stageOrBundle] = fault; }
// Jobs that have begun keep their fault, since Begin copied it.
void AssetPackage::ClearFaults() { Faults().clear(); }

AssetHandle AssetPackage::Begin(const std::string& stageOrBundle, std::vector<AssetEntry> entries, double timeout) {
    AssetHandle handle;
    handle.work = std::make_shared<AssetHandle::Work>();
    handle.work->entries = std::move(entries);
    handle.work->timeout = timeout;
    if (const auto fault = Faults().find(stageOrBundle); fault != Faults().end()) handle.work->fault = fault->second;
    // The package holds the Work too, so loading goes on even when the caller drops the handle.
    running.push_back(handle.work);
    return handle;
}

AssetHandle AssetPackage::Initialise() { return Begin("initialise", {}); }

AssetHandle AssetPackage::RequestVersion() {
    AssetHandle handle = Begin("version", {});
    try {
        // Read at once, not in Step. When reading raises an error, the manifest keeps the entries
        // it had.
        manifest = ReadManifest(name, version);
    } catch (const std::exception& error) {
        // Begin hasn't stepped the job yet, so an error put in here is still found by its first
        // step.
        handle.work->fault.error = error.what();
    }
    return handle;
}

// Loads nothing: the entries are there since RequestVersion, and only the versions are compared.
AssetHandle AssetPackage::LoadManifest(const std::string& wanted, float timeout) {
    AssetHandle handle = Begin("manifest", {}, timeout);
    if (wanted != version) handle.work->fault.error = "no version " + wanted;
    return handle;
}

std::vector<AssetEntry> AssetPackage::WithTag(const std::string& tag) const {
    std::vector<AssetEntry> found;
    std::ranges::copy_if(manifest, std::back_inserter(found), [&](const AssetEntry& entry) { return entry.tag == tag; });
    return found;
}

// Tells patterns, not files. It reads the manifest itself, so it needs no RequestVersion before
// it. A pattern whose files are all in Except isn't missing.
std::vector<std::string> AssetPackage::MissingFiles() const {
    std::vector<std::string> missing;
    for (const FileGroup& group : LoadDataAsset<Manifest>("Config/" + name)->Groups)
        for (const std::string& pattern : group.Files) if (SourcesLike(pattern, group.Type).empty()) missing.push_back(pattern);
    return missing;
}

// The first in the manifest's order wins. The pointer leads into the manifest and is good only
// until RequestVersion replaces that.
const AssetEntry* AssetPackage::Resolve(const std::string& location) const {
    for (const AssetEntry& entry : manifest) if (entry.address == location || entry.path == location) return &entry;
    return nullptr;
}

// The location may be of another type: a panel's address with AssetType::Sprite loads the sprites
// of the panel's bundle. When the bundle has none of that type, the job is empty and succeeds.
AssetHandle AssetPackage::LoadBundle(const std::string& location, AssetType type) {
    const AssetEntry* const entry = Resolve(location);
    std::vector<AssetEntry> entries;
    for (const AssetEntry& each : manifest) if (entry && each.bundle == entry->bundle && each.type == type) entries.push_back(each);
    AssetHandle handle = Begin(entry ? entry->bundle : location, std::move(entries));
    if (!entry) handle.work->fault.error = "the package has no " + location;
    return handle;
}

// Here the entry itself has to be of the type. A fault set for its bundle holds for the single
// asset too.
AssetHandle AssetPackage::Load(const std::string& location, AssetType type) {
    const AssetEntry* const entry = Resolve(location);
    const bool isThere = entry && entry->type == type;
    AssetHandle handle = Begin(isThere ? entry->bundle : location, isThere ? std::vector{*entry} : std::vector<AssetEntry>());
    if (!isThere) handle.work->fault.error = "the package has no " + location;
    return handle;
}

// Goes round the jobs until none has more to do or the time is up. The clock is read only between
// rounds, so one slow asset can take longer than LongestStep.
void AssetPackage::Step() {
    using Clock = std::chrono::steady_clock;
    const auto begun = Clock::now();
    for (bool isBusy = true; isBusy && std::chrono::duration<double>(Clock::now() - begun).count() < LongestStep;) {
        isBusy = false;
        for (size_t i = 0; i < running.size(); i++) {    // each a step in turn, so that they go on side by side
            // A copy of the pointer, which holds the Work even if the list grows and moves during
            // the step.
            const auto work = running[i];
            if (!work->isDone && !work->isReleased) isBusy |= work->Step();
        }
    }
    // Jobs leave the list only here; a handle still keeps the Work and its assets.
    std::erase_if(running, [](const auto& work) { return work->isDone || work->isReleased; });
}
