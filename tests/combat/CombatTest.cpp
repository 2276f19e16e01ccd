/*
 * Tests the parts of a fight from the inside out. The action driver plays a clip and tells its
 * events, the runtime decides when the next attack of a combo is asked for, and the resolver turns
 * a request into blows on a target. The first tests step these parts by hand with made-up attacks,
 * and the FightTest ones use the real scene for damage, shots and effects. Time passes just where
 * a test runs frames or ticks, so the order of those calls is part of what is tested.
 */
#include "engine/Frame.h"
#include "engine/object/Template.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/combat/CombatFxParticleSpeedCache.h"
#include "game/combat/CommonAnimActionDriver.h"
#include "game/combat/CommonAnimSet.h"
#include "game/combat/CommonCombatRuntime.h"
#include "game/combat/LifeStealTipContext.h"
#include "game/combat/ProjectileObj.h"
#include "game/core/effects/Pool_Effect.h"
#include "tests/actors/FightTest.h"

namespace {
// The clip lasts one second, so at its own speed an event's normalised time is also its second.
CommonAnimActionData MakeAttack(std::vector<CommonAnimActionEvent> events) {
    CommonAnimActionData attack;
    attack.Clip = MakeClip(1);
    attack.Events = std::move(events);
    return attack;
}

// Writes down what the driver tells, and breaks off where it is told to.
class Owner : public Object {
public:
    Owner() {
        driver.Initialize(Node::Create("Body").Add<AnimationPlayer>(), CommonAnimLayerConfig::WithHold(0, 1, 2, 3));
        driver.ActionEventTriggered.Add(Bind<&Owner::OnEvent>(this));
        driver.ActionFinished.Add(Bind<&Owner::OnFinished>(this));
    }
    void OnEvent(const CommonAnimActionEventContext& event) {
        // Written down before the stop, so the event that breaks off the action is still in the
        // list.
        heard += event.Key + " ";
        if (event.Key == stopsAt) driver.StopAction(true, 0);
    }
    void OnFinished(const CombatActionContext&, int token) {
        // A finished action adds "end"; one broken off by StopAction doesn't, which the last check
        // of the events test relies on.
        heard += "end ";
        lastToken = token;
    }
    void Play(const CommonAnimActionData& attack, float duration) {
        CombatActionContext context;
        context.Action = CombatActionDataFactory::FromCommonAction(attack, duration, 0.1f);
        ASSERT_TRUE(driver.PlayAction(context));
    }
    void Run(float seconds) {
        // Half a step is taken off so that rounding can't add one: 0.2 seconds are exactly 20
        // steps.
        for (float t = 0; t < seconds - 0.005f; t += 0.01f) {
            Frame::Run(0.01f);
            driver.Tick(0.1f, 0.1f);
        }
    }

    CommonAnimActionDriver driver{false};
    std::string heard, stopsAt = "-";
    int lastToken = 0;
};
}

TEST(CombatAction, EventsComeOnceInTheOrderOfTheListAndMayStopIt) {
    using enum CombatActionEventType;
    // Two events share the moment 0.5, so their order can come from the list alone.
    const CommonAnimActionData attack = MakeAttack({{0, Start, "start"}, {0.5f, Hit, "hit"}, {0.5f, Custom, "dust"}, {1, End, "last"}});
    Owner owner;
    owner.Play(attack, 0.5f);                            // twice as fast as the clip
    // At double speed 0.2 s is 0.4 of the clip, still before the hit; 0.1 s more makes 0.6 and
    // brings both events of the middle.
    owner.Run(0.2f);
    EXPECT_EQ(owner.heard, "start ");
    owner.Run(0.1f);
    EXPECT_EQ(owner.heard, "start hit dust ");
    owner.driver.HoldAction(0.05f);                      // a moment's stand doesn't make it longer
    // 0.52 s in all, just past the 0.5 asked for. If the hold of 0.05 were added to the length,
    // the action would still be playing here.
    owner.Run(0.22f);
    EXPECT_EQ(owner.heard, "start hit dust last end ");
    EXPECT_FALSE(owner.driver.HasPlayingAction());

    owner.heard.clear();
    owner.stopsAt = "hit";
    owner.Play(attack, 0);                               // as long as the clip
    // The token belongs to the first action, which is over, so the second must play on untouched.
    owner.driver.FadeOutActionLayerIfOwner(owner.lastToken, 0);              // an old one has no say
    owner.Run(1.5f);
    // Dust has the same moment as the hit, yet the stop inside the hit's handler keeps it and all
    // that follows away.
    EXPECT_EQ(owner.heard, "start hit ");
}

