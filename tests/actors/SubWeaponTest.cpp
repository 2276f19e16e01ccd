// The weapons that float beside the hero.
#include "engine/object/Scene.h"
#include "game/actors/SubWeaponManager.h"
#include "game/combat/skills/SkillExecutor.h"
#include "game/core/DataContral.h"
#include "game/growth/CombatPowerCalculator.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "tests/actors/FightTest.h"

namespace {
// Seat 0 is the hand and has no agent; the tests look for the floating weapons from seat 1 up to
// seat 5.
class SubWeaponTest : public FightTest {
protected:
    SubWeaponTest() {
        // The hand starts empty, so the weapons at work are those a test seats itself. The loop
        // ends because each call unlocks one more seat, until six are open.
        DataContral::Weapon().UnEquip(0);
        while (DataContral::Weapon().UnlockFightIndex() < 6) DataContral::Weapon().AddUnlockFightIndex();
    }
    // Makes a new weapon of the table's row and equips it by its ID. On a seat that is taken it
    // replaces the weapon there, which is how the loops below go from type to type in seat 1.
    WeaponItemModel& Seat(int seat, int weaponID) {
        const auto weapon = AddWeapon(weaponID);
        DataContral::Weapon().Equip(seat, weapon->ID());
        return *weapon;
    }
    SubWeaponAgent* Agent(int seat) const { return hero->SubWeapons()->Agent(seat); }
    // How far the agent is from its slot, both in world space. The seat must have an agent, as the
    // pointer isn't checked.
    float DistanceFromHome(int seat) const {
        return Distance(Agent(seat)->GetNode().Position(), hero->SubWeapons()->GetSlotWorldPosition(seat));
    }
    // Adds up the blows of whatever source since the list was last cleared.
    static float Sum(const Dummy& dummy) {
        float sum = 0;
        for (const DamageResult& blow : dummy.blows) sum += blow.FinalDamage;
        return sum;
    }
};
}

TEST_F(SubWeaponTest, EachSeatBehindTheHandHasItsWeapon) {
    WeaponModel& weapons = DataContral::Weapon();
    Seat(0, 101);
    EXPECT_EQ(Agent(0), nullptr);
    Seat(2, 201);
    Seat(3, 304);
    // Refs rather than bare pointers: they turn false once the agent is destroyed, and the checks
    // below rely on that.
    const Ref<SubWeaponAgent> second = Agent(2), third = Agent(3);
    ASSERT_TRUE(second && third);
    EXPECT_LT(DistanceFromHome(3), 0.01f);
    EXPECT_LT(third->GetNode().Position().x, hero->Pos().x);
    // It floats in the scene, not as a child of the hero's node, so it has to follow him by its
    // own code.
    EXPECT_FALSE(third->GetNode().IsBelow(hero->GetNode()));

    // A level more must not rebuild the agent; unequipping or another weapon must. A frame is run
    // before each look, so the old agent may go at the end of it.
    weapons.GetCurrentWeapon(3)->AddLV();                // the same weapon
    EXPECT_EQ(Agent(3), third.Get());
    weapons.UnEquip(2);
    Fight(Frame90);
    EXPECT_FALSE(second);
    EXPECT_EQ(Agent(3), third.Get());
    Seat(3, 104);
    Fight(Frame90);
    EXPECT_FALSE(third);
    EXPECT_EQ(Agent(3)->WeaponId(), weapons.GetCurrentWeapon(3)->ID());
    // Being no children of his, the agents don't vanish with his node; they get two frames to
    // clear themselves away.
    Destroy(hero->GetNode());
    Fight(Frame90 * 2);
    EXPECT_TRUE(Scenes::FindAll<SubWeaponAgent>(false).empty());
}

