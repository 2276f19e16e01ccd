// The copy of the save over days of play: nothing older ever takes the place of something newer unless the player says so.
#include "engine/device/Device.h"
#include "engine/time/Time.h"
#include "game/core/GameSupport.h"
#include "game/core/save/GameInfo.h"
#include "game/online/CloudSaveManager.h"
#include "game/online/SDKManager.h"
#include "tests/core/CoreTest.h"
#include "tools/playtest/Publisher.h"

using Code = CloudSaveResultCode;

// The Publisher stands in for the network as the transport of Http, so the service answers inside
// the test. Begin starts the game's side, LeaveCopy plays another device, and stored and answers
// record what the service took and what the callers were told.
class CloudSaveTest : public CoreTest {
protected:
    CloudSaveTest() : publisher(std::make_shared<Publisher>("https://play.test")) {
        publisher->TellGame();
        // Counts only a POST to the saves that succeeded, so a refused upload leaves stored as it
        // was.
        publisher->meddle = [this](const HttpRequest& request, const HttpAnswer& answer) {
            if (request.method == "POST" && request.address == "/v1/sdk/saves" && answer.Succeeded())
                stored.push_back(publisher->copies[Player].gameTime);
        };
        Http::SetTransport(publisher);
        DataContral::LoadData();
        Node::Create("Clock").Add<GameSupport>();
    }

    // Sets the game time and the identity mode before Init, and the user id after it. Until this
    // has run, cloud is null.
    void Begin(int gameTime) {
        DataContral::GameData().GameTime = gameTime;
        SDKManager::cloudSaveIdentityMode = CloudSaveIdentityMode::ExternalAccount;
        SDKManager& sdk = Node::Create("SDK").Add<SDKManager>();
        sdk.Init();
        sdk.SetCloudSaveUserId(Player, {});
        cloud = CloudSaveManager::Inst();
    }
    // Another device of the same player has been there.
    void LeaveCopy(int gameTime) {
        // The snapshot is exported while the other device's time is in place, then this device's
        // time returns and is saved. The copy is put there without a request, so stored doesn't
        // see it.
        const int here = std::exchange(DataContral::GameData().GameTime, gameTime);
        publisher->copies[Player] = {"save-1", DataContral::ExportCloudSnapshot().Json, gameTime};
        DataContral::GameData().GameTime = here;
        DataContral::SaveData();
    }
    Callback<CloudSaveResult> Take() {
        return [this](const CloudSaveResult& result) { answers += std::string(EnumName(result.Code)) + " "; };
    }
    // Forgets earlier answers, so the returned text holds what came within these five seconds.
    std::string Upload(bool overwrites = false) {
        answers.clear();
        cloud->Upload(Take(), overwrites);
        Play(5);
        return answers;
    }

    static constexpr const char* Player = "device:1";
    std::shared_ptr<Publisher> publisher;
    CloudSaveManager* cloud = nullptr;
    std::vector<int> stored;                             // the game times that the service was given
    std::string answers;
};

TEST_F(CloudSaveTest, CopiesByItselfThroughGoodAndBadDays) {
    Begin(890);
    Play(10, 1);
    EXPECT_TRUE(stored.empty());
    Play(10, 1);
    ASSERT_EQ(stored.size(), 1u);
    // Nothing was stored in the first ten seconds. The copy is made about a second later: 890 + 11
    // = 901.
    EXPECT_NEAR(stored[0], 901, 2);
    Play(7200, 1);
    // One copy every 600 seconds: 7200 / 600 = 12, and the first one makes 13, give or take one.
    EXPECT_NEAR(double(stored.size()), 1 + 7200 / 600, 1);
    EXPECT_EQ(publisher->complaints, "");

    // The clock of the phone is set back: the service refuses, and the game goes on.
    const size_t before = stored.size();
    // The service keeps the present time while the phone goes back ten days, so the two clocks
    // disagree.
    publisher->clock = Time::UtcSeconds();
    Time::SetCalendar(Time::UtcSeconds() - 10 * 86400);
    Play(1800, 1);
    EXPECT_EQ(stored.size(), before);
    publisher->clock = 0;
    // 700 seconds hold one interval of 600 but not two, so exactly one copy is added.
    Play(700, 1);
    EXPECT_EQ(stored.size(), before + 1);

    Publisher::IsReachable = false;                      // a week in the mountains
    Play(1800, 1);
    Time::SetCalendar(Time::UtcSeconds() + 7 * 86400);
    Play(1800, 1);
    EXPECT_EQ(stored.size(), before + 1);
    Publisher::IsReachable = true;
    Play(700, 1);
    EXPECT_GT(stored.size(), before + 1);
    // The game time of the stored copies may stay equal from one to the next but may not fall.
    EXPECT_TRUE(std::ranges::is_sorted(stored));
    EXPECT_FALSE(Logged("[Error]"));
    // The player's id must not show up in the log.
    EXPECT_FALSE(Logged(Player));
}

