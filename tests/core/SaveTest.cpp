/*
 * Takes the save file through a new game, older and damaged layouts, batches, cloud copies,
 * resets, and content or a disk that fails. The tests act through DataContral, look at or alter
 * the JSON on the disk, and call Restart, which ends the session and loads again; what is read
 * after that has come from a file and not from memory. An altered save loses its Checksum first.
 * WriteSave also deletes the previous save, so tests that need one to fall back on write save.json
 * directly.
 */
#include "engine/Frame.h"
#include "engine/object/Node.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"
#include "game/core/GameSupport.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/GameInfo.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/PASystem.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/WeaponModel.h"
#include "game/online/CloudSaveSnapshot.h"
#include "tests/core/CoreTest.h"
#include "tools/bake/Work.h"

#include <nlohmann/json.hpp>

#include <climits>
#include <fstream>

using Json = nlohmann::json;

class SaveTest : public CoreTest {
protected:
    Json Saved() const { return Json::parse(SaveText()); }
    // The reference points into save and is good only as long as that object lives.
    Json& World(Json& save) const { return save["PlayerInfo"]["WorldInfos"][0]; }
    void Change(const std::function<void(Json&)>& change) {
        Json save = Saved();
        save.erase("Checksum");                          // it is changed by hand
        change(save);
        WriteSave(save.dump());
    }
};

TEST_F(SaveTest, ANewGameIsSavedAtOnceAndComesBack) {
    int done = 0;
    DataContral::LoadData([&] {
        done++;
        // The callback runs when the data is already usable, and before LoadData returns, as the
        // count below shows.
        EXPECT_TRUE(DataContral::IsDataLoaded());
    });
    EXPECT_EQ(done, 1);
    // Nothing has called SaveData yet; the new game wrote its file itself.
    EXPECT_EQ(Saved()["GameInfo"]["GameDays"].get<int>(), 1);
    EXPECT_EQ(Money(CurrencyType::TowerTicket), 5);
    Give(CurrencyType::Gold, 12.5f);
    DataContral::SaveData();
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 12.5f);
    EXPECT_EQ(DataContral::Game->GameDay(), 1);
}

TEST_F(SaveTest, OldLayoutsGetTheirDefaults) {
    DataContral::LoadData();
    Change([&](Json& save) {
        Json& player = save["PlayerInfo"];
        // Keys are removed, set to null, cut short or added, as saves from other versions may have
        // them.
        player.erase("HasFightTips");
        player.erase("MusicScale");
        player.update(Json::parse(R"({"UnlockedFeatures": [5, 6], "EventNum": {"Friend_Unlock1": 2}, "FromTheFuture": [1, 2]})"));
        Json& world = World(save);
        world.erase("BuffInfo");
        world.update(Json::parse(R"({"NewTowerInfo": null, "AreaInfos": [{"SleepAIs": {"3": 8.5}}], "CurrencyAmounts": {"0": 77},
                                     "WeaponInfo": {"WeaponCreatNum": 9}, "AreaUnlockIndex": 99})"));
    });
    Restart();
    const PlayerInfo& player = DataContral::PlayerData();
    // A missing key takes the default of its field, which differs: this one is true, the volume
    // below is 0.
    EXPECT_TRUE(player.HasFightTips);
    EXPECT_EQ(player.MusicScale, 0);
    EXPECT_EQ(player.UnlockedFeatures[0], 5);
    EXPECT_EQ(player.EventNum.at("Friend_Unlock1"), 2);
    const WorldInfo& world = player.WorldInfos[0];
    EXPECT_EQ(world.BuffInfo.Items.size(), 3u);
    // The file had a single area; the list is filled up to six, and the first keeps what it held.
    ASSERT_EQ(world.AreaInfos.size(), 6u);
    EXPECT_EQ(world.AreaInfos[0].SleepAIs.at(3), 8.5f);
    // The file held currency 0 alone; currency 8 gets its 5 while loading.
    EXPECT_EQ(world.CurrencyAmounts, (std::map<int, float>{{0, 77.f}, {8, 5.f}}));
    EXPECT_EQ(world.WeaponInfo.WeaponCreatNum, 9);
    EXPECT_EQ(world.WeaponInfo.CurrentWeaponList.size(), 6u);
    // 99 is brought down to the last of the six areas.
    EXPECT_EQ(world.AreaUnlockIndex, 5);
}

