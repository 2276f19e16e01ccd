/*
 * Holds the one running game: tables, configuration, the two save records and the models built on
 * them, all in a single Hub. LoadData reads the tables, opens the store and builds the models;
 * after that the accessors hand them out, and throw when there are none. SaveData takes the way
 * back, from the records through the store to the disk. Once a restored save has been written,
 * isSaveBlocked stops further saving and loading, because the models in memory still belong to the
 * old game.
 */
#include "game/core/DataContral.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/resources/DataAsset.h"
#include "engine/resources/Files.h"
#include "engine/storage/SaveStore.h"
#include "engine/time/Time.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/GameInfo.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/save/SaveJson.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/core/tables/TableFile.h"
#include "game/growth/PASystem.h"
#include "game/online/CloudSaveSnapshot.h"
#include "game/tower/TowerModel.h"

constexpr double SecondsBetweenWarnings = 60;

namespace {
struct Hub {
    std::optional<SaveStore> store;
    std::optional<GameConfigurations> tables;
    std::shared_ptr<const ResourcesConfig> config;
    // Shared with the models: what a model changes in its record is what SaveData writes.
    std::shared_ptr<GameInfo> gameData;
    std::shared_ptr<PlayerInfo> playerData;
    std::unique_ptr<GameModel> game;
    std::unique_ptr<PlayerModel> player;
    Listeners<> dataLoaded{"DataLoaded"}, dataReset{"DataReset"}, saveFailed{"SaveFailed"};
    int saveBatchDepth = 0;
    bool isDataLoaded = false, isSaveBlocked = false;
    bool isLoading = false, wantsSave = false;           // a save asked for while loading waits until all of it has loaded
    double nextWarning = 0;                              // real seconds: not before then
};

// Never destroyed: components that end with the program still save.
Hub& The() {
    static Hub& hub = *new Hub;
    return hub;
}

SaveStore& OpenStore() { return The().store.emplace(Device::DataFolder() / "save.json"); }

template <class T>
T& Loaded(const std::unique_ptr<T>& model) {
    if (!model) throw InvalidOperation("本地存档尚未加载。");
    return *model;
}

template <class T>
std::shared_ptr<T> LoadRecord(const SaveStore& store, const char* name) {
    auto record = std::make_shared<T>();
    if (store.Has(name)) {
        Fill(*record, store.Get(name));
        return record;
    }
    // A record that the save lacks begins with its defaults and is written once loading is over.
    record->InitDefault();
    The().wantsSave = true;
    return record;
}

// Models end their subscriptions as they go.
void DropModels() {
    Hub& hub = The();
    hub.isDataLoaded = false;
    // The plain pointers go first, so that HasWorld is already false for whatever runs while the
    // models are destroyed. The player goes before the game, the reverse of how they were built.
    DataContral::Player = nullptr;
    DataContral::Game = nullptr;
    hub.player.reset();
    hub.game.reset();
    hub.playerData.reset();
    hub.gameData.reset();
}

// The order matters: DataContral::Game is set before PlayerModel is constructed, and
// DataContral::Player before PASystem and the later steps of the player run. The store has to be
// open.
void BuildModels() {
    Hub& hub = The();
    hub.gameData = LoadRecord<GameInfo>(*hub.store, "GameInfo");
    hub.game = std::make_unique<GameModel>(hub.gameData);
    DataContral::Game = hub.game.get();
    hub.playerData = LoadRecord<PlayerInfo>(*hub.store, "PlayerInfo");
    hub.player = std::make_unique<PlayerModel>(hub.playerData);
    DataContral::Player = hub.player.get();
    PASystem::Inst().Init();
    hub.player->InitTask();
    hub.player->LaterInit();
    // Floors that were clamped while loading differ from the save, so they ask for a new one.
    hub.wantsSave |= hub.player->World().Tower->DidClampSavedFloors();
}

// The newest save that the models take: an update may have removed what it names. No file is touched before one has loaded.
void BuildModelsFromSave() {
    SaveStore& store = *The().store;
    std::exception_ptr reason;
    do {
        try {
            BuildModels();
            // Accepted only when all models stand; a save that fails halfway never gets here.
            return store.Accept();
        } catch (const ContentError&) {                  // no save is to blame: the newest one waits for the repair
            throw;
        } catch (const std::exception& error) {
            Log::Error(std::string("[存档][恢复] 存档无法加载：") + error.what());
            // The first error belongs to the newest save. It is the one thrown when no older save
            // loads either.
            if (!reason) reason = std::current_exception();
            // Clears what was half built before the next older save is tried.
            DropModels();
        }
    } while (store.GoBack());
    std::rethrow_exception(reason);
}

void WriteRecords() {
    Hub& hub = The();
    // Failures are told at most once in 60 real seconds: after one at 100 another at 130 stays
    // silent, and one at 160 is told again.
    if (hub.store->Write() || Time::RealNow() < hub.nextWarning) return;
    // Set before the listeners are called, so that one that saves and fails again doesn't call
    // them a second time.
    hub.nextWarning = Time::RealNow() + SecondsBetweenWarnings;
    hub.saveFailed();
}
}

