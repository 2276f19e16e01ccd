/*
 * Tests skills from the bare range check up to the hero's own casting. Range and database checks
 * call the code directly. SkillTest feeds hand-made definitions to a lone SkillExecutor, lets
 * Fight pass the time, then compares the recorded SkillHit events, the blows on the dummies and
 * what is left lying in the scene. HeroSkillTest arms the hero instead and leaves the moment of
 * the cast to his SkillCaster, so those tests wait with PlayUntil.
 */
#include "engine/object/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/CombatActionShowPlayback.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/combat/ProjectileObj.h"
#include "game/combat/skills/DropActor.h"
#include "game/combat/skills/SkillExecutor.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/CombatPowerCalculator.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "tests/actors/FightTest.h"

using namespace AttackRangeUtility;

TEST(AttackRange, WhoStandsInAShape) {
    constexpr Vec3 east{1, 0, 0};
    struct Case { AttackRangeQuery query; AttackRangeTarget target; bool isIn; };
    // The last flag of a shape says whether the target's radius counts: 2.4 lies outside a circle
    // of 2 but inside 2 + 0.5, and height is ignored. A radius never widens a sector's angle: (2,
    // 1.9) stands at 43.5 degrees, within half of 90, while (2, 2.1) at 46.4 is out despite its
    // 0.4. The line is 8 long and 0.7 wide to each side, so 8.3 and 0.9 both fit once 0.4 is
    // added. A vertical direction falls back to +z, and a negative radius counts as zero.
    const Case cases[]{
        {Circle({}, 2, true), {{2.4f, 10, 0}, 0.5f}, true},
        {Circle({}, 2, false), {{2.4f, 0, 0}, 0.5f}, false},
        {Sector({}, east, 3, 90, true), {{2, 0, 1.9f}, 0}, true},
        {Sector({}, east, 3, 90, true), {{2, 0, 2.1f}, 0.4f}, false},
        {Sector({}, east, 3, 400, true), {{-3, 0, 0}, 0}, true},
        {Sector({}, east, 3, 10, true), {{0, 0, 0}, 0}, true},
        {Line({}, east, 8, 1.4f, true), {{8.3f, 0, 0.9f}, 0.4f}, true},
        {Line({}, east, 8, 1.4f, true), {{-0.5f, 0, 0}, 0.4f}, false},
        {Rectangle({}, {0, 5, 0}, 2, 1, true), {{0.4f, 0, 1.9f}, -3}, true},
        {{}, {{0.3f, 0, 0}, 0.4f}, false}};
    for (const Case& each : cases)
        EXPECT_EQ(Contains(each.query, each.target), each.isIn) << int(each.query.ShapeType) << " " << each.target.Position.x;
    // An offset is read as (right, forward). Facing east, the 2 ahead becomes +x, and the 1 to the
    // right becomes -z.
    EXPECT_EQ(ToWorldOffset({1, 2}, east), (Vec3{2, 0, -1}));
}

