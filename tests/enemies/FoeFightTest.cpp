/*
 * Plays out fights between the hero and the foes of the table, from the first sight to the return
 * after death. Most tests make a circle with MakeCircle, take its foe with Foe, move the hero, and
 * let time run with Fight, Play or PlayUntil until a state or a wound shows. Others build their
 * own nodes from template text, for the tower, events, paths and faulty circles. Order matters
 * throughout: the hero's place decides what a foe does next, and templates that load over time
 * must be ready before a circle can use them.
 */
#include "engine/device/Device.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Graphics.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/combat/ProjectileObj.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/AI_Activity.h"
#include "game/enemies/AreaModel.h"
#include "game/enemies/BaseBullet.h"
#include "game/enemies/EnemyMoveAreaMode.h"
#include "game/enemies/EnemyPatrolPath.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/enemies/RedAncientDemonAI.h"
#include "game/ui/world/EnemyTip.h"
#include "tests/enemies/FoeTest.h"

using EngineExtension::DistanceXZ;

// Takes one foe through its whole round: Patrol, Follow, Attack, DisengageReturn and Patrol again.
// It is healed within 3 seconds of being back on patrol, so the wound given on the way must be
// gone at the end.
TEST_F(FoeTest, NoticesChasesStrikesLosesTheHeroGoesHomeAndHeals) {
    AI& rat = Foe(MakeCircle(1002, 4));
    EXPECT_LE(DistanceXZ(rat.Pos(), {}), 5);
    EXPECT_EQ(rat.CurrentState(), AIState::Patrol);

    MoveHero({8, 0, 0});
    EXPECT_TRUE(PlayUntil([&] { return rat.CurrentState() == AIState::Follow; }, 8));
    EXPECT_TRUE(PlayUntil([&] { return IsHeroHurt(); }, 8)) << "it must really reach and hurt him";
    EXPECT_EQ(rat.CurrentState(), AIState::Attack);
    EXPECT_GT(DistanceXZ(rat.Pos(), hero->Pos()), 0.5f) << "it doesn't stand in him";

    Strike(rat, 10);
    EXPECT_LT(rat.HP, rat.FullHP());
    EXPECT_FALSE(rat.IsDeath);
    MoveHero({50, 0, 50});
    EXPECT_TRUE(PlayUntil([&] { return rat.CurrentState() == AIState::DisengageReturn; }, 3));
    EXPECT_TRUE(PlayUntil([&] { return rat.CurrentState() == AIState::Patrol; }, 12));
    EXPECT_TRUE(PlayUntil([&] { return rat.IsHpFull(); }, 3));
    EXPECT_FALSE(Logged("[Error]")) << log;
}

TEST_F(FoeTest, EveryFoeOfTheGameHurtsAndFalls) {
    AssetPackageManager::Inst->BeginPrepareAllEnemies();
    // Templates load over time. The loop below relies on all of them being there once 6108 is.
    ASSERT_TRUE(PlayUntil([] { return AssetPackageManager::Inst->IsEnemyReady(6108); }, 20));
    for (const AIData& row : DataContral::ExcleData().m_AIData) {
        SCOPED_TRACE(row.ID);
        MoveHero({50, 0, 0});
        // Bosses are accepted only by an OnlyOne circle; in a normal one the foe would be skipped
        // and there would be nothing to fight.
        AI& foe = Foe(MakeCircle(row.ID, 7, row.EnemyType == BaseEnemyType::Boss ? "areaType=OnlyOne" : "normalSpawnCount=1"));
        // Healed after the foe before, so that a wound can only come from this one.
        hero->RecoveryAll();
        MoveHero({1, 0, 0});
        // Some foes leave the hero alone until they are struck, so each gets a light blow first.
        // Those with the LocalNeutral template must not hurt him even then, which is why the
        // result is compared and not simply expected to be true.
        Strike(foe, 1);
        EXPECT_EQ(PlayUntil([&] { return IsHeroHurt(); }, 15), row.BehaviorTemplate != int(EnemyBehaviorTemplate::LocalNeutral));
        Strike(foe, 1e9f);
        EXPECT_TRUE(PlayUntil([&] { return foe.IsSleep; }, 4));
        DestroyNow(map->GetNode());
    }
    EXPECT_FALSE(Logged("[Error]")) << log;
}

