// For tests of the game: its real tables, a save file of their own, and a calendar that only moves with the frames.
#pragma once

#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/GameTypes.h"

#include <gtest/gtest.h>

#include <filesystem>

class WeaponItemModel;

class CoreTest : public testing::Test {
protected:
    static constexpr int64_t Noon = 1'750'000'000 / 86400 * 86400 + 12 * 3600;           // of some day, in UTC

    CoreTest();
    ~CoreTest() override;

    // Starts the game again on the same save, at another moment.
    void Restart(int64_t utcSeconds = Noon);
    std::string SaveText() const;                        // the save file as it lies on the disk
    void WriteSave(const std::string& text) const;       // the only one then
    static void Play(float seconds, float frame = 0.5f);                     // runs frames
    // Until it holds; false after so many seconds.
    static bool PlayUntil(const std::function<bool()>& holds, float seconds);
    int Logged(const std::string& text) const;           // how often the log has it

    // ---- once the game is loaded
    static GameConfigurations& Tables();                 // to break or simplify
    static float Money(CurrencyType type);
    static void Give(CurrencyType type, float amount);   // takes what is below 0
    static std::shared_ptr<WeaponItemModel> AddWeapon(int dataID, int level = 0);
    static void RiseTo(int level);

    std::filesystem::path folder;                        // gone after the test
    std::string log;                                     // every line since the test began
private:
    int sink;
};