// ---- what is loaded

bool DataContral::HasTables() { return The().tables.has_value(); }

const GameConfigurations& DataContral::ExcleData() {
    if (!HasTables()) throw InvalidOperation("配置表尚未加载。");
    return *The().tables;
}

// Loads itself on first use, so unlike the tables it can be had before LoadData.
const ResourcesConfig& DataContral::Config() {
    Hub& hub = The();
    if (!hub.config) hub.config = LoadDataAsset<ResourcesConfig>("Config/ResourcesConfig");
    return *hub.config;
}

GameInfo& DataContral::GameData() {
    Loaded(The().game);
    return *The().gameData;
}

// The model is checked, not the record. While PlayerModel is still being constructed this throws,
// though its record is already filled.
PlayerInfo& DataContral::PlayerData() {
    Loaded(The().player);
    return *The().playerData;
}

// True from the middle of BuildModels on, so earlier than IsDataLoaded.
bool DataContral::HasWorld() { return Player; }
WorldModel& DataContral::CurrentWorld() { return Loaded(The().player).World(); }
// The inner check is for the player, the outer one for the part asked for; either throws instead
// of following a null pointer.
TaskModel& DataContral::Task() { return Loaded(Loaded(The().player).Task); }
EvolveModel& DataContral::EvolveSystem() { return Loaded(CurrentWorld().EvolveSystem); }
ShopModel& DataContral::Shop() { return Loaded(CurrentWorld().Shop); }
FriendModel& DataContral::Friend() { return Loaded(CurrentWorld().Friend); }
WeaponModel& DataContral::Weapon() { return Loaded(CurrentWorld().Weapon); }
SkinModel& DataContral::Skin() { return Loaded(CurrentWorld().Skin); }
StudyModel& DataContral::Study() { return Loaded(CurrentWorld().Study); }
TowerModel& DataContral::Tower() { return Loaded(CurrentWorld().Tower); }
SceneBoxModel& DataContral::SceneBox() { return Loaded(CurrentWorld().SceneBox); }
EnemyCollectionModel& DataContral::EnemyCollection() { return Loaded(CurrentWorld().EnemyCollection); }
ExpItemModel& DataContral::EXP() { return Loaded(CurrentWorld().Exp); }
BattlePassModel& DataContral::BattlePass() { return Loaded(CurrentWorld().BattlePass); }

// ---- loading

bool DataContral::IsDataLoaded() { return The().isDataLoaded; }
bool DataContral::IsSaveBlocked() { return The().isSaveBlocked; }
Listeners<>& DataContral::DataLoaded() { return The().dataLoaded; }
Listeners<>& DataContral::DataReset() { return The().dataReset; }
Listeners<>& DataContral::SaveFailed() { return The().saveFailed; }