// Damage a second is what the table promises, whatever the length of the clips.
TEST_F(FoeTest, HurtsAsMuchAsItsRowSays) {
    AI& stool = Foe(MakeCircle(1003, 1));
    MoveHero({1.5f, 0, 0});
    ASSERT_TRUE(PlayUntil([&] { return IsHeroHurt(); }, 8));
    const float before = hero->HP, cycle = stool.Data->AttackTime + stool.Data->AttackInterval;
    Fight(cycle * 10);
    // One blow carries the damage of a whole cycle. The count may be off by one, depending on
    // where in the cycle the measuring starts, so a little more than one cycle is allowed: with 10
    // a second and a cycle of 2 seconds, 200 give or take 22.
    EXPECT_NEAR(before - hero->HP, stool.Data->DPSValue * cycle * 10, stool.Data->DPSValue * cycle * 1.1f);
}

TEST_F(FoeTest, NobodyIsHitBehindItsBack) {
    const AI& stool = Foe(MakeCircle(1003, 1));
    MoveHero({1.5f, 0, 0});
    ASSERT_TRUE(PlayUntil([&] { return IsHeroHurt(); }, 8));
    hero->RecoveryAll();
    bool hasStruck = false;
    // The condition itself moves the hero, so at each check he stands one step behind the foe
    // again. Without hasStruck the test would also pass for a foe that never attacks.
    EXPECT_FALSE(PlayUntil([&] {
        MoveHero(stool.Pos() - stool.GetNode().Forward());                   // it turns after him, he is faster
        hasStruck |= stool.IsAttacking;
        return IsHeroHurt();
    }, 5));
    EXPECT_TRUE(hasStruck);
}

TEST_F(FoeTest, WhoNeverFightsHealsOnceHeIsLeftAlone) {
    AI& pedlar = Foe(MakeCircle(2002, 2));
    // Each blow starts the wait anew. By the end of the second round 9 seconds have gone since the
    // first blow but only 4.5 since the last, and nothing is healed; 2 more are enough.
    for (int i = 0; i < 2; i++) {
        Strike(pedlar, 100);
        const float left = pedlar.HP;
        Fight(4.5f);
        EXPECT_EQ(pedlar.HP, left);
    }
    Fight(2);
    EXPECT_TRUE(pedlar.IsHpFull());
}

TEST_F(FoeTest, WhatIsThrownFliesAndCanBeSteppedAsideOf) {
    AI& jar = Foe(MakeCircle(1004, 1));
    MoveHero({6, 0, 0});
    ASSERT_TRUE(PlayUntil([&] { return jar.IsAttacking; }, 8));
    ASSERT_TRUE(PlayUntil([&] { return IsHeroHurt(); }, 3));
    EXPECT_GT(DistanceXZ(jar.Pos(), hero->Pos()), 2.5f) << "it throws from afar";

    const float before = hero->HP;
    // A throw goes to where the hero stood, so a step of 1.5 after it has left is enough. The
    // steps alternate between the two sides, which keeps him in range for the next throw.
    for (int i = 0; i < 3; i++) {
        ASSERT_TRUE(PlayUntil([&] { return Scenes::Find<ProjectileObj>(false) != nullptr; }, 4));
        MoveHero(hero->Pos() + Vec3{0, 0, i % 2 ? 1.5f : -1.5f});
        ASSERT_TRUE(PlayUntil([&] { return !Scenes::Find<ProjectileObj>(false); }, 3));
    }
    EXPECT_EQ(hero->HP, before);
}

