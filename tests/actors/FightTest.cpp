/*
 * Plays fights with the real hero against dummies that record each blow they take. The fixture
 * builds a fresh world, and a test then places its dummies, arms the hero and lets time run with
 * Fight before it looks at the results. Many checks hang on the moment within a swing: with weapon
 * 101 nothing has landed after 0.1 seconds, and the first blow has by 0.25. Blows push a dummy
 * away, so longer tests have to put it back or allow for the distance.
 */
#include "tests/actors/FightTest.h"

#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Canvas.h"
#include "game/actors/PauseControl.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/GameSupport.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/BaseEnemy.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/world/pickups/CurrencyObj.h"

COMPONENT_TYPE(Dummy)

ClipRef MakeClip(float seconds, std::vector<ClipEvent> events) {
    auto clip = std::make_shared<Clip>();
    clip->length = seconds;
    clip->events = std::move(events);
    return clip;
}

FightTest::FightTest() {
    Restart();
    // A fixed seed makes chance fall the same way in each run.
    Random().Seed(1);
    Node::Create("Clock").Add<GameSupport>();
    Instantiate(*Template::Load("Pool/Pool_Effect"));
    hero = Instantiate(*Template::Load("actors/MainPlayer")).Get<MainPlayer>();
    hero->Init();
}

Dummy& FightTest::Place(Vec3 position, float hitPoints) {
    Node& node = Node::Create("Dummy");
    node.SetLayer(Const::AILayerIndex);
    node.SetPosition(position);
    auto& body = node.Add<CapsuleCollider>();
    body.SetSize(0.4f, 1.6f);
    // Half of the height of 1.6, so the body stands on the node's position instead of sinking into
    // the ground.
    body.SetCentre({0, 0.8f, 0});
    body.SetTrigger(true);
    Dummy& dummy = node.Add<Dummy>();
    dummy.full = hitPoints;
    dummy.Init();
    return dummy;
}

// Slot 0 takes the ID of the item just added, not the weapon's number in the table.
void FightTest::Arm(int weaponID) { DataContral::Weapon().Equip(0, AddWeapon(weaponID)->ID()); }

void FightTest::SetAttribute(int typeID, float value) { PASystem::Inst().RefreshModifier(typeID, value, ModifierSource::System, "Test"); }

// Fights in slices of 0.2 seconds and puts the dummy back after each, because the pushes would
// soon carry it out of reach and spoil a count of blows.
void FightTest::FightInPlace(const Dummy& dummy, float seconds) {
    const Vec3 place = dummy.Pos();
    for (float time = 0; time < seconds; time += 0.2f) {
        Fight(0.2f);
        dummy.GetNode().SetPosition(place);
    }
}

TEST_F(FightTest, HeStrikesTheNearestWithTheWholeComboAndEachBlowLandsOnItsFrame) {
    Dummy& far = Place({0, 0, 2.2f});
    Dummy& near = Place({0, 0, 1.5f});
    Arm(101);
    Fight(0.1f);
    EXPECT_EQ(hero->AttackEnemy, &near);
    EXPECT_TRUE(near.blows.empty());                     // still drawing back
    Fight(0.15f);
    EXPECT_EQ(near.blows.size(), 1u);
    EXPECT_EQ(far.blows.size(), 1u);                     // the edge goes through both
    // Three more cycles, with a little to spare in each, bring the count from one blow to four: a
    // whole combo of three and the first of the next.
    Fight((hero->BasicAttackCycle() + 0.05f) * 3);
    ASSERT_EQ(near.blows.size(), 4u);
    const auto damage = [&](size_t i) { return near.blows[i].RawDamage; };
    EXPECT_FLOAT_EQ(damage(0), hero->BasicAttackDamage());
    EXPECT_FLOAT_EQ(damage(1), damage(0));
    EXPECT_FLOAT_EQ(damage(2), damage(0) * 1.5f);        // the last of a combo is the hardest
    EXPECT_FLOAT_EQ(damage(3), damage(0));
}

TEST_F(FightTest, EveryWeaponHurts) {
    for (const int type : {1, 2, 3, 4, 5, 6}) {
        Dummy& dummy = Place({0, 0, 1.6f});
        // The first weapon of each type: 101, 201 and so on to 601. Types 2 and 4 must hurt by
        // projectile, the others by something else.
        Arm(type * 100 + 1);
        Fight(2.5f);
        ASSERT_GE(dummy.blows.size(), 2u) << type;
        EXPECT_GT(dummy.blows[0].FinalDamage, 0) << type;
        EXPECT_EQ(dummy.blows[0].SourceType == CombatDamageSourceType::Projectile, type == 2 || type == 4) << type;
        Destroy(dummy.GetNode());
        // Time for a swing or shot already under way to run out, so that it isn't counted for the
        // next weapon.
        Fight(1.2f);
    }
    EXPECT_FALSE(Logged("ShootPoint")) << log;
}

