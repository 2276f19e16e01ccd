// The tables as the game reads them: one file, laid out by content/tables/tables.proto.
#pragma once

#include <string>
#include <string_view>

struct GameConfigurations;

namespace TableFile {
GameConfigurations Read(std::string_view bytes);         // raises FormatError for a broken file
std::string Write(const GameConfigurations& tables);
}
