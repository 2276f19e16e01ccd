// The foes of AssetPackageManager: two bundles, loaded when the player has come far enough, and shared by everyone who waits.
#include "engine/base/Log.h"
#include "engine/resources/DataAsset.h"
#include "engine/time/Time.h"
#include "game/core/DataContral.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/LogText.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/AI.h"
#include "game/goals/EnemyCollectionModel.h"

// Counts bundles in flight for all callers together, not for each request. The one-by-one loads
// after the second area opens don't count.
static constexpr int EnemyLoadConcurrency = 2;
static constexpr const char* Failed = "[资源][怪物][失败] ";

// The catalog is loaded at the first call and kept. When loading raises, the member stays empty,
// so the next call tries again.
const EnemyTemplateCatalog& AssetPackageManager::EnemyCatalog() {
    if (catalog) return *catalog;
    try {
        catalog = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath);
    } catch (const MissingReference&) {
        throw InvalidOperation("缺少怪物模板目录。");
    }
    return *catalog;
}

// Area index 0 gives the initial group alone; a higher one gives the foes of both groups.
std::vector<int> AssetPackageManager::ProgressEnemyIDs() {
    std::vector<int> ids;
    EnemyCatalog().GetProgressEnemyIDs(DataContral::CurrentWorld().CurrentAreaIndex(), ids);
    return ids;
}

// An empty list counts as ready.
bool AssetPackageManager::AreEnemiesReady(const std::vector<int>& enemyIDs) const {
    return std::ranges::all_of(enemyIDs, [&](int id) { return IsEnemyReady(id); });
}

TemplateRef AssetPackageManager::GetEnemyTemplate(int enemyID) const {
    const auto found = enemyTemplates.find(enemyID);
    if (found == enemyTemplates.end()) throw InvalidOperation(fmt::format("怪物资源尚未准备：EnemyID={0}", enemyID));
    return found->second;
}

// TryGetUniqueAddress comes first and raises for a foe with no entry, several entries or a blank
// address, so the search at the end can't miss. The reference points into the kept catalog.
const EnemyTemplateCatalog::Entry& AssetPackageManager::EntryOf(int enemyID) {
    std::string address;
    int matchCount = 0;
    if (!EnemyCatalog().TryGetUniqueAddress(enemyID, address, matchCount))
        throw InvalidOperation(fmt::format("怪物资源地址必须唯一：EnemyID={0}；匹配数={1}", enemyID, matchCount));
    return *std::ranges::find(EnemyCatalog().Entries(), enemyID, &EnemyTemplateCatalog::Entry::EnemyID);
}

// A handle that is released or done takes no place under the limit, even though it stays in the
// map.
int AssetPackageManager::LoadingEnemyGroups() const {
    return int(std::ranges::count_if(enemyGroupHandles, [](const auto& each) { return each.second.IsValid() && !each.second.IsDone(); }));
}

// From here on IsEnemyReady is true for the foe, so its AI is validated before it is stored. A foe
// that is already there keeps its first template.
void AssetPackageManager::RegisterReadyEnemy(int enemyID, const TemplateRef& ready) {
    std::string error;
    if (!EnemyCollectionModel::TryValidateLoadedTemplate(enemyID, ready->Prototype().Get<AI>(), error))
        throw InvalidOperation(Failed + error);
    enemyTemplates.try_emplace(enemyID, ready);
}

// The foe that a template makes; 0 when it makes none.
static int EnemyIDOf(const LoadedAsset& asset) {
    const TemplateRef made = asset.Get<TemplateRef>();
    const AI* const enemy = made ? made->Prototype().Get<AI>() : nullptr;
    return enemy ? enemy->ID : 0;
}

// Checks a finished bundle against the catalog in both directions. The result is stored only after
// every check has passed, so a bad bundle leaves no half-filled group behind.
void AssetPackageManager::CacheEnemyGroup(Group group, const AssetHandle& handle) {
    std::set<int> listed;
    for (const EnemyTemplateCatalog::Entry& entry : EnemyCatalog().Entries())
        if (entry.Group == group && !listed.insert(entry.EnemyID).second)
            throw InvalidOperation(fmt::format("怪物目录组内ID重复：{0}", entry.EnemyID));
    std::map<int, TemplateRef> found;
    for (const LoadedAsset& asset : handle.Assets()) {
        const int id = EnemyIDOf(asset);
        // Refuses a template whose foe the group doesn't list, and a second template for the same
        // foe.
        if (!listed.contains(id) || !found.emplace(id, asset.Get<TemplateRef>()).second)
            throw InvalidOperation(fmt::format("{0}组={1}；批量结果AI/ID缺失、重复或不属于目录：{2}",
                Failed, EnumName(group), asset.name.empty() ? "空" : asset.name));
    }
    // Each id found is listed and unique by now, so equal sizes mean equal sets. With 5 listed and
    // 4 found, one foe has no template.
    if (found.size() != listed.size())
        throw InvalidOperation(fmt::format("{0}组={1}；返回数量={2}；目录={3}", Failed, EnumName(group), found.size(), listed.size()));
    enemyGroupTemplates[group] = std::move(found);
}