TEST_F(FightTest, ABladeReachesWhatLiesInItsCone) {
    Place({0, 0, 1});                                    // he faces this one
    Arm(101);                                            // 140 degrees
    // Puts a dummy 1.8 away at an angle from straight ahead, so that only the angle tells the two
    // apart.
    const auto at = [](float degrees) {
        return Vec3{1.8f * std::sin(degrees * DegreesToRadians), 0, 1.8f * std::cos(degrees * DegreesToRadians)};
    };
    // Half of 140 is 70, so 68 lies inside and -72 outside. At that distance 2 degrees are only
    // about 0.06, less than the body's width, so the middle of the body counts and not its edge.
    // The third stands almost on the hero's own spot, where there is hardly a direction to
    // measure, and must still be hit.
    Dummy &inside = Place(at(68)), &outside = Place(at(-72)), &within = Place({0.005f, 0, 0});
    hero->GetNode().SetRotation({});
    Fight(0.25f);
    EXPECT_EQ(inside.blows.size() + within.blows.size(), 2u);
    EXPECT_TRUE(outside.blows.empty());
}

TEST_F(FightTest, TheSignOfTheWayHomeShowsWhenThereIsSomethingToBringAndNobodyToFight) {
    const auto& sign = hero->GetNode().Get("Arrow/Pointer/Distance/Root").Need<CanvasGroup>();
    Fight(0.5f);
    EXPECT_LT(sign.alpha, 0.5f);
    // Something to bring home; with an empty bag the sign stayed dim.
    hero->TryCollectCurrency(CurrencyType::Gold, 5);
    Fight(0.5f);
    EXPECT_EQ(sign.alpha, 1);
    Dummy& dummy = Place({0, 0, 1.5f});
    Arm(101);
    Fight(1);
    EXPECT_LT(sign.alpha, 0.5f);
    // Out of reach, so the fight ends and the sign may come back while the gold is still in the
    // bag.
    dummy.GetNode().SetPosition({0, 0, 50});
    Fight(3);
    EXPECT_EQ(sign.alpha, 1);
}

TEST_F(FightTest, HeTurnsToTheNextWhenHisFoeFallsByAnotherHand) {
    Dummy &first = Place({0, 0, 1.2f}), &second = Place({0, 0, -1.8f});
    Arm(101);
    Fight(0.1f);
    EXPECT_EQ(hero->AttackEnemy, &first);
    // Kills the foe without a blow from the hero, who must notice it by himself and turn to the
    // one behind him.
    first.AdjustHP(-1e9f);
    Fight(0.1f);
    EXPECT_EQ(hero->AttackEnemy, &second);
    Destroy(second.GetNode());
    Fight(0.1f);
    EXPECT_FALSE(hero->IsAttacking);
}

TEST_F(FightTest, EveryCharacterSwingsTheWeaponInHisHand) {
    Dummy& dummy = Place({0, 0, 1.5f});
    Arm(101);
    for (const SkinItemData& skin : DataContral::ExcleData().m_SkinItemData) {
        SCOPED_TRACE(skin.Key);
        // The blows for the previous character have pushed it away.
        dummy.GetNode().SetPosition({0, 0, 1.5f});
        ASSERT_TRUE(hero->SelectSkin(skin.ID));
        const Node& weapon = *hero->WeaponGroupTra;
        // The weapon has to hang under the model of the chosen character, not under one that was
        // put away.
        EXPECT_TRUE(weapon.IsActive() && weapon.IsBelow(*hero->Model->Find(skin.Key)));
        const size_t before = dummy.blows.size();
        // Taken before the swing: if the weapon moves more than 0.05 from here, it follows the
        // hand.
        const Vec3 rest = weapon.Position();
        Fight(0.2f);
        EXPECT_GT(Distance(weapon.Position(), rest), 0.05f);
        Fight(0.8f);
        EXPECT_GT(dummy.blows.size(), before);
    }
    // An ID that is in no row is refused.
    EXPECT_FALSE(hero->SelectSkin(4711));
}