// An update took a weapon, lowered what a character can reach and asks more for a level: the rest of the game is there.
TEST_F(SaveTest, WhatAnUpdateRemovedLocksNobodyOut) {
    DataContral::LoadData();
    const WeaponItemData& row = DataContral::ExcleData().m_WeaponItemData[0];
    // Two weapons of one row, so that one can lose its data below while the other remains.
    DataContral::Weapon().TryAddWeapons({&row, &row}, false);
    DataContral::Weapon().Equip(0, 1);
    DataContral::SaveData();
    Change([&](Json& save) {
        World(save)["WeaponInfo"]["ItemDictionary"]["1"]["DataID"] = 99999;
        World(save)["Skin"] = Json::parse(R"({"CurrentSkinID": 99999, "ItemDictionary": {"1001": {"Star": 9, "Level": 9999}}})");
        World(save)["Exp"] = {{"Rank", 5}, {"TotalExp", 1}};
        // The next tick would overflow the counter; after it the time must still be above 0.
        save["GameInfo"]["GameTime"] = INT_MAX;
    });
    Restart();
    EXPECT_EQ(DataContral::Weapon().ItemList().size(), 1u);
    // The slot held the weapon whose row is gone, so it is emptied.
    EXPECT_EQ(DataContral::Weapon().GetCurrentWeapon(0), nullptr);
    EXPECT_EQ(DataContral::Skin().GetCurrentSkin().ID(), 1001);
    EXPECT_TRUE(DataContral::Skin().GetCurrentSkin().IsUnlocked());
    EXPECT_EQ(DataContral::EXP().Index(), 0);
    DataContral::Game->OnTimeChange();
    EXPECT_GT(DataContral::Game->GameTime(), 0);
    DataContral::SaveData();
    Json now = Saved();
    // The list hides the weapon, but saving must not drop its entry.
    EXPECT_TRUE(World(now)["WeaponInfo"]["ItemDictionary"].contains("1")) << "it may come back";
}

TEST_F(SaveTest, ARefusedSaveGivesWayToThePreviousOne) {
    DataContral::LoadData();
    Give(CurrencyType::Gold, 42);
    // Makes sure that a previous save with the 42 exists, for save.json is spoilt below.
    DataContral::SaveForGood();
    Json refused = Saved();
    DataContral::ResetSaveSession();
    refused.erase("Checksum");
    World(refused)["Exp"] = "nonsense";
    // Written directly, since WriteSave would delete the save to fall back on.
    std::ofstream(folder / "save.json") << refused;
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 42);
    EXPECT_TRUE(std::filesystem::exists(folder / "save.json.aside1"));
}

TEST_F(SaveTest, ANewGameSetsTheRefusedOneAside) {
    DataContral::LoadData();
    Change([&](Json& save) { World(save)["Exp"] = "nonsense"; });
    const std::string before = SaveText();
    // Change left no previous save, so there is nothing to fall back on and the load throws.
    EXPECT_THROW(Restart(), FormatError);
    // The second argument asks for a new game in place of the refused one.
    DataContral::LoadData({}, true);
    EXPECT_EQ(DataContral::Game->GameDay(), 1);
    EXPECT_EQ(ReadAll(folder / "save.json.aside1"), before);
    // Must not throw: the new game is on the disk and loads.
    Restart();
}

// Nothing may touch the file after a load that failed, however long the program runs on.
TEST_F(SaveTest, AFailedLoadLeavesTheFileAsItWas) {
    DataContral::LoadData();
    Change([&](Json& save) { World(save)["Exp"] = "nonsense"; });
    const std::string before = SaveText();
    Node::Create("Clock").Add<GameSupport>();
    // Three days later, so that a change of day would be due as well.
    EXPECT_THROW(Restart(Noon + 3 * 86400), FormatError);
    EXPECT_FALSE(DataContral::IsDataLoaded());
    // Frames over more than a minute, a pause and a quit are all occasions to save; without loaded
    // data none may write.
    Play(70, 1);
    Frame::Pause(true);
    Frame::Quit();
    EXPECT_EQ(SaveText(), before);
}

