/*
 * Builds the world record of a new game from the tables, which must be loaded first. The tower's
 * row is checked before the record is reset, so a failure there leaves the record as it was.
 */
#include "game/core/save/WorldInfo.h"

#include "engine/base/Errors.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"

void WorldInfo::InitDefault() {
    if (!DataContral::HasTables() || DataContral::ExcleData().m_DungeonData.empty())
        throw InvalidOperation("新存档初始化失败：DungeonData 缺少首个爬塔副本配置。");
    const DungeonData& tower = DataContral::ExcleData().m_DungeonData.front();
    *this = {};
    CurrencyAmounts = {{int(CurrencyType::Gold), 0.f}, {int(CurrencyType::Diamond), 0.f}};
    // Must follow the assignment above, which would otherwise drop the tower's currency.
    EnsureTowerData(&tower);
    AreaInfos.resize(DataContral::ExcleData().m_AreaData.size());
    const auto start = [](auto&... records) { (records.InitDefault(), ...); };
    start(Exp, Skin, EvolveInfo, ShopInfo, NewDayTaskModelInfo, StudyInfo, OtherInfo, FriendInfo, WeaponInfo, NewTowerInfo, SceneBoxInfo,
        EnemyCollectionInfo, BuffInfo, BattlePassInfo, BankDungeon);
    ADNum = Const::MaxADNum;
}

void WorldInfo::EnsureTowerData(const DungeonData* towerData) {
    if (!towerData) throw InvalidOperation("爬塔存档补齐失败：缺少副本配置。");
    // try_emplace keeps an amount that is already there, even 0, so calling this again refills
    // nothing.
    CurrencyAmounts.try_emplace(int(towerData->Currency), float(towerData->MaxCurrencyNum));
}
