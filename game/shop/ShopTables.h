// The rules that the shop's tables must keep.
#pragma once

struct GameConfigurations;

void CheckShopTables(const GameConfigurations& tables);                      // raises InvalidOperation at the first broken one
