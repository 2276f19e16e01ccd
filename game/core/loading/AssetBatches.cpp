// The parts of AssetPackageManager that come as one bundle each: the map, the panels and the icons.
#include "engine/base/Log.h"
#include "engine/time/Time.h"
#include "engine/ui/Graphics.h"
#include "game/core/DataContral.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/LogText.h"
#include "game/core/tables/GameConfigurations.h"

// The order is the index that GetMainMapTemplate takes: 0 is the terrain, 1 to 6 are the zones.
static constexpr std::array MainMapAddresses{"maps/main/terrain", "maps/main/zone-01", "maps/main/zone-02", "maps/main/zone-03",
    "maps/main/zone-04", "maps/main/zone-05", "maps/main/zone-06"};
// The closing slash belongs to it: what follows in a path starts with the category.
static constexpr std::string_view IconRoot = "Assets/_Resources/RemoteIcon/";

// "Assets/UI\Main.v2.tree" is "Main.v2"; without an ending there is no name.
static std::string FileName(std::string path) {
    std::ranges::replace(path, '\\', '/');
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, the start of the text. An end
    // at or before begin means that the last dot stands in a folder's name or opens the file's
    // name: "a.b/Main" and "a/.tree" both give "".
    const size_t begin = path.rfind('/') + 1, end = path.rfind('.');
    return end == std::string::npos || end <= begin ? "" : path.substr(begin, end - begin);
}

// Changes A to Z only; other bytes stay, so text in UTF-8 isn't damaged.
static std::string Lower(std::string text) {
    for (char& c : text) if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return text;
}

// What came, by name. `error` says what doesn't fit the manifest.
template <class T>
static std::map<std::string, T> ByName(
    const std::vector<LoadedAsset>& assets, size_t expected, const std::string& wrongKind, std::string& error) {
    std::map<std::string, T> found;
    // A wrong count ends the loop below before its first asset, so the map comes back empty.
    // Callers must look at error before they trust a missing name.
    if (assets.size() != expected) error = fmt::format("批量返回数量与清单不一致：{0}/{1}", assets.size(), expected);
    for (const LoadedAsset& asset : assets) {
        if (!error.empty()) break;
        const T object = asset.Get<T>();
        // The first misfit is the one reported. With the count right and names unique, finding
        // each listed name shows that batch and list agree one to one.
        if (!object || !found.emplace(asset.name, object).second) error = wrongKind + (asset.name.empty() ? "空" : asset.name);
    }
    return found;
}

// ---- the map

Routine AssetPackageManager::InitializeMainMap() {
    if (IsMainMapReady()) co_return;
    if (!isPackageReady) {
        Log::Error("[资源][地图][失败] 资源包尚未就绪，停止进入玩法。");
        co_return;
    }
    const double began = Time::RealNow();
    const size_t listed = MainMapAddresses.size();
    Log::Info(fmt::format("[资源][地图][开始] 方式=整包批量；清单数量={0}；来源={1}", listed, source));
    mapProgress = 0;
    // One address brings the whole bundle, so the seven pieces must lie in the same one;
    // CacheMainMap finds out if they don't.
    mainMapBatch = package->LoadBundle(MainMapAddresses[0], AssetType::Template);
    // The wait stands in the loop's step, so a batch that is done already costs no frame.
    for (; !mainMapBatch.IsDone(); co_await NextFrame()) mapProgress = mainMapBatch.Progress();
    // Counted now, because the failure log needs it after the batch has been released.
    const size_t returned = mainMapBatch.Assets().size();
    const std::string error = mainMapBatch.HasSucceeded() ? CacheMainMap(mainMapBatch.Assets()) : mainMapBatch.Error();
    if (!error.empty()) {
        // Only a failed batch is released; a good one stays in mainMapBatch. mainMapTemplates is
        // untouched by a failure, and mapProgress stays at the last value read.
        mainMapBatch.Release();
        Log::Error(fmt::format("[资源][地图][失败] 批量加载或清单映射失败，停止进入玩法并释放本批句柄；原因={0}；清单数量={1}；返回数量={2}",
            error, listed, returned));
        co_return;
    }
    mapProgress = 1;
    Log::Info(fmt::format("[资源][地图][完成] 方式=整包批量；清单数量={0}；返回数量={1}；耗时={2}（尚未实例化）",
        listed, returned, SecondsText(Time::RealNow() - began, 3)));
}

// Gives "" when all went well, otherwise the reason. The pieces are gathered in a local list and
// moved over at the end, so a half-filled map is never seen.
std::string AssetPackageManager::CacheMainMap(const std::vector<LoadedAsset>& assets) {
    std::string error;
    const auto byName = ByName<TemplateRef>(assets, MainMapAddresses.size(), "批量结果包含非模板、空对象或重复名称：", error);
    std::vector<TemplateRef> pieces;
    for (const char* const address : MainMapAddresses) {
        if (!error.empty()) return error;
        const AssetEntry* const entry = package->Resolve(address);
        // Goes from address to path to bare file name, since the assets of the batch are known by
        // name. An address that doesn't resolve ends up as not found.
        const auto found = entry ? byName.find(FileName(entry->path)) : byName.end();
        // The count catches two addresses that lead to the same template.
        if (found == byName.end() || std::ranges::count(pieces, found->second) > 0)
            return fmt::format("地图地址对应的清单名称无效、重复或批量结果缺失：{0}；原因={1}", address, entry ? "" : "清单中没有该地址");
        pieces.push_back(found->second);
    }
    mainMapTemplates = std::move(pieces);
    return {};
}