TEST(CombatAction, AnAttackTakesItsMomentFromTheClip) {
    CommonAnimSet set;
    set.NormalAttacks = {MakeAttack({})};
    set.NormalAttacks[0].Clip = MakeClip(0.5f, {{0.2f, "Hit", ""}, {0.3f, "Ring", ""}});
    set.TakeClipEvents();
    const auto& events = set.NormalAttacks[0].Events;
    ASSERT_EQ(events.size(), 2u);
    // Seconds become a share of the clip: 0.2 of 0.5 is 0.4. The name Hit turns into the type of
    // that name; another, such as Ring, is kept as a custom event.
    EXPECT_FLOAT_EQ(events[0].NormalizedTime, 0.4f);
    EXPECT_EQ(events[0].Type, CommonAnimActionEventType::Hit);
    EXPECT_EQ(events[1].CustomEventName, "Ring");
}

TEST(CombatRuntime, TheComboGoesRoundAndBeginsAnewAfterAPause) {
    const std::vector<CommonAnimActionData> attacks(3, MakeAttack({}));
    CommonCombatRuntime::ActionList list;
    for (const auto& attack : attacks) list.push_back(CombatActionDataFactory::FromCommonAction(attack, 0.1f, 0.1f));
    CommonCombatRuntime runtime;
    std::string steps;
    runtime.ActionRequested.Add([&](const CombatActionContext& action) { steps += char('0' + action.ComboIndex); });
    Node& target = Node::Create("Target");
    runtime.SetNormalAttacks(list, 0, 1);
    runtime.SetTarget(&target);
    runtime.Tick(0.1f);
    // With no interval, the finish itself asks for the next attack: the tick gave 0, and the three
    // finishes give 1, 2 and 0 again.
    for (int i = 0; i < 3; i++) EXPECT_EQ(runtime.NotifyActionFinished(), CombatActionFinishResult::ChainNext);
    EXPECT_EQ(steps, "0120");

    runtime.UpdateNormalAttackTiming(list, 0.5f);
    EXPECT_EQ(runtime.NotifyActionFinished(), CombatActionFinishResult::EnterInterval);
    // The clock moves on by 1.1, but the interval of 0.5 counts what Tick is given: 0.3 is too
    // little, 0.6 is enough. The combo has lapsed meanwhile, so step 0 follows and not 1.
    Frame::Run(1.1f);
    runtime.Tick(0.3f);
    EXPECT_EQ(steps, "0120");                            // still waiting
    runtime.Tick(0.3f);
    EXPECT_EQ(steps, "01200");

    runtime.SetTarget(nullptr);
    EXPECT_EQ(runtime.State(), CombatRuntimeState::PlayingAction);           // it plays out
    EXPECT_EQ(runtime.NotifyActionFinished(), CombatActionFinishResult::StopCombat);
}

TEST(CombatRuntime, WhereFramesAreLongItStrikesAsOften) {
    const CommonAnimActionData attack = MakeAttack({});
    Node& target = Node::Create("Target");
    for (const float frame : {0.01f, 0.2f}) {
        CommonCombatRuntime runtime;
        int blows = 0;
        runtime.ActionRequested.Add([&](const CombatActionContext&) { blows++; });
        runtime.SetNormalAttacks({CombatActionDataFactory::FromCommonAction(attack, 0.1f, 0.1f)}, 0.5f, 1);
        runtime.SetTarget(&target);
        for (float time = 0; time < 20; time += frame) {
            runtime.Tick(frame);
            runtime.NotifyActionFinished();
        }
        // An interval of 0.5 makes 40 blows in 20 seconds. With frames of 0.2 a wait rounded up to
        // 0.6 would make about 33, so the time left over has to be carried on.
        EXPECT_NEAR(blows, 40, 2) << frame;
    }
}

