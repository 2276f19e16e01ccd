// The foes of AssetPackageManager: two bundles, loaded when the player has come far enough, and shared by everyone who waits.
#include "engine/base/Log.h"
#include "engine/resources/DataAsset.h"
#include "engine/time/Time.h"
#include "game/core/AssetPackageManager.h"
#include "game/core/DataContral.h"
#include "game/core/LogText.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/AI.h"
#include "game/guidance/EnemyCollectionModel.h"

// Bundles that may be loading at once, counted over all callers. The single loads of
// PrepareRemainingEnemiesSequentially stay outside this limit, as they never enter
// enemyGroupHandles.
static constexpr int EnemyLoadConcurrency = 2;
static constexpr const char* Failed = "[资源][怪物][失败] ";

const EnemyTemplateCatalog& AssetPackageManager::EnemyCatalog() {
    if (catalog) return *catalog;
    try {
        // If loading throws, catalog stays empty and the next call tries again.
        catalog = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath);
    } catch (const MissingReference&) {
        throw InvalidOperation("缺少怪物模板目录。");
    }
    return *catalog;
}

std::vector<int> AssetPackageManager::ProgressEnemyIDs() {
    std::vector<int> ids;
    EnemyCatalog().GetProgressEnemyIDs(DataContral::CurrentWorld().CurrentAreaIndex(), ids);
    return ids;
}

bool AssetPackageManager::AreEnemiesReady(const std::vector<int>& enemyIDs) const {
    return std::ranges::all_of(enemyIDs, [&](int id) { return IsEnemyReady(id); });
}

// Loads nothing by itself: the foe must have been registered before, or this throws.
TemplateRef AssetPackageManager::GetEnemyTemplate(int enemyID) const {
    const auto found = enemyTemplates.find(enemyID);
    if (found == enemyTemplates.end()) throw InvalidOperation("怪物资源尚未准备：EnemyID=" + std::to_string(enemyID));
    return found->second;
}

const EnemyTemplateCatalog::Entry& AssetPackageManager::EntryOf(int enemyID) {
    std::string address;
    int matchCount = 0;
    if (!EnemyCatalog().TryGetUniqueAddress(enemyID, address, matchCount))
        throw InvalidOperation("怪物资源地址必须唯一：EnemyID=" + std::to_string(enemyID) + "；匹配数=" + std::to_string(matchCount));
    // The check above has found exactly one entry for the ID, which is why the result of find can
    // be dereferenced directly. The reference points into the catalogue.
    return *std::ranges::find(EnemyCatalog().Entries(), enemyID, &EnemyTemplateCatalog::Entry::EnemyID);
}

int AssetPackageManager::LoadingEnemyGroups() const {
    return int(std::ranges::count_if(enemyGroupHandles, [](const auto& each) { return each.second.IsValid() && !each.second.IsDone(); }));
}

void AssetPackageManager::RegisterReadyEnemy(int enemyID, const TemplateRef& ready) {
    std::string error;
    if (!EnemyCollectionModel::TryValidateLoadedTemplate(enemyID, ready->Prototype().Get<AI>(), error)) throw InvalidOperation(Failed + error);
    // Registered only after validation, and a template that is already there stays, so later loads
    // do not replace what others use.
    enemyTemplates.try_emplace(enemyID, ready);
}

// The foe that a template makes; 0 when it makes none.
static int EnemyIDOf(const LoadedAsset& asset) {
    const TemplateRef made = asset.Get<TemplateRef>();
    const AI* const enemy = made ? made->Prototype().Get<AI>() : nullptr;
    return enemy ? enemy->ID : 0;
}

// Demands that bundle and catalogue match one to one. The result is stored only after every check,
// so a failure leaves no half-filled group behind for FollowEnemyGroups to find.
void AssetPackageManager::CacheEnemyGroup(Group group, const AssetHandle& handle) {
    const std::string inGroup = std::string(Failed) + "组=" + std::string(EnumName(group));
    std::set<int> listed;
    for (const EnemyTemplateCatalog::Entry& entry : EnemyCatalog().Entries())
        if (entry.Group == group && !listed.insert(entry.EnemyID).second) throw InvalidOperation("怪物目录组内ID重复：" + std::to_string(entry.EnemyID));
    std::map<int, TemplateRef> found;
    for (const LoadedAsset& asset : handle.Assets()) {
        const int id = EnemyIDOf(asset);
        // An asset without a template or AI gives ID 0 and fails here, provided the catalogue does
        // not list 0 for this group.
        if (!listed.contains(id) || !found.emplace(id, asset.Get<TemplateRef>()).second)
            throw InvalidOperation(inGroup + "；批量结果AI/ID缺失、重复或不属于目录：" + (asset.name.empty() ? "空" : asset.name));
    }
    // Everything found is listed and distinct by now, so equal counts mean that none is missing.
    if (found.size() != listed.size())
        throw InvalidOperation(inGroup + "；返回数量=" + std::to_string(found.size()) + "；目录=" + std::to_string(listed.size()));
    enemyGroupTemplates[group] = std::move(found);
}

