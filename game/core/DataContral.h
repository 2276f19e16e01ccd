// Where everything of the running game is found: tables, settings, saves and the models over them.
//
// Models are built while the save loads. Until that is done Player and CurrentWorld() aren't there yet: a model uses the world
// that it was given, and leaves what needs the others for its LaterInit.
#pragma once

#include "engine/object/Callback.h"

#include <functional>
#include <string>

struct GameConfigurations;
struct GameInfo;
struct PlayerInfo;
struct ResourcesConfig;
struct CloudSaveSnapshot;
class BattlePassModel;
class EnemyCollectionModel;
class EvolveModel;
class ExpItemModel;
class FriendModel;
class GameModel;
class PlayerModel;
class SceneBoxModel;
class ShopModel;
class SkinModel;
class StudyModel;
class TaskModel;
class TowerModel;
class WeaponModel;
class WorldModel;

class DataContral {
public:
    // ---- what is loaded. Each raises InvalidOperation while it is missing.
    static const GameConfigurations& ExcleData();
    static bool HasTables();
    static const ResourcesConfig& Config();

    static inline GameModel* Game = nullptr;
    static inline PlayerModel* Player = nullptr;
    static GameInfo& GameData();
    static PlayerInfo& PlayerData();

    static WorldModel& CurrentWorld();
    static bool HasWorld();
    static TaskModel& Task();
    static EvolveModel& EvolveSystem();
    static ShopModel& Shop();
    static FriendModel& Friend();
    static WeaponModel& Weapon();
    static SkinModel& Skin();
    static StudyModel& Study();
    static TowerModel& Tower();
    static SceneBoxModel& SceneBox();
    static EnemyCollectionModel& EnemyCollection();
    static ExpItemModel& EXP();
    static BattlePassModel& BattlePass();

    // ---- loading and saving
    // All at once, within this call. A save that can't be loaded gives way to the one before it. An error leaves nothing loaded,
    // and the files as they were. `beginsAnew`: without any save; once that has loaded, those that lie there are set aside.
    static void LoadData(const std::function<void()>& initFinishCB = {}, bool beginsAnew = false);
    static bool IsDataLoaded();
    static Listeners<>& DataLoaded();
    static Listeners<>& DataReset();
    static Listeners<>& SaveFailed();                                        // the disk refuses: once a minute
    // Nothing happens inside a save batch, or after a save was restored.
    static void SaveData();
    static void SaveForGood();                                               // safe from a power cut too; may hold up a frame
    static void SaveGameInfo();                                              // only the calendar
    // Several changes as one save: `commit` changes and may call whatever saves. True: saved once, when the outermost batch ends.
    //     return DataContral::CommitSaveBatch([&] { return PayTicket() && GiveReward(); });
    static bool CommitSaveBatch(const std::function<bool()>& commit);
    static void CleanData();                                                 // a new game from the next start on
    static void ResetSaveSession();                                          // as if the program had just started

    // ---- the copy in the cloud
    static bool IsSaveBlocked();                                             // a copy was restored: the game must start again
    static CloudSaveSnapshot ExportCloudSnapshot();
    static void RestoreCloudSnapshot(const CloudSaveSnapshot& snapshot);
    static std::string LocalSaveToJson();
    static void JsonToLocalSave(const std::string& json);

    // ---- time scale: remembered, so that who stops time for an advert can set it back
    static inline float TimeScale = 1;
    static void SetTime(float timeScale);

    // ---- for developing
    static inline bool IsDebug = false;
    static inline int TestLv = -1, BossLv = -1, PlayerLv = -1;
};
