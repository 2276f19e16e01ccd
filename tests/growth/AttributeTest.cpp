/*
 * Checks how attribute modifiers add up and when a change is announced, from a bare system up to
 * the running game. The first tests set modifiers by source on a small system of their own and
 * compare sums and logged events. The player tests change weapons, character and level, then read
 * the results from the shared PASystem. The last one checks the combat power formulas by
 * themselves.
 */
#include "engine/Frame.h"
#include "engine/object/Node.h"
#include "game/core/GameSupport.h"
#include "game/growth/AttributeSystemRegistry.h"
#include "game/growth/CombatPowerCalculator.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/PASystem.h"
#include "game/growth/SkinModel.h"
#include "tests/growth/GrowthTest.h"

namespace {
// A bare system for the tests: every condition gets the same answer from isConditionTrue, and
// requests to sync persistent modifiers are counted in synced instead of carried out.
struct Attributes : BaseAttributeSystem {
    bool isConditionTrue = false;
    int synced = 0;
    Attributes() { Init(); }
    bool EvaluateCondition(AttributeConditionType, int) const override { return isConditionTrue; }
    void SyncPersistentModifiersToPlayerInfo() override { synced++; }
};
}

TEST(Attributes, PercentagesRaiseTheWholeValueAndEachChangeIsToldOnce) {
    Attributes attributes;
    EventLog log;
    log.On<Events::OnAttributeRefresh>("changed");
    attributes.SetBaseValue(1001, 100);
    attributes.RefreshModifier(1001, 30, ModifierSource::System, "Levels");
    // The same source replaces its value instead of adding to it: 100 + 30 becomes 100 + 50. Then
    // 10010 raises the whole sum by 0.2, so 150 * 1.2 = 180, and an external base of 50 joins
    // before the percentage: 200 * 1.2 = 240.
    attributes.RefreshModifier(1001, 50, ModifierSource::System, "Levels");
    EXPECT_EQ(log.Take(), "changed(1001) changed(1001) ");
    attributes.RefreshModifier(10010, 0.2f, ModifierSource::System, "Levels");
    EXPECT_EQ(log.Take(), "changed(10010) changed(1001) ");
    EXPECT_FLOAT_EQ(attributes.GetAttribute(1001), 180);
    EXPECT_FLOAT_EQ(attributes.GetAttributeWithExternalBase(1001, 50, AttributeQueryContext::MainHand), 240);
    EXPECT_THROW(attributes.GetAttributeWithExternalBase(20010, 1, AttributeQueryContext::MainHand), ArgumentError);
    // Zero means no modifier. Setting it where none exists announces nothing; further down it
    // takes the 50 away, which leaves 100 * 1.2 = 120.
    attributes.RefreshModifier(1002, 0, ModifierSource::System, "Levels");
    EXPECT_EQ(log.Take(), "");
    attributes.RefreshModifier(1001, 0, ModifierSource::System, "Levels");
    EXPECT_FLOAT_EQ(attributes.GetAttribute(1001), 120);
    EXPECT_EQ(attributes.synced, 0);
    attributes.RefreshModifier(1001, 1, ModifierSource::Persistent, "Gift");
    EXPECT_EQ(attributes.synced, 1);
}

TEST(Attributes, AFamilyIsReplacedAsAWholeOrNotAtAll) {
    Attributes attributes;
    const std::vector<AttributeModifier> family{{1001, 5, ModifierSource::System, "Skin_A"}, {1002, 7, ModifierSource::System, "Skin_A"}};
    attributes.ReplaceModifiersByPrefix("Skin_", family);
    attributes.RefreshModifier(1001, 100, ModifierSource::System, "Other");
    EventLog log;
    log.On<Events::OnAttributeRefresh>("changed");
    attributes.ReplaceModifiersByPrefix("Skin_", family);
    EXPECT_EQ(log.Take(), "");
    // The second entry spoils each list: a source outside the prefix, a blank one, and a repeat of
    // the first entry. The valid first entry must not get through either, so the value stays 5 +
    // 100 = 105.
    for (const char* broken : {"Other", " ", "Skin_A"})
        attributes.ReplaceModifiersByPrefix("Skin_",
            {{1001, 9, ModifierSource::System, "Skin_A"}, {1001, 9, ModifierSource::System, broken}});
    EXPECT_EQ(log.Take(), "");
    EXPECT_FLOAT_EQ(attributes.GetAttribute(1001), 105);
    // 1002 is missing from the new list, so its old 7 is removed and announced as well. The source
    // Other lies outside the prefix and stays: 6 + 100 = 106.
    attributes.ReplaceModifiersByPrefix("Skin_", {{1001, 6, ModifierSource::System, "Skin_A"}});
    EXPECT_EQ(log.Take(), "changed(1001) changed(1002) ");
    EXPECT_FLOAT_EQ(attributes.GetAttribute(1001), 106);
    EXPECT_FLOAT_EQ(attributes.GetAttribute(1002), 0);
}

