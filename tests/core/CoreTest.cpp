/*
 * Builds and clears the surroundings of a game test: baked tables, a folder for the save, a
 * captured log, a fixed calendar and a seeded Random. The content folder is made once per process
 * and shared, while the save folder starts empty for each test. The helpers then move time through
 * Frame::Run and reach the game through DataContral's static models.
 */
#include "tests/core/CoreTest.h"

#include "engine/Frame.h"
#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "engine/resources/Files.h"
#include "engine/time/Time.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "tools/bake/Work.h"
#include "tools/bake/tables/BakeTables.h"

#include <fstream>

#include <unistd.h>

namespace fs = std::filesystem;

// The game's content, with the tables as they are written at this moment.
static fs::path MakeContent() {
    // The process ID keeps test programs that run side by side out of each other's folders.
    const fs::path folder = fs::temp_directory_path() / ("emberwalk-content-" + std::to_string(getpid()));
    fs::remove_all(folder);                              // of a process that was killed
    fs::create_directories(folder);
    // The link targets are made absolute because a relative one would be resolved from the link's
    // own folder. "content" itself is looked up from the working directory.
    for (const auto& entry : fs::directory_iterator("content"))
        fs::create_directory_symlink(fs::absolute(entry.path()), folder / entry.path().filename());
    BakeTables("content", folder);
    // Being static, it is destroyed at the normal end of the program, after the last test has used
    // the folder.
    static const struct Removal { fs::path folder; ~Removal() { fs::remove_all(folder); } } removal{folder};
    return folder;
}

CoreTest::CoreTest() {
    static const fs::path content = MakeContent();
    // Set again for each test, since a test may have pointed Files to another folder.
    Files::SetRoot(content);
    folder = fs::temp_directory_path() / ("emberwalk-test-" + std::to_string(getpid()));
    fs::remove_all(folder);
    fs::create_directories(folder);
    Device::SetDataFolder(folder);
    // The lambda holds this, so the destructor has to remove the sink before the log is gone.
    sink = Log::AddSink([this](LogLevel level, std::string_view line) {
        log.append(level == LogLevel::Error ? "[Error] " : "").append(line) += '\n';
    });
    Time::SetCalendar(Noon);
    Random().Seed(1);
}

CoreTest::~CoreTest() {
    Frame::Quit();
    DataContral::ResetSaveSession();                     // nothing is still on its way to the disk
    Log::RemoveSink(sink);
    fs::remove_all(folder);
}

void CoreTest::Restart(int64_t utcSeconds) {
    DataContral::ResetSaveSession();
    Time::SetCalendar(utcSeconds);
    DataContral::LoadData();
}

std::string CoreTest::SaveText() const { return ReadAll(folder / "save.json"); }

void CoreTest::WriteSave(const std::string& text) const {
    // The session ends first, so that no pending save can replace the text written below.
    DataContral::ResetSaveSession();
    fs::remove(folder / "save.json.previous");
    std::ofstream(folder / "save.json", std::ios::binary) << text;
}

void CoreTest::Play(float seconds, float frame) {
    // Half a frame is taken off so that rounding in the sum can't add a frame: 1.9 seconds at 0.1
    // are 19 frames. With both arguments 0 no frame runs.
    for (float t = 0; t < seconds - frame / 2; t += frame) Frame::Run(frame);
}

bool CoreTest::PlayUntil(const std::function<bool()>& holds, float seconds) {
    constexpr float frame = 1 / 90.f;
    // The condition is asked before each frame and once more after the last.
    for (float t = 0; t < seconds && !holds(); t += frame) Frame::Run(frame);
    return holds();
}

int CoreTest::Logged(const std::string& text) const {
    int times = 0;
    for (size_t at = 0; (at = log.find(text, at)) != std::string::npos; at++) times++;
    return times;
}

GameConfigurations& CoreTest::Tables() { return const_cast<GameConfigurations&>(DataContral::ExcleData()); }
float CoreTest::Money(CurrencyType type) { return DataContral::CurrentWorld().GetCurrency(type); }
void CoreTest::Give(CurrencyType type, float amount) { DataContral::CurrentWorld().SetCurrency(type, amount); }

std::shared_ptr<WeaponItemModel> CoreTest::AddWeapon(int dataID, int level) {
    WeaponModel::Items created;
    const WeaponItemData* const row = FindRow(Tables().m_WeaponItemData, &WeaponItemData::ID, dataID);
    if (!DataContral::Weapon().TryAddWeapons({row}, false, &created)) throw InvalidOperation("no weapon " + std::to_string(dataID));
    created[0]->SetLV(level);
    return created[0];
}

void CoreTest::RiseTo(int level) {
    ExpItemModel& exp = DataContral::EXP();
    // With Rank() at 0 and level 3 it advances twice; a level up to Rank() + 1 changes nothing.
    // The missing experience is filled up before each Advanced().
    for (int reached = exp.Rank() + 1; reached < level; reached++) {
        exp.AddExp(exp.MaxLv() - exp.LV());
        exp.Advanced();
    }
}
