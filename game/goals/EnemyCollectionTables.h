// The rules that the tables must keep for the book of foes.
#pragma once

#include <string>
#include <vector>

struct GameConfigurations;

inline constexpr int MonsterCollectionType = 1;          // CollectionData::CollectionType of foes

std::vector<std::string> FindCollectionProblems(const GameConfigurations& tables);
