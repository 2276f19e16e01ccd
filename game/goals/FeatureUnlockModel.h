// Which features the player has. Once unlocked is unlocked for good; open is what he may use now.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/core/GameTypes.h"

#include <map>

struct PlayerInfo;

class FeatureUnlockModel : public Object {
public:
    explicit FeatureUnlockModel(PlayerInfo& info);

    bool IsUnlocked(FeatureId feature) const;
    bool IsOpen(FeatureId feature) const;
    static bool IsVersionEnabled(FeatureId feature);
    static std::string GetConditionText(FeatureId feature);                  // what a closed one says when tapped

    void Unlock(FeatureId feature);
    void RefreshConditions();

private:
    void RefreshChallengeBuilding();
    void OnEnemyCollectionChanged(const EvtArgs& args);
    void PublishStates();

    PlayerInfo& info;
    std::map<FeatureId, bool> states;                    // as last told
};