// Nobody looks at who is far away and at peace; it wakes before the player can see it.
TEST_F(FoeTest, FarFromTheCameraFoesSleep) {
    Node& eye = Node::Create("Camera");
    // At 45 degrees down from a height of 18.8 the view meets the ground 18.8 ahead, at about z =
    // 1.6, close to the circle.
    eye.SetPose({0, 18.8f, -17.2f}, Quat::FromDegrees({45, 0, 0}));
    eye.Add<Camera>();
    AI& foe = Foe(MakeCircle(1001, 2));
    MoveHero({0, 0, 0});
    Fight(0.5f);
    EXPECT_EQ(foe.VisibilityTier(), EnemyVisibilityTier::Visible);

    // The camera and the hero must both be far away. Later the hero alone is enough to wake the
    // foe, while its renderers are checked again only once the camera is back.
    eye.SetPosition({50, 18.8f, -17.2f});
    MoveHero({50, 0, 0});
    Fight(0.5f);
    EXPECT_TRUE(foe.IsDeepSleeping());
    EXPECT_FALSE(foe.collider->IsEnabled());
    for (const Renderer* each : foe.Model->GetAllInChildren<Renderer>()) EXPECT_FALSE(each->IsEnabled());
    // Asleep means standing still as well: a patrol would have changed the place within 10
    // seconds.
    const Vec3 place = foe.Pos();
    Play(10, 1 / 30.f);
    EXPECT_EQ(foe.Pos(), place);

    MoveHero(foe.Pos() + Vec3{11, 0, 0});                // out of sight, but near
    Fight(0.2f);
    EXPECT_EQ(foe.CurrentState(), AIState::Patrol);
    EXPECT_TRUE(foe.collider->IsEnabled());
    eye.SetPosition({0, 18.8f, -17.2f});
    Fight(0.2f);
    for (const Renderer* each : foe.Model->GetAllInChildren<Renderer>()) EXPECT_TRUE(each->IsEnabled());
    Strike(foe, 1);
    EXPECT_EQ(foe.CurrentState(), AIState::Follow) << "and doesn't fall asleep in a fight";
    // The camera is far off again, but a foe that has been struck stays awake.
    eye.SetPosition({100, 18.8f, -17.2f});
    Fight(0.3f);
    EXPECT_NE(foe.CurrentState(), AIState::DeepSleep);
}

TEST_F(FoeTest, ACrowdStandsAroundTheHero) {
    const EnemySpawnArea& circle = MakeCircle(2001, 4, "normalSpawnCount=6");
    ASSERT_EQ(circle.SpawnedEnemies().size(), 6u);
    MoveHero({5, 0, 0});
    Fight(10);
    int fighting = 0;
    for (int i = 0; i < 6; i++) {
        fighting += Foe(circle, i).CurrentState() == AIState::Attack;
        // Taking only j below i looks at each of the 15 pairs once.
        for (int j = 0; j < i; j++)
            EXPECT_GT(DistanceXZ(Foe(circle, i).Pos(), Foe(circle, j).Pos()), Foe(circle, i).BodyRadius() * 1.5f) << i << " and " << j;
    }
    // One of the six may be between places at the moment of counting.
    EXPECT_GE(fighting, 5);
}

TEST_F(FoeTest, AKingCantBeWalkedThrough) {
    const AI& king = Foe(MakeCircle(1108, 7, "areaType=OnlyOne"));
    MoveHero({0, 0, -5});
    hero->RefreshSpeed();
    Device::SetKey(Key::W, true);
    float nearest = 100;
    for (int i = 0; i < 300; i++) {
        Fight(0.01f);
        // The smallest distance on the whole way counts. At the end alone, a hero who had walked
        // through would look no different from one who was stopped. The lower bound shows that he
        // was held off, the upper one that he got there at all.
        nearest = std::min(nearest, DistanceXZ(king.Pos(), hero->Pos()));
    }
    // Keys belong to the device and not to this test, so a key left down could steer the hero in
    // the next one.
    Device::SetKey(Key::W, false);
    EXPECT_LT(nearest, 2.2f);
    EXPECT_GT(nearest, 1.7f);
}

TEST_F(FoeTest, EachBehaviourAnswersBlowsInItsWay) {
    // For each foe, the state with the hero 6 away and the state after a blow: 1001 waits to be
    // struck, 2002 goes on patrolling even then, and 1002 follows him on sight.
    const struct { int id; AIState near, struck; } cases[]{
        {1001, AIState::Patrol, AIState::Follow}, {2002, AIState::Patrol, AIState::Patrol}, {1002, AIState::Follow, AIState::Follow}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.id);
        MoveHero({50, 0, 0});
        AI& foe = Foe(MakeCircle(each.id, 1));
        MoveHero({6, 0, 0});
        Fight(0.4f);
        EXPECT_EQ(foe.CurrentState(), each.near);
        Strike(foe, 1);
        EXPECT_EQ(foe.CurrentState(), each.struck);
        DestroyNow(map->GetNode());
    }
}

