/*
 * Brings up the resource package and leads the loading at the start and before the main scene.
 * InitializePackage must succeed first; then fonts, panels, map, foes and icons are prepared side
 * by side, each reporting into its own progress value, which LoadingProgress blends into one. The
 * main scene afterwards checks map, foes and panels one after another. Many failures are logged
 * and show only in the ready flags, so callers must read those, while bad settings and failed foes
 * raise. OnFrame has to keep running, because it steps the package.
 */
#include "game/core/loading/AssetPackageManager.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/resources/Files.h"
#include "engine/storage/RecordJson.h"
#include "engine/time/Time.h"
#include "game/core/loading/LogText.h"

COMPONENT_TYPE(AssetPackageManager)

constexpr const char* PackageName = "GameResources";

void AssetPackageManager::OnCreate() {
    Inst = this;
    GetNode().SurviveScenes();
}

void AssetPackageManager::OnFrame() {
    if (package) package->Step();
}

// The handles are released while the package still exists, and the package goes after them. Inst
// is cleared at the very end.
void AssetPackageManager::OnDestroy() {
    areStartupResourcesReady = areMainSceneResourcesReady = false;
    Log::Info("[资源][生命周期][释放] 开始清理地图、Icon、怪物、UI、字体及资源包。");
    for (AssetHandle* const handle : {&mainMapBatch, &iconBatch, &uiBatch}) handle->Release();
    for (auto& [group, handle] : enemyGroupHandles) handle.Release();
    for (AssetHandle& handle : unlockEnemyHandles) handle.Release();
    ReleaseFonts();
    package.reset();
    isPackageReady = false;
    Log::Info("[资源][生命周期][完成] 资源清理完成，资源包系统已销毁。");
    Inst = nullptr;
}

// ---- the package

AssetPackageManager::RuntimeResourceSettings AssetPackageManager::LoadRuntimeResourceSettings() {
    const auto text = Files::Read("AssetPackageRuntimeSettings.json");
    if (!text) throw InvalidOperation("缺少资源加载配置：Resources/AssetPackageRuntimeSettings.json");
    RuntimeResourceSettings settings;
    try {
        ReadJson(Json::parse(*text), settings);
    } catch (const std::exception& error) {
        throw InvalidOperation(std::string("资源包正式加载模式配置无效：") + error.what());
    }
    // The number comes from a file and may match neither mode, so it is checked before use. The
    // address is only examined for the remote mode.
    if (settings.loadMode != int(ResourceLoadMode::LocalPackage) && settings.loadMode != int(ResourceLoadMode::RemotePackage))
        throw InvalidOperation(fmt::format("资源包正式加载模式配置无效：loadMode={0}", settings.loadMode));
    if (settings.loadMode == int(ResourceLoadMode::LocalPackage)) return settings;

    const std::string& root = settings.remoteRootUrl;
    const size_t host = root.starts_with("https://") ? 8 : root.starts_with("http://") ? 7 : std::string::npos;
    const bool isFolder = host != std::string::npos && root.size() > host + 1 && root[host] != '/' && root.ends_with('/')
        && root.find("//", host) == std::string::npos;
    if (!isFolder) throw InvalidOperation("远程资源根地址必须是以斜杠结尾的 HTTP/HTTPS 目录，且路径不能包含双斜杠。");
    return settings;
}

void AssetPackageManager::CheckLoadMode() {
    const RuntimeResourceSettings settings = LoadRuntimeResourceSettings();
    // Remote mode always ends in an exception here, even with a valid address.
    if (settings.loadMode == int(ResourceLoadMode::RemotePackage)) {
        source = "远程资源包：" + settings.remoteRootUrl;
        throw InvalidOperation("正式远程文件系统仅接入 WebGL 构建；小游戏及其他平台需要单独适配资源包文件系统。");
    }
    source = "内置资源包：" + Files::Root().string() + "/" + PackageName;
}