TEST_F(FightTest, CritsExtraStrikesAndLifeSteal) {
    Dummy& dummy = Place({0, 0, 1.5f});
    Arm(101);
    SetAttribute(20010, 1);                              // always critical
    SetAttribute(20050, 1);                              // always three strikes
    SetAttribute(20060, 0.25f);
    // Brings a hero at full health down to 1, which leaves room to see the healing: with 100 the
    // change is -99.
    hero->AdjustHP(1 - hero->FullHP());
    const float hurt = hero->HP;
    Fight(0.25f);
    // One swing, three blows: the stroke itself and two additional ones.
    ASSERT_EQ(dummy.blows.size(), 3u);
    const float crit = PASystem::Inst().GetAttribute(20020, AttributeQueryContext::MainHand);
    for (const DamageResult& blow : dummy.blows) {
        EXPECT_TRUE(blow.IsCrit);
        // A critical factor below 1 may not weaken a blow.
        EXPECT_NEAR(blow.FinalDamage, blow.RawDamage * std::max(1.f, crit), 0.01f);
    }
    EXPECT_FALSE(dummy.blows[0].IsAdditionalHit());
    EXPECT_TRUE(dummy.blows[1].IsAdditionalHit() && !dummy.blows[1].Knockback.IsActive());
    // Each of the three blows heals a quarter of its damage: at 20 apiece that is 15, so he goes
    // from 1 to 16, but never above his full health.
    EXPECT_NEAR(hero->HP, std::min(hero->FullHP(), hurt + 0.25f * 3 * dummy.blows[0].FinalDamage), 0.1f);
}

TEST_F(FightTest, TwiceAsFastHeStrikesMoreOften) {
    Dummy& dummy = Place({0, 0, 1.5f});
    Arm(101);
    FightInPlace(dummy, 10);
    // Takes the count and empties the list, so the second round starts from zero.
    const size_t usual = std::exchange(dummy.blows, {}).size();
    SetAttribute(AttributeId::AttackSpeed, 1);
    FightInPlace(dummy, 10);
    // Asks for more than 1.75 times as many and not for exactly double, since a swing may be cut
    // off at the end: after 10 blows, at least 18.
    EXPECT_GT(dummy.blows.size(), usual * 7 / 4);
}

TEST_F(FightTest, ABlowPushesBackAndOnlyTheModelHops) {
    Dummy& dummy = Place({0, 0, 2});
    // A push of 3 carries the dummy from 2 to 5. After 0.3 seconds it is still sliding, after 0.65
    // it has arrived, and its own height stays 0.
    DamageRequest request(hero, &dummy, 1, CombatDamageSourceType::NormalAttack, {3, 1}, {0, 0, 0}, false);
    CombatDamageResolver::ApplyDamage(request);
    Fight(0.3f);
    EXPECT_TRUE(dummy.IsKnockbackActive());
    EXPECT_GT(dummy.Pos().z, 3);
    EXPECT_EQ(dummy.Pos().y, 0);
    Fight(0.35f);
    EXPECT_FALSE(dummy.IsKnockbackActive());
    EXPECT_NEAR(dummy.Pos().z, 5, 0.01f);
}

TEST_F(FightTest, WhatAFullBagLeftIsHisOnceItHoldsMore) {
    Instantiate(*Template::Load("Pool/Pool_OBJ"));
    hero->TryCollectCurrency(CurrencyType::Gold, hero->Capacity);
    CurrencyObj* const coin = CurrencyObj::Take();
    ASSERT_TRUE(coin);
    // Dropped at his feet while the bag is full, so it must still lie there after four seconds.
    coin->ConfigureDrop(CurrencyType::Gold, 7);
    coin->PutOut(hero->Pos(), 0);
    Fight(4);
    ASSERT_TRUE(coin->IsLying());
    hero->SetInfiniteCapacity();
    // No time passes in between: the larger bag itself must fetch the coin, without a step or a
    // frame.
    EXPECT_FALSE(coin->IsLying());
}

