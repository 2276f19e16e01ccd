// For tests of models: the game's real tables, a save file of their own, and a calendar that only moves with the frames.
#pragma once

#include "engine/base/Log.h"
#include "game/core/DataContral.h"

#include <gtest/gtest.h>

#include <filesystem>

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

    std::filesystem::path folder;                        // gone after the test
    std::string log;                                     // every line since the test began
private:
    int sink;
};
