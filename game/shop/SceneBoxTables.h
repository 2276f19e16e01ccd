// The rules that the tables of treasure boxes must keep.
#pragma once

struct GameConfigurations;

// SceneBoxRewardData::RewardType.
inline constexpr int SceneBoxStones = 1, SceneBoxScrolls = 2, SceneBoxWeapons = 3;

void CheckSceneBoxTables(const GameConfigurations& tables);                  // raises InvalidOperation at the first broken one