TEST_F(CloudSaveTest, ANewerCopyOfAnotherDeviceStays) {
    LeaveCopy(5000);
    Begin(5000);
    Play(5);
    EXPECT_TRUE(cloud->Status().IsCalibrated && !cloud->Status().IsRollbackProtected);
    LeaveCopy(9000);                                     // after this device has looked
    // Longer than two intervals, so copying by itself has had its chances and held back.
    Play(1300, 1);
    EXPECT_TRUE(stored.empty());
    EXPECT_TRUE(cloud->Status().IsRollbackProtected);
    EXPECT_EQ(Upload(), "RollbackProtected ");
    LeaveCopy(9500);                                     // while the player thinks about it
    // Consent to overwrite holds for the copy the player knew of, 9000, and not for the 9500 that
    // came since. This refusal makes the newer one known, and the same call then succeeds.
    EXPECT_EQ(Upload(true), "RollbackProtected ");
    EXPECT_EQ(publisher->copies[Player].gameTime, 9500);
    EXPECT_EQ(Upload(true), "Success ");
    EXPECT_LT(publisher->copies[Player].gameTime, 9500);
    EXPECT_FALSE(cloud->Status().IsRollbackProtected);

    LeaveCopy(9000);
    answers.clear();
    cloud->RefreshSummary(Take());
    cloud->RefreshSummary(Take());
    Play(2);
    cloud->AdoptLocalProgress(Take());
    Play(2);
    // The second refresh is turned away at once, so its Busy comes before the Success of the
    // first. The last Success belongs to AdoptLocalProgress.
    EXPECT_EQ(answers, "Busy Success Success ");
    // Adopting lifts the protection but doesn't make the local game any longer: it is still behind
    // 9000, and a plain upload says so.
    EXPECT_EQ(Upload(), "LocalProgressBehind ");
}

TEST_F(CloudSaveTest, ARestoredCopyIsNotPlayedOver) {
    Give(CurrencyType::Gold, 500);
    DataContral::SaveData();
    Begin(1000);
    Play(5);
    EXPECT_EQ(stored.size(), 1u);
    // Leaves 100 of the 500 in the running game, so the 500 after the restart can only come from
    // the copy.
    Give(CurrencyType::Gold, -400);
    cloud->Restore(Take());
    Play(5);
    const std::string restored = SaveText();
    cloud->Restore(Take());
    cloud->Upload(Take());
    // More than two intervals of play after the restore: neither the save nor the service may
    // change until the restart.
    Play(1300, 1);
    EXPECT_EQ(answers, "RequiresRestart RequiresRestart RequiresRestart ");
    EXPECT_TRUE(cloud->Status().RequiresRestart);
    EXPECT_EQ(SaveText(), restored);
    EXPECT_EQ(stored.size(), 1u);
    Restart();
    EXPECT_EQ(Money(CurrencyType::Gold), 500);
}

TEST_F(CloudSaveTest, ACopyThatIsNoneLeavesTheSave) {
    LeaveCopy(2000);
    Begin(1000);
    Play(5);
    const std::string older = DataContral::LocalSaveToJson();
    const std::string none[]{
        older, "", "{}", "[]", R"({"GameInfo": 5, "PlayerInfo": []})", R"({"GameInfo": null, "PlayerInfo": null})"};
    for (const std::string& text : none) {
        // Only the text is replaced; the copy is still listed with 2000, while the first text is
        // this device's own save of about 1005.
        publisher->copies[Player].text = text;
        answers.clear();
        cloud->Restore(Take());
        Play(5);
        EXPECT_EQ(answers, "Failed ") << text;
        // Unlike a restore that worked, a failed one must leave the game able to save.
        EXPECT_FALSE(DataContral::IsSaveBlocked());
    }
}

// The file of an interrupted upload, or an older one: to who has lost everything it is worth more than nothing.
TEST_F(CloudSaveTest, ALostGameComesBackFromWhateverFileThereIs) {
    for (const int found : {4000, 6000}) {
        LeaveCopy(found);
        // The listed time lies between the two files: 4000 is older than the listing says, 6000 is
        // newer. With a local time of 0 both are taken.
        publisher->copies[Player].gameTime = 5000;
        DataContral::GameData().GameTime = 0;
        if (!cloud) Begin(0);
        Play(5);
        answers.clear();
        cloud->Restore(Take());
        Play(5);
        EXPECT_EQ(answers, "RequiresRestart ") << found;
        Restart();
        EXPECT_EQ(DataContral::GameData().GameTime, found);
    }
}

