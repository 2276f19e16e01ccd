// The rules that the task tables must keep.
#pragma once

struct GameConfigurations;

void CheckTaskTables(const GameConfigurations& tables);                      // raises InvalidOperation at the first broken one