TEST_F(FoeTest, AKingKeepsToHisCircleAndComesBackAfterTheTimeAway) {
    int kills = 0;
    EvtDispatcher::AddListener(Events::OnKillBoss, {hero, [&](const EvtArgs&) { kills++; }});
    const EnemySpawnArea& circle = MakeCircle(1108, 7, "areaType=OnlyOne");
    AI& king = Foe(circle);
    EXPECT_EQ(king.CurrentState(), AIState::BossIdle);
    // The circle has a radius of 7: at 8.5 the hero is outside and is only watched, at 6 he is
    // inside and is attacked, at 14 he has left and the king goes home.
    MoveHero({8.5f, 0, 0});
    Fight(2);
    EXPECT_EQ(king.CurrentState(), AIState::BossIdle);
    EXPECT_LT(AngleBetween(king.GetNode().Forward(), {1, 0, 0}), 5) << "he watches who walks around his circle";
    MoveHero({6, 0, 0});
    EXPECT_TRUE(PlayUntil([&] { return IsHeroHurt(); }, 6));
    MoveHero({14, 0, 0});
    EXPECT_TRUE(PlayUntil([&] { return king.CurrentState() == AIState::BossIdle; }, 15));
    EXPECT_LT(DistanceXZ(king.Pos(), king.InitPos), 0.6f);

    Strike(king, 1e9f);
    EXPECT_TRUE(king.IsDeath);
    EXPECT_EQ(kills, 1);
    EXPECT_EQ(DataContral::CurrentWorld().CurrentAreaIndex(), 1);
    EXPECT_FALSE(king.GetNode().IsActive()) << "he vanishes under his effect";

    AreaModel& area = *DataContral::CurrentWorld().AreaModels.at(0);
    EXPECT_NEAR(area.SleepTime(circle.SpawnID()), king.Data->SleepTime, 5);
    // Time spent offline counts towards the return. About 10 seconds are left after the first
    // event, so he must still be away, and the 20 of the second bring him back.
    EvtDispatcher::Trigger(Events::OnOfflineBack, king.Data->SleepTime - 10);
    EXPECT_FALSE(king.GetNode().IsActive());
    EvtDispatcher::Trigger(Events::OnOfflineBack, 20.f);
    EXPECT_TRUE(king.GetNode().IsActive() && !king.IsDeath && king.IsHpFull());
    EXPECT_EQ(king.CurrentState(), AIState::BossIdle);
    EXPECT_FALSE(area.IsSleep(circle.SpawnID()));
    Strike(king, 10);
    EXPECT_LT(king.HP, king.FullHP());
}

// The screen of a new level opens by itself, also in the middle of a fight.
TEST_F(FoeTest, AScreenInMidFightHealsNobody) {
    AI& king = Foe(MakeCircle(1108, 7, "areaType=OnlyOne"));
    MoveHero({5, 0, 0});
    ASSERT_TRUE(PlayUntil([&] { return king.IsInCombat(); }, 6));
    Strike(king, 2000);
    const float left = king.HP;
    for (const float seconds : {0.1f, 5.f}) {            // closed while he walks home, and long after
        ASSERT_TRUE(PlayUntil([&] { return IsHeroHurt(); }, 8));
        // The pause makes the king break off and walk home just as a real escape does, but it must
        // not heal him. Only when the hero truly goes away, at the end, does his health come back.
        hero->SetPauseSource(PlayerPauseSource::UI, true);
        ASSERT_TRUE(PlayUntil([&] { return king.CurrentState() == AIState::DisengageReturn; }, 4));
        Fight(seconds);
        hero->SetPauseSource(PlayerPauseSource::UI, false);
        hero->RecoveryAll();
    }
    ASSERT_TRUE(PlayUntil([&] { return king.IsInCombat(); }, 6));
    EXPECT_EQ(king.HP, left);
    MoveHero({50, 0, 0});
    EXPECT_TRUE(PlayUntil([&] { return king.IsHpFull(); }, 6));
}