TEST(SkillDatabase, ItsFaultsAreNamed) {
    SkillDatabase database;
    // With no skills and no rows both faults are reported, one to a line, without a line break at
    // the end.
    EXPECT_EQ(database.ValidateDatabase(nullptr), "技能池为空。\nSkillData 尚未加载。");
    SkillDefinition lane, pool, drop;
    lane.SkillRange.ShapeType = AttackRangeShapeType::Line;
    lane.SkillRange.LineWidth = 0;
    lane.ReleaseDirection = SkillReleaseDirectionType::None;
    pool.SkillId = 2, pool.SkillName = "池", pool.ExecutionType = SkillExecutionType::AreaDuration;
    pool.ReleasePosition = SkillReleasePositionType::TargetPosition;
    pool.AreaDuration.AnchorMode = SkillAreaAnchorMode::FollowCaster;
    drop.ExecutionType = SkillExecutionType::DropLogic;
    drop.Drop.Count = 0;
    drop.Drop.ActorTemplate = Template::Load("Pool/Drop_Rib");
    // lane and drop never set a SkillId, so both carry the default 1001; that is where the
    // report's duplicate comes from. Its lines follow the skills in order first, then the
    // duplicate, then the rows.
    database.Skills = {lane, pool, drop};
    // Being in the catalogue is enough for an effect name, but a projectile's template must also
    // carry a ProjectileObj. That is why 火 passes as CastVfxName and fails as ProjectileName.
    database.ResourceCatalog.entries = {{"火", Template::Load("Pool/Hit")}, {"弹", Template::Load("Pool/Shot_Pearl")}};
    SkillData good, bad;
    good.SkillID = "Good", good.SkillConfigID = 2, good.CastVfxName = "火", good.ProjectileName = "弹";
    bad = good;
    bad.SkillID = "Bad";
    bad.SkillConfigID = 7;
    bad.AreaLoopVfxName = "水";
    bad.ProjectileName = "火";
    // The same bad row stands here twice: its duplicate ID is named once, yet its other three
    // faults are listed for both copies. Rows with an unusable ID are named by position, counted
    // from 1.
    const std::vector<SkillData> rows{good, bad, bad, {"a-b"}};
    EXPECT_EQ(database.ValidateDatabase(&rows), R"(技能【1001 - 新技能】的范围或执行方式需要释放方向，不能配置为“无”。
技能【1001 - 新技能】的技能主范围直线长宽必须大于 0。
技能【2 - 池】是持续区域，伤害段数 TickCount 必须大于 0。
技能【2 - 池】的持续区域使用“跟随释放者”，释放位置必须为“释放者位置”。
技能【1001 - 新技能】的落物数量必须大于 0。
技能ID【1001】重复，请保持技能ID唯一。
SkillData 的 SkillID【Bad】重复。
技能版本【Bad】引用的 SkillConfigID【7】不存在。
技能版本【Bad】的 AreaLoopVfxName【水】不在技能资源目录中。
技能版本【Bad】的 ProjectileName【火】缺少 ProjectileObj 组件。
技能版本【Bad】引用的 SkillConfigID【7】不存在。
技能版本【Bad】的 AreaLoopVfxName【水】不在技能资源目录中。
技能版本【Bad】的 ProjectileName【火】缺少 ProjectileObj 组件。
SkillData 第 4 条的 SkillID 为空或包含非法字符。)");
}

namespace {
// Casts whatever it is told, and counts.
class SkillTest : public FightTest {
protected:
    // The caster is looked up through the executor's node, so executor has to be initialised
    // first. Members are initialised in the order of their declaration, so keep executor declared
    // above caster.
    SkillTest() : executor(Place({30, 0, 0}).GetNode().Add<SkillExecutor>()), caster(executor.GetNode().Need<Dummy>()) {
        executor.SkillHit.Add([this](const SkillHitResult& hit) { hits.push_back({Time(), hit.Damage, int(hit.Targets.size())}); });
    }
    // The leading :: is needed because inside this class the plain name Time means this function.
    static float Time() { return float(::Time::Now()); }
    // The entry gets a raw pointer, so the definition must outlive the cast. The fixture owns a
    // copy behind a unique_ptr, which keeps its address when the vector grows, and a test may go
    // on changing its own skill without touching a running one.
    SkillRuntimeRef Make(const SkillDefinition& skill) {
        auto entry = std::make_shared<SkillRuntimeEntry>();
        entry->Definition = definitions.emplace_back(std::make_unique<SkillDefinition>(skill)).get();
        return entry;
    }
    // The list is cleared and the start noted before PlaySkill, because a skill without an
    // animation deals its hit inside that call. Afterwards would be too late: the first hit would
    // be wiped.
    void Cast(const SkillDefinition& skill, Callback<const SkillRuntimeRef&> onFinished = {}) {
        hits.clear();
        start = Time();
        EXPECT_TRUE(executor.PlaySkill(Make(skill), Context(), std::move(onFinished)));
    }
    SkillContextRef Context() {
        auto context = std::make_shared<SkillCastContext>();
        context->DamageBase = 100;
        context->TargetLayerMask = Const::AILayer;
        // Asked anew at each call instead of being copied, so a test can kill the caster while
        // something is still under way.
        context->IsCasterDead = [this] { return caster.IsDeath; };
        return context;
    }
    static int Left() { return int(Scenes::FindAll<RangeWarning>(false).size() + Scenes::FindAll<DropActor>(false).size()); }

