#include "tools/bake/tables/Rules.h"

#include "game/core/Const.h"

#include <set>

static int FirstDigit(int id) {
    while (id >= 10) id /= 10;
    return id;
}

static bool IsBareWord(const std::string& id) {
    return !id.empty() && std::ranges::all_of(id, [](char c) { return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_'; });
}

void CheckWorld(const GameConfigurations& t, Faults& faults) {
    TableFaults(faults, "AreaData", t.m_AreaData).Counts(&AreaData::Index, 0);

    const TableFaults skills(faults, "SkillData", t.m_SkillData);
    skills.Unique(&SkillData::SkillID);
    skills.Each("its id has other signs than letters, digits and _", [](auto& r) { return IsBareWord(r.SkillID); });

    const TableFaults foes(faults, "AIData", t.m_AIData);
    foes.Unique(&AIData::ID);
    foes.Each("its first digit names no area", [&](auto& r) { return r.ID > 0 && FirstDigit(r.ID) <= int(t.m_AreaData.size()); });
    foes.Each("ShowScale, HP and the time of a blow are above 0", [](auto& r) { return r.ShowScale > 0 && r.HP > 0 && r.AttackTime + r.AttackInterval > 0; });
    foes.Each("Knockback_K is 0 to 1", [](auto& r) { return r.Knockback_K >= 0 && r.Knockback_K <= 1; });
    foes.Each("it drops more pieces than money", [](auto& r) {
        return r.CoinOBJNum <= r.CoinNum && r.RewardOBJNum1 <= r.RewardNum1 && r.RewardOBJNum2 <= r.RewardNum2;
    });
    foes.Each("SkillData has no row for its skill", [&](auto& r) { return r.SkillId.empty() || FindRow(t.m_SkillData, &SkillData::SkillID, r.SkillId); });
    foes.Each("behaviours are 0 to 3", [](auto& r) { return r.BehaviorTemplate >= 0 && r.BehaviorTemplate <= 3; });
    foes.Each("only a boss opens the next area", [](auto& r) { return !r.UnlockNextLevel || r.EnemyType == BaseEnemyType::Boss; });
    for (const int id : {Const::ChallengeBuildingEnemyID, Const::ChainedBossID}) foes.Expect(FindRow(t.m_AIData, &AIData::ID, id), "foe " + std::to_string(id) + " is missing");
    for (const AreaData& area : t.m_AreaData)
        foes.Expect(std::ranges::count_if(t.m_AIData, [&](auto& r) { return r.UnlockNextLevel && FirstDigit(r.ID) == area.Index + 1; }) == 1,
                    "area " + std::to_string(area.Index + 1) + " needs one king that opens the next one");

    std::set<std::string> pictures;                      // icons of all kinds share their names
    const auto isOwn = [&](const std::string& picture) { return !picture.empty() && pictures.insert(picture).second; };
    foes.Each("its icon is missing or another one's", [&](auto& r) { return isOwn(r.AssetName); });
    TableFaults(faults, "WeaponItemData", t.m_WeaponItemData).Each("its icon is missing or another one's", [&](auto& r) { return isOwn(r.Image); });
    TableFaults(faults, "UpgradeItemData", t.m_UpgradeItemData).Each("its icon is missing or another one's", [&](auto& r) { return isOwn(r.ImageName); });

    const TableFaults collection(faults, "CollectionData", t.m_CollectionData);
    for (int type = 0; type < 3; type++)
        collection.Expect(std::ranges::count_if(t.m_CollectionData, [&](auto& r) { return r.CollectionType == 1 && r.CustomType == type; }) == 1,
                          "foes of type " + std::to_string(type) + " need exactly one row");
    collection.Each("targets begin with 1 and rise, and each pays", [](auto& r) {
        return !r.TargetNumList.empty() && r.TargetNumList[0] == 1 && r.RewardNum > 0 &&
               std::ranges::adjacent_find(r.TargetNumList, std::greater_equal<>()) == r.TargetNumList.end();
    });

    const TableFaults boxes(faults, "SceneBoxData", t.m_SceneBoxData);
    boxes.Expect(!t.m_SceneBoxData.empty(), "the table is empty");
    boxes.Unique(&SceneBoxData::ID);
    boxes.Each("it has a picture and a pool to pick from", [&](auto& r) {
        return r.ID > 0 && !r.Image.empty() && r.RewardNum > 0 && r.OpenTime >= 0 && FindRow(t.m_SceneBoxRewardData, &SceneBoxRewardData::ID, r.RewardDataID);
    });
    TableFaults(faults, "SceneBoxRewardData", t.m_SceneBoxRewardData).Each("weight, kind 1 to 3, grade with weapons, 1 <= MinNum <= MaxNum", [&](auto& r) {
        return r.ID > 0 && r.Weight > 0 && r.RewardType >= 1 && r.RewardType <= 3 && r.MinNum >= 1 && r.MinNum <= r.MaxNum && r.MaxNum < INT32_MAX &&
               (r.RewardType != 3 || FindRow(t.m_WeaponItemData, &WeaponItemData::WeaponGrade, WeaponGradeType(r.CustomValue)));
    });
    const TableFaults spots(faults, "SceneBoxRefreshData", t.m_SceneBoxRefreshData);
    spots.Expect(!t.m_SceneBoxRefreshData.empty(), "the table is empty");
    spots.Unique(&SceneBoxRefreshData::ID);
    spots.Each("it offers boxes that there are", [&](auto& r) {
        return r.RefreshTime >= 0 && !r.BoxLoopList.empty() && std::ranges::all_of(r.BoxLoopList, [&](int box) { return FindRow(t.m_SceneBoxData, &SceneBoxData::ID, box); });
    });
}
