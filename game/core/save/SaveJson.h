// The two records that make up a save, as JSON.
#pragma once

#include <string>

struct GameInfo;
struct PlayerInfo;

std::string SaveJson(const GameInfo& record);
std::string SaveJson(const PlayerInfo& record);

// Lays a saved record over the defaults of this version. Raises FormatError with the field that doesn't fit.
void Fill(GameInfo& record, const std::string& json);
void Fill(PlayerInfo& record, const std::string& json);