    struct Hit { float time, damage; int count; };
    std::vector<Hit> hits;
    std::vector<std::unique_ptr<SkillDefinition>> definitions;
    SkillExecutor& executor;
    Dummy& caster;
    float start = 0;
};

SkillDefinition Area(float duration, int ticks, bool onStart) {
    SkillDefinition skill;
    skill.ExecutionType = SkillExecutionType::AreaDuration;
    skill.ReleaseDirection = SkillReleaseDirectionType::None;
    skill.SkillRange.Radius = 3;
    skill.AreaDuration.Duration = duration, skill.AreaDuration.TickCount = ticks, skill.AreaDuration.TickOnStart = onStart;
    return skill;
}
}

TEST_F(SkillTest, AnAreaDealsOneFullHitInEvenSteps) {
    Dummy& victim = Place({31, 0, 0});
    struct Case { int ticks; bool onStart; std::vector<float> times; };
    // The last tick falls on the end of the duration. With a tick at the start, 5 ticks leave 4
    // gaps, 2 / 4 = 0.5 s; without one, 4 ticks take 4 gaps of the same length. A single tick at
    // the start has no gap at all. However many ticks there are, they share the 100 between them,
    // 20 each for five and 25 each for four.
    for (const Case& each : {Case{5, true, {0, 0.5f, 1, 1.5f, 2}}, Case{4, false, {0.5f, 1, 1.5f, 2}}, Case{1, true, {0}}}) {
        const float before = victim.HP;
        Cast(Area(2, each.ticks, each.onStart));
        Fight(2.2f);
        ASSERT_EQ(hits.size(), each.times.size());
        for (size_t i = 0; i < hits.size(); i++) EXPECT_NEAR(hits[i].time - start, each.times[i], 0.02f);
        EXPECT_NEAR(before - victim.HP, 100, 0.1f);
    }

    SkillDefinition once = Area(2, 5, true);
    // Ticks come at 0, 0.5, 1, 1.5 and 2 s. By 0.8 s two have passed, but a target that was hit is
    // remembered and spared.
    once.SkillRange.HitOnce = true;
    once.AreaDuration.AnchorMode = SkillAreaAnchorMode::FollowCaster;
    victim.blows.clear();
    Cast(once);
    Fight(0.8f);
    EXPECT_EQ(victim.blows.size(), 1u);
    // The memory of who was hit includes the SpawnVersion, so a reused object counts as a new
    // target. The tick at 1 s strikes it again.
    victim.SpawnVersion++;                               // another life
    Fight(0.4f);
    EXPECT_EQ(victim.blows.size(), 2u);
    Dummy& far = Place({50, 0, 0});
    // The area moves along to x = 49, which leaves the victim at 31 behind and brings the dummy at
    // 50 within the radius of 3. Two ticks are still to come, and HitOnce allows one blow.
    caster.GetNode().SetPosition({49, 0, 0});
    Fight(1);
    EXPECT_EQ(far.blows.size(), 1u);
}

// An end that starts the next cast must not be mistaken for the end of that one.
TEST_F(SkillTest, AnInstantSkillMayBeFollowedByALongOneAndThatOneCanBeCalledOff) {
    Dummy& victim = Place({31, 0, 0});
    SkillDefinition slow;
    slow.ReleaseDirection = SkillReleaseDirectionType::None;
    slow.SkillRange.Radius = 3;
    // Copied before the clip and the charge are set, so this one has nothing to wait for and ends
    // within PlaySkill.
    SkillDefinition instant = slow;
    slow.Animation.SkillAnimation = MakeClip(1);
    slow.Charge.Enabled = true;
    int finished = 0;
    // The callback casts again while the first PlaySkill is still on the stack. The executor must
    // therefore have put away its own state before it calls back; clearing up afterwards would
    // erase the cast that has just begun.
    Cast(instant, [&](const SkillRuntimeRef&) {
        finished++;
        Cast(slow, [&](const SkillRuntimeRef&) { finished++; });
    });
    EXPECT_TRUE(executor.IsCasting());
    EXPECT_EQ(victim.blows.size(), 1u);
    Fight(0.5f);
    // This one object is the warning on the ground for the charging skill.
    EXPECT_EQ(Left(), 1);
    // A cancelled cast neither strikes nor reports its end, so finished stays at 1, and its
    // warning goes too.
    executor.CancelCurrentSkill(false);
    Fight(1);
    EXPECT_EQ(victim.blows.size(), 1u);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(Left(), 0);

    Cast(slow, [&](const SkillRuntimeRef&) { finished++; });
    // While a cast is running, another is refused, not queued: the blow that follows is the slow
    // skill's, falling between 0.95 and 1.05 s.
    EXPECT_FALSE(executor.PlaySkill(Make(instant), Context(), {}));
    Fight(0.95f);
    EXPECT_EQ(victim.blows.size(), 1u);
    Fight(0.1f);
    EXPECT_EQ(victim.blows.size(), 2u);
    EXPECT_EQ(finished, 2);
}

