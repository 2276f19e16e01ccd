/*
 * Checks how AssetPackageManager fetches foes: in bundles, again after a failure, and spread over
 * frames. The fixture loads the game and runs frames until the package is ready, and only then
 * does a test ask for anything. Loading goes on over frames, so the tests wait with PlayUntil and
 * count lines of the log to see which requests were really made.
 */
#include "engine/Frame.h"
#include "engine/object/Template.h"
#include "engine/resources/DataAsset.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/tables/GameConfigurations.h"
#include "tests/core/CoreTest.h"

// The real foes, asked for as the game does.
class EnemyAssetsTest : public CoreTest {
protected:
    EnemyAssetsTest() {
        DataContral::LoadData();
        assets = &Node::Create("Assets").Add<AssetPackageManager>();
        assets->StartRoutine(assets->InitializePackage());
        EXPECT_TRUE(PlayUntil([&] { return assets->IsPackageReady(); }, 20));
    }
    // Faults are kept by AssetPackage itself, not by the manager, so one left behind would reach
    // the next test.
    ~EnemyAssetsTest() override { AssetPackage::ClearFaults(); }

    AssetPackageManager* assets;
};

TEST_F(EnemyAssetsTest, EveryFoeOfTheTablesComesInTwoBundles) {
    std::vector<int> all;
    const auto catalog = LoadDataAsset<EnemyTemplateCatalog>("Config/EnemyTemplateCatalog");
    for (const AIData& row : DataContral::ExcleData().m_AIData) {
        std::string address;
        EXPECT_TRUE(catalog->TryGetUniqueAddress(row.ID, address)) << row.ID;
        EXPECT_EQ(address, "enemy/" + std::to_string(row.ID));
        all.push_back(row.ID);
    }
    EXPECT_EQ(all.size(), catalog->Entries().size());
    // Nothing has been asked for yet, and a template isn't loaded on demand.
    EXPECT_THROW(assets->GetEnemyTemplate(3001), InvalidOperation);
    assets->BeginPrepareAllEnemies();
    assets->BeginPrepareEnemies({3001, 3001, 1001});
    EXPECT_TRUE(PlayUntil([&] { return Logged("[怪物][完成]") == 2; }, 20));
    EXPECT_TRUE(assets->AreEnemiesReady(all)) << log;
    // The first call opens a request for each of the two bundles; the second, made before any
    // frame has run, opens none and shares both.
    EXPECT_EQ(Logged("新增批量请求=2；共享组句柄=0"), 1);
    EXPECT_EQ(Logged("新增批量请求=0；共享组句柄=2"), 1);
    assets->BeginPrepareEnemiesOnSecondAreaUnlock();     // all there
    EXPECT_TRUE(PlayUntil([&] { return Logged("[怪物][完成]") == 3; }, 20));
    EXPECT_EQ(Logged("复用数量=" + std::to_string(all.size())), 2);
}

TEST_F(EnemyAssetsTest, AFailedBundleCanBeAskedForAgain) {
    AssetPackage::SetFault("Enemy_Initial", {.delay = 0.2, .error = "boom"});
    assets->BeginPrepareEnemies({1001});
    EXPECT_TRUE(PlayUntil([&] { return Logged("[资源][怪物][失败] 组=Enemy_Initial；原因=boom") > 0; }, 20));
    EXPECT_FALSE(assets->IsEnemyReady(1001));
    // With the fault gone the same request has to start afresh; a remembered failure would keep
    // 1001 from ever getting ready.
    AssetPackage::ClearFaults();
    assets->BeginPrepareEnemies({1001});
    EXPECT_TRUE(PlayUntil([&] { return assets->IsEnemyReady(1001); }, 20));
    EXPECT_EQ(assets->GetEnemyTemplate(1001)->Prototype().name, "1001");
}

TEST_F(EnemyAssetsTest, TheOthersComeOneByOneBesideTheGame) {
    assets->BeginPrepareEnemiesOnSecondAreaUnlock();
    assets->BeginPrepareEnemiesOnSecondAreaUnlock();
    Frame::Run(0.01f);
    assets->BeginPrepareEnemies({6108});                 // waits for them instead of asking for the bundle
    EXPECT_TRUE(PlayUntil([&] { return Logged("[怪物][完成]") == 2; }, 20));
    EXPECT_TRUE(assets->IsEnemyReady(6108));
    EXPECT_EQ(Logged("方式=第二区域解锁分帧；请求数量=28"), 2);
    // The request for 6108 neither opened a bundle nor shared a group handle.
    EXPECT_EQ(Logged("新增批量请求=0；共享组句柄=0"), 1);
}