// Either ends with a whole game loaded or throws with no models left. The old models are dropped
// before anything is read, so references to them must not be kept across this call.
void DataContral::LoadData(const std::function<void()>& initFinishCB, bool beginsAnew) {
    Hub& hub = The();
    if (hub.isSaveBlocked) throw InvalidOperation("恢复存档后必须重启游戏。");
    DropModels();
    hub.isLoading = true;
    hub.wantsSave = false;
    try {
        hub.config = LoadDataAsset<ResourcesConfig>("Config/ResourcesConfig");
        const std::optional<std::string> bytes = Files::Read("ExcleData/GameConfigurations");
        if (!bytes) throw MissingReference("缺少配置表文件 ExcleData/GameConfigurations。");
        GameConfigurations tables = TableFile::Read(*bytes);
        // Checked before they replace the tables in use, so a bad file leaves the former ones in
        // place.
        tables.ValidateInitialRewards();
        hub.tables = std::move(tables);
        OpenStore();
        // Whoever begins anew isn't held up by a lost save; otherwise a lost save ends the loading
        // here.
        if (beginsAnew) hub.store->BeginAnew();
        else if (hub.store->IsLost()) throw FormatError("存档已损坏。");
        BuildModelsFromSave();
    } catch (...) {
        DropModels();
        // Left at true, it would make every later SaveData merely note its wish.
        hub.isLoading = false;
        throw;
    }
    hub.isLoading = false;
    hub.isDataLoaded = true;
    // Has to come after isLoading is cleared, or the save would only be put off again. Listeners
    // and the callback follow, when the game counts as loaded.
    if (hub.wantsSave) SaveData();
    hub.dataLoaded();
    if (initFinishCB) initFinishCB();
}

// The models stay in memory, but without a store SaveData returns at once until one is opened
// again.
void DataContral::ResetSaveSession() {
    Hub& hub = The();
    hub.store.reset();
    hub.isSaveBlocked = hub.isDataLoaded = false;
    hub.saveBatchDepth = 0;
    hub.nextWarning = 0;
    for (Listeners<>* notice : {&hub.dataLoaded, &hub.dataReset, &hub.saveFailed}) notice->Clear();
}

// ---- saving

void DataContral::SaveData() {
    Hub& hub = The();
    if (hub.isLoading) hub.wantsSave = true;
    // Inside a batch the call is simply dropped, since CommitSaveBatch saves at its end.
    if (hub.isLoading || hub.saveBatchDepth > 0 || hub.isSaveBlocked || !hub.store || !hub.playerData || !hub.gameData) return;
    hub.store->Put("PlayerInfo", SaveJson(*hub.playerData));
    hub.store->Put("GameInfo", SaveJson(*hub.gameData));
    WriteRecords();
}

void DataContral::SaveForGood() {
    SaveData();
    // A loaded game implies an open store: LoadData opens it before setting the flag, and
    // ResetSaveSession clears both.
    if (The().isDataLoaded) The().store->Settle();
}

// Doesn't wait for a batch: the game's record is written even in the middle of one, while the
// player's record stays as it was last put.
void DataContral::SaveGameInfo() {
    Hub& hub = The();
    if (hub.isLoading || hub.isSaveBlocked || !hub.store || !hub.gameData) return;
    hub.store->Put("GameInfo", SaveJson(*hub.gameData));
    WriteRecords();
}

bool DataContral::CommitSaveBatch(const std::function<bool()>& commit) {
    bool isDone;
    {
        // A counter rather than a flag, so batches can be nested and only the outermost one
        // writes. The destructor lowers it even when commit throws, and the block must close
        // before SaveData, which does nothing at a depth above 0.
        struct Batch { Batch() { The().saveBatchDepth++; } ~Batch() { The().saveBatchDepth--; } } batch;
        isDone = commit();
    }
    // After a refusal nothing is written here, but changes that commit left in the records go
    // along with the next save.
    if (isDone) SaveData();
    return isDone;
}

// Another game takes the place of the one that runs.
static bool ReplaceRecords(std::string player, std::string game) {
    SaveStore& store = *The().store;
    // Both are put before the single write, so that the two records of one game go out together.
    store.Put("PlayerInfo", std::move(player));
    store.Put("GameInfo", std::move(game));
    return store.Write();
}

// The disk refuses another game. This one goes on with its own records, and no copy takes the room that its saves need.
[[noreturn]] static void StayInThisGame(const std::filesystem::path& aside, const char* reason) {
    std::error_code error;
    // With an error code this doesn't throw, not even for the empty path of a copy that was never
    // made.
    std::filesystem::remove(aside, error);
    The().store->DropCopy();
    // Puts the running game's records over those of the refused one, which the store may already
    // hold.
    DataContral::SaveData();
    throw InvalidOperation(reason);
}

