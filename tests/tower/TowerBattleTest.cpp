// The battle for a floor, in its real scene, with the real tables.
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/resources/DataAsset.h"
#include "engine/time/Time.h"
#include "game/core/EngineExtension.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/EnemyTemplateCatalog.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/WorldInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/tower/TowerEnterPanel.h"
#include "game/screens/tower/TowerMainPanel.h"
#include "game/screens/tower/TowerTicketBuyPanel.h"
#include "game/screens/tower/TowerWinPanel.h"
#include "game/tower/TowerBattleController.h"
#include "game/tower/TowerConfigValidator.h"
#include "game/tower/TowerModel.h"
#include "game/tower/TowerPlayer.h"
#include "game/tower/TowerSpawnController.h"
#include "game/tower/TowerSpawnWarningVisual.h"
#include "game/ui/UIRoot.h"
#include "tests/online/SlowAdvert.h"
#include "tests/ui/ScreenTest.h"

using EngineExtension::DistanceXZ;
using Reason = TowerBattleEndReason;

// Enter() prepares the save, begins a run and loads the scene; LoadScene() then looks up the
// controllers and listens for the end of the battle. The three pointers belong to the scene loaded
// last. The reasons in ends outlive it, so a test with several battles has to clear them in
// between.
class TowerBattleTest : public ScreenTest {
protected:
    TowerBattleTest() {
        DataContral::Player->Features->Unlock(FeatureId::Challenge);
        Instantiate(*Template::Load("Pool/Pool_Effect"));
        auto& assets = Node::Create("Assets").Add<AssetPackageManager>();
        assets.StartRoutine(assets.InitializeStartupResources());
        // Enemy 1001 has to become ready from the start-up resources alone. Only then are the
        // others requested, and the second round waits for 6108. Each wait gives up after 1000
        // steps of 0.02, which is 20 seconds, and the expectation reports it.
        for (const int last : {1001, 6108}) {
            for (int i = 0; i < 1000 && !assets.IsEnemyReady(last); i++) Wait(0.02);
            EXPECT_TRUE(assets.IsEnemyReady(last));
            assets.BeginPrepareAllEnemies();
        }
        DataContral::Weapon().Equip(0, AddWeapon(101)->ID());
        // Enough to outlast the fights. Tests in which he has to die take 1e9 from him, far more
        // than this.
        Set(AttributeId::Health, 1e6f);
        log.clear();                                     // fonts and maps aren't wanted here
    }

    static TowerModel& Tower() { return DataContral::Tower(); }
    static void Set(int attribute, float value) { PASystem::Inst().RefreshModifier(attribute, value, ModifierSource::System, "Test"); }
    // Nobody else comes, and he can't be hurt.
    static void SendOnly(int number, float at) {
        for (TowerEnemyData& row : Tables().m_TowerEnemyData) row.EnemyHP = 1e6f;
        // The old waves of this template go first, or they would come along with the new one.
        std::erase_if(Tables().m_TowerTemplateData, [](const TowerTemplateData& row) { return row.EnemyTemplate == "Rush"; });
        Tables().m_TowerTemplateData.push_back({"Rush", 1, 1, at, number, 1});
    }

    // The floor before is marked as cleared, and the boxes of the tens below as taken, since an
    // unclaimed box bars the floors above it. For floor 28 these are 10 and 20; for floor 10 there
    // are none.
    void Enter(int floor) {
        TowerInfo& saved = DataContral::CurrentWorld().Info().NewTowerInfo;
        saved.HighestClearedFloor = floor - 1;
        for (int box = 10; box < floor; box += 10) saved.RewardedBossFloors.push_back(box);
        // While a run is active no other can be requested, and an earlier battle may have left
        // one.
        Tower().ClearActiveRun();
        EXPECT_TRUE(Tower().TryBeginTicketRun(floor, {}));
        LoadScene();
    }
    void LoadScene() {
        Scenes::Load("Tower");
        // Gives the new scene a step to come up before its objects are looked for.
        Wait(0.02);
        battle = Scenes::Find<TowerBattleController>();
        spawner = Scenes::Find<TowerSpawnController>();
        hero = Scenes::Find<TowerPlayer>();
        // Every report is kept, not just the last, so that an end told twice shows up.
        battle->BattleEnded.Add({battle, [this](const TowerBattleResult& result) { ends.push_back(result.Reason); }});
    }
    // The fallen stay in the scene as objects to be used again, so they are sorted out here by
    // IsDeath.
    static std::vector<AI*> Foes() {
        std::vector<AI*> foes = Scenes::FindAll<AI>(false);
        std::erase_if(foes, [](const AI* foe) { return foe->IsDeath; });
        return foes;
    }
    // The enemies of SendOnly() have 1e6 health, so 1e9 fells them at one blow.
    static void FellAll() { for (AI* foe : Foes()) foe->AdjustHP(-1e9f); }
    // As a player does: to whoever is nearest.
    void WalkToFoes() const {
        const std::vector<AI*> foes = Foes();
        // With nobody left this is the end iterator. The test below checks that first, and he
        // stops instead of walking.
        const auto nearest = std::ranges::min_element(foes, {}, [&](const AI* foe) { return DistanceXZ(foe->Pos(), hero->Pos()); });
        if (nearest != foes.end() && DistanceXZ((*nearest)->Pos(), hero->Pos()) > 2.2f)
            hero->ApplyAutoMove((*nearest)->Pos() - hero->Pos());
        else hero->StopAutoMove();
    }
    // Also waits through the preparation, so it can follow Enter() directly. It returns early if
    // the battle ends, so a caller must not take it that the time was reached.
    void WaitUntil(float battleTimeRemaining) {
        while (battle->State() <= TowerBattleState::Running && battle->BattleTimeRemaining() > battleTimeRemaining) Wait(1 / 60.0);
    }