TEST(LifeSteal, OneNumberForAnAttack) {
    struct { float sum = 0; int count = 0; } shown;
    const auto show = [&](float amount) {
        shown.sum += amount;
        shown.count++;
    };
    ICombat* const one = reinterpret_cast<ICombat*>(8);                      // only compared
    ICombat* const other = reinterpret_cast<ICombat*>(16);
    LifeStealTipContext blow(LifeStealTipMode::MeleeHitEvent, show), shot(LifeStealTipMode::RangedAttack, show);
    blow.Record(one, 3);
    blow.Record(other, 4);
    blow.CompleteRangedTarget(one);
    // Shows 3 + 4 as one number. The call for a ranged target before it does nothing in this mode,
    // and the 9 recorded afterwards isn't shown even by Complete.
    blow.CompleteMeleeHitEvent();
    blow.Record(one, 9);
    blow.Complete();
    EXPECT_EQ(shown.sum, 7);
    shot.Record(one, 3);
    shot.Record(other, 4);
    // Finishing the other target, or a melee hit, shows nothing. Finishing the first shows its 3,
    // which takes the sum from 7 to 10; the 4 stays out.
    shot.CompleteRangedTarget(other);
    shot.CompleteMeleeHitEvent();
    EXPECT_EQ(shown.count, 1);
    shot.CompleteRangedTarget(one);
    EXPECT_EQ(shown.sum, 10);
}

TEST_F(FightTest, DamageIsRoundedAndPointlessBlowsMiss) {
    Dummy &attacker = Place({0, 0, 50}), &defender = Place({0, 0, 51});
    const auto blow = [&](float amount) {
        return CombatDamageResolver::ApplyDamage({&attacker, &defender, amount, CombatDamageSourceType::Environment});
    };
    // Rounded to two places, with a half going to the even digit: 12.125 becomes 12.12 and 12.375
    // becomes 12.38. Both are exact in binary, so they are true halves.
    EXPECT_FLOAT_EQ(blow(12.125f).FinalDamage, 12.12f);
    EXPECT_FLOAT_EQ(blow(12.375f).FinalDamage, 12.38f);
    EXPECT_FALSE(blow(0).IsHit || blow(-5).IsHit || blow(NAN).IsHit);
    // The blows without effect aren't reported to the one they were meant for.
    EXPECT_EQ(defender.blows.size(), 2u);
    attacker.attributes = {{20010, 1.f}, {20020, 0.5f}, {20050, 1.f}};
    DamageRequest request(&attacker, &defender, 10, CombatDamageSourceType::NormalAttack);
    request.Flags = WeaponHitFlags;
    EXPECT_FLOAT_EQ(CombatDamageResolver::ApplyDamage(request).FinalDamage, 10);             // a crit never weakens
    // With these attributes one request makes three blows, from 2 to 5 in the list. The result
    // returned is the first one's.
    EXPECT_EQ(defender.blows.size(), 5u);
    defender.HP = 15;
    // 10 of the 15 go with the first strike, so its result says he lives; the second brings the
    // death, counted once.
    EXPECT_FALSE(CombatDamageResolver::ApplyDamage(request).WasKilled);      // the second strike kills, and there is no third
    EXPECT_EQ(defender.blows.size(), 7u);
    EXPECT_EQ(defender.deaths, 1);
    EXPECT_FALSE(blow(5).IsHit);
}