TEST(Attributes, HandsAndConditions) {
    Attributes attributes;
    using enum AttributeQueryContext;
    // The values are powers of two, so a sum names its parts: the main hand gets 1 + 2 + 4 = 7,
    // the second weapon 1 + 2 + 8 = 11, and the owner 1.
    attributes.RefreshModifier(20010, 1, ModifierSource::System, "All");
    attributes.RefreshModifier(20010, 2, ModifierSource::System, "Weapons", AttributeScope::Global, AttributeApplyTarget::Weapon);
    attributes.RefreshModifier(20010, 4, ModifierSource::System, "Main", AttributeScope::MainHand);
    attributes.RefreshModifier(20010, 8, ModifierSource::System, "Sub", AttributeScope::SubWeapon);
    attributes.RefreshModifier(20010, 16, ModifierSource::System, "If", AttributeScope::Global, AttributeApplyTarget::Owner,
                               AttributeConditionType::MainHandWeaponTypeMatch, 3);
    EXPECT_FLOAT_EQ(attributes.GetAttribute(20010), 1);
    EXPECT_FLOAT_EQ(attributes.GetAttribute(20010, MainHand), 7);
    EXPECT_FLOAT_EQ(attributes.GetAttribute(20010, SubWeapon), 11);
    EventLog log;
    log.On<Events::OnAttributeRefresh>("changed");
    // The result of a condition is remembered, so the flip alone changes nothing until the event
    // asks for a new look, which gives 1 + 16 = 17. The second event finds the same result and
    // announces nothing.
    attributes.isConditionTrue = true;
    EXPECT_FLOAT_EQ(attributes.GetAttribute(20010), 1);
    for (int i = 0; i < 2; i++)
        EvtDispatcher::Trigger(Events::OnAttributeConditionChanged, AttributeConditionType::MainHandWeaponTypeMatch);
    EXPECT_EQ(log.Take(), "changed(20010) changed(2001) ");
    EXPECT_FLOAT_EQ(attributes.GetAttribute(20010), 17);

    bool isNight = false;
    // A condition given as a function needs no event; it is asked when the value is read, so 17
    // becomes 17 + 32 = 49 as soon as isNight turns.
    const auto atNight = std::make_shared<const std::function<bool()>>([&] { return isNight; });
    attributes.SetModifier({.TypeID = 20010, .Value = 32, .SourceID = "Night", .Condition = atNight});
    EXPECT_FLOAT_EQ(attributes.GetAttribute(20010), 17);
    isNight = true;
    EXPECT_FLOAT_EQ(attributes.GetAttribute(20010), 49);
}

using PlayerAttributesTest = GrowthTest;

// Every source at once, in the running game: seat, level, character, and who counts only in the hand.
TEST_F(PlayerAttributesTest, FollowWhatThePlayerDoes) {
    PASystem& attributes = PASystem::Inst();
    WeaponModel& weapons = DataContral::Weapon();
    const float power = attributes.GetMainlineCombatPower();
    EXPECT_GT(power, 0);
    weapons.Info().UnlockFightIndex = 2;
    const auto sword = AddWeapon(106, 19), dagger = AddWeapon(301);          // the sword gives more from its level 20 on, in the hand
    // Indexed by IsOnlyMain: [0] counts in either seat, [1] in the main hand alone. So the sword
    // gives [0] in seat 1 and the sum of both in seat 0.
    float levelBonus[2]{};
    for (const WeaponEffectData* effect : sword->Effects()) if (effect->TargetLV <= 20) levelBonus[effect->IsOnlyMain] += effect->Value;
    ASSERT_GT(levelBonus[1], 0);
    for (int i = 0; i < sword->AffixCount(); i++) if (sword->GetAffixAttribute(i) == 10010) levelBonus[0] += sword->GetAffixValue(i);

    const float before = attributes.GetAttribute(10010);
    weapons.Equip(1, sword->ID());
    EXPECT_NEAR(attributes.GetAttribute(10010) - before, levelBonus[0], 2e-4);
    weapons.Equip(0, sword->ID());
    EXPECT_EQ(weapons.GetCurrentWeapon(1), nullptr);
    EXPECT_NEAR(attributes.GetAttribute(10010) - before, levelBonus[0] + levelBonus[1], 2e-4);
    EXPECT_GT(attributes.GetMainlineCombatPower(), power);

    // 1002 is better with daggers.
    SkinModel& skins = DataContral::Skin();
    ASSERT_TRUE(skins.TryAddCards(1002, 10) && skins.TryUnlock(1002) && skins.TryEquip(1002));
    const float withSword = attributes.GetAttribute(10010);
    weapons.UnEquip(0);
    weapons.Equip(0, dagger->ID());
    // The sword's bonuses are gone with it; what is left over the start is the 0.05 that the
    // character gives for a dagger in the hand.
    EXPECT_NEAR(attributes.GetAttribute(10010), before + 0.05f, 2e-4) << withSword;

    // 1002 is an attribute here, not the character of the lines above.
    const float hp = attributes.GetAttribute(1002);
    DataContral::EXP().AddExp(1'000'000);
    DataContral::EXP().Advanced();
    EXPECT_GT(attributes.GetAttribute(1002), hp);
}

