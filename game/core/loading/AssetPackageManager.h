// Prepares what the game loads at its start and on its way: fonts, icons, panels, pieces of the map, foes. It outlives every scene.
// What it hands out is a template: Instantiate it.
#pragma once

#include "engine/resources/AssetPackage.h"
#include "game/core/loading/EnemyTemplateCatalog.h"

#include <array>
#include <map>
#include <optional>
#include <set>

class FontAsset;
class Label;
class Sprite;

class AssetPackageManager : public Component {
    COMPONENT(AssetPackageManager, Component)
public:
    static inline Ref<AssetPackageManager> Inst;         // none before the start and after the end

    // ---- pieces of the map: 0 the ground, 1 to 6 the lands
    bool IsMainMapReady() const { return !mainMapTemplates.empty(); }
    TemplateRef GetMainMapTemplate(int index) const;     // raises while it isn't ready, or for another index

    // ---- foes
    bool IsEnemyReady(int enemyID) const { return enemyTemplates.contains(enemyID); }
    bool AreEnemiesReady(const std::vector<int>& enemyIDs) const;
    TemplateRef GetEnemyTemplate(int enemyID) const;     // raises while it isn't ready
    Routine PrepareEnemies(std::vector<int> enemyIDs);   // ends when all are ready, or with an error
    void BeginPrepareEnemies(const std::vector<int>& enemyIDs) { StartRoutine(PrepareEnemies(enemyIDs)); }
    void BeginPrepareAllEnemies();
    void BeginPrepareEnemiesOnSecondAreaUnlock();        // one by one, beside the game

    // ---- panels, by the name of their type
    bool IsRemoteUITemplate(const std::string& panelType) const;             // it comes from here, not from the built-in ones
    TemplateRef TryGetUITemplate(const std::string& panelType) const;        // none when it isn't ready

    // ---- icons: ("Weapon", row.Image), ("Upgrade", row.ImageName), ("Enemy", row.AssetName)
    // None, with a log line, on a miss.
    std::shared_ptr<const Sprite> GetIcon(const std::string& category, const std::string& iconName) const;

    // ---- fonts
    void BindBoldFont(Label& label) const;               // raises while it isn't ready
    std::shared_ptr<SourceFont> BoldSourceFont() const;

    // ---- for the start and the change of scenes
    Routine InitializePackage();                         // its manifest; everything else needs it
    Routine InitializeStartupResources();
    Routine PrepareMainSceneResources();
    bool AreStartupResourcesReady() const { return areStartupResourcesReady; }
    bool AreMainSceneResourcesReady() const { return areMainSceneResourcesReady; }
    bool IsPackageReady() const { return isPackageReady; }
    float LoadingProgress() const;                       // 0 to 1, from the start to the main scene
    void ReportSceneLoadProgress(float progress);
    void ReportInitialGameplayReady();
    void ReportInitialGameEntered();

    enum class ResourceLoadMode : int { LocalPackage, RemotePackage };
    struct RuntimeResourceSettings { int loadMode = 0; std::string remoteRootUrl; };
    static RuntimeResourceSettings LoadRuntimeResourceSettings();            // raises when they can't be used

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    using Group = EnemyTemplateCatalog::ResourceGroup;
    struct Batch { bool hasStarted = false, isComplete = false, isReady = false; };
    struct StartupFont {
        const char* name; const char* address; const char* asset;
        AssetHandle source;
        std::shared_ptr<FontAsset> fallback;             // set when it is ready
        float progress = 0;
    };

    // ---- the package
    bool HasFailed(const AssetHandle& operation, const std::string& what);
    void CheckLoadMode();
    void InitializeUIAssetIndex();
    void DemandPackage() const;

    // ---- what is loaded as one bundle
    Routine InitializeMainMap();
    Routine PrepareUITemplates();
    Routine PrepareIcons();
    void BeginPrepareUITemplates();
    void BeginPrepareIcons();
    std::string CacheMainMap(const std::vector<LoadedAsset>& assets);        // what is wrong with them; empty when nothing is
    std::string CacheUITemplates(const std::vector<AssetEntry>& entries, const std::vector<LoadedAsset>& assets);
    std::string CacheIcons(const std::vector<AssetEntry>& entries, const std::vector<LoadedAsset>& assets);
    void ValidateIconConfigurations() const;

    // ---- fonts
    Routine PrepareStartupFonts();
    Routine InitializeFontSource(StartupFont& font);
    void ReportFontProgress(StartupFont& font, float progress);
    void ReleaseFonts();

    // ---- foes
    struct EnemyRequest;
    EnemyRequest PlanEnemies(std::vector<int> enemyIDs);
    void StartEnemyGroups(EnemyRequest& request);
    void FollowEnemyGroups(EnemyRequest& request);
    Routine PrepareRemainingEnemiesSequentially();
    const EnemyTemplateCatalog& EnemyCatalog();
    std::vector<int> ProgressEnemyIDs();
    const EnemyTemplateCatalog::Entry& EntryOf(int enemyID);
    void CacheEnemyGroup(Group group, const AssetHandle& handle);
    void RegisterReadyEnemy(int enemyID, const TemplateRef& source);
    int LoadingEnemyGroups() const;

    std::optional<AssetPackage> package;
    bool isPackageReady = false, areStartupResourcesReady = false, areMainSceneResourcesReady = false;
    std::string source;                                  // where the package is read from, for the log
    float packageProgress = 0, fontProgress = 0, mapProgress = 0, enemyProgress = 0, uiProgress = 0, iconProgress = 0, sceneProgress = 0;
    double startedAt = -1, readyAt = -1, playableAt = -1;                    // of the first start; -1 = not yet
    bool hasEntered = false;

    AssetHandle mainMapBatch, uiBatch, iconBatch;
    Batch ui, icons;
    std::vector<TemplateRef> mainMapTemplates;
    std::map<std::string, AssetEntry> uiAssetInfos;      // by the name in small letters
    std::map<std::string, TemplateRef> uiTemplates;
    std::map<std::string, std::shared_ptr<const Sprite>> iconsByKey;
    std::array<StartupFont, 2> fonts{{
        {"HanSerif", "fonts/hanserif/source", "regular", {}, {}, 0},
        {"BlackCNBold", "fonts/blackcnbold/source", "bold", {}, {}, 0},
    }};

    std::shared_ptr<const EnemyTemplateCatalog> catalog;
    std::map<Group, AssetHandle> enemyGroupHandles;      // shared by everyone who waits for the group
    std::map<Group, std::map<int, TemplateRef>> enemyGroupTemplates;
    std::map<int, TemplateRef> enemyTemplates;
    std::vector<AssetHandle> unlockEnemyHandles;
    bool isPreparingUnlockEnemies = false;
};
DESCRIBE(AssetPackageManager::RuntimeResourceSettings, (), (loadMode, remoteRootUrl))