// Also on a slow phone, where a frame takes a shot past several of them.
TEST_F(FightTest, ShotsPierceBurstAndForgetWhoCameBackToLife) {
    float frame = Frame90;
    // The set is a copy, so the life time given here doesn't reach the caller's.
    const auto shoot = [&](ProjectileSet set, Attacked* target, Vec3 direction) {
        set.LifeTime = 1;
        ShotContext shot;
        shot.Attacker = hero;
        shot.Target = target;
        shot.Direction = direction;
        shot.Damage = 5;
        shot.TargetLayer = Const::AILayer;
        ProjectileObj& projectile = *Instantiate(*Template::Load("Pool/Shot_Dart"), {40, 0.8f, 0}, {}).Get<ProjectileObj>();
        projectile.Init(std::make_shared<ProjectileSet>(set), shot);
        // Raised after Init, so the shot still holds the number of the life it was aimed at. The
        // condition adds 1 or 0.
        if (target) target->SpawnVersion += set.PierceCount == 9;            // another life, for the last case
        // Longer than the shot's life of 1 s, so by the end it must be spent, whether it hit or
        // not.
        Play(1.2f, frame);
        EXPECT_FALSE(projectile.IsReady());
    };
    std::vector<Dummy*> row;
    for (int i = 0; i < 4; i++) row.push_back(&Place({40, 0, 3 + 1.5f * float(i)}));
    // One digit for each of the row, nearest first, and the lists are emptied for the next shot.
    // It holds up to nine blows each.
    const auto struck = [&] {
        std::string counts;
        for (Dummy* each : row) {
            counts += char('0' + each->blows.size());
            each->blows.clear();
        }
        return counts;
    };
    // At 15 frames a second a speed of 30 is 2 units a frame, more than the 1.5 between two of
    // them, so looking at the end of each step alone would miss some.
    for (const float each : {1 / 15.f, Frame90}) {
        frame = each;
        ProjectileSet set;
        set.Speed = 30;
        shoot(set, nullptr, {0, 0, 1});
        EXPECT_EQ(struck(), "1000");
        set.HitPolicy = ProjectileHitPolicy::PierceTargets;
        shoot(set, nullptr, {0, 0, 1});
        EXPECT_EQ(struck(), "1100");
        set.HitPolicy = ProjectileHitPolicy::PassThrough;
        shoot(set, nullptr, {0, 0, 1});
        EXPECT_EQ(struck(), "1111");
        set.HitPolicy = ProjectileHitPolicy::AreaOnHit;
        // Around the first one struck, the second is 1.5 away and inside; the third is 3 away and
        // outside.
        set.HitRadius = 2;
        shoot(set, nullptr, {0, 0, 1});
        EXPECT_EQ(struck(), "1100");
    }

    ProjectileSet set;
    set.MoveType = ProjectileMoveType::Homing;
    Dummy& aside = Place({45, 0, 4});
    // Aimed beside the target, so it has to turn on its way to hit.
    shoot(set, &aside, {0.5f, 0, 1});
    EXPECT_EQ(aside.blows.size(), 1u);
    struck();
    // 9 is the mark shoot looks for to give the target another life. The count of blows stays at
    // 1: the shot must not follow or hit the one who came back.
    set.PierceCount = 9;
    shoot(set, &aside, {0, 0, -1});
    EXPECT_EQ(aside.blows.size(), 1u);
}

TEST_F(FightTest, ASlashIsSeenToItsEndHoweverFastTheBlow) {
    Node& slash = *Pool_Effect::GetResources(Template::Load("Pool/Slash"), 1);
    CombatFxParticleSpeedCache::ApplyTo(slash, 2);
    const ClipState& sweep = *slash.Need<AnimationPlayer>().Current();
    float seen = 0;
    while (slash.IsActive()) {
        // Read before the frame runs, so the last value is from a moment when the slash was still
        // active. At double speed it must yet get past nine tenths of its sweep before the pool
        // takes it back.
        seen = sweep.NormalisedTime();
        Fight(0.01f);
    }
    EXPECT_GT(seen, 0.9f);
}