TEST_F(PlayerAttributesTest, CombatPowerIsToldOnceAFrame) {
    struct Screen : Object {
        std::vector<std::pair<float, float>> told;
        void Show(float before, float after) { told.push_back({before, after}); }
    } screen;
    PASystem& attributes = PASystem::Inst();
    attributes.CombatPowerChanged.Add(Bind<&Screen::Show>(&screen));
    Node::Create("Clock").Add<GameSupport>();
    const float before = attributes.GetMainlineCombatPower();
    const auto sword = AddWeapon(106), dagger = AddWeapon(301);
    DataContral::Weapon().Equip(0, dagger->ID());
    DataContral::Weapon().Equip(0, sword->ID());
    // Two changes within one frame are told once, from the power at the start to the final one;
    // the dagger's value in between is not reported, and the second frame repeats nothing.
    EXPECT_TRUE(screen.told.empty());
    Frame::Run(0.02f);
    Frame::Run(0.02f);
    ASSERT_EQ(screen.told.size(), 1u);
    EXPECT_EQ(screen.told[0], std::pair(before, attributes.GetMainlineCombatPower()));
    attributes.SuspendCombatPowerTips();
    DataContral::Weapon().UnEquip(0);
    Frame::Run(0.02f);
    // Takes the present power as the new starting point, so the change made while suspended is not
    // told later, but the next one is.
    attributes.ResetCombatPowerTipBaseline();
    EXPECT_EQ(screen.told.size(), 1u);
    sword->SetLV(3);
    DataContral::Weapon().Equip(0, sword->ID());
    Frame::Run(0.02f);
    EXPECT_EQ(screen.told.size(), 2u);
}

TEST_F(PlayerAttributesTest, ATraceShowsWhereAValueComesFrom) {
    DataContral::Weapon().Equip(0, AddWeapon(106, 30)->ID());
    const std::string trace = PASystem::Inst().GetAttributeTrace(10010);
    for (const char* line : {"=== 攻击加成(ID:10010) 追溯 [OwnerPanel] ===",
             "[Equipment/Global/Owner/Always:0/条件结果:未初始化] 10010 +0.01 (from Equipment_Weapon_1_Effect_0_10010)"})
        EXPECT_NE(trace.find(line), std::string::npos) << line << " in\n" << trace;
    // 12 stands for 1200 percent, over the 1000 percent at which the check starts to complain.
    PASystem::Inst().RefreshModifier(20010, 12, ModifierSource::Temporary, "Cheat");
    log.clear();
    PASystem::Inst().ValidateAttributes();
    EXPECT_TRUE(Logged("(Scale值过大，超过1000%)"));
    ASSERT_EQ(AttributeSystemRegistry::Entries().size(), 1u);
}

TEST(CombatPower, ItsParts) {
    EXPECT_NEAR(CombatPowerCalculator::CalculatePower(100, 1000, 10, 0), 230.585f, 0.01f);
    EXPECT_NEAR(CombatPowerCalculator::GetNormalAttackFactor(0.2f, 1.5f, 0.1f, 0.1f, 0.05f), 1.44595f, 1e-5f);
    // Inputs too low to help, even a negative one, leave the factor at exactly 1 instead of
    // pulling it below.
    EXPECT_EQ(CombatPowerCalculator::GetNormalAttackFactor(0.5f, 0.5f, -1, 0, 0), 1);
}