TEST_F(SaveTest, BatchesSaveOnceAtTheirEnd) {
    DataContral::LoadData();
    WorldModel& world = DataContral::CurrentWorld();
    const auto saved = [&] { return Saved()["PlayerInfo"]["WorldInfos"][0]["CurrencyAmounts"]["0"].get<float>(); };
    // SetCurrency adds to the balance, so each call earns 1.
    const auto earn = [&] {
        world.SetCurrency(CurrencyType::Gold, 1);
        DataContral::SaveData();
        return true;
    };
    EXPECT_TRUE(DataContral::CommitSaveBatch([&] {
        DataContral::CommitSaveBatch(earn);
        // The inner batch is over, but the file waits for the outer one.
        EXPECT_EQ(saved(), 0);
        return true;
    }));
    EXPECT_EQ(saved(), 1);
    EXPECT_FALSE(DataContral::CommitSaveBatch([&] { return !earn(); }));
    // A batch that returns false isn't saved, though its money stays in memory: 2 there, 1 in the
    // file.
    EXPECT_EQ(saved(), 1);
    EXPECT_THROW(DataContral::CommitSaveBatch([&]() -> bool { throw InvalidOperation("x"); }), InvalidOperation);
    earn();
    // The error must have ended its batch, or this save would still be held back. The file now has
    // all three, the one from the refused batch too.
    EXPECT_EQ(saved(), 3);
}

TEST_F(SaveTest, ACopyFromTheCloudReplacesAllOrNothing) {
    DataContral::LoadData();
    Give(CurrencyType::Gold, 500);
    // Taken from memory: the 500 were never saved before they are taken away again.
    const CloudSaveSnapshot rich = DataContral::ExportCloudSnapshot();
    Give(CurrencyType::Gold, -500);
    DataContral::SaveData();
    const std::string poor = SaveText();
    // Readable JSON without the needed parts and text that isn't JSON fail with different errors,
    // and both leave the file alone.
    EXPECT_THROW(DataContral::RestoreCloudSnapshot({R"({"GameInfo": {}})"}), InvalidOperation);
    EXPECT_THROW(DataContral::RestoreCloudSnapshot({"{"}), FormatError);
    EXPECT_EQ(SaveText(), poor);

    DataContral::RestoreCloudSnapshot(rich);
    DataContral::SaveData();                             // refused: the copy stays as it came
    // The game in memory no longer belongs to the file, so loading, exporting and restoring throw
    // until Restart begins a new session.
    EXPECT_THROW(DataContral::LoadData(), InvalidOperation);
    EXPECT_THROW(DataContral::ExportCloudSnapshot(), InvalidOperation);
    EXPECT_THROW(DataContral::RestoreCloudSnapshot(rich), InvalidOperation);
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 500);
}

// The player must not be locked out by a copy that this version can't load.
TEST_F(SaveTest, ACopyThatCannotBeLoadedGivesWay) {
    DataContral::LoadData();
    Give(CurrencyType::Gold, 42);
    Json copy = Json::parse(DataContral::ExportCloudSnapshot().Json);
    copy.erase("Checksum");
    DataContral::RestoreCloudSnapshot(DataContral::ExportCloudSnapshot());
    World(copy)["Exp"] = "nonsense";
    // WriteSave deletes save.json.previous, so the 42 has to come from another copy that was put
    // by earlier.
    WriteSave(copy.dump());
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 42);
    EXPECT_TRUE(Logged("[存档][恢复] 存档无法加载："));
    // Loading once more shows that the recovery has lasted.
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 42);
}

TEST_F(SaveTest, ASecondLoadEndsTheFirstOnesListening) {
    DataContral::LoadData();
    DataContral::Player->SetEventTime("Key_Test", 10);
    DataContral::SaveData();
    Restart();
    Restart();
    EvtDispatcher::Trigger(Events::OnTimeChange);
    // Three loads but one tick: 10 becomes 9. Listeners left from the earlier loads would count it
    // down further.
    EXPECT_EQ(DataContral::Player->GetEventTime("Key_Test", 0), 9);
}

