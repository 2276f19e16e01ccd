// Saved: the player, with the world he plays in.
#pragma once

#include "game/core/save/WorldInfo.h"
#include "game/goals/TaskInfo.h"
#include "game/growth/PersistentModifierData.h"

// Holds what is saved about the player, from his worlds down to settings and named counters. Its
// defaults come from two places, the initializers here and InitDefault. The initializers are also
// what a plain number or flag gets when an older save lacks it, so changing one changes how such
// saves load.
struct PlayerInfo : BaseSaveInfo {
    int CurrentWorldId = 0;
    std::vector<WorldInfo> WorldInfos;                   // the game uses the first one
    std::vector<std::string> CompletedTutorialGroups;
    bool HasCompletedOpening = false;
    bool HasUsedFreeBackHome = false;
    bool HasCompletedBackHomePresentation = false;
    bool HasCompletedAutoAttackPresentation = false;
    bool HasCompletedTowerBuildingPresentation = false;
    bool HasCompletedChallengePresentation = false;
    std::vector<int> UnlockedFeatures;                   // FeatureId
    std::map<std::string, int> EventNum;                 // counters, by name
    std::map<std::string, int> CustomInfo;
    std::map<std::string, int> EventTime;                // countdowns in seconds, by name
    std::map<std::string, bool> RewardState;             // what is paid only once
    // A new game sets both to 1, but a save without these keys loads 0.
    float MusicScale = 0, SFXScale = 0;
    bool HasVibrations = false;
    // True here, so InitDefault needn't set it and a save without the key gets true as well.
    bool HasFightTips = true;
    bool HasMultipleForge = false;
    bool HasFPSCounter = false;
    TaskInfo taskInfo;
    bool IsAgreePrivacy = false;
    std::vector<PersistentModifierData> PersistentModifiers;

    void InitDefault();
};
// A member missing from this list is passed over when a save is loaded.
DESCRIBE(PlayerInfo, (BaseSaveInfo), (CurrentWorldId, WorldInfos, CompletedTutorialGroups, HasCompletedOpening, HasUsedFreeBackHome,
    HasCompletedBackHomePresentation, HasCompletedAutoAttackPresentation, HasCompletedTowerBuildingPresentation,
    HasCompletedChallengePresentation, UnlockedFeatures, EventNum, CustomInfo, EventTime, RewardState, MusicScale, SFXScale,
    HasVibrations, HasFightTips, HasMultipleForge, HasFPSCounter, taskInfo, IsAgreePrivacy, PersistentModifiers))
