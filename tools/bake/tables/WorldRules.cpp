/*
 * Tests the tables of the game world row by row and against each other, and gathers what is wrong
 * in one list of faults. A rule pairs a text with a test that holds for a good row, so the test
 * says what must be true even where the text describes the mistake. Foes lean on two other tables:
 * the first digit of an id stands for an area, and a skill must have its row in SkillData. The
 * icon rules at the end share one set of names across three tables, so they have to run over each
 * row just once.
 */
#include "tools/bake/tables/Rules.h"

#include "game/core/Const.h"
#include "game/goals/EnemyCollectionTables.h"
#include "game/shop/SceneBoxTables.h"

#include <set>

// Cuts digits off the right until one is left: 3004 becomes 300, 30 and then 3. Ids below 10 come
// back unchanged, negative ones too, so callers must test the sign themselves.
static int FirstDigit(int id) {
    while (id >= 10) id /= 10;
    return id;
}

static bool IsBareWord(const std::string& id) {
    return !id.empty() && std::ranges::all_of(id, [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_';
    });
}

void CheckWorld(const GameConfigurations& t, Faults& faults) {
    TableFaults(faults, "AreaData", t.m_AreaData).Counts(&AreaData::Index, 0);

    const TableFaults skills(faults, "SkillData", t.m_SkillData);
    skills.Unique(&SkillData::SkillID);
    skills.Each("its id has other signs than letters, digits and _", [](auto& r) { return IsBareWord(r.SkillID); });

    const TableFaults foes(faults, "AIData", t.m_AIData);
    foes.Unique(&AIData::ID);
    // With six areas 6001 passes and 7001 doesn't. The test for r.ID > 0 comes first because
    // FirstDigit would let a negative id through as a small number.
    foes.Each("its first digit names no area", [&](auto& r) { return r.ID > 0 && FirstDigit(r.ID) <= int(t.m_AreaData.size()); });
    foes.Each("ShowScale, HP, SleepTime and the time of a blow are above 0", [](auto& r) {
        return r.ShowScale > 0 && r.HP > 0 && r.SleepTime > 0 && r.AttackTime + r.AttackInterval > 0;
    });
    foes.Each("AttFollowRange is more than 8, as far as the hero reaches, or it is shot without an answer", [](auto& r) {
        return r.AttFollowRange > 8;
    });
    foes.Each("Knockback_K is 0 to 1", [](auto& r) { return r.Knockback_K >= 0 && r.Knockback_K <= 1; });
    // Ten coins in 3 pieces are fine, and so are 0 in 0. Five in 0 pieces fail, as nothing would
    // carry them, and so do 2 in 3, since a piece holds at least one.
    const auto fallsInPieces = [](int amount, int pieces) { return pieces <= amount && (amount <= 0 || pieces > 0); };
    foes.Each("it drops more pieces than money, or money in no piece", [&](auto& r) {
        return fallsInPieces(r.CoinNum, r.CoinOBJNum) && fallsInPieces(r.RewardNum1, r.RewardOBJNum1)
            && fallsInPieces(r.RewardNum2, r.RewardOBJNum2);
    });
    // An amount of 0 passes whatever the type is, so unused reward columns may hold anything
    // there. The type is turned into a CurrencyType only after IsCurrency has accepted it.
    const auto mayFall = [](int type, int amount) { return amount <= 0 || (IsCurrency(type) && CurrencyType(type) != CurrencyType::Gold); };
    foes.Each("what it drops beside its CoinNum is another currency than Gold", [&](auto& r) {
        return mayFall(r.RewardType1, r.RewardNum1) && mayFall(r.RewardType2, r.RewardNum2);
    });
    foes.Each("SkillData has no row for its skill", [&](auto& r) {
        return r.SkillId.empty() || FindRow(t.m_SkillData, &SkillData::SkillID, r.SkillId);
    });
    foes.Each("behaviours are 0 to 3", [](auto& r) { return r.BehaviorTemplate >= 0 && r.BehaviorTemplate <= 3; });
    foes.Each("only a boss opens the next area", [](auto& r) { return !r.UnlockNextLevel || r.EnemyType == BaseEnemyType::Boss; });
    for (const int id : {Const::ChallengeBuildingEnemyID, Const::ChainedBossID})
        foes.Expect(FindRow(t.m_AIData, &AIData::ID, id), "foe " + std::to_string(id) + " is missing");
    for (const AreaData& area : t.m_AreaData) {
        // Index counts from 0 but the digits of foes from 1: the area with Index 2 looks for its
        // king among the ids that begin with 3. None is as wrong as two.
        const int number = area.Index + 1;
        const auto opens = [&](const AIData& r) { return r.UnlockNextLevel && FirstDigit(r.ID) == number; };
        const bool hasOne = std::ranges::count_if(t.m_AIData, opens) == 1;
        foes.Expect(hasOne, "area " + std::to_string(number) + " needs one king that opens the next one");
    }

    std::set<std::string> pictures;                      // icons of all kinds share their names
    // Has a side effect: a name passes the first time and fails from then on. When a weapon and a
    // foe share an icon, the weapon is reported, because foes are looked at first.
    const auto isOwn = [&](const std::string& picture) { return !picture.empty() && pictures.insert(picture).second; };
    const std::string rule = "its icon is missing or another one's";
    foes.Each(rule, [&](auto& r) { return isOwn(r.AssetName); });
    TableFaults(faults, "WeaponItemData", t.m_WeaponItemData).Each(rule, [&](auto& r) { return isOwn(r.Image); });
    TableFaults(faults, "UpgradeItemData", t.m_UpgradeItemData).Each(rule, [&](auto& r) { return isOwn(r.ImageName); });

    for (const RowError& problem : FindCollectionProblems(t)) AddRowError(faults, t, problem);
    TryTables(faults, t, "SceneBoxData", [&] { CheckSceneBoxTables(t); });
}
