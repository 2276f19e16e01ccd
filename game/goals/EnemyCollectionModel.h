// The book of foes: each is counted in the main scene, and pays diamonds whenever its number reaches the next target.
// A broken table or record closes the book, with all reasons in the log; the game goes on without it.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/core/ItemDisplayInfo.h"

#include <vector>

class AI;
class WorldModel;
struct AIData;
struct CollectionData;
struct EnemyCollectionInfo;
struct EnemyCollectionProgressInfo;

struct EnemyCollectionProgress {
    int EnemyID = 0, KillCount = 0, ClaimedStageCount = 0;
    int CurrentTarget = 0;                               // of the next stage to claim, at last of the last
    int CurrentReward = 0;                               // diamonds for each stage
    int CompletedStageCount = 0;
    bool IsFullyClaimed = false;
    float Progress = 0;

    bool IsUnlocked() const { return KillCount > 0; }
    bool HasPendingReward() const { return ClaimedStageCount < CompletedStageCount; }
};

class EnemyCollectionModel : public Object {
public:
    void Init(EnemyCollectionInfo& info, WorldModel& world);
    bool IsValid() const { return isValid; }

    const std::vector<const AIData*>& Enemies() const { return enemies; }    // by area, then by id
    static int AreaOf(int enemyID);                      // its first digit less one
    EnemyCollectionProgress GetProgress(int enemyID) const;                  // all 0 for a foe that isn't in the book
    bool HasPendingReward(int enemyID) const { return GetProgress(enemyID).HasPendingReward(); }
    int GetTotalPendingDiamond() const;

    // Each saves, or returns false and changes nothing.
    bool TryClaimNextStage(int enemyID, ItemDisplayInfo& reward);
    bool TryClaimAll(ItemDisplayInfo& reward);

    // Can this foe be shown in the book? `error` says why not.
    static bool TryValidateLoadedTemplate(int enemyID, AI* source, std::string& error);

private:
    const CollectionData* StagesOf(int enemyID) const;
    EnemyCollectionProgressInfo* Saved(int enemyID) const;
    void OnKillEnemy(const EvtArgs& args);
    void RepairSave();
    // Pays for the next stage of each of them, or for all that are complete.
    bool Claim(const std::vector<const AIData*>& claimed, bool allStages, int changed, ItemDisplayInfo& reward);
    void RefreshRedPoint(int enemyID) const;
    void TellChange(int enemyID) const;                  // -1 = all

    EnemyCollectionInfo* info = nullptr;
    WorldModel* world = nullptr;
    std::vector<const AIData*> enemies;
    bool isValid = false;
};
