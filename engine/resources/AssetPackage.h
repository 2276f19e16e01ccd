// Files of the content as one package: a manifest that says what there is, and bundles that are loaded as a whole.
// Loading goes on a little in every frame, so that it never holds the game up and the progress it tells is true.
#pragma once

#include "engine/base/Describe.h"
#include "engine/object/Template.h"

#include <variant>

class Sprite;
class SourceFont;

enum class AssetType : int { Template, Sprite, Font };
DESCRIBE_ENUM(AssetType, Template, Sprite, Font)

struct AssetEntry {
    std::string path;                                    // "Assets/UI/MainPanel.tree": as the package knows it
    std::string address, tag, bundle;
    AssetType type = AssetType::Template;
    std::string source;                                  // what the content calls it
};

struct LoadedAsset {
    std::string name;
    std::variant<std::monostate, TemplateRef, std::shared_ptr<const Sprite>, std::shared_ptr<SourceFont>> object;

    template <class T> T Get() const {
        const T* held = std::get_if<T>(&object);
        return held ? *held : nullptr;
    }
};

// Something that the package does over several frames, and what it brought. Copies speak of the same.
class AssetHandle {
public:
    bool IsValid() const;                                // until it is released
    bool IsDone() const;
    float Progress() const;
    bool HasSucceeded() const;
    std::string Error() const;
    const std::vector<LoadedAsset>& Assets() const;
    void Release();
    bool operator==(const AssetHandle&) const = default;

private:
    friend class AssetPackage;
    struct Work;
    std::shared_ptr<Work> work;
};

class AssetPackage {
public:
    explicit AssetPackage(std::string name) : name(std::move(name)) {}

    AssetHandle Initialise();
    AssetHandle RequestVersion();
    AssetHandle LoadManifest(const std::string& version, float timeout);
    const std::string& Version() const { return version; }                   // once it was requested

    std::vector<AssetEntry> WithTag(const std::string& tag) const;           // in the manifest's order
    std::vector<std::string> MissingFiles() const;       // names in the manifest that no file has; loading passes over them
    const AssetEntry* Resolve(const std::string& location) const;            // an address or a path; none when there is none
    AssetHandle LoadBundle(const std::string& location, AssetType type);     // all of this type in the bundle that holds it
    AssetHandle Load(const std::string& location, AssetType type);

    void Step();                                         // once a frame
    static inline double LongestStep = 0.008;            // seconds; without an end, the same happens in the same frame on every machine

    // For tests: a stage ("initialise", "version", "manifest") or a bundle that takes longer, or fails.
    struct Fault { double delay = 0; std::string error; };
    static void SetFault(const std::string& stageOrBundle, const Fault& fault);
    static void ClearFaults();

private:
    AssetHandle Begin(const std::string& stageOrBundle, std::vector<AssetEntry> entries, double timeout = 0);
    std::string name, version;
    std::vector<AssetEntry> manifest;
    std::vector<std::shared_ptr<AssetHandle::Work>> running;
};
