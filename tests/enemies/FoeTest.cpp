/*
 * Builds the small world in which foes are tested: clock, pools, ground, hero and the loaded
 * assets of one enemy. The constructor does this once per test, and MakeCircle then adds an area
 * from template text and starts it through its map. Tests take a foe out of the circle with Foe
 * and hurt it with Strike, which goes through the damage resolver as a normal attack of the hero.
 */
#include "tests/enemies/FoeTest.h"

#include "engine/base/Random.h"
#include "engine/navigation/Navigation.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/GameSupport.h"
#include "game/core/effects/Pool_Effect.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/growth/PASystem.h"

FoeTest::FoeTest() {
    constexpr int MaxHealth = 1002, Healing = 1005;
    Restart();
    // A fixed seed gives each test the same random numbers on every run.
    Random().Seed(1);
    Node::Create("Clock").Add<GameSupport>();
    Instantiate(*Template::Load("Pool/Pool_OBJ"));
    Instantiate(*Template::Load("Pool/Pool_Effect"));
    NavGround& ground = Node::Create("ground").Add<NavGround>();
    ground.size = {160, 0.1f, 160}, ground.area = 0;

    hero = Instantiate(*Template::Load("actors/MainPlayer"), {40, 0, 0}, {}).Get<MainPlayer>();
    // Far more health lets him outlive many blows, and healing pushed far down keeps a loss
    // visible.
    PASystem::Inst().RefreshModifier(MaxHealth, 1e6f, ModifierSource::System, "Test");
    PASystem::Inst().RefreshModifier(Healing, -1e6f, ModifierSource::System, "Test");
    hero->Init();

    auto& assets = Node::Create("Assets").Add<AssetPackageManager>();
    assets.StartRoutine(assets.InitializeStartupResources());
    EXPECT_TRUE(PlayUntil([&] { return assets.IsEnemyReady(1001); }, 20)) << log;
    log.clear();                                         // maps and panels aren't wanted here
}

EnemySpawnArea& FoeTest::MakeCircle(int enemyID, float radius, const std::string& settings) {
    const std::string text = "Area | AIMap AreaMask=Area_1\n  Unlock\n  Lock\n  Center\n  Circle | EnemySpawnArea spawnId=1 enemyID="
        + std::to_string(enemyID) + " radius=" + std::to_string(radius) + " " + settings + "\n";
    Node& area = Instantiate(*Template::Parse(text, "area"));
    // map follows the newest area; an earlier one stays in the scene until the test destroys it.
    map = area.Get<AIMap>();
    map->Init(*DataContral::CurrentWorld().AreaModels.at(0));
    EXPECT_TRUE(map->InitMap()) << log;
    return area.Get("Circle").Need<EnemySpawnArea>();
}

// A wrong index or an enemy that is no AI throws here instead of giving a bad reference.
AI& FoeTest::Foe(const EnemySpawnArea& circle, int index) const { return dynamic_cast<AI&>(*circle.SpawnedEnemies().at(size_t(index))); }

void FoeTest::Strike(AI& foe, float damage) const {
    CombatDamageResolver::ApplyDamage({hero, &foe, damage, CombatDamageSourceType::NormalAttack, {}, hero->Pos(), false});
}