void AssetPackageManager::DemandPackage() const {
    if (!isPackageReady) throw InvalidOperation("资源包尚未就绪。");
}

// Call it only once the operation is done, because anything short of success is logged as a
// failure.
bool AssetPackageManager::HasFailed(const AssetHandle& operation, const std::string& what) {
    if (operation.HasSucceeded()) return false;
    Log::Error("[资源][包][失败] " + what + operation.Error());
    return true;
}

// Does nothing once the package is ready. After a failed attempt it can be called again and starts
// over with a new package and all progress at 0.
Routine AssetPackageManager::InitializePackage() {
    if (isPackageReady) co_return;
    const double began = Time::RealNow();
    packageProgress = fontProgress = mapProgress = enemyProgress = uiProgress = iconProgress = sceneProgress = 0;
    for (StartupFont& font : fonts) font.progress = 0;
    Log::Info(std::string("[资源][包][开始] 开始初始化资源包：") + PackageName + "，平台：" + Device::Platform());
    package.emplace(PackageName);
    CheckLoadMode();

    const AssetHandle files = package->Initialise();
    // Each of the three steps is worth a third: the version request at one half gives (1 + 0.5) /
    // 3 = 0.5.
    for (; !files.IsDone(); co_await NextFrame()) packageProgress = files.Progress() / 3;
    packageProgress = 1.f / 3;
    if (HasFailed(files, std::string("文件系统初始化失败，启动已停止：包=") + PackageName + "；来源=" + source + "；原因=")) co_return;

    const AssetHandle version = package->RequestVersion();
    for (; !version.IsDone(); co_await NextFrame()) packageProgress = (1 + version.Progress()) / 3;
    packageProgress = 2.f / 3;
    if (HasFailed(version, "资源版本读取失败，启动已停止：")) co_return;

    // The manifest is asked for by the version that the step before has fetched, so the two can't
    // change places.
    const AssetHandle manifest = package->LoadManifest(package->Version(), 60);
    for (; !manifest.IsDone(); co_await NextFrame()) packageProgress = (2 + manifest.Progress()) / 3;
    packageProgress = 1;
    if (HasFailed(manifest, "资源清单加载失败，启动已停止：版本=" + package->Version() + "；原因=")) co_return;

    InitializeUIAssetIndex();
    // Set only after the panel index exists, since DemandPackage and the start routine let work
    // begin on this flag.
    isPackageReady = true;
    Log::Info(std::string("[资源][包][完成] 清单加载完成，资源包已就绪：") + PackageName + " / " + package->Version() + "；来源=" + source +
        "；总耗时=" + SecondsText(Time::RealNow() - began, 2));
}

// ---- start and change of scenes

Routine AssetPackageManager::InitializeStartupResources() {
    // The clock starts at the first attempt only, so the time of a retry is included in the total.
    if (startedAt < 0) {
        startedAt = Time::RealNow();
        Log::Info("[资源][启动计时][开始] 资源开始准备；应用运行时间=" + SecondsText(startedAt, 3) + "（不含启动前耗时）。");
    }
    const double began = Time::RealNow();
    Log::Info("[资源][启动][开始] 资源包就绪后并行准备 Icon、UI、字体、地图和当前进度怪物。");
    areStartupResourcesReady = false;
    co_await InitializePackage();
    if (!isPackageReady) co_return;

    // Fixed once, so that the foes checked at the end are the same ones that were asked for, even
    // if the world's area index changes meanwhile.
    const std::vector<int> enemies = ProgressEnemyIDs();
    const RoutineHandle fontRoutine = StartRoutine(PrepareStartupFonts());
    BeginPrepareUITemplates();
    const RoutineHandle mapRoutine = StartRoutine(InitializeMainMap());
    const RoutineHandle enemyRoutine = StartRoutine(PrepareEnemies(enemies));
    BeginPrepareIcons();

    // All the work is already running, so the order of these waits doesn't add up their times. The
    // first part that isn't ready ends the routine and leaves the startup flag false.
    co_await fontRoutine;
    if (!fonts[0].fallback || !fonts[1].fallback) co_return;
    while (!icons.isComplete) co_await NextFrame();
    if (!icons.isReady) co_return;
    while (!ui.isComplete) co_await NextFrame();
    if (!ui.isReady) co_return;
    co_await mapRoutine;
    if (!IsMainMapReady()) co_return;
    co_await enemyRoutine;
    if (!AreEnemiesReady(enemies)) co_return;
    areStartupResourcesReady = true;
    Log::Info("[资源][启动][完成] 并行准备的必需资源全部就绪；耗时=" + SecondsText(Time::RealNow() - began, 2));
}