TEST_F(FightTest, DefeatEmptiesTheBagAndHeGetsUpAtHome) {
    const Vec3 home = hero->Pos();
    hero->TeleportTo({6, 0, 3});
    EXPECT_TRUE(hero->TryCollectCurrency(CurrencyType::Gold, hero->Capacity - 5));
    // Only 5 of the 20 fit, yet the answer is true because something was taken. The next coin
    // finds no room and gets false, while a diamond is still accepted by the full bag.
    EXPECT_TRUE(hero->TryCollectCurrency(CurrencyType::Gold, 20));
    EXPECT_EQ(hero->ResourcesWeight(), hero->Capacity);
    EXPECT_FALSE(hero->TryCollectCurrency(CurrencyType::Gold, 1));
    EXPECT_TRUE(hero->TryCollectCurrency(CurrencyType::Diamond, 1));

    Dummy& foe = Place({6, 0, 4});
    Arm(101);
    // Long enough to begin a blow but not to land it; his defeat must break it off.
    Fight(0.1f);
    const int life = hero->SpawnVersion;
    CombatDamageResolver::ApplyDamage({&foe, hero, 1e6f, CombatDamageSourceType::NormalAttack});
    EXPECT_TRUE(hero->IsDeath && hero->IsPause && !hero->IsAttacking);
    EXPECT_EQ(hero->CombatTargetPos(), BasePlayer::FarPoint);
    // Someone who has fallen can't be hit again.
    EXPECT_FALSE(CombatDamageResolver::ApplyDamage({&foe, hero, 1, CombatDamageSourceType::NormalAttack}).IsHit);
    Fight(5);
    EXPECT_FALSE(hero->IsDeath || hero->IsPause);
    EXPECT_EQ(hero->HP, hero->FullHP());
    // A new number for the new life, by which the old one can be told apart.
    EXPECT_NE(hero->SpawnVersion, life);
    EXPECT_EQ(hero->TempResources(), MainPlayer::Resources{});
    EXPECT_LT(Distance(hero->Pos(), home), 0.01f);
    EXPECT_TRUE(foe.blows.empty());                      // the blow that he had begun never landed

    foe.GetNode().SetPosition({0, 0, 1.5f});
    Fight(1);
    EXPECT_FALSE(foe.blows.empty());                     // he fights again
}

TEST_F(FightTest, APauseBreaksABlowOffAndEveryHolderMustLetGo) {
    Dummy& dummy = Place({0, 0, 1.5f});
    Arm(101);
    Fight(0.1f);
    hero->SetPauseSource(PlayerPauseSource::UI, true);
    {
        // Two holds on the same source, on top of the one for UI. Letting go of UI doesn't free
        // him; he stays paused until both holds end with the block.
        PauseHold one(PlayerPauseSource::Presentation), two(PlayerPauseSource::Presentation);
        hero->SetPauseSource(PlayerPauseSource::UI, false);
        Fight(1);
    }
    EXPECT_TRUE(dummy.blows.empty());
    EXPECT_FALSE(hero->IsPause);
    Fight(0.3f);
    // Had the broken blow been resumed or kept, there would be another count here.
    ASSERT_EQ(dummy.blows.size(), 1u);
    EXPECT_FLOAT_EQ(dummy.blows[0].RawDamage, hero->BasicAttackDamage());    // the combo begins anew
    EXPECT_THROW(hero->SetPauseSource(PlayerPauseSource(3), true), ArgumentOutOfRange);
}

TEST_F(FightTest, HeTurnsToTheNearestAndWalksWhereHeIsSent) {
    Place({-1.5f, 0, 0});
    Arm(101);
    Fight(0.25f);
    EXPECT_LT(AngleBetween(hero->GetNode().Forward(), {-1, 0, 0}), 5);
    // Far from the dummy, so that he turns where he walks and not towards a foe.
    hero->TeleportTo({20, 0, 0});
    Fight(1.5f);
    Device::SetKey(Key::W, true);
    Device::SetKey(Key::D, true);
    Fight(1);
    Device::SetKey(Key::W, false);
    Device::SetKey(Key::D, false);
    const Vec3 way = hero->Pos() - Vec3{20, 0, 0};
    // Two keys at once may not make him faster: in one second he covers his speed, shared equally
    // by both axes. At speed 5 that is about 3.5 on each.
    EXPECT_NEAR(way.Length(), hero->Speed, hero->Speed * 0.05f);
    EXPECT_NEAR(way.x, way.z, 0.05f);
    EXPECT_LT(AngleBetween(hero->GetNode().Forward(), way), 3);
    Fight(0.1f);
    EXPECT_FALSE(hero->IsMoveing);
}

TEST_F(FightTest, AFallenFoeTeachesAndPays) {
    Navigation::Rebuild();
    BaseEnemy& foe = Instantiate(*Template::Load("enemy/1001"), {0, 0, 1.5f}, {}).Need<BaseEnemy>();
    foe.Init(nullptr);
    SetAttribute(AttributeId::ExperienceBonus, 0.25f);
    SetAttribute(AttributeId::GoldBonus, 1);
    // The bonus was set after Init and still counts: 1 on top of the usual 1 doubles the coins.
    EXPECT_EQ(foe.CurrencyRewards[0].Amount, 2 * foe.Data->CoinNum);
    Arm(106);
    const int64_t before = DataContral::EXP().LV();
    Fight(3);
    EXPECT_TRUE(foe.IsDeath);
    // LV() is compared as an amount of experience here, not as a level. A bonus of 0.25 makes 5/4,
    // so a foe worth 8 gives 10.
    EXPECT_EQ(DataContral::EXP().LV() - before, foe.Exp() * 5 / 4);
}
