// The player: his world, tasks and open features, and the counters and countdowns that go by name.
//
//     player.SetEventTime(Const::Key_ForgeADRefreshTime, 3600);     // seconds; runs on while the game is closed
//     if (player.GetEventTime(Const::Key_ForgeADRefreshTime, 0) == 0) ...
// What happens when a countdown ends stands in PlayerModel.cpp. Nothing here saves by itself.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/core/ItemDisplayInfo.h"

#include <memory>

class FeatureUnlockModel;
class TaskModel;
class WorldModel;
struct PlayerInfo;
struct RedeemCodeConfig;
struct RedeemCodeData;

class PlayerModel : public Object {
public:
    explicit PlayerModel(std::shared_ptr<PlayerInfo> data);                  // builds the world and all its models
    ~PlayerModel() override;
    void InitTask();
    void LaterInit();

    PlayerInfo& Data() const { return *data; }
    WorldModel& World() const { return *world; }
    std::unique_ptr<TaskModel> Task;
    std::unique_ptr<FeatureUnlockModel> Features;

    // Reading what isn't stored yet stores and returns the default.
    int GetEventTime(const std::string& name, int defaultValue);
    void SetEventTime(const std::string& name, int seconds);
    int GetEventNum(const std::string& name, int defaultValue);
    int AddEventNum(const std::string& name, int value);                     // returns the sum
    int SetEventNum(const std::string& name, int num);
    bool IsBuilt(UnlockBuildType type);
    int GetCustomInfo(const std::string& name, int defaultValue);
    void AddCustomInfo(const std::string& name);
    void SetCustomInfo(const std::string& name, int value);

    bool HasRedeemedCode(const std::string& code) const;
    // `config` is none while it couldn't be fetched. False: `message` says why.
    bool TryRedeemCode(
        const std::string& input, const RedeemCodeConfig* config, std::vector<ItemDisplayInfo>& displays, std::string& message);

private:
    void OnTimeChange() { CountDown(1); }
    void OnOfflineBack(const EvtArgs& args);
    void CountDown(int seconds);
    void Redeem(const RedeemCodeData& entry);

    std::shared_ptr<PlayerInfo> data;
    std::unique_ptr<WorldModel> world;
    bool isRedeeming = false;
};
