// The rules that the tables must keep for the book of foes.
#pragma once

#include "game/core/tables/GameConfigurations.h"

inline constexpr int MonsterCollectionType = 1;          // CollectionData::CollectionType of foes

std::vector<RowError> FindCollectionProblems(const GameConfigurations& tables);
