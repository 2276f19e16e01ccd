// Every rule that the tables must keep: those that would stop the game, and those that would spoil it silently.
#pragma once

#include "tools/bake/tables/TableFaults.h"

void CheckGrowth(const GameConfigurations& tables, Faults& faults);
void CheckWeapons(const GameConfigurations& tables, Faults& faults);
void CheckWorld(const GameConfigurations& tables, Faults& faults);
void CheckGoals(const GameConfigurations& tables, Faults& faults);
void CheckShop(const GameConfigurations& tables, Faults& faults);
void CheckTower(const GameConfigurations& tables, Faults& faults);

inline bool IsCurrency(int id) { return !EnumName(CurrencyType(id)).empty(); }
// Rewards as passes, chests and boxes name them.
bool IsReward(const GameConfigurations& tables, BaseItemType type, int item, int amount, bool severalWeapons);