TEST_F(SkillTest, FallingThingsLandWhereTheGroundWarnsAndGoWithTheirCaster) {
    SkillDefinition skill;
    skill.ExecutionType = SkillExecutionType::DropLogic;
    skill.Animation.SkillAnimation = MakeClip(1);
    skill.Release.ReleaseTriggerNormalized = 0.5f;
    skill.Drop.Count = 3;
    skill.Drop.PointMode = DropPointMode::FixedOffsets;
    // Offsets are sideways and forward from a caster at x = 30, so things land at z = 2, 4 and 6.
    // Dummies stand under the first and last; the third is 1.5 beside the middle one and must stay
    // unhurt in all eight rounds, which is why its blows are checked once after the loops.
    skill.Drop.FixedOffsets = {{0, 2}, {0, 4}, {0, 6}};
    skill.Drop.ActorTemplate = Template::Load("Pool/Drop_Rib");
    skill.Drop.FallDuration = 0.6f;
    Dummy &near = Place({30, 0, 2}), &far = Place({30, 0, 6}), &aside = Place({31.5f, 0, 4});
    for (const auto spawn : {DropActorSpawnTiming::CastStart, DropActorSpawnTiming::Release})
        for (const auto release : {DropReleaseTiming::OnSpawn, DropReleaseTiming::OnSkillReleaseAll})
            for (const auto lock : {DropPointLockTiming::CastStart, DropPointLockTiming::Release}) {
                SCOPED_TRACE(int(spawn) * 100 + int(release) * 10 + int(lock));
                skill.Drop.ActorSpawnTiming = spawn, skill.Drop.ReleaseTiming = release, skill.Drop.PointLockTiming = lock;
                near.blows.clear();
                far.blows.clear();
                Cast(skill);
                // Long enough for the latest landing at 1.1 s and for the 1 s clip, since the next
                // round's cast would be refused while this one is running.
                Fight(1.3f);
                // Only if the things appear, are let go and have their points fixed at the start
                // do they land after the bare fall of 0.6 s. One of the three left to the release
                // is enough to add its 0.5 s, half of the 1 s clip, making 1.1.
                const bool isEarly = spawn == DropActorSpawnTiming::CastStart && release == DropReleaseTiming::OnSpawn
                    && lock == DropPointLockTiming::CastStart;
                // Three landings are reported although just two find somebody: a hit with no
                // targets raises the event as well.
                ASSERT_EQ(hits.size(), 3u);
                EXPECT_NEAR(hits[0].time - start, isEarly ? 0.6f : 1.1f, 0.02f);
                EXPECT_TRUE(near.blows.size() == 1 && far.blows.size() == 1);
                EXPECT_EQ(Left(), 0);
            }
    EXPECT_TRUE(aside.blows.empty());
}

// Of a blow and of a skill: evenly from edge to edge, the middle one straight ahead.
TEST_F(SkillTest, ShotsSpreadLikeAFan) {
    // Turns the shots in the scene into whole degrees, 0 being straight ahead along +z. Those
    // counted are switched off, so that the next call sees only newer ones.
    const auto angles = [] {
        std::vector<int> all;
        for (ProjectileObj* each : Scenes::FindAll<ProjectileObj>(false)) {
            const Vec3 way = each->GetNode().Forward();
            all.push_back(int(std::round(std::atan2(way.x, way.z) / DegreesToRadians)));
            each->GetNode().SetActive(false);
        }
        std::ranges::sort(all);
        return all;
    };
    // Five shots have four gaps, 60 / 4 = 15 degrees, from -30 to 30.
    const std::vector<int> fan{-30, -15, 0, 15, 30};
    SkillDefinition skill;
    skill.ExecutionType = SkillExecutionType::ProjectileLogic;
    skill.Projectile.ProjectileSet = std::make_shared<ProjectileSet>();
    skill.Projectile.FireMode = SkillProjectileFireMode::Spread, skill.Projectile.Count = 5, skill.Projectile.AngleSpread = 60;
    const SkillRuntimeRef cast = Make(skill);
    cast->ProjectileTemplate = Template::Load("Pool/Shot_Pearl");
    EXPECT_TRUE(executor.PlaySkill(cast, Context(), {}));
    EXPECT_EQ(angles(), fan);

    CombatActionShow show;
    show.Shot = {true, skill.Projectile.ProjectileSet, cast->ProjectileTemplate, ShotFireMode::Spread, 5, 0, 60, {}, 1};
    CombatActionShowContext scene;
    scene.RoutineHost = caster, scene.Attacker = &caster, scene.Owner = caster.GetNode(), scene.CanFireProjectile = true;
    CombatActionShowPlayback::Play(&show, scene);
    EXPECT_EQ(angles(), fan);
}

