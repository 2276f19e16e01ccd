// Saved progress is plain records. Derive, describe the fields, and say what a new game starts with:
//
//     struct BattlePassInfo : BaseSaveInfo {
//         std::vector<int> ClaimedNormalLevels, ClaimedAdvertisementLevels;
//         void InitDefault() { *this = {}; }
//     };
//     DESCRIBE(BattlePassInfo, (BaseSaveInfo), (ClaimedNormalLevels, ClaimedAdvertisementLevels))
//
// Older saves are laid over these defaults, so a field added later starts with its default. Only a plain number or flag that
// an old save lacks gets what the constructor gives it instead. Names are the keys in the save file: never rename one.
// A list of records grows with its defaults; any other list or map is taken from the save as a whole.
#pragma once

#include "engine/base/Describe.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

struct BaseSaveInfo {};
DESCRIBE(BaseSaveInfo, (), ())