    TowerBattleController* battle = nullptr;
    TowerSpawnController* spawner = nullptr;
    TowerPlayer* hero = nullptr;
    std::vector<Reason> ends;
};

// Who is as strong as the balance expects needs some twenty seconds.
TEST_F(TowerBattleTest, FloorsFallToTheHeroWhoIsExpectedThere) {
    for (const int floor : {1, 10, 28, 34, 72, 100}) {
        Enter(floor);
        // The bonus of the floor before is taken out first, so that TotalDps() is measured without
        // it. The next line then adds what is missing to the target: about 65 on floor 1, 137 on
        // floor 10 and 230,000 on floor 100.
        Set(AttributeId::Attack, 0);
        Set(AttributeId::Attack, 60 * std::pow(1.086f, float(floor)) - hero->TotalDps());
        Wait(0.3);
        // At most 31 seconds of steps, so a battle that never ends fails the check instead of
        // hanging the test.
        for (int i = 0; i < 310 && battle->State() == TowerBattleState::Running; i++) {
            WalkToFoes();
            Wait(0.1);
        }
        EXPECT_EQ(battle->State(), TowerBattleState::Victory) << floor;
        EXPECT_GT(battle->BattleTimeRemaining(), 3) << floor;
        EXPECT_LT(battle->BattleTimeRemaining(), 16) << floor;
        EXPECT_EQ(Tower().HighestClearedFloor(), floor);
        // Each victory costs a ticket and there are six floors, so the spent one is given back.
        Give(CurrencyType::TowerTicket, 1);
    }
}

TEST_F(TowerBattleTest, EveryFloorCanBePrepared) {
    // Floor 1 is entered only to have a spawner and a hero; the loop then prepares every floor on
    // that same spawner.
    Enter(1);
    const auto catalog = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath);
    for (int floor = 1; floor <= TowerModel::GetMaxConfiguredFloor(); floor++) {
        TowerRuntimeFloorConfig config;
        std::string error;
        // Starts as false for each floor, as prewarming goes on in steps until one of them reports
        // that it is complete.
        bool isComplete = false;
        ASSERT_TRUE(TowerConfigValidator::TryValidateStatic(floor, catalog.get(), config, error)) << error;
        ASSERT_TRUE(spawner->TryPrepare(config, hero, error)) << error;
        EXPECT_EQ(spawner->TotalCount(), config.TotalEnemyCount);
        while (!isComplete) ASSERT_TRUE(spawner->TryPrewarmStep(isComplete, error)) << error;
    }
}