// What one caller waits for.
struct AssetPackageManager::EnemyRequest {
    // The ids are a set, so a foe that was asked for twice is registered once.
    struct Need { Group group; std::set<int> ids; AssetHandle handle; bool hasStarted = false, isDone = false; };
    std::vector<int> ids;                                // as asked for; some may be there twice
    std::vector<Need> needs;                             // bundles, in the order in which they are first needed
    // The first counts ids as asked for, repeats included; the other two count bundles, started by
    // this request or joined from another.
    int reused = 0, requested = 0, shared = 0;
    float done = 0;

    bool IsDone() const { return std::ranges::all_of(needs, &Need::isDone); }
    // Counts repeats: with ids 5, 5, 7 and the set {5} the result is 2. That lets the finished
    // shares add up to the full length of ids.
    int CountIn(const std::set<int>& some) const { return int(std::ranges::count_if(ids, [&](int id) { return some.contains(id); })); }
    // An empty request is complete at once, which also avoids a division by zero.
    float Share(float count) const { return ids.empty() ? 1 : Clamp01(count / float(ids.size())); }
    std::string About() const { return fmt::format("方式=所需Bundle分组批量；请求数量={0}；复用数量={1}", ids.size(), reused); }
};

// Sorts the missing foes by bundle without loading any. EntryOf raises here for a bad catalog
// entry, before this request has started a bundle.
AssetPackageManager::EnemyRequest AssetPackageManager::PlanEnemies(std::vector<int> enemyIDs) {
    EnemyRequest request{.ids = std::move(enemyIDs)};
    for (const int id : request.ids) {
        if (IsEnemyReady(id)) {
            request.reused++;
            continue;
        }
        const Group group = EntryOf(id).Group;
        auto need = std::ranges::find(request.needs, group, &EnemyRequest::Need::group);
        if (need == request.needs.end()) need = request.needs.insert(request.needs.end(), {group, {}, {}});
        need->ids.insert(id);
    }
    return request;
}

// Runs once per pass of the loop in PrepareEnemies, so bundles that find no free place now get
// another chance in the next frame.
void AssetPackageManager::StartEnemyGroups(EnemyRequest& request) {
    for (EnemyRequest::Need& need : request.needs) {
        if (need.hasStarted) continue;
        // A bundle that someone else has asked for is joined, whether it is loading or done. This
        // needs no free place.
        if (const auto known = enemyGroupHandles.find(need.group); known != enemyGroupHandles.end()) {
            need.handle = known->second;
            request.shared++;
        } else {
            if (LoadingEnemyGroups() >= EnemyLoadConcurrency) return;
            // The address of one needed foe is enough to ask for the bundle; CacheEnemyGroup later
            // expects the whole group in it. The handle goes into the map at once, so that the
            // next caller joins it.
            need.handle = enemyGroupHandles[need.group] = package->LoadBundle(EntryOf(*need.ids.begin()).Address, AssetType::Template);
            request.requested++;
        }
        need.hasStarted = true;
    }
}

void AssetPackageManager::FollowEnemyGroups(EnemyRequest& request) {
    // Bundles in flight count in part. With 4 ids asked for, 1 of them ready and 3 in a bundle at
    // one half, progress is (1 + 1.5) / 4 = 0.625.
    float underway = 0;
    for (EnemyRequest::Need& need : request.needs) {
        if (!need.hasStarted || need.isDone) continue;
        // Another waiter may have met the failure first and released the handle that both were
        // following.
        if (!need.handle.IsValid()) throw InvalidOperation(fmt::format("{0}组={1}；等待的句柄已释放，请重新请求。", Failed, EnumName(need.group)));
        if (!need.handle.IsDone()) {
            underway += need.handle.Progress() * float(need.ids.size());
            continue;
        }
        if (!need.handle.HasSucceeded()) {
            // Copied before the release below, because the exception still needs the text.
            const std::string error = need.handle.Error();
            // Whoever asks next starts the bundle anew.
            if (enemyGroupHandles[need.group] == need.handle) {
                enemyGroupHandles.erase(need.group);
                need.handle.Release();
            }
            throw InvalidOperation(fmt::format("{0}组={1}；原因={2}", Failed, EnumName(need.group), error));
        }
        // The first waiter to see the bundle done checks and stores it; later ones use the stored
        // templates.
        if (!enemyGroupTemplates.contains(need.group)) CacheEnemyGroup(need.group, need.handle);
        int fresh = 0;
        for (const int id : need.ids) {
            // Another request or the one-by-one loading may have registered this foe in the
            // meantime.
            if (IsEnemyReady(id)) continue;
            RegisterReadyEnemy(id, enemyGroupTemplates[need.group].at(id));
            fresh++;
        }
        need.isDone = true;
        request.done += float(request.CountIn(need.ids));
        Log::Info(fmt::format("[资源][怪物][分组完成] 组={0}；包内数量={1}；本次所需={2}；新增就绪={3}",
            EnumName(need.group), need.handle.Assets().size(), need.ids.size(), fresh));
    }
    enemyProgress = request.Share(request.done + underway);
}