// A scene that starts while he is away finds the circle empty, and his time runs on.
TEST_F(FoeTest, WhoIsAwayStaysAwayWhenTheSceneStartsAgain) {
    AreaModel& area = *DataContral::CurrentWorld().AreaModels.at(0);
    area.AddSleepEnemy(1, 80);
    // Starting the circles has to drop this entry, or the time of a foe that no longer exists
    // would be kept on.
    area.AddSleepEnemy(99, 80);                          // of a circle that is gone
    AI& king = Foe(MakeCircle(1108, 7, "areaType=OnlyOne"));
    EXPECT_FALSE(king.GetNode().IsActive());
    EXPECT_EQ(area.SleepTime(1), 80);
    EXPECT_FALSE(area.IsSleep(99));
    // A little more than the 80 that were left, to allow for coarse steps.
    Play(82.5f, 0.25f);
    EXPECT_TRUE(king.GetNode().IsActive());
}

TEST_F(FoeTest, AKingWhoIsHiddenWhileHeFallsReturnsAllTheSame) {
    AI& fiend = Foe(MakeCircle(2108, 7, "areaType=OnlyOne"));
    Strike(fiend, 1e9f);
    Fight(0.5f);
    // Hiding in the middle of the fall must not lose the return, and showing must not bring him
    // back early. The last check waits 3 more seconds, as nothing left over from the fall may
    // switch him off again.
    fiend.Hide();
    fiend.Show();
    EXPECT_FALSE(fiend.GetNode().IsActive());
    Play(fiend.Data->SleepTime, 0.25f);
    EXPECT_TRUE(fiend.GetNode().IsActive() && !fiend.IsDeath);
    Fight(3);
    EXPECT_TRUE(fiend.GetNode().IsActive());
}

TEST_F(FoeTest, AFallenFoeReturnsHomeAsANewOne) {
    AI& rat = Foe(MakeCircle(1002, 2));
    const int version = rat.SpawnVersion;
    MoveHero({6, 0, 0});
    ASSERT_TRUE(PlayUntil([&] { return rat.CurrentState() == AIState::Attack; }, 8));
    Strike(rat, 1e6f);
    EXPECT_TRUE(rat.IsDeath && rat.IsSleep && !rat.GetNode().IsActive());
    MoveHero({50, 0, 0});
    // Half a second before the time he is still away; the next full second takes him past it.
    Play(rat.Data->SleepTime - 0.5f, 0.1f);
    EXPECT_FALSE(rat.GetNode().IsActive());
    Play(1, 0.1f);
    EXPECT_TRUE(rat.GetNode().IsActive() && !rat.IsDeath && rat.IsHpFull());
    // It is the same object in a new life, and the higher version is what tells the two apart.
    EXPECT_GT(rat.SpawnVersion, version);
    EXPECT_LT(DistanceXZ(rat.Pos(), rat.InitPos), 1.5f);
    MoveHero(rat.Pos() + Vec3{3, 0, 0});
    EXPECT_TRUE(PlayUntil([&] { return IsHeroHurt(); }, 8)) << "and fights again";
}

TEST_F(FoeTest, TheTowerUsesItsFoesAgain) {
    struct Spawner : Object {
        int taken = 0;
        void RecycleEnemy(AI&) { taken++; }
    } spawner;
    SceneControl::CurrentScene = SceneType::TowerScene;
    AIData row = *FindRow(DataContral::ExcleData().m_AIData, &AIData::ID, 1002);
    // The foe is given a changed copy of the row, so its health of 7 proves that it uses what it
    // is handed and not the loaded table.
    row.HP = 7;
    Node& node = Instantiate(*AssetPackageManager::Inst->GetEnemyTemplate(1002), {20, 0, 0}, {});
    AI& foe = node.Need<AI>();
    for (int life = 1; life <= 2; life++) {
        // The place has to be set before InitTowerSpawn, which takes it as the foe's home.
        node.SetPosition({20, 0, 5.f * float(life)});
        foe.InitTowerSpawn(Bind<&Spawner::RecycleEnemy>(&spawner), row);
        EXPECT_TRUE(node.IsActive() && !foe.IsDeath);
        EXPECT_EQ(foe.HP, 7);
        EXPECT_EQ(foe.InitPos, foe.Pos());
        Fight(0.5f);
        Strike(foe, 7);
        EXPECT_FALSE(node.IsActive());
        EXPECT_EQ(spawner.taken, life);
    }
    foe.InitTowerSpawn(Bind<&Spawner::RecycleEnemy>(&spawner), row);
    // With no owner to take it back, a fallen foe destroys itself. The Ref then reads as empty,
    // and the count stays at 2.
    foe.UnbindTowerSpawnOwner();
    const Ref<AI> kept = &foe;
    Strike(foe, 7);
    Fight(0.1f);
    EXPECT_FALSE(kept);
    EXPECT_EQ(spawner.taken, 2);
}