TEST_F(SkillTest, WhatIsFallingIsGoneWhenItsCasterDies) {
    SkillDefinition skill;
    skill.ExecutionType = SkillExecutionType::DropLogic;
    skill.Drop.ActorTemplate = Template::Load("Pool/Drop_Rib");
    Dummy& victim = Place({30.5f, 0, 0});
    Cast(skill);                                         // takes no time, but its thing falls for a while
    Fight(0.3f);
    Cast(skill);
    // Each cast leaves two objects behind, a warning and the thing above it. That the second cast
    // was accepted shows that a skill may be over while its things still fall.
    EXPECT_EQ(Left(), 4);
    caster.IsDeath = true;
    Fight(0.05f);
    EXPECT_EQ(Left(), 0);
    Fight(1);
    EXPECT_TRUE(victim.blows.empty());
    caster.IsDeath = false;
    Cast(skill);
    Fight(1);
    EXPECT_EQ(victim.blows.size(), 1u);
}

// ---- the hero's own

namespace {
class HeroSkillTest : public FightTest {
protected:
    SkillCaster& Caster() { return hero->GetNode().Need<SkillCaster>(); }
    SkillExecutor& Executor() { return hero->GetNode().Need<SkillExecutor>(); }
    // at() throws for a weapon without a skill, where [] would read past the end.
    void HurryUp() { Caster().RuntimeSkills().at(0)->CooldownRemaining = 0; }
};
}

// Within a fifth: while he casts he doesn't strike.
TEST_F(HeroSkillTest, EachWeaponDealsWhatItsPowerPromises) {
    for (int type = 1; type <= 6; type++)
        for (const int grade : {4, 6}) {
            SCOPED_TRACE(type * 100 + grade);
            Arm(type * 100 + grade);
            const WeaponItemModel& weapon = *hero->Weapon();
            // Within reach of the weapon, and with so much health that it outlasts the whole
            // fight.
            Dummy& dummy = Place({0, 0, 0.7f * weapon.AttRange()}, 1e9f);
            const float seconds = 240;                   // so long that one cast more, or a critical one, doesn't matter
            float struck = 0, cast = 0;
            FightInPlace(dummy, seconds);
            for (const DamageResult& blow : dummy.blows) {
                // Skill blows are told from strikes by two marks together, the main hand's
                // attributes and no damage flags.
                const bool isSkill = blow.AttributeContext == AttributeQueryContext::MainHand && blow.Flags == CombatDamageFlags::None;
                (isSkill ? cast : struck) += blow.FinalDamage;
            }
            const auto get = [](int id) { return PASystem::Inst().GetAttribute(id, AttributeQueryContext::MainHand); };
            const float normal = CombatPowerCalculator::GetMainAttackScale(&weapon)
                * CombatPowerCalculator::GetNormalAttackFactor(get(20010), get(20020), get(20030), get(20040), get(20050));
            const SkillRuntimeEntry& skill = *Caster().RuntimeSkills()[0];
            // The skill's share, in units of TotalDps: one cast is worth its hit scale times the
            // weapon's attack cycle and the multiplier, spread over the cooldown.
            const float added = CombatPowerCalculator::GetSkillHitScale(*skill.Definition) * weapon.BasicAttackCycle()
                * skill.DamageMultiplier / skill.Cooldown;
            EXPECT_NEAR(cast / seconds / hero->TotalDps(), added, added * 0.2f);
            EXPECT_NEAR((struck + cast) / seconds / hero->TotalDps(), normal + added, (normal + added) * 0.2f);
            // The next round places its own dummy, and this one must not draw the hero's attacks
            // then.
            DestroyNow(dummy.GetNode());
        }
}

