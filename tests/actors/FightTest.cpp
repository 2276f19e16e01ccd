#include "tests/actors/FightTest.h"

#include "engine/base/Random.h"
#include "engine/physics/Physics.h"
#include "game/actors/PauseControl.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/GameSupport.h"
#include "game/core/Pool_Effect.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/progression/PASystem.h"
#include "game/progression/WeaponItemModel.h"
#include "game/progression/WeaponModel.h"

FightTest::FightTest() {
    Template::SkipUnknownComponents(true);
    Restart();
    Random().Seed(1);
    Node::Create("Clock").Add<GameSupport>();
    Node::Create("Effects").Add<Pool_Effect>();
    hero = Instantiate(*Template::Load("actors/MainPlayer")).Get<MainPlayer>();
    hero->Init();
}

Dummy& FightTest::Place(Vec3 position, float hitPoints) {
    Node& node = Node::Create("Dummy");
    node.SetLayer(Const::AILayerIndex);
    node.SetPosition(position);
    auto& body = node.Add<CapsuleCollider>();
    body.SetSize(0.4f, 1.6f);
    body.SetCentre({0, 0.8f, 0});
    body.SetTrigger(true);
    Dummy& dummy = node.Add<Dummy>();
    dummy.full = hitPoints;
    dummy.Init();
    return dummy;
}

void FightTest::Arm(int weaponID) {
    WeaponModel::Items created;
    ASSERT_TRUE(DataContral::Weapon().TryAddWeapons({FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, weaponID)}, false, &created));
    DataContral::Weapon().Equip(0, created.front()->ID());
}

void FightTest::SetAttribute(int typeID, float value) { PASystem::Inst().RefreshModifier(typeID, value, ModifierSource::System, "Test"); }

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
    Fight(0.75f * 3);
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
        Arm(type * 100 + 1);
        Fight(2.5f);
        EXPECT_GE(dummy.blows.size(), 2u) << type;
        EXPECT_GT(dummy.blows.empty() ? 0 : dummy.blows[0].FinalDamage, 0) << type;
        DestroyNow(dummy.GetNode());
        Fight(1.2f);
    }
    EXPECT_EQ(log.find("ShootPoint"), std::string::npos) << log;
}