// The gate opens before all templates are there: the circle waits for them instead of staying empty for good.
TEST_F(FoeTest, ACircleWaitsForATemplateThatStillLoads) {
    const auto land = Template::Parse("Area | AIMap AreaMask=Area_1\n  Circle | EnemySpawnArea spawnId=1 enemyID=3001\n", "area");
    AIMap& area = Instantiate(*land).Need<AIMap>();
    area.Init(*DataContral::CurrentWorld().AreaModels.at(0));
    // False means that nothing was made. The second call after loading is false too, as the circle
    // already has its foe and must not get another. Waiting isn't a fault of the circle, so
    // nothing about it may be logged.
    EXPECT_FALSE(area.InitMap());
    AssetPackageManager::Inst->BeginPrepareAllEnemies();
    ASSERT_TRUE(PlayUntil([] { return AssetPackageManager::Inst->IsEnemyReady(3001); }, 20));
    EXPECT_TRUE(area.InitMap());
    EXPECT_FALSE(area.InitMap());
    EXPECT_EQ(area.AIList.size(), 1u);
    EXPECT_FALSE(Logged("生成圈")) << log;
}

TEST_F(FoeTest, WhoIsPushedBackAgainAndAgainRunsFaster) {
    AI& rat = Foe(MakeCircle(1002, 1));
    MoveHero({6, 0, 0});
    ASSERT_TRUE(PlayUntil([&] { return rat.CurrentState() == AIState::Follow; }, 3));
    const auto& agent = rat.GetNode().Need<NavAgent>();
    for (int i = 0; i < 6; i++) {
        // The speed is checked before each push, so after five of them it is still the normal one.
        // Only the sixth raises it by half. During a push the agent stands still at speed 0.
        EXPECT_FLOAT_EQ(agent.speed, rat.Data->FollowSpeed);
        CombatDamageResolver::ApplyDamage({hero, &rat, 0.1f, CombatDamageSourceType::NormalAttack, {0.5f, 0}, hero->Pos(), false});
        EXPECT_EQ(agent.speed, 0);
        Fight(0.25f);
    }
    EXPECT_FLOAT_EQ(agent.speed, rat.Data->FollowSpeed * 1.5f);
    EXPECT_TRUE(PlayUntil([&] { return IsHeroHurt(); }, 8));
}

TEST_F(FoeTest, ALimitedTurnStopsAtItsEdge) {
    const auto rooted = Template::Parse("Foe | AI fixedPosition limitFacingRotation initialFacingAngle=90 rightRotationLimit=300\n", "foe");
    AI& foe = Instantiate(*rooted).Need<AI>();
    // Straight ahead lies 90 to the left of the starting 90, and the turn stops 60 along, at 30.
    // The third target is slightly off the line behind, about 179 to the right and so within the
    // 300. A target in its own place gives no direction and keeps the last yaw, and height doesn't
    // count.
    const struct { Vec3 target; float yaw; } cases[]{
        {{0, 0, 5}, 30}, {{5, 0, 0}, 90}, {{-5, 0, -0.1f}, 270}, {{0, 0, 0}, 270}, {{3, 7, 3}, 45}};
    for (const auto& each : cases) {
        foe.FaceTarget(each.target, 1);
        EXPECT_NEAR(foe.GetNode().Rotation().Degrees().y, each.yaw, 1.5f) << each.target.x << " " << each.target.z;
    }
}

