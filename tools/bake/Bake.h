// The steps of baking. Each reads its part of the content folder and writes what the game reads; a broken rule is raised
// as a FormatError that begins with "file:line: ".
#pragma once

#include <filesystem>