TEST_F(TowerBattleTest, ThirtyAtMostRiseWhereTheyWereAnnounced) {
    SendOnly(50, 1);
    Enter(1);
    WaitUntil(29.1f);
    EXPECT_EQ(Scenes::FindAll<TowerSpawnWarningVisual>().size(), 0u) << "nobody is due yet";
    std::vector<Vec3> rings;
    // Five seconds in steps of 0.02, short enough to see the rings while they are shown.
    for (int i = 0; i < 250; i++) {
        Wait(0.02);
        const auto shown = Scenes::FindAll<TowerSpawnWarningVisual>();
        // An announced enemy counts as much as a living one, otherwise those under way would push
        // the number past 30.
        EXPECT_LE(int(shown.size()) + spawner->AliveCount(), 30);
        for (const TowerSpawnWarningVisual* ring : shown) {
            const Vec3 place = ring->GetNode().Position();
            // A ring is seen in many steps, but its place is noted once. Without this it would be
            // compared with itself and fail the distance check.
            if (std::ranges::count(rings, place)) continue;
            EXPECT_GE(DistanceXZ(place, {}), 4);         // he stands in the middle
            EXPECT_LE(DistanceXZ(place, {}), 9.6f);
            for (const Vec3 other : rings) EXPECT_GE(DistanceXZ(place, other), 0.75f);
            rings.push_back(place);
        }
    }
    ASSERT_EQ(spawner->AliveCount(), 30);
    // Counts the fallen, too, unlike Foes(). The number must be the same after the other 20 have
    // come, which means they use the objects of the fallen.
    const size_t made = Scenes::FindAll<AI>().size();
    // Exactly one ring for each: he rises where it was shown, and no two share a place.
    for (AI* foe : Foes()) EXPECT_EQ(std::ranges::count(rings, foe->InitPosition()), 1);
    const auto left = [&] { return player.Read({"fill", "TowerMainPanel/Root/Top/Progress"}); };
    EXPECT_EQ(left(), "1");
    FellAll();
    EXPECT_EQ(left(), "0.4") << "20 of 50";
    Wait(3);
    EXPECT_EQ(spawner->SpawnedCount(), 50);
    EXPECT_EQ(spawner->DefeatedCount(), 30);
    // Newcomers don't move the bar. It shows who is still to be defeated, whether he has come yet
    // or not.
    EXPECT_EQ(left(), "0.4");
    EXPECT_EQ(Scenes::FindAll<AI>().size(), made) << "who has fallen rises again";
}

TEST_F(TowerBattleTest, EveryEndButAVictoryCostsNothing) {
    const float tickets = Money(CurrencyType::TowerTicket);
    // The list must hold this one reason and nothing else, so a second report of the same end
    // fails. The panel is closed so that the next battle starts without it.
    const auto expectOver = [&](Reason reason) {
        EXPECT_EQ(ends, std::vector{reason});
        EXPECT_FALSE(Tower().HasActiveRun());
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_EQ(Money(CurrencyType::TowerTicket), tickets);
        ends.clear();
        UIRoot::Close<TowerMainPanel>();
    };
    SendOnly(1, 0);
    Enter(1);
    battle->PauseBattle();
    EXPECT_EQ(battle->State(), TowerBattleState::Preparing) << "too early";
    Wait(1);
    Tap("TowerMainPanel/Root/Top/Pause");
    const float left = battle->BattleTimeRemaining();
    const double now = Time::Now();
    Wait(1);
    // Wait() goes on running frames during the pause, so equal values mean that both clocks really
    // stand still.
    EXPECT_EQ(battle->BattleTimeRemaining(), left);
    EXPECT_EQ(Time::Now(), now) << "nobody moves";
    Tap("TowerPausePanel/Root/Cancel");
    Wait(0.5);
    EXPECT_LT(battle->BattleTimeRemaining(), left);
    battle->PauseBattle();
    // He leaves out of the pause, so the time scale of 1 checked afterwards also shows that the
    // pause was lifted. The second call must not report another end.
    battle->ExitBattle();
    battle->ExitBattle();
    expectOver(Reason::ManualExit);

    Enter(1);
    Wait(1);
    hero->AdjustHP(-1e9f);
    Wait(4);
    expectOver(Reason::PlayerDeath);

    Enter(1);                                            // the last one falls as the time runs out
    // At most one step is left. The next one uses it up, so the last enemy's fall and the end of
    // the time meet, and the time has to win.
    WaitUntil(1 / 60.f);
    EXPECT_EQ(Foes().size(), 1u);
    FellAll();
    Wait(0.1);
    expectOver(Reason::Timeout);

    // The last row is the one from SendOnly(). It makes the floor fail its check, so the battle
    // ends before it has begun.
    Tables().m_TowerTemplateData.back().CreatTime = 28;  // he would come too late
    Enter(1);
    Wait(0.1);
    expectOver(Reason::PreparationError);
    // Unlike Enter(), this begins no run, and the one before was cleared when its battle ended.
    // The panel has to show the error and still offer a way out.
    LoadScene();                                         // without a run
    Wait(0.1);
    EXPECT_TRUE(IsShown("TowerMainPanel/Root/Error/Body/Exit"));
    Tap("TowerMainPanel/Root/Error/Body/Exit");
    EXPECT_FALSE(IsShown("TowerMainPanel"));
}

