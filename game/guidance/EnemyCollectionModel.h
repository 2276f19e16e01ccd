// The book of foes.
#pragma once

#include "engine/object/Ref.h"

#include <string>

class AI;
class WorldModel;
struct EnemyCollectionInfo;

struct EnemyCollectionProgress {
    int EnemyID = 0, KillCount = 0, ClaimedStageCount = 0;
    int CurrentTarget = 0;                               // of the next stage to claim
};

class EnemyCollectionModel : public Object {
public:
    void Init(EnemyCollectionInfo& info, WorldModel& world);

    EnemyCollectionProgress GetProgress(int enemyID) const;                  // all zero for a foe that was never counted
    // Can this foe be shown in the book? `error` says why not.
    static bool TryValidateLoadedTemplate(int enemyID, AI* source, std::string& error);

private:
    EnemyCollectionInfo* info = nullptr;
    WorldModel* world = nullptr;
};
