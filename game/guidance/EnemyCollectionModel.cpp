/*
 * Reads a foe's kill progress from the saved record and checks whether a loaded template fits the
 * book. Init must come before GetProgress, which reads through the stored pointer; the template
 * check is static and needs no model.
 */
#include "game/guidance/EnemyCollectionModel.h"

#include "game/enemies/AI.h"
#include "game/enemies/EnemyAnimController.h"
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

bool EnemyCollectionModel::TryValidateLoadedTemplate(int enemyID, AI* source, std::string& error) {
    const std::string id = std::to_string(enemyID);
    if (!source || source->ID != enemyID) {
        error = "怪物 " + id + " 的已加载 Template 缺失或 ID 不匹配。";
        return false;
    }
    const size_t controllers = source->GetNode().GetAllInChildren<EnemyAnimController>().size();
    // `error` is written only on failure, so after a success it still holds its earlier text.
    if (controllers != 1) error = "怪物 " + id + " 模板应有且仅有一个 EnemyAnimController，当前为 " + std::to_string(controllers) + " 个。";
    return controllers == 1;
}