TEST_F(TowerBattleTest, WhoHasLostGoesBackToTheTowerOrHome) {
    SendOnly(1, 0);
    // Both buttons lead to the main scene. Only the first opens the tower's panel there, and it is
    // closed at the end so that the second round doesn't find it still open.
    for (const bool isTower : {true, false}) {
        Enter(1);
        Wait(1);
        hero->AdjustHP(-1e9f);
        Wait(4);
        Tap(isTower ? "TowerFailPanel/Root/Get" : "TowerFailPanel/Root/LevelUp");
        Wait(1);
        EXPECT_EQ(SceneControl::CurrentScene, SceneType::MainScene);
        EXPECT_EQ(IsShown("TowerEnterPanel"), isTower);
        EXPECT_FALSE(IsShown("TowerMainPanel") || IsShown("TowerFailPanel"));
        UIRoot::Close<TowerEnterPanel>();
    }
}

TEST_F(TowerBattleTest, AVictoryIsShownSlowly) {
    SendOnly(1, 0);
    Enter(1);
    const float view = Camera::Main()->fieldOfView;
    Wait(3);
    FellAll();
    Wait(1);
    EXPECT_EQ(battle->State(), TowerBattleState::Victory);
    EXPECT_EQ(Time::Scale(), 0.1f);
    EXPECT_LT(Camera::Main()->fieldOfView, view);
    // The time scale is global and outlives the scene, so leaving in slow motion has to set it
    // back. The battle that was left must not report an end any more.
    Scenes::Load("Tower");                               // he leaves before it is over
    Wait(0.1);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(ends.empty());
}

TEST_F(TowerBattleTest, WhoCantEnterStaysWhereHeIs) {
    SceneControl::CurrentScene = SceneType::MainScene;
    EXPECT_THROW(SceneControl::LoadScene(SceneType::IOScene, false), MissingReference);
    // The scene may only be noted once it can be entered. Set before the failure, it would name a
    // place where he isn't.
    EXPECT_EQ(SceneControl::CurrentScene, SceneType::MainScene);
}

TEST_F(TowerBattleTest, AdvertsGiveTicketsAndTwiceTheReward) {
    // Its answer comes only when the test gives it, so taps and closed panels can fall in between.
    SlowAdvert& adverts = Node::Create("SDK").Add<SlowAdvert>();
    const float tickets = Money(CurrencyType::TowerTicket);
    const std::string buy = "TowerTicketBuyPanel/Root/AD/";
    UIRoot::Add<TowerTicketBuyPanel>();
    Wait(0.7);
    for (int i = 5; i > 0; i--) {
        EXPECT_EQ(Text(buy + "ADRemainingNum"), fmt::format("剩余次数：{0}", i));
        Tap(buy + "ADBuy");
        // The last ticket must arrive although the panel that asked for the advert is gone.
        if (i == 1) UIRoot::Close<TowerTicketBuyPanel>();                    // he has watched it all the same
        adverts.Answer(true);
    }
    EXPECT_EQ(Money(CurrencyType::TowerTicket), tickets + 5);
    Wait(0.5);
    UIRoot::Add<TowerTicketBuyPanel>();
    Wait(0.7);
    EXPECT_FALSE(IsShown(buy + "ADBuy"));
    EXPECT_TRUE(Text(buy + "ADRefreshBG").ends_with("后刷新"));
    UIRoot::Close<TowerTicketBuyPanel>();

    // No scene is needed here: a recorded victory is enough for the win panel.
    EXPECT_TRUE(Tower().TryBeginTicketRun(1, {}) && Tower().TryRecordActiveRunVictory());
    int returns = 0;
    UIRoot::Add<TowerWinPanel>().Bind([&returns] { returns++; });
    Wait(0.1);
    Tap("TowerWinPanel/Root/ADButton");
    Tap("TowerWinPanel/Root/Get");                       // the advert's answer decides
    adverts.Answer(false);
    // Had the tap on Get counted while the advert was open, a single reward would be waiting now.
    // After the refusal he can still choose, and the next advert doubles it.
    EXPECT_FALSE(Tower().HasPendingReward());
    Tap("TowerWinPanel/Root/ADButton");
    adverts.Answer(true);
    EXPECT_EQ(returns, 1);
    TowerModel::Displays paid;
    EXPECT_TRUE(Tower().TryConsumePendingReward(paid));
    // Doubled by the advert: 42 stands for 21 from the floor itself.
    EXPECT_EQ(paid[0].AmountText, "42");
}