TEST_F(FoeTest, PatrolsKeepToTheirPath) {
    const auto line = Template::Parse("Path | at 3 0 1, turn 0 90 0 | EnemyPatrolPath points=[(0, 0, 0), (10, 0, 0)] radius=1.5\n", "path");
    const auto& path = Instantiate(*line).Need<EnemyPatrolPath>();
    float nearest = 10, farthest = 0;
    for (int i = 0; i < 300; i++) {
        Vec3 point;
        ASSERT_TRUE(path.TryGetRandomPatrolPoint(point));
        EXPECT_TRUE(path.ContainsWorldPoint(point));
        // The path is moved and turned, so points are taken back into its own space, where x runs
        // along the line from 0 to 10. The draws must reach close to both ends.
        const float along = path.GetNode().ToLocal(point).x;
        nearest = std::min(nearest, along);
        farthest = std::max(farthest, along);
    }
    EXPECT_LT(nearest, 0.5f);
    EXPECT_GT(farthest, 9.5f);
    // With a radius of 1.5, a point 1.6 to the side is just outside.
    EXPECT_FALSE(path.ContainsWorldPoint(path.GetNode().World().Point({5, 0, 1.6f})));
}

TEST_F(FoeTest, TheBarShowsALossAndThenFollowsIt) {
    AI& foe = Foe(MakeCircle(1003, 1));
    const auto fill = [&](const char* name) {
        return foe.Tip->GetNode().Get(std::string("Root/Show/Progress/") + name).Need<Image>().FillAmount();
    };
    EXPECT_FALSE(foe.Tip->GetNode().IsActive());
    Strike(foe, foe.FullHP() * 0.4f);
    EXPECT_TRUE(foe.Tip->IsActive());
    // A loss of 0.4 shows at once. After another 0.1 the slow bar still lags behind the value, but
    // healing sets it to full without a delay and hides the bar.
    EXPECT_FLOAT_EQ(fill("ProgressValue"), 0.6f);
    Strike(foe, foe.FullHP() * 0.1f);
    Fight(0.25f);
    EXPECT_GT(fill("ProgressSlowValue"), fill("ProgressValue"));
    foe.RecoveryAll();
    EXPECT_EQ(fill("ProgressSlowValue"), 1);
    EXPECT_FALSE(foe.Tip->IsActive());
}

TEST_F(FoeTest, WrongCirclesAreSkippedAndNamed) {
    const struct { int enemy; const char *settings, *fault; } cases[]{
        {1108, "", "Normal 生成圈不能配置离线冷却怪物"},
        {2108, "", "Boss 怪物必须使用 OnlyOne 生成圈"},
        {4711, "", "怪物资源尚未准备"},
        {1001, "spawnId=-1", "的 SpawnID 无效，已跳过。"}};
    // The log keeps growing from case to case, so each expected text has to be one that the cases
    // before don't write.
    for (const auto& each : cases) {
        const std::string text = "Area | AIMap AreaMask=Area_1\n  Center\n  Circle | EnemySpawnArea spawnId=1 enemyID="
            + std::to_string(each.enemy) + " " + each.settings + "\n";
        AIMap& area = Instantiate(*Template::Parse(text, "area")).Need<AIMap>();
        area.Init(*DataContral::CurrentWorld().AreaModels.at(0));
        EXPECT_FALSE(area.InitMap());
        EXPECT_TRUE(Logged(each.fault)) << each.fault << "\n" << log;
    }
}

