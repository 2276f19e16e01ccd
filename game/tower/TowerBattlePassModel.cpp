/*
 * Connects the shared reward track to the tower's own reward table and lists of claimed floors.
 * Progress is a lambda that captures info by reference, so the save must outlive this model.
 */
#include "game/tower/TowerBattlePassModel.h"

#include "game/core/DataContral.h"
#include "game/core/RedPointNames.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/tower/TowerInfo.h"

TowerBattlePassModel::TowerBattlePassModel(TowerInfo& info, WorldModel& world)
    : RewardTrack({"爬塔战令", "层数", "TowerBattlePassRewardData", RedPointNames::TowerBattlePass, Events::OnTowerBattlePassStateChanged,
          [&info] { return info.HighestClearedFloor; }},
          DataContral::ExcleData().m_TowerBattlePassRewardData, info.BattlePassClaimedNormalFloors,
          info.BattlePassClaimedAdvertisementFloors, world) {}