// Somebody who walks across at a usual distance, out of the hero's own reach.
TEST_F(SubWeaponTest, EveryTypeHitsWhoWalksAsHardAsItsPowerSays) {
    for (int type = 1; type <= 6; type++) {
        SCOPED_TRACE(type);
        const WeaponItemModel& weapon = Seat(1, type * 100 + 1);
        Dummy& foe = Place({-3, 0, 4.5f});
        const float seconds = 12;
        const float attack =
            PASystem::Inst().GetAttributeWithExternalBase(AttributeId::Attack, weapon.Value(), AttributeQueryContext::SubWeapon);
        // Damage per second, from the attack with this weapon's value as its base. With 100
        // promised, 12 seconds must bring between 960 and 1440.
        const float promised = attack * weapon.DamageMultiplier();
        for (float time = 0; time < seconds; time += Frame90) {
            // There and back in five seconds: x is -3 at 0 s, -0.6 at 1 s, 3 at 2.5 s, and at 4 s
            // it is -0.6 again.
            const float phase = std::fmod(time, 5.f);
            foe.GetNode().SetPosition({-3 + 2.4f * (phase < 2.5f ? phase : 5 - phase), 0, 4.5f});
            Fight(Frame90);
        }
        EXPECT_NEAR(Sum(foe) / seconds, promised, promised * 0.2f);
        // The next lines read blows[0], so an empty list has to end the test here.
        ASSERT_FALSE(foe.blows.empty());
        EXPECT_EQ(foe.blows[0].AttributeContext, AttributeQueryContext::SubWeapon);
        EXPECT_EQ(foe.blows[0].Attacker, hero);
        Destroy(foe.GetNode());
        // A second without a foe, so that the next type doesn't begin in the middle of this fight.
        Fight(1);
    }
    EXPECT_FALSE(Logged("SubWeaponAgent")) << log;
}

TEST_F(SubWeaponTest, EveryTypeCastsItsSkillWhereItReaches) {
    for (int type = 1; type <= 6; type++) {
        SCOPED_TRACE(type);
        Seat(1, type * 100 + 4);
        Dummy& foe = Place({0, 0, 1.6f});
        // Fetched after Seat, since a new weapon brings a new agent with its own caster.
        SkillCaster& caster = Agent(1)->GetNode().Need<SkillCaster>();
        float dealt = 0;
        // The handler holds a reference to dealt, which lives for one round. No time passes
        // between the end of a round and the next Seat, which replaces this agent.
        Agent(1)->GetNode().Need<SkillExecutor>().SkillHit.Add([&](const SkillHitResult& hit) {
            // The event comes once for a hit with its list of targets: 10 damage on three of them
            // counts as 30.
            dealt += hit.Damage * float(hit.Targets.size());
        });
        // Ready at once, so three seconds are enough. A cooldown above 0 afterwards shows that the
        // cast went through.
        caster.RuntimeSkills().at(0)->CooldownRemaining = 0;
        Fight(3);
        for (const DamageResult& blow : foe.blows)       // shots hit by themselves, and can't be critical as a skill
            if (blow.SourceType == CombatDamageSourceType::Projectile && blow.Flags == CombatDamageFlags::None) dealt += blow.FinalDamage;
        EXPECT_GT(dealt, 0);
        EXPECT_GT(caster.RuntimeSkills().at(0)->CooldownRemaining, 0);
        Destroy(foe.GetNode());
        Fight(1);
    }
}

// Between two frames of a slow phone the fastest of them, a dagger, is there and gone.
TEST_F(SubWeaponTest, BladesReachAsFarAndStrikeAsOftenAtEveryFrameRate) {
    Dummy &foe = Place({}), &behind = Place({});
    for (const int weaponID : {301, 501}) {
        const WeaponItemModel& weapon = Seat(1, weaponID);
        for (const float rate : {18.f, 30.f, 60.f, 90.f}) {
            SCOPED_TRACE(fmt::format("{0} at {1}", weaponID, rate));
            constexpr float seconds = 20;
            foe.blows.clear();
            behind.blows.clear();
            for (float time = 0; time < seconds; time += 1 / rate) {
                foe.GetNode().SetPosition({0, 0, 5});    // blows push them away
                behind.GetNode().SetPosition({0, 0, 6.6f});
                // One frame of the rate under test, so Play is called directly; Fight would cut
                // the time into frames of 1/90 s.
                Play(1 / rate, 1 / rate);
            }
            // With a cycle of 0.8 s, 20 seconds make 25 blows, and 24 to 26 pass. The one behind
            // must have as many, so the blade has to go through to 6.6 at 18 frames a second too.
            EXPECT_NEAR(float(foe.blows.size()), seconds / weapon.BasicAttackCycle(), 1.5f);
            EXPECT_EQ(behind.blows.size(), foe.blows.size());
        }
    }
}