// Another device has begun anew since the player was asked.
TEST_F(CloudSaveTest, WhoGoesBackToLessCanReturn) {
    LeaveCopy(9000);
    Begin(5000);
    Play(5);
    // The manager has seen 9000 by now, but what the service holds at the moment of the restore is
    // what counts.
    LeaveCopy(1000);
    cloud->Restore(Take());
    Play(5);
    EXPECT_EQ(answers, "RequiresRestart ");
    Restart();
    EXPECT_EQ(DataContral::GameData().GameTime, 1000);
    DataContral::ResetSaveSession();
    // The restore has put the longer game aside under this name. Moved back to its place, it is
    // loaded again, with the few seconds played since 5000.
    std::filesystem::rename(folder / "save.json.aside1", folder / "save.json");
    Restart();
    EXPECT_GE(DataContral::GameData().GameTime, 5000);
}

TEST_F(CloudSaveTest, AResetCancelsWhatIsUnderWay) {
    Begin(1000);
    Play(5);
    DataContral::GameData().GameTime = 2000;
    cloud->Upload(Take());
    // Long enough for the upload to be under way, too short for it to be done.
    Play(0.6f, 0.1f);
    EXPECT_TRUE(cloud->Status().IsBusy);
    DataContral::CleanData();
    publisher->asked.clear();
    Play(0.2f, 0.1f);
    EXPECT_EQ(answers, "Cancelled ");
    Play(5);
    // The list was emptied after the reset, so this is the first request since: the manager signs
    // in anew.
    EXPECT_EQ(publisher->asked[0], "POST /v1/login/token");
    EXPECT_TRUE(cloud->Status().IsCalibrated && cloud->Status().IsRollbackProtected);
    Play(1300, 1);
    // Only the copy made after Begin. The cancelled upload never arrived, and the emptied game
    // doesn't replace the copy.
    EXPECT_EQ(stored.size(), 1u);
}

TEST_F(CloudSaveTest, AfterThreeFailedStartsItRests) {
    Publisher::IsReachable = false;
    Begin(1000);
    Play(50, 1);
    EXPECT_FALSE(cloud->Status().IsAutomaticSyncPaused);
    Play(20, 1);
    // The pause begins between 50 and 70 seconds after the start. Its notice is handed out once.
    EXPECT_TRUE(cloud->Status().IsAutomaticSyncPaused);
    EXPECT_TRUE(cloud->TryConsumeAutomaticPauseNotice());
    EXPECT_FALSE(cloud->TryConsumeAutomaticPauseNotice());
    Publisher::IsReachable = true;
    Play(3600, 1);
    EXPECT_EQ(Upload(), "Failed ");
    // Neither the hour with a reachable service nor the upload by hand has sent a request.
    EXPECT_TRUE(publisher->asked.empty());
}

TEST_F(CloudSaveTest, ADeviceWithoutAnIdWaits) {
    for (const char* const id : {"n/a", "00000000000000000000000000000000", "5e88"}) {
        Device::SetId(id);
        Node& game = Node::Create("SDK");
        game.Add<SDKManager>().Init();
        // Only the last id becomes a user id, with "device:" in front; for the others it stays
        // empty.
        EXPECT_EQ(CloudSaveManager::Inst()->Status().UserId, std::string(id) == "5e88" ? "device:5e88" : "") << id;
        // The manager has a node of its own, so both must go before the next turn can start
        // afresh.
        DestroyNow(CloudSaveManager::Inst()->GetNode());
        DestroyNow(game);
    }
    EXPECT_TRUE(Logged("设备标识不可用，云存档保持等待身份；不会生成替代身份。"));
    EXPECT_FALSE(Logged("5e88"));
}

TEST_F(CloudSaveTest, OneIdentityAndNoneThatIsDoubtful) {
    Begin(0);
    const auto bind = [this](const std::string& id) {
        answers.clear();
        cloud->BindUserId(id, Take());
        // No time is played here: the answer must come within the call itself.
        return answers;
    };
    EXPECT_EQ(bind(Player), "Success ");
    EXPECT_EQ(bind("device:2"), "IdentityMismatch ");
    // Blanks, control characters, spaces outside ASCII and a byte that isn't UTF-8. A player is
    // already bound, so the form of an id is judged before it is compared.
    for (const char* const id : {"", " ", "a ", "a\tb", "a b", "　a", "a\xC2\x85", "a\xC2\xA0", "a\xFF"})
        EXPECT_EQ(bind(id), "InvalidIdentity ") << id;
}