TEST_F(SaveTest, ResetStartsANewGameNextTime) {
    DataContral::LoadData();
    Give(CurrencyType::Gold, 500);
    DataContral::CleanData();
    // The running game keeps its money; the reset shows at the next start.
    EXPECT_EQ(Money(CurrencyType::Gold), 500);
    Give(CurrencyType::Gold, 1);
    // This save must not bring the old game back, or Restart would find the gold again.
    DataContral::SaveData();
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 0);

    // Ended before the rename, so that nothing is written over the file put back. It holds 500 and
    // not the 1 given after the reset.
    DataContral::ResetSaveSession();                     // and back, as the README says
    std::filesystem::rename(folder / "save.json.aside1", folder / "save.json");
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 500);
}

// The save before it knows no weapon whose skill has to be read, and would load.
TEST_F(SaveTest, BrokenContentIsNoReasonToGoBackToAnOlderSave) {
    DataContral::LoadData();
    // Leaves a previous save that would load, which makes the wrong way back possible.
    DataContral::SaveForGood();
    Json armed = Saved();
    DataContral::ResetSaveSession();
    armed.erase("Checksum");
    const auto& rows = DataContral::ExcleData().m_WeaponItemData;
    // A weapon with a skill makes the load need config/Skill, which is taken away below.
    const auto skilled = std::ranges::find_if(rows, [](const WeaponItemData& row) { return !row.SkillId.empty(); });
    World(armed)["WeaponInfo"] = {{"ItemDictionary", {{"1", {{"ID", 1}, {"DataID", skilled->ID}, {"RandomK", 1}}}}},
        {"CurrentWeaponList", {1, -1, -1, -1, -1, -1}}, {"UnlockFightIndex", 1}};
    std::ofstream(folder / "save.json") << armed;

    const std::filesystem::path content = Files::Root(), broken = folder / "content";
    std::filesystem::create_directories(broken);
    // Links do for the rest, but config must be a real copy: removing Skill through a link would
    // delete it from the content that the other tests share.
    for (const auto& entry : std::filesystem::directory_iterator(content))
        if (entry.path().filename() != "config") std::filesystem::create_symlink(entry.path(), broken / entry.path().filename());
    std::filesystem::copy(content / "config", broken / "config", std::filesystem::copy_options::recursive);
    std::filesystem::remove_all(broken / "config/Skill");
    Files::SetRoot(broken);
    const std::string before = SaveText();
    // The fault lies in the content and not in the save, so the file is neither replaced nor set
    // aside.
    EXPECT_THROW(Restart(), ContentError);
    EXPECT_EQ(SaveText(), before);
    EXPECT_FALSE(std::filesystem::exists(folder / "save.json.aside1"));
}

TEST_F(SaveTest, AResetThatTheDiskRefusesLeavesTheGame) {
    DataContral::LoadData();
    // A folder under this name keeps a file from being written there.
    std::filesystem::create_directory(folder / "save.json.new");             // stands for a full disk
    EXPECT_THROW(DataContral::CleanData(), InvalidOperation);
    EXPECT_FALSE(std::filesystem::exists(folder / "save.json.aside1")) << "the next saves need its room";
    std::filesystem::remove(folder / "save.json.new");
    Give(CurrencyType::Gold, 500);
    DataContral::SaveData();
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 500);
}

TEST_F(SaveTest, AFullPurseComesBackFull) {
    DataContral::LoadData();
    Give(CurrencyType::Gold, WorldModel::MaxCurrencyAmount);
    DataContral::SaveData();
    Restart();
    // The limit itself is still a valid amount, and it must come through the text of the file
    // without loss.
    EXPECT_EQ(Money(CurrencyType::Gold), WorldModel::MaxCurrencyAmount);
}

TEST_F(SaveTest, LastingBonusesAreThereAfterARestart) {
    DataContral::LoadData();
    const float before = PASystem::Inst().GetAttribute(AttributeId::Attack);
    PASystem::Inst().SetModifier({AttributeId::Attack, 7, ModifierSource::Persistent, "Gift"});
    DataContral::SaveData();
    // The first round shows that the bonus was saved, the second that loading and saving doesn't
    // add it again, which would give 14.
    for (int start = 0; start < 2; start++) {
        Restart();
        EXPECT_NEAR(PASystem::Inst().GetAttribute(AttributeId::Attack), before + 7, 1e-3);
        DataContral::SaveData();
    }
}