TEST_F(HeroSkillTest, AfterAPauseOrADefeatHeFightsAndCastsOn) {
    Arm(504);
    Dummy &dummy = Place({0, 0, 1.5f}, 1e9f), &foe = Place({0, 0, 40});
    for (const bool isDefeat : {false, true}) {
        SCOPED_TRACE(isDefeat);
        HurryUp();
        ASSERT_TRUE(PlayUntil([&] { return Executor().IsCasting(); }, 3));
        // Far enough to be in the middle of the cast, but before its blow.
        Fight(0.2f);
        if (isDefeat) CombatDamageResolver::ApplyDamage({&foe, hero, 1e9f, CombatDamageSourceType::NormalAttack});
        else hero->SetPauseSource(PlayerPauseSource::UI, true);
        EXPECT_FALSE(Executor().IsCasting() || Caster().IsCastingSkill());
        const size_t before = dummy.blows.size();
        Fight(1);
        EXPECT_EQ(dummy.blows.size(), before) << "the blow that he had begun never falls";
        hero->SetPauseSource(PlayerPauseSource::UI, false);
        // After a defeat this waits for him to stand up again; after a pause it is true at once.
        // He is then put back at the origin, where the dummy is in reach.
        ASSERT_TRUE(PlayUntil([&] { return !hero->IsDeath && !hero->IsPause; }, 8));
        hero->TeleportTo({});
        EXPECT_TRUE(PlayUntil([&] { return dummy.blows.size() > before; }, 2));
        // A cast that was broken off has still used up its cooldown, so he can't simply repeat it.
        EXPECT_GT(Caster().RuntimeSkills()[0]->CooldownRemaining, 4);
        HurryUp();
        EXPECT_TRUE(PlayUntil([&] { return Executor().IsCasting(); }, 3));
        EXPECT_TRUE(PlayUntil([&] { return !Executor().IsCasting(); }, 1));
    }
}

TEST_F(HeroSkillTest, StarsThatFallWhenAPanelOpensAreGoneAndTheNextOnesFall) {
    Arm(404);
    Dummy& dummy = Place({0, 0, 3}, 1e9f);
    const auto isFalling = [] { return Scenes::Find<DropActor>(false) != nullptr; };
    HurryUp();
    ASSERT_TRUE(PlayUntil(isFalling, 3));
    hero->SetPauseSource(PlayerPauseSource::UI, true);
    Fight(0.05f);
    EXPECT_FALSE(isFalling());
    hero->SetPauseSource(PlayerPauseSource::UI, false);
    HurryUp();
    // Blows of the interrupted cast must not count. Of those that follow, only the ones whose
    // source is a skill are counted, since he may strike in between.
    dummy.blows.clear();
    ASSERT_TRUE(PlayUntil(isFalling, 3));
    ASSERT_TRUE(PlayUntil([&] { return !isFalling(); }, 2));
    EXPECT_EQ(std::ranges::count(dummy.blows, CombatDamageSourceType::Skill, &DamageResult::SourceType), 6);
}

TEST_F(HeroSkillTest, SkillsCoolDownFasterButNeverAtOnce) {
    struct Case { float reduction, cooldown; };
    // Weapon 104 has a cooldown of 9 s. A quarter off gives 6.75; 1.5 is cut to 0.8, which leaves
    // 9 * 0.2 = 1.8; a negative reduction counts as none. The attribute is set before arming, and
    // a fresh skill starts with its full cooldown still to run.
    for (const Case& each : {Case{0.25f, 6.75f}, Case{1.5f, 1.8f}, Case{-0.3f, 9}}) {
        SetAttribute(AttributeId::SkillCooldown, each.reduction);
        Arm(104);
        EXPECT_NEAR(Caster().RuntimeSkills().at(0)->CooldownRemaining, each.cooldown, 0.01f);
    }
    // A weapon without a skill also clears away the one that came with the last weapon.
    Arm(101);
    EXPECT_TRUE(Caster().RuntimeSkills().empty());
}