// The list is taken by value because the routine outlives the call and reads it after its first
// wait.
Routine AssetPackageManager::PrepareEnemies(std::vector<int> enemyIDs) {
    DemandPackage();
    const double began = Time::RealNow();
    EnemyRequest request = PlanEnemies(std::move(enemyIDs));
    const auto remaining = std::ranges::find(request.needs, Group::Enemy_Remaining, &EnemyRequest::Need::group);
    // While the second area's foes are being loaded one by one, this request waits for them
    // instead of loading the same templates again as a bundle.
    if (isPreparingUnlockEnemies && remaining != request.needs.end()) {      // they are on their way already
        const std::vector<int> ids(remaining->ids.begin(), remaining->ids.end());
        while (isPreparingUnlockEnemies && !AreEnemiesReady(ids)) co_await NextFrame();
        // The wait also ends when that loading stops early, so the foes must be checked once more.
        if (!AreEnemiesReady(ids)) throw InvalidOperation(std::string(Failed) + "第二区域解锁分批加载未准备所需怪物。");
        // Has to come before the erase, which invalidates the iterator.
        request.reused += request.CountIn(remaining->ids);
        request.needs.erase(remaining);
    }
    request.done = float(request.reused);
    enemyProgress = request.Share(request.done);
    Log::Info(fmt::format("[资源][怪物][开始] {0}；所需组数={1}；全局并发组上限={2}；来源={3}",
        request.About(), request.needs.size(), EnemyLoadConcurrency, source));
    while (!request.IsDone()) {
        StartEnemyGroups(request);
        // Following right after starting lets a bundle that is already done finish in the same
        // pass, without a lost frame.
        FollowEnemyGroups(request);
        if (!request.IsDone()) co_await NextFrame();
    }
    enemyProgress = 1;
    Log::Info(fmt::format("[资源][怪物][完成] {0}；新增批量请求={1}；共享组句柄={2}；耗时={3}",
        request.About(), request.requested, request.shared, SecondsText(Time::RealNow() - began, 3)));
}

void AssetPackageManager::BeginPrepareAllEnemies() {
    std::vector<int> all;
    for (const EnemyTemplateCatalog::Entry& entry : EnemyCatalog().Entries()) all.push_back(entry.EnemyID);
    BeginPrepareEnemies(all);
}

// Does nothing while the one-by-one loading runs. If the bundle of the remaining foes was already
// asked for, the usual path joins it; otherwise they are loaded singly.
void AssetPackageManager::BeginPrepareEnemiesOnSecondAreaUnlock() {
    if (isPreparingUnlockEnemies) return;
    if (enemyGroupHandles.contains(Group::Enemy_Remaining)) return BeginPrepareAllEnemies();
    StartRoutine(PrepareRemainingEnemiesSequentially());
}

Routine AssetPackageManager::PrepareRemainingEnemiesSequentially() {
    DemandPackage();
    std::vector<EnemyTemplateCatalog::Entry> entries;
    // EntryOf raises for an ambiguous entry here, before the first template is loaded.
    for (const EnemyTemplateCatalog::Entry& entry : EnemyCatalog().Entries())
        if (entry.Group == Group::Enemy_Remaining && !IsEnemyReady(entry.EnemyID)) entries.push_back(EntryOf(entry.EnemyID));
    if (entries.empty()) co_return;
    // The destructor clears the flag on each way out, an exception included. Without that,
    // PrepareEnemies could wait forever for foes that no longer come.
    struct Preparing { bool& flag; ~Preparing() { flag = false; } } preparing{isPreparingUnlockEnemies = true};
    const double began = Time::RealNow();
    Log::Info(fmt::format("[资源][怪物][开始] 方式=第二区域解锁分帧；请求数量={0}", entries.size()));
    for (const EnemyTemplateCatalog::Entry& entry : entries) {
        AssetHandle handle = package->Load(entry.Address, AssetType::Template);
        // Kept for as long as the template is in use; OnDestroy releases it.
        unlockEnemyHandles.push_back(handle);
        while (!handle.IsDone()) co_await NextFrame();
        std::string error;
        if (!handle.HasSucceeded()) error = fmt::format("EnemyID={0}；原因={1}", entry.EnemyID, handle.Error());
        else if (EnemyIDOf(handle.Assets().at(0)) != entry.EnemyID)
            error = fmt::format("解锁加载的模板缺少怪物组件或 ID 不一致：EnemyID={0}", entry.EnemyID);
        // Only the failed load is dropped. Foes registered earlier in this run stay ready, and a
        // later run skips them.
        if (!error.empty()) {
            std::erase(unlockEnemyHandles, handle);
            handle.Release();
            throw InvalidOperation(Failed + error);
        }
        RegisterReadyEnemy(entry.EnemyID, handle.Assets()[0].Get<TemplateRef>());
        // Leaves a frame between two foes even when a load is done at once, which spreads the
        // work.
        co_await NextFrame();
    }
    Log::Info(fmt::format("[资源][怪物][完成] 方式=第二区域解锁分帧；请求数量={0}；耗时={1}", entries.size(), SecondsText(Time::RealNow() - began, 3)));
}