void DataContral::CleanData() {
    Hub& hub = The();
    if (hub.isSaveBlocked) return;
    // Brings the file up to date, so that what is set aside is the game as it was last played.
    SaveData();
    const std::filesystem::path aside = hub.store->SetAside();
    if (aside.empty()) throw InvalidOperation("无法保留原存档，请检查磁盘空间");
    auto freshGame = std::make_shared<GameInfo>();
    auto freshPlayer = std::make_shared<PlayerInfo>();
    freshGame->InitDefault();
    freshPlayer->InitDefault();
    // Written before the records in memory are exchanged, so a refusal leaves the running game as
    // it was.
    if (!ReplaceRecords(SaveJson(*freshPlayer), SaveJson(*freshGame))) StayInThisGame(aside, "无法开始新游戏，请检查磁盘空间");
    hub.gameData = std::move(freshGame);                 // the running models keep the old records
    hub.playerData = std::move(freshPlayer);
    hub.dataReset();
}

// ---- the copy in the cloud

CloudSaveSnapshot DataContral::ExportCloudSnapshot() {
    Hub& hub = The();
    if (hub.isSaveBlocked) throw InvalidOperation("恢复存档后禁止导出旧内存数据。");
    if (!hub.isDataLoaded) throw InvalidOperation("本地存档尚未加载。");
    // Brings the store's text up to the record whose GameTime goes with it.
    SaveData();
    return {hub.store->Text(), hub.gameData->GameTime, CloudSaveSnapshot::CurrentFormatVersion};
}

// Needs no loaded game. It doesn't save first, so the text is what the store holds from the last
// save.
std::string DataContral::LocalSaveToJson() {
    Hub& hub = The();
    if (!hub.store) OpenStore();
    return hub.store->Text();
}

static void Restore(const std::string& json, std::optional<int> gameTime) {
    Hub& hub = The();
    if (hub.isSaveBlocked) throw InvalidOperation("本次运行已经进入恢复重启阶段。");
    SaveStore::Records restored = SaveStore::Read(json);
    // Filled into records of their own, so that text that can't be read throws before the running
    // game or the store is touched.
    GameInfo game;
    PlayerInfo player;
    for (const char* name : {"GameInfo", "PlayerInfo"})
        if (!restored.contains(name) || !restored[name].starts_with('{')) throw InvalidOperation(std::string("存档缺少记录：") + name);
    Fill(game, restored["GameInfo"]);
    Fill(player, restored["PlayerInfo"]);
    // An older file under a newer record must not replace what was played since. To who has less it is better than nothing.
    const bool hadMore = hub.gameData && hub.gameData->GameTime > game.GameTime;
    // Say the snapshot claims 500 seconds and its file holds 400: a player with 450 is refused,
    // one with 300 gets it. JsonToLocalSave gives no time, so there this check falls away.
    if (hadMore && gameTime && game.GameTime < *gameTime)
        throw InvalidOperation(fmt::format("云存档文件与记录不符：{0}秒，而不是{1}秒。", game.GameTime, *gameTime));

    if (!hub.store) OpenStore();
    DataContral::SaveData();                             // the copy that is kept has all that was played
    const std::filesystem::path aside = hadMore ? hub.store->SetAside() : "";
    // An empty path means failure only when there was more to keep; the store's own copy is
    // required in both cases.
    if ((hadMore && aside.empty()) || !hub.store->KeepCopy()) StayInThisGame(aside, "无法保留原存档。");
    if (!ReplaceRecords(std::move(restored["PlayerInfo"]), std::move(restored["GameInfo"]))) StayInThisGame(aside, "无法写入恢复的存档。");
    // Set as soon as the write has succeeded: the next SaveData would otherwise put the old game
    // back over the restored one.
    hub.isSaveBlocked = true;
    hub.store->Settle();
}

void DataContral::RestoreCloudSnapshot(const CloudSaveSnapshot& snapshot) { Restore(snapshot.Json, snapshot.GameTime); }
void DataContral::JsonToLocalSave(const std::string& json) { Restore(json, {}); }

void DataContral::SetTime(float timeScale) {
    // Kept beside the engine's own scale, so both have to be changed through here to stay equal.
    TimeScale = timeScale;
    Time::SetScale(timeScale);
}