TEST_F(FoeTest, TheLastKingBurnsOutAndIsWholeWhenHeReturns) {
    AssetPackageManager::Inst->BeginPrepareEnemies({6108});
    ASSERT_TRUE(PlayUntil([] { return AssetPackageManager::Inst->IsEnemyReady(6108); }, 20));
    EnemySpawnArea& circle = MakeCircle(6108, 10, "areaType=OnlyOne");
    const std::array<Node*, 3> chains{&Node::Create("A"), &Node::Create("B"), &Node::Create("C")};
    circle.BindBossChains(chains);
    const auto tilt = [&] { return chains[2]->LocalRotation().Degrees().z; };
    auto& king = dynamic_cast<RedAncientDemonAI&>(Foe(circle));
    const Renderer& skin = *king.dissolveRenderer;
    // The embers are a second material at the end of the list. Their amount sinks from 1 during
    // the first phase, and the material is taken off when that phase is over.
    const auto embers = [&] { return skin.Materials().back()->properties.Float(Property("_DissolveAmount")); };
    EXPECT_EQ(king.GetNode().GetAll<AI>().size(), 1u);
    // He returns once after burning out to the end and once after being switched off halfway. Both
    // ways must put everything back, which the checks at the start of the second round confirm for
    // the material.
    for (const bool goesAway : {false, true}) {
        ASSERT_EQ(skin.Materials().size(), 2u);
        EXPECT_EQ(embers(), 1);
        Strike(king, 1e9f);
        EXPECT_TRUE(king.IsSleep);
        Fight(king.firstPhaseDuration - 0.1f);
        EXPECT_TRUE(king.IsActive() && tilt() < 1);
        EXPECT_LT(embers(), 0.6f);
        // 0.1 were left of the first phase, so this goes 0.1 past its end and then through the
        // whole fall of the chains.
        Fight(0.2f + king.chainFallDuration);
        EXPECT_EQ(skin.Materials().size(), 1u);
        EXPECT_GT(tilt(), 24);
        if (goesAway) king.GetNode().SetActive(false);
        else EXPECT_TRUE(PlayUntil([&] { return !king.IsActive(); }, king.secondPhaseDuration));
        circle.ReviveSleepingEnemy();
        EXPECT_TRUE(king.IsActive() && !king.IsDeath && tilt() < 1);
    }
}

TEST_F(FoeTest, AFoeOfAnEventCountsHitsAndRoams) {
    const auto guest = Template::Parse("Guest | use enemy/Enemy | AI_Activity ID=1001\n"
                                       "  Model | ModelRenderer model=enemy_1001 | AnimationPlayer clips=enemy_1001"
                                       " | EnemyAnimController AnimSet=Config/Enemy/1001\n", "guest");
    AI& foe = Instantiate(*guest, {3, 0, 0}, {}).Need<AI>();
    foe.Init(nullptr);
    const float full = foe.HP;
    Strike(foe, 1e6f);
    Strike(foe, 2);
    // A blow of 1e6 and one of 2 together take 2: what counts is the number of hits, not their
    // strength.
    EXPECT_EQ(foe.HP, full - 2);
    foe.Hide();
    EXPECT_FALSE(foe.IsActive());
    foe.Show();
    EXPECT_TRUE(foe.IsActive() && foe.CurrentState() == AIState::Patrol);
    EXPECT_TRUE(dynamic_cast<WorldEnemyMoveAreaMode*>(foe.MoveAreaMode.Get()));
}

TEST_F(FoeTest, ABulletHurtsTheHeroOnceAndOnlyWhileHeIsUp) {
    const TemplateRef source = Template::Parse(
        "Bullet | layer Enemy | CapsuleCollider trigger | RigidBody kinematic gravity=false | BaseBullet SleepTime=0.5", "bullet");
    ObjectPool& pool = *Scenes::Find<Pool_OBJ>();
    const auto fire = [&](Vec3 place) -> Node& {
        Node& bullet = pool.Spawn(source, place, {});
        bullet.Need<BaseBullet>().Damage = 30;
        bullet.Need<BaseBullet>().Attacker = &Foe(*map->GetNode().Get("Circle").Get<EnemySpawnArea>());
        Fight(0.1f);
        return bullet;
    };
    MakeCircle(1001, 2);
    const float full = hero->HP;
    hero->SetPauseSource(PlayerPauseSource::UI, true);
    EXPECT_TRUE(fire(hero->Pos()).IsActive());
    hero->SetPauseSource(PlayerPauseSource::UI, false);
    // The bullet touched him during the pause and must not make up for it afterwards. With 0.1 and
    // 0.6 seconds it has outlived its SleepTime of 0.5.
    Fight(0.6f);
    EXPECT_EQ(hero->HP, full);
    EXPECT_FALSE(fire(hero->Pos()).IsActive());
    EXPECT_EQ(hero->HP, full - 30);
    Node& astray = fire(hero->Pos() + Vec3{5, 0, 0});    // the same one, with a life of its own
    // 0.1 in the helper and 0.3 here make 0.4, still within the 0.5 of its life; the next 0.2 end
    // it. Time from its earlier flight must not count.
    Fight(0.3f);
    EXPECT_TRUE(astray.IsActive());
    Fight(0.2f);
    EXPECT_FALSE(astray.IsActive());
    EXPECT_EQ(hero->HP, full - 30);
}
