// What the player waits for: the start up to loaded data, and a save, with full tables and a game of many weeks.
// Run after `bake content build/content`, from the project's folder.
#include "engine/device/Device.h"
#include "engine/resources/Files.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponModel.h"

#include <benchmark/benchmark.h>

#include <fstream>

namespace fs = std::filesystem;

static fs::path LateGame() {
    const fs::path folder = fs::temp_directory_path() / "emberwalk-bench";
    DataContral::ResetSaveSession();
    fs::remove_all(folder);
    Files::SetRoot("build/content");
    Device::SetDataFolder(folder);
    DataContral::LoadData();
    PlayerInfo& player = DataContral::PlayerData();
    const auto& rows = DataContral::ExcleData().m_WeaponItemData;
    WeaponModel::Rows weapons;
    for (int i = 0; i < 400; i++) weapons.push_back(&rows[size_t(i) % rows.size()]);
    DataContral::Weapon().TryAddWeapons(weapons, false);
    for (int i = 1; i <= 110; i++) player.taskInfo.ClaimedMainTaskIds.push_back(i);
    for (const AIData& foe : DataContral::ExcleData().m_AIData)
        player.WorldInfos[0].EnemyCollectionInfo.ProgressItems.push_back({foe.ID, 5000, 5});
    player.WorldInfos[0].NewTowerInfo.HighestClearedFloor = 100;
    for (int floor = 10; floor <= 100; floor += 10) player.WorldInfos[0].NewTowerInfo.RewardedBossFloors.push_back(floor);
    for (int i = 0; i < 60; i++) player.EventNum["Counter" + std::to_string(i)] = i;
    DataContral::SaveData();
    return folder;
}

static void StartToDataLoaded(benchmark::State& state) {
    LateGame();
    for (auto _ : state) DataContral::LoadData();
}
BENCHMARK(StartToDataLoaded)->Unit(benchmark::kMillisecond);

// A coin picked up: everybody who watches the purse looks whether something can be bought now.
static void OneCoin(benchmark::State& state) {
    LateGame();
    for (auto _ : state) DataContral::CurrentWorld().SetCurrency(CurrencyType::Gold, 1);
}
BENCHMARK(OneCoin)->Unit(benchmark::kMicrosecond);

static void Save(benchmark::State& state) {
    const fs::path folder = LateGame();
    for (auto _ : state) DataContral::SaveData();
    state.counters["KB"] = double(fs::file_size(folder / "save.json")) / 1024;
}
BENCHMARK(Save)->Unit(benchmark::kMillisecond);

// The same bytes without any care.
static void SaveBare(benchmark::State& state) {
    const fs::path folder = LateGame();
    const std::string text(fs::file_size(folder / "save.json"), 'x');
    for (auto _ : state) std::ofstream(folder / "bare") << text;
}
BENCHMARK(SaveBare)->Unit(benchmark::kMillisecond);
