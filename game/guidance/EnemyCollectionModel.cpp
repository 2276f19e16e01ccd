#include "game/guidance/EnemyCollectionModel.h"

#include "game/guidance/EnemyCollectionInfo.h"

void EnemyCollectionModel::Init(EnemyCollectionInfo& saved, WorldModel& owner) {
    info = &saved;
    world = &owner;
}

EnemyCollectionProgress EnemyCollectionModel::GetProgress(int enemyID) const {
    const auto& items = info->ProgressItems;
    const auto found = std::ranges::find(items, enemyID, &EnemyCollectionProgressInfo::EnemyID);
    if (found == items.end()) return {enemyID, 0, 0, 0};
    return {enemyID, found->KillCount, found->ClaimedStageCount, 0};
}