// Throws before the map is ready and for an index out of range, so a caller needn't check for
// null.
TemplateRef AssetPackageManager::GetMainMapTemplate(int index) const {
    if (!IsMainMapReady()) throw InvalidOperation("主地图尚未准备完成。");
    if (index < 0 || size_t(index) >= mainMapTemplates.size()) throw ArgumentOutOfRange("index");
    return mainMapTemplates[size_t(index)];
}

// ---- panels

void AssetPackageManager::InitializeUIAssetIndex() {
    uiAssetInfos.clear();
    for (const AssetEntry& entry : package->WithTag("ui")) {
        const std::string name = FileName(entry.path);
        // True for an empty name as well as for one of nothing but spaces.
        if (name.find_first_not_of(' ') == std::string::npos) throw InvalidOperation("远程 UI 列表中的模板路径无效：" + entry.path);
        // Keyed in lower case, so "Main" and "main" count as the same panel and are refused.
        if (!uiAssetInfos.emplace(Lower(name), entry).second) throw InvalidOperation("远程 UI 模板文件名重复，无法按面板类型索引：" + name);
    }
}

bool AssetPackageManager::IsRemoteUITemplate(const std::string& panelType) const { return uiAssetInfos.contains(Lower(panelType)); }

// The keys here keep the case of the file name, so panelType must match exactly;
// IsRemoteUITemplate ignores case. None until the batch has been cached.
TemplateRef AssetPackageManager::TryGetUITemplate(const std::string& panelType) const {
    const auto found = uiTemplates.find(panelType);
    return found == uiTemplates.end() ? nullptr : found->second;
}

void AssetPackageManager::BeginPrepareUITemplates() {
    if (ui.hasStarted) return;
    DemandPackage();
    // Set after DemandPackage, so that a throw there leaves the way open for another try, and
    // before the routine starts, so that a second call can't load the bundle twice.
    ui.hasStarted = true;
    StartRoutine(PrepareUITemplates());
}

Routine AssetPackageManager::PrepareUITemplates() {
    const double began = Time::RealNow();
    // Copied, because the routine runs over several frames and needs the same list at its end as
    // at its start.
    std::vector<AssetEntry> entries;
    for (const auto& [name, entry] : uiAssetInfos) entries.push_back(entry);
    uiProgress = 0;
    Log::Info(fmt::format("[资源][UI][开始] 方式=整包批量；清单数量={0}；来源={1}", entries.size(), source));
    if (entries.empty()) {
        // Complete without ready means failed: who waits should wait for isComplete and then ask
        // isReady. Leaving here also keeps entries[0] below from reading an empty list.
        ui.isComplete = true;
        Log::Error("[资源][UI][失败] 清单中没有 UI 模板，停止进入主场景；标签=ui");
        co_return;
    }
    uiBatch = package->LoadBundle(entries[0].path, AssetType::Template);
    for (; !uiBatch.IsDone(); co_await NextFrame()) uiProgress = uiBatch.Progress();
    const size_t returned = uiBatch.Assets().size();
    const std::string error = uiBatch.HasSucceeded() ? CacheUITemplates(entries, uiBatch.Assets()) : uiBatch.Error();
    // Set before isComplete, so that the result stands when the end is announced.
    ui.isReady = error.empty();
    ui.isComplete = true;
    uiProgress = 1;
    const std::string took = SecondsText(Time::RealNow() - began, 3);
    if (ui.isReady) {
        Log::Info(fmt::format("[资源][UI][完成] 方式=整包批量；清单数量={0}；返回数量={1}；缓存数量={2}；耗时={3}（尚未实例化）",
            entries.size(), returned, uiTemplates.size(), took));
    } else {
        // uiTemplates was not filled from this batch, for CacheUITemplates moves its result over
        // only on success.
        uiBatch.Release();
        Log::Error(fmt::format("[资源][UI][失败] 批量加载或清单映射失败，停止进入主场景；原因={0}；清单数量={1}；返回数量={2}；耗时={3}",
            error, entries.size(), returned, took));
    }
}

