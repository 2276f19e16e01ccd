// One kind of currency that a foe drops, and into how many pieces it falls.
#pragma once

#include "game/core/GameTypes.h"

struct EnemyCurrencyReward {
    CurrencyType Type = CurrencyType::Gold;
    int Amount = 0, ObjectCount = 0;
};