// What one caller waits for.
struct AssetPackageManager::EnemyRequest {
    struct Need { Group group; std::set<int> ids; AssetHandle handle; bool hasStarted = false, isDone = false; };
    std::vector<int> ids;                                // as asked for; some may be there twice
    std::vector<Need> needs;                             // bundles, in the order in which they are first needed
    int reused = 0, requested = 0, shared = 0;
    float done = 0;

    bool IsDone() const { return std::ranges::all_of(needs, &Need::isDone); }
    // Counts repeats too: of the requested 7, 7 and 9, a set holding just 7 covers two. Finished
    // shares can thus add up to the full length of ids.
    int CountIn(const std::set<int>& some) const { return int(std::ranges::count_if(ids, [&](int id) { return some.contains(id); })); }
    float Share(float count) const { return ids.empty() ? 1 : Clamp01(count / float(ids.size())); }
    std::string About() const { return "方式=所需Bundle分组批量；请求数量=" + std::to_string(ids.size()) + "；复用数量=" + std::to_string(reused); }
};

// Starts no loading: ready foes are counted, the others are gathered by bundle. An ID without a
// unique entry throws in EntryOf, before this request has begun anything.
AssetPackageManager::EnemyRequest AssetPackageManager::PlanEnemies(std::vector<int> enemyIDs) {
    EnemyRequest request{.ids = std::move(enemyIDs)};
    for (const int id : request.ids) {
        if (IsEnemyReady(id)) { request.reused++; continue; }
        const Group group = EntryOf(id).Group;
        auto need = std::ranges::find(request.needs, group, &EnemyRequest::Need::group);
        // The insertion may move the vector's contents, so the iterator it returns replaces the
        // old one.
        if (need == request.needs.end()) need = request.needs.insert(request.needs.end(), {group, {}, {}});
        need->ids.insert(id);
    }
    return request;
}

void AssetPackageManager::StartEnemyGroups(EnemyRequest& request) {
    for (EnemyRequest::Need& need : request.needs) {
        if (need.hasStarted) continue;
        // A bundle that someone else has requested is joined through its handle, and takes no
        // further place under the limit.
        if (const auto known = enemyGroupHandles.find(need.group); known != enemyGroupHandles.end()) {
            need.handle = known->second;
            request.shared++;
        } else {
            // The rest must wait for a free place. PrepareEnemies calls again each frame, and
            // hasStarted skips those already under way.
            if (LoadingEnemyGroups() >= EnemyLoadConcurrency) return;
            // One address stands for the whole bundle: CacheEnemyGroup expects every listed foe of
            // the group from this one handle.
            need.handle = enemyGroupHandles[need.group] = package->LoadBundle(EntryOf(*need.ids.begin()).Address, AssetType::Template);
            request.requested++;
        }
        need.hasStarted = true;
    }
}

// One pass over the started bundles: adds up progress, registers the foes of those that have
// finished and throws for a failed one. The caller repeats it until every need is done.
void AssetPackageManager::FollowEnemyGroups(EnemyRequest& request) {
    float underway = 0;
    for (EnemyRequest::Need& need : request.needs) {
        if (!need.hasStarted || need.isDone) continue;
        const std::string inGroup = "组=" + std::string(EnumName(need.group));
        // Another waiter may have met the failure first and released the handle that both of them
        // hold.
        if (!need.handle.IsValid()) throw InvalidOperation(Failed + inGroup + "；等待的句柄已释放，请重新请求。");
        if (!need.handle.IsDone()) {
            underway += need.handle.Progress() * float(need.ids.size());
            continue;
        }
        if (!need.handle.HasSucceeded()) {
            // The text is fetched before the handle is released below.
            const std::string error = need.handle.Error();
            // Whoever asks next starts the bundle anew.
            if (enemyGroupHandles[need.group] == need.handle) enemyGroupHandles.erase(need.group), need.handle.Release();
            throw InvalidOperation(Failed + inGroup + "；原因=" + error);
        }
        // The first waiter to see the bundle finished checks and stores it; the others use the
        // stored result.
        if (!enemyGroupTemplates.contains(need.group)) CacheEnemyGroup(need.group, need.handle);
        int fresh = 0;
        for (const int id : need.ids) if (!IsEnemyReady(id)) RegisterReadyEnemy(id, enemyGroupTemplates[need.group].at(id)), fresh++;
        need.isDone = true;
        request.done += float(request.CountIn(need.ids));
        Log::Info("[资源][怪物][分组完成] " + inGroup + "；包内数量=" + std::to_string(need.handle.Assets().size()) +
                  "；本次所需=" + std::to_string(need.ids.size()) + "；新增就绪=" + std::to_string(fresh));
    }
    // With 4 foes asked for, 2 of them ready and the other 2 in a half-loaded bundle, this is (2 +
    // 1) / 4 = 0.75.
    enemyProgress = request.Share(request.done + underway);
}