Routine AssetPackageManager::PrepareMainSceneResources() {
    const double began = Time::RealNow();
    Log::Info("[资源][主场景][开始] 准备地图、当前进度怪物和 UI。");
    areMainSceneResourcesReady = false;
    // Unlike at the start, each part is awaited before the next begins, and a missing map stops
    // the rest from being asked for.
    co_await InitializeMainMap();
    if (!IsMainMapReady()) {
        Log::Error("[资源][主场景][失败] 地图资源未就绪，停止切换 Play 并保留加载界面。");
        co_return;
    }
    co_await PrepareEnemies(ProgressEnemyIDs());
    BeginPrepareUITemplates();
    while (!ui.isComplete) co_await NextFrame();
    if (!ui.isReady) {
        Log::Error("[资源][主场景][失败] UI Group 资源未就绪，停止切换 Play 并保留加载界面。");
        co_return;
    }
    areMainSceneResourcesReady = true;
    // Only the first preparation after a timed start is recorded; later scene changes leave the
    // value alone.
    if (startedAt >= 0 && readyAt < 0) {
        readyAt = Time::RealNow();
        Log::Info("[资源][启动计时][资源就绪] 资源开始准备至准备结束=" + SecondsText(readyAt - startedAt, 3));
    }
    Log::Info("[资源][主场景][完成] 地图、当前进度怪物和 UI 已就绪；耗时=" + SecondsText(Time::RealNow() - began, 2));
}

float AssetPackageManager::LoadingProgress() const {
    // The weights add up to 1. With everything but the scene finished, the result is 0.8.
    return Clamp01(0.1f * packageProgress + 0.1f * fontProgress + 0.15f * mapProgress + 0.1f * enemyProgress + 0.3f * uiProgress
        + 0.05f * iconProgress + 0.2f * sceneProgress);
}

void AssetPackageManager::ReportSceneLoadProgress(float progress) {
    // Progress never runs backwards, except that 0 or less resets it for a new load: 0.6 followed
    // by 0.4 stays 0.6.
    sceneProgress = progress <= 0 ? 0 : std::max(sceneProgress, std::min(progress, 1.f));
}

void AssetPackageManager::ReportInitialGameplayReady() {
    // The time marks build on each other: this one needs readyAt, and the entry report needs this
    // one. Calls that come too early or again are ignored.
    if (readyAt < 0 || playableAt >= 0) return;
    playableAt = Time::RealNow();
    Log::Info("[资源][启动计时][玩法就绪] 资源就绪至玩法初始化完成=" + SecondsText(playableAt - readyAt, 3));
}

void AssetPackageManager::ReportInitialGameEntered() {
    if (playableAt < 0 || hasEntered) return;
    hasEntered = true;
    const double now = Time::RealNow();
    Log::Info("[资源][启动计时][正式进入] 资源准备=" + SecondsText(readyAt - startedAt, 3) + "；准备结束至正式进入=" + SecondsText(now - readyAt, 3) +
        "；其中加载界面收尾=" + SecondsText(now - playableAt, 3) + "；资源开始准备至正式进入总耗时=" + SecondsText(now - startedAt, 3) +
        "；应用运行时间=" + SecondsText(now, 3));
}