TEST_F(SubWeaponTest, FasterItStrikesAndCastsMoreOften) {
    Seat(1, 104);
    Dummy& foe = Place({0, 0, 1.6f}, 1e9f);
    // Runs the same 40 seconds from an empty list and counts strikes and casts apart, so the two
    // calls differ just by the attributes set between them.
    const auto fight = [&] {
        foe.blows.clear();
        FightInPlace(foe, 40);
        const auto count = [&](CombatDamageSourceType type) { return std::ranges::count(foe.blows, type, &DamageResult::SourceType); };
        return std::pair{count(CombatDamageSourceType::NormalAttack), count(CombatDamageSourceType::Skill)};
    };
    const auto [strikes, casts] = fight();
    // Without this, one cast after the change would pass against none before it.
    EXPECT_GT(casts, 0);
    SetAttribute(AttributeId::AttackSpeed, 1);
    SetAttribute(AttributeId::SkillCooldown, 0.5f);
    const auto [moreStrikes, moreCasts] = fight();
    // Multiplied first and divided after, in whole numbers: 40 strikes ask for more than 70, while
    // 7 / 4 by itself would be 1.
    EXPECT_GT(moreStrikes, strikes * 7 / 4);
    EXPECT_GT(moreCasts, casts * 3 / 2);
}

// All six at once, skills included, against one who stays where he is.
TEST_F(SubWeaponTest, TogetherTheyDealWhatTheCombatPowerSays) {
    for (const int grade : {4, 6}) {
        SCOPED_TRACE(grade);
        for (int seat = 0; seat < 6; seat++) Seat(seat, (seat + 1) * 100 + grade);
        const PASystem& attributes = PASystem::Inst();
        const float life = attributes.GetAttribute(AttributeId::Health) + attributes.GetAttribute(AttributeId::Recovery) / 0.9f;
        // Undoes the power formula, which is taken as (damage per second * life * 0.1) to the
        // power 0.59. With 50 a second and a life of 1000 the product is 5000 and the power about
        // 152; the root gives 5000 again, and 5000 / 100 is 50.
        const float promised = std::pow(CombatPowerCalculator::Calculate(attributes), 1 / 0.59f) / (life * 0.1f), seconds = 60;
        Dummy& foe = Place({0, 0, 1.6f}, 1e9f);
        FightInPlace(foe, seconds);
        EXPECT_NEAR(Sum(foe) / seconds, promised, promised * 0.2f);
        Destroy(foe.GetNode());
        Fight(1);
    }
}

TEST_F(SubWeaponTest, WhoGoesThroughAPortalTakesThemAlong) {
    Dummy& foe = Place({0, 0, 5});
    Seat(1, 501);
    const auto isHome = [&] { return DistanceFromHome(1) < 0.1f; };
    // Waits, for 300 frames at most, until the weapon has left its slot and is in the middle of an
    // attack that hasn't landed yet.
    for (int i = 0; i < 300 && (isHome() || !Agent(1)->IsBusy()); i++) Fight(Frame90);
    ASSERT_TRUE(Agent(1)->IsBusy() && foe.blows.empty());
    hero->TeleportTo({60, 0, 0});
    // Looked at in each frame, since a weapon that flew after him would be home at the end as
    // well. The attack it had begun must not land either.
    for (int i = 0; i < 60; i++) {
        Fight(Frame90);
        EXPECT_TRUE(isHome());
    }
    EXPECT_TRUE(foe.blows.empty());
}

// Any panel is a pause. The weapon comes home, strikes nobody meanwhile, and goes on afterwards.
TEST_F(SubWeaponTest, APauseOrADeathCallsItBack) {
    Dummy& foe = Place({0, 0, 5});
    Seat(1, 501);
    const auto isOut = [&] { return DistanceFromHome(1) > 1.5f; };
    for (const bool dies : {false, true}) {
        for (int i = 0; i < 300 && !isOut(); i++) Fight(Frame90);
        ASSERT_TRUE(isOut());
        // Cleared while the weapon is out, so a blow found later was struck after the call back.
        foe.blows.clear();
        if (dies) hero->AdjustHP(-1e9f);
        else hero->SetPauseSource(PlayerPauseSource::UI, true);
        // Before a frame has run: the pause or the death itself breaks off the attack, not the
        // next update.
        EXPECT_FALSE(Agent(1)->IsBusy());
        Fight(1);
        EXPECT_TRUE(foe.blows.empty());
        EXPECT_LT(DistanceFromHome(1), 0.05f);
        // After a death he needs these seconds to be back in the fight; after a pause the weapon
        // goes on at once.
        if (dies) Fight(5);
        else hero->SetPauseSource(PlayerPauseSource::UI, false);
        Fight(3);
        EXPECT_FALSE(foe.blows.empty());
    }
}