Routine AssetPackageManager::PrepareEnemies(std::vector<int> enemyIDs) {
    DemandPackage();
    const double began = Time::RealNow();
    EnemyRequest request = PlanEnemies(std::move(enemyIDs));
    const auto remaining = std::ranges::find(request.needs, Group::Enemy_Remaining, &EnemyRequest::Need::group);
    if (isPreparingUnlockEnemies && remaining != request.needs.end()) {      // they are on their way already
        const std::vector<int> ids(remaining->ids.begin(), remaining->ids.end());
        while (isPreparingUnlockEnemies && !AreEnemiesReady(ids)) co_await NextFrame();
        // The wait also ends when the other routine fails and its flag falls, so readiness has to
        // be checked again.
        if (!AreEnemiesReady(ids)) throw InvalidOperation(std::string(Failed) + "第二区域解锁分批加载未准备所需怪物。");
        // Counted before the erase, since remaining points into the vector that is being changed.
        request.reused += request.CountIn(remaining->ids);
        request.needs.erase(remaining);
    }
    request.done = float(request.reused);
    enemyProgress = request.Share(request.done);
    Log::Info("[资源][怪物][开始] " + request.About() + "；所需组数=" + std::to_string(request.needs.size()) +
              "；全局并发组上限=" + std::to_string(EnemyLoadConcurrency) + "；来源=" + source);
    while (!request.IsDone()) {
        // Starting comes before following, so a bundle that is already loaded is registered in the
        // same pass, and a request with everything at hand ends without waiting a frame.
        StartEnemyGroups(request);
        FollowEnemyGroups(request);
        if (!request.IsDone()) co_await NextFrame();
    }
    enemyProgress = 1;
    Log::Info("[资源][怪物][完成] " + request.About() + "；新增批量请求=" + std::to_string(request.requested) +
              "；共享组句柄=" + std::to_string(request.shared) + "；耗时=" + SecondsText(Time::RealNow() - began, 3));
}

void AssetPackageManager::BeginPrepareAllEnemies() {
    std::vector<int> all;
    for (const EnemyTemplateCatalog::Entry& entry : EnemyCatalog().Entries()) all.push_back(entry.EnemyID);
    BeginPrepareEnemies(all);
}

void AssetPackageManager::BeginPrepareEnemiesOnSecondAreaUnlock() {
    if (isPreparingUnlockEnemies) return;
    // The whole bundle has been requested already, so loading its foes one by one would fetch them
    // a second time.
    if (enemyGroupHandles.contains(Group::Enemy_Remaining)) return BeginPrepareAllEnemies();
    StartRoutine(PrepareRemainingEnemiesSequentially());
}

// Loads the missing foes of the last group singly, one after another, to spread the work over
// frames. Meanwhile PrepareEnemies waits for this routine instead of requesting the bundle.
Routine AssetPackageManager::PrepareRemainingEnemiesSequentially() {
    DemandPackage();
    std::vector<EnemyTemplateCatalog::Entry> entries;
    for (const EnemyTemplateCatalog::Entry& entry : EnemyCatalog().Entries())
        if (entry.Group == Group::Enemy_Remaining && !IsEnemyReady(entry.EnemyID)) entries.push_back(EntryOf(entry.EnemyID));
    if (entries.empty()) co_return;
    // The assignment yields the flag itself, to which Preparing binds; its destructor lowers the
    // flag at the end and also when a load throws, so that waiters are not held for ever.
    struct Preparing { bool& flag; ~Preparing() { flag = false; } } preparing{isPreparingUnlockEnemies = true};
    const double began = Time::RealNow();
    const std::string about = "方式=第二区域解锁分帧；请求数量=" + std::to_string(entries.size());
    Log::Info("[资源][怪物][开始] " + about);
    for (const EnemyTemplateCatalog::Entry& entry : entries) {
        AssetHandle handle = package->Load(entry.Address, AssetType::Template);
        // On success the handle stays in this list; after an error it is taken out and released.
        unlockEnemyHandles.push_back(handle);
        while (!handle.IsDone()) co_await NextFrame();
        const std::string id = "EnemyID=" + std::to_string(entry.EnemyID);
        // Failure is tested first, so Assets is read only after a load that succeeded.
        const std::string error = !handle.HasSucceeded() ? id + "；原因=" + handle.Error()
                                : EnemyIDOf(handle.Assets().at(0)) != entry.EnemyID ? "解锁加载的模板缺少怪物组件或 ID 不一致：" + id : "";
        if (!error.empty()) {
            std::erase(unlockEnemyHandles, handle);
            handle.Release();
            throw InvalidOperation(Failed + error);
        }
        RegisterReadyEnemy(entry.EnemyID, handle.Assets()[0].Get<TemplateRef>());
        // At most one foe is registered per frame, even if the next load is finished at once.
        co_await NextFrame();
    }
    Log::Info("[资源][怪物][完成] " + about + "；耗时=" + SecondsText(Time::RealNow() - began, 3));
}