std::string AssetPackageManager::CacheUITemplates(const std::vector<AssetEntry>& entries, const std::vector<LoadedAsset>& assets) {
    std::string error;
    const auto byName = ByName<TemplateRef>(assets, entries.size(), "批量结果包含非模板、空对象或重复名称：", error);
    std::map<std::string, TemplateRef> staged;
    for (const AssetEntry& entry : entries) {
        if (!error.empty()) return error;
        const std::string name = FileName(entry.path);
        const auto found = byName.find(name);
        if (found == byName.end()) return "批量结果缺少清单面板或名称不匹配：" + entry.path;
        // The prototype must have a component named like its file: "Main.tree" needs one called
        // Main. The pointer itself is good, since ByName turns down empty objects.
        if (!found->second->Prototype().FindComponentNamed(name)) return "模板根节点的面板类型与文件名不匹配：" + name;
        staged.emplace(name, found->second);
    }
    // Replaces the old templates in one step; the returns above leave them as they were.
    uiTemplates = std::move(staged);
    return {};
}

// ---- icons

void AssetPackageManager::BeginPrepareIcons() {
    if (icons.hasStarted) return;
    DemandPackage();
    // The same order as for the panels: demand the package, mark the start, then run.
    icons.hasStarted = true;
    StartRoutine(PrepareIcons());
}

Routine AssetPackageManager::PrepareIcons() {
    const double began = Time::RealNow();
    const std::vector<AssetEntry> entries = package->WithTag("icon");
    Log::Info(fmt::format("[资源][Icon][开始] 方式=整包批量；数量={0}；标签=icon；来源={1}", entries.size(), source));
    // As with the panels, the first entry picks the bundle, so an empty list has to end here,
    // complete but not ready.
    if (entries.empty()) {
        icons.isComplete = true;
        Log::Error("[资源][Icon][失败] 清单中没有图标，停止进入场景。");
        co_return;
    }
    iconBatch = package->LoadBundle(entries[0].path, AssetType::Sprite);
    for (; !iconBatch.IsDone(); co_await NextFrame()) iconProgress = iconBatch.Progress();
    const std::string error = iconBatch.HasSucceeded() ? CacheIcons(entries, iconBatch.Assets()) : iconBatch.Error();
    // The failure path leaves iconsByKey alone, and GetIcon then finds only what was there before.
    icons.isReady = error.empty();
    icons.isComplete = true;
    iconProgress = 1;
    if (!icons.isReady) {
        Log::Error("[资源][Icon][失败] 批量加载或清单映射失败，停止进入场景；原因=" + error);
        co_return;
    }
    Log::Info(fmt::format("[资源][Icon][完成] 方式=整包批量；清单数量={0}；返回数量={1}；缓存数量={2}；耗时={3}",
        entries.size(), iconBatch.Assets().size(), iconsByKey.size(), SecondsText(Time::RealNow() - began, 3)));
    // Must come after CacheIcons has filled iconsByKey, or the check would log icons that are
    // merely not there yet.
    ValidateIconConfigurations();
}

std::string AssetPackageManager::CacheIcons(const std::vector<AssetEntry>& entries, const std::vector<LoadedAsset>& assets) {
    std::string error;
    // Matched by bare file name, so names must be unique across folders: "Enemy/Bat" and
    // "Weapon/Bat" would clash here although their keys differ.
    const auto byName = ByName<SpriteRef>(assets, entries.size(), "批量结果包含非Sprite、空对象或重复名称：", error);
    std::map<std::string, SpriteRef> staged;
    for (const AssetEntry& entry : entries) {
        if (!error.empty()) return error;
        const auto found = byName.find(FileName(entry.path));
        // The check for IconRoot has to come before the key is cut, which simply skips that many
        // characters.
        if (!entry.path.starts_with(IconRoot) || found == byName.end()) return "图标路径、唯一名称或批量结果不匹配：" + entry.path;
        // "Assets/_Resources/RemoteIcon/Enemy/Wolf.png" has a root of 29 characters and its last
        // dot at 39, so 10 are taken: "Enemy/Wolf". That is the form GetIcon puts together from
        // category and name.
        const std::string key = entry.path.substr(IconRoot.size(), entry.path.rfind('.') - IconRoot.size());
        if (!staged.emplace(key, found->second).second) return "图标分类键重复：" + key;
    }
    iconsByKey = std::move(staged);
    return {};
}

// Logs and returns null for an unknown icon, so callers must be ready for none. Upper and lower
// case count.
SpriteRef AssetPackageManager::GetIcon(const std::string& category, const std::string& iconName) const {
    const auto found = iconsByKey.find(category + "/" + iconName);
    if (found != iconsByKey.end()) return found->second;
    Log::Error(fmt::format("[资源][Icon][校验失败] 图标未就绪或不存在：{0}/{1}；仅记录诊断，不阻断玩法。", category, iconName));
    return nullptr;
}

void AssetPackageManager::ValidateIconConfigurations() const {
    // The sprites are dropped; GetIcon is called for the error that it logs. A missing icon
    // therefore shows up once for each row that names it, and icons.isReady stays true.
    const GameConfigurations& tables = DataContral::ExcleData();
    for (const AIData& row : tables.m_AIData) GetIcon("Enemy", row.AssetName);
    for (const WeaponItemData& row : tables.m_WeaponItemData) GetIcon("Weapon", row.Image);
    for (const UpgradeItemData& row : tables.m_UpgradeItemData) GetIcon("Upgrade", row.ImageName);
}
