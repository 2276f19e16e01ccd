/*
 * Builds a RewardTrack whose progress is the player's rank plus one, with the claimed levels kept
 * in the given BattlePassInfo.
 */
#include "game/goals/BattlePassModel.h"

#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/RedPointNames.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/BattlePassInfo.h"
#include "game/growth/ExpItemModel.h"

BattlePassModel::BattlePassModel(BattlePassInfo& info, WorldModel& world)
    : RewardTrack({"战令", "等级", "BattlePassRewardData", RedPointNames::BattlePass, Events::OnBattlePassStateChanged,
                   [&world] { return world.Exp->Rank() + 1; }},
                  DataContral::ExcleData().m_BattlePassRewardData, info.ClaimedNormalLevels, info.ClaimedAdvertisementLevels, world) {
    // Progress is worked out from the rank, so it must be refreshed whenever experience goes up.
    EvtDispatcher::AddListener(Events::OnPlayerExpUP, Bind<&RewardTrack::RefreshProgress>(this));
}
